#pragma once

#include "gui/base/ZyContentData.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyOnItemParams.h"
#include "gui/controls/ZyNotify.h"
#include "io/values/ZyValueRef.h"

class ZyMenu;
class ZyRepeaterButton;

/// A row of tabs. It shows the page of the selected tab, and hides the pages of the others.
///
/// Tabs keep their own widths and scroll where they don't fit, or else share the control's width. OnNotify is posted
/// when the user selects one.
class ZyTabSet : public ZyControl
{
public:
    explicit ZyTabSet(ZyString name = {}, bool fitsAllButtons = false);
    ~ZyTabSet() override;

    /// Answers the tab's index. The page is placed by its own parent, and several tabs may have the same one. A width
    /// of 0 is the content's; another one grows with the style.
    int AddTab(ZyContentData content, ZyControl* page = nullptr, int width = 0);
    int GetTabCount() const { return static_cast<int>(m_tabs.size()); }
    /// Gives the tab an icon that switches the variable.
    void SetTabCheck(int index, ZyValueRef<bool> isOn);

    int GetSelection() const { return m_selection.Get(); }
    void SetSelection(int index, ZyNotify notify = ZyNotify::No); ///< Beyond the ends it selects that end.
    /// Keeps the selection in the caller's variable from now on. Add the tabs first; Refresh shows a change of it.
    void BindSelection(ZyValueRef<int> selection);

    void SetFitAllButtons(bool fits);
    /// Off lets tabs that share the width differ by as much as their contents do.
    void SetEqualWidths(bool areEqual);
    void ScrollToTab(int index);

    ZyRect GetTabRect(int index) const;
    ZyRect GetTabCheckRect(int index) const; ///< Empty for a tab without a check.
    int TabFromPoint(ZyPoint point) const;   ///< The first of those that overlap there, or -1.

    ZyEvent<ZyOnItemParams<int>> OnItem; ///< Posted when the user switches the check of a tab.

    void Refresh() override;
    ZySize ComputeMinimalSize() override;
    ZyVector2DT<bool> GetAdaptSize() const override { return {!m_fitsAll, !m_fitsAll}; }
    void Paint(ZyDrawer& drawer) override;
    /// Appends a tab for each element "item" in the element "items".
    void LoadFromXml(const ZyXMLItem& item) override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;
    void GetHelpText(ZyHelpDescription& help) const override;
    ZyRect GetFocusRect() const override;

protected:
    /// The content and the check, between the tab's ends.
    virtual void PaintTab(ZyDrawer& drawer, int index, const ZyRect& rect);
    virtual void ShowContextMenu();

    void UpdatePlacement() override;
    bool PreviewEvent(ZyControl* child, ZySystemEvent& event) override;
    bool OnPress(const ZyMouseEvent& event) override;
    bool OnRelease(const ZyMouseEvent& event) override;
    bool OnMouseMove(const ZyMouseEvent& event) override;
    void OnMouseLeave() override { SetHoveredTab(-1); }
    bool OnKeyDown(const ZyKeyEvent& event) override;
    void OnStyleChanged() override { MeasureTabs(); }
    ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const override;

private:
    struct Tab
    {
        ZyContentData content;
        ZyWeakPointer<ZyControl> page;
        int givenWidth = 0;
        ZySize size{0, 0}; ///< Of the content, without the tab's ends.
        std::optional<ZyValueRef<bool>> check;
    };

    ZyRepeaterButton& AddScrollButton(const char* name, int direction);
    const Tab& GetTab(int index) const { return m_tabs.at(static_cast<std::size_t>(index)); }
    ZyControl* GetSelectedPage() const;
    void Measure(Tab& tab, int rowHeight) const;
    ZySize MeasureTabs();
    int GetCheckWidth() const;
    int GetLeftEnd() const;
    int GetRightEnd() const;
    int GetOverlap() const;
    int SumWidths(int count) const;
    int GetNaturalWidth() const;
    int GetFittedWidths(int count) const;
    ZyRect GetTabContentRect(int index) const;
    void ShowSelectedPage();
    void ShowScrollButtons();
    void EnableScrollButtons();
    void Scroll(int direction);
    void SetHoveredTab(int index);
    void PaintWholeTab(ZyDrawer& drawer, int index);

    std::vector<Tab> m_tabs;
    ZyValueRef<int> m_selection;
    ZyRepeaterButton &m_leftButton, &m_rightButton;
    std::unique_ptr<ZyMenu> m_contextMenu;
    int m_hovered = -1;
    int m_scrollOffset = 0;
    bool m_fitsAll, m_hasEqualWidths = true;
    bool m_isRefreshing = false; ///< Showing a page or a button places the control again.
};
