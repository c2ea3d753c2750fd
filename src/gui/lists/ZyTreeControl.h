#pragma once

#include "gui/lists/ZyItemView.h"
#include "gui/lists/ZyTreeControlItem.h"

/// The item is null when it was removed while the event waited.
using ZyOnTreeItemParams = ZyOnItemParams<ZyWeakPointer<ZyTreeControlItem>>;

/// Items in branches that open and close, of which one is selected.
///
/// The items whose ancestors are all open are its rows. They are listed again only after an item came, went, opened or
/// closed, so scrolling, clicking and painting cost the same however many there are.
class ZyTreeControl : public ZyItemView
{
public:
    explicit ZyTreeControl(ZyString name = {});

    ZyTreeControlItem* GetRoot() const { return m_root.get(); }
    void SetRoot(std::unique_ptr<ZyTreeControlItem> root); ///< Null empties the tree.
    ZyTreeControlItem& ResetRoot(ZyContentData content = ZyString());
    /// Off makes the root's children the top level.
    void SetShowRoot(bool isShown);
    /// Off leaves out the lines and the expanders.
    void SetShowLines(bool areShown);

    /// A tree without a selection selects its first row when it is placed or refreshed.
    ZyTreeControlItem* GetSelectedItem() const { return m_selected; }
    void SelectItem(ZyTreeControlItem* item, ZyNotify notify = ZyNotify::No);
    /// Opening scrolls as much of the branch into view as fits. Closing takes the selection out of the branch,
    /// silently.
    void ToggleItemOpen(ZyTreeControlItem& item);
    void ToggleItemCheck(ZyTreeControlItem& item); ///< Unless it is disabled.

    int GetRowCount() const { return static_cast<int>(GetRows().size()); }
    ZyTreeControlItem* GetItemAtIndex(int row) const;         ///< Null beyond the ends.
    int GetVisibleIndex(const ZyTreeControlItem* item) const; ///< -1 for an item that is no row.
    ZyTreeControlItem* GetFirstVisibleItem() const { return GetItemAtIndex(GetFirstRow()); }
    // Both open the branches that hide the item.
    void SetFirstVisibleItem(ZyTreeControlItem& item);
    void MakeItemVisible(ZyTreeControlItem& item);

    // In the control's coordinates. Rectangles are empty for what is not in view.

    ZyTreeControlItem* GetItemAt(int y) const;
    ZyRect GetItemRect(const ZyTreeControlItem& item) const;
    ZyRect GetCheckBoxRect(const ZyTreeControlItem& item) const;
    ZyRect GetExpanderZone(ZyTreeControlItem& item) const; ///< Where a click opens or closes it.
    /// Whether that click has selected the item, or would have if it weren't selected.
    bool HitsSelectedItem(const ZyOnClickParams& click) const;
    void InvalidateItem(const ZyTreeControlItem& item) { InvalidateRect(GetItemRect(item)); }

    ZyEvent<ZyOnTreeItemParams> OnItemChecked;
    ZyEvent<ZyOnTreeItemParams> OnItemOpened; ///< Or closed.

    int GetItemHeight() const override;
    void Paint(ZyDrawer& drawer) override;
    /// The first element "item" describes a new root.
    void LoadFromXml(const ZyXMLItem& item) override;
    /// Items that the state doesn't name are closed and unchecked.
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;
    void GetHelpText(ZyHelpDescription& help) const override;

protected:
    virtual void PaintItem(ZyDrawer& drawer, const ZyRect& row, ZyTreeControlItem& item);

    Scrolling ArrangeRows() override;
    void ScrollToPosition(int first) override;
    bool OnPress(const ZyMouseEvent& event) override { return Press(event, false); }
    bool OnDoublePress(const ZyMouseEvent& event) override { return Press(event, true); }
    bool OnWheel(const ZyWheelEvent& event) override;
    bool OnKeyDown(const ZyKeyEvent& event) override;
    ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const override;

private:
    friend ZyTreeControlItem;

    void ForgetRows() { m_areRowsListed = false; }
    void ForgetBranch(const ZyTreeControlItem& item);
    const std::vector<ZyTreeControlItem*>& GetRows() const;
    void ListRows(ZyTreeControlItem& item) const;
    bool IsHiddenRoot(const ZyTreeControlItem& item) const { return &item == m_root.get() && !m_showsRoot; }
    int FindRow(const ZyTreeControlItem* item) const;
    int GetFirstRow() const { return std::max(0, FindRow(m_firstVisible)); }
    int GetWholeRowCount() const;
    int LimitFirstRow(int row) const;
    int FindFirstRowToShow(ZyTreeControlItem& item);
    int GetItemX(const ZyTreeControlItem& item) const;
    void PaintLines(ZyDrawer& drawer, const ZyRect& row, ZyTreeControlItem& item) const;

    bool Press(const ZyMouseEvent& event, bool isDouble);
    bool IsOnCheckBox(const ZyTreeControlItem& item, ZyPoint point) const;
    bool MoveSelection(int rows);

    bool StoreItemState(const ZyTreeControlItem& item, ZyXMLItem& state) const;
    void LoadItemState(ZyTreeControlItem& item, const ZyXMLItem& state);

    std::unique_ptr<ZyTreeControlItem> m_root;
    ZyTreeControlItem* m_selected = nullptr;
    ZyTreeControlItem* m_firstVisible = nullptr; ///< Null for the first row.
    mutable std::vector<ZyTreeControlItem*> m_rows;
    mutable bool m_areRowsListed = false;
    bool m_showsRoot = true, m_showsLines = true;
    bool m_wasPlaced = false;
};
