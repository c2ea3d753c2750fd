#pragma once

#include "gui/lists/ZyMenu.h"

struct ZyOnMenuParams : ZyEventParams
{
    int entry = -1;                 ///< The index of the bar's entry.
    ZyWeakPointer<ZyMenuItem> item; ///< What was chosen in its menu; null for an entry without one.
};

/// A row of entries, each of which opens a menu below itself or acts at once.
///
/// While a menu is open, the mouse and the Left and Right keys lead on to the neighbours' menus.
class ZyMenuBar : public ZyControl
{
public:
    class Item
    {
    public:
        ZyMenu* GetMenu() const { return m_menu.get(); }

        bool isEnabled = true;
        ZyEvent<ZyEventParams> OnNotify; ///< Posted with a click on an entry without a menu.

    private:
        friend ZyMenuBar;

        ZyContentData m_content;
        std::unique_ptr<ZyMenu> m_menu;
        int m_width = 0;
    };

    explicit ZyMenuBar(ZyString name = {});

    Item& AddEntry(ZyContentData content, std::unique_ptr<ZyMenu> menu = {});
    int GetEntryCount() const { return static_cast<int>(m_entries.size()); }
    Item& GetEntry(int index) const { return *m_entries.at(static_cast<std::size_t>(index)); }
    ZyRect GetEntryRect(int index) const;
    int EntryFromPoint(ZyPoint point) const;           ///< -1 beside all entries.
    int GetHighlight() const { return m_highlighted; } ///< -1 for none.

    ZyEvent<ZyOnMenuParams> OnMenu; ///< Posted with each choice in a menu, and each click on an entry without one.

    ZySize ComputeMinimalSize() override;
    void Paint(ZyDrawer& drawer) override;
    /// Appends an entry for each element "item"; one with such elements of its own gets a menu.
    void LoadFromXml(const ZyXMLItem& item) override;

protected:
    /// The content, between the entry's ends.
    virtual void PaintItem(ZyDrawer& drawer, int index, const ZyRect& rect);

    void UpdatePlacement() override;
    bool OnPress(const ZyMouseEvent& event) override;
    bool OnMouseMove(const ZyMouseEvent& event) override;
    void OnMouseLeave() override;
    bool OnKeyDown(const ZyKeyEvent& event) override;
    void OnFocusGained() override;
    void OnFocusLost() override;
    void OnStyleChanged() override { MeasureEntries(); }
    ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const override;

private:
    bool IsEntryEnabled(int index) const { return index >= 0 && GetEntry(index).isEnabled; }
    int MeasureEntries();
    void PaintEntry(ZyDrawer& drawer, int index);
    void SetHighlight(int index);
    void MoveHighlight(int step);
    void FollowMouse(ZyPoint onScreen);
    void ShowHighlightedMenu();
    void HearOfClosing(const ZyMenu& menu);

    std::vector<std::unique_ptr<Item>> m_entries;
    ZyMenu* m_openMenu = nullptr;
    int m_highlighted = -1;
    bool m_isInMenuMode = false; ///< The highlighted entry has its menu open.
};
