#pragma once

#include "gui/lists/ZyItemView.h"
#include "gui/lists/ZyListBoxItem.h"
#include "gui/lists/ZyListRows.h"

#include <set>

/// The item is null when it was removed while the event waited.
using ZyOnListItemParams = ZyOnItemParams<ZyWeakPointer<ZyListBoxItem>>;

/// Items to choose from, in one or more columns. They can be checked, and put in order by dragging.
///
/// With an item height of 0 each row is as high as its content. What is given an index that no item has does nothing.
/// Scrolling, clicking and painting cost the same however many items there are.
class ZyListBox : public ZyItemView
{
public:
    explicit ZyListBox(ZyString name = {});

    // Items.

    template <std::derived_from<ZyListBoxItem> T>
    T& AddItem(std::unique_ptr<T> item)
    {
        T& added = *item;
        InsertItem(GetItemCount(), std::move(item));
        return added;
    }
    ZyListBoxItem& AddItem(ZyContentData content, std::int64_t id = 0);
    void InsertItem(int index, std::unique_ptr<ZyListBoxItem> item); ///< Beyond the ends it goes to that end.
    void RemoveItem(int index);
    void RemoveAllItems();
    /// The items between make room. The current index stays, so another item may have it.
    void MoveItem(int from, int to);
    /// Equal items keep their order, and the current item stays current.
    void SortItems(const std::function<bool(const ZyListBoxItem&, const ZyListBoxItem&)>& isBefore);

    int GetItemCount() const { return static_cast<int>(m_items.size()); }
    bool IsValidIndex(int index) const { return index >= 0 && index < GetItemCount(); }
    ZyListBoxItem& GetItem(int index) const; ///< Throws for an index that no item has.
    // Each finds the first that fits, or answers -1.
    int FindItem(const ZyListBoxItem& item) const;
    int FindItemById(std::int64_t id) const;
    int FindItemByText(const ZyString& key) const; ///< The exact key goes before one in another case.

    // The current item is the one that the keys move on from. Without multi-selection it is the selection.

    int GetCurrentIndex() const { return m_current; } ///< 0 in an empty list.
    void SetCurrentIndex(int index, ZyNotify notify = ZyNotify::No);
    ZyListBoxItem* GetSelectedItem() const; ///< The current one; null in an empty list.
    ZyString GetSelectedText() const;

    void SetMultiSelect(bool isOn);
    bool IsItemSelected(int index) const;
    int GetFirstSelectedIndex() const; ///< -1 when nothing is selected.
    // Both need multi-selection.
    void SetItemSelected(int index, bool isSelected, ZyNotify notify = ZyNotify::No);
    void SelectAll(bool isSelected, ZyNotify notify = ZyNotify::No);

    // Check boxes.

    void SetItemCheck(int index, ZyCheckBoxState check, ZyNotify notify = ZyNotify::No);
    void SetCheckOfSelected(ZyCheckBoxState check, ZyNotify notify = ZyNotify::No); ///< Of those that are enabled.
    /// Unless the item is disabled. The rest of a selection that it belongs to follows it.
    void ToggleCheck(int index, ZyNotify notify = ZyNotify::No);

    // Behaviour.

    /// The item under the mouse becomes the current one without a click.
    void SetSelectOnMove(bool isOn) { m_selectsOnMove = isOn; }
    void SetItemsMovable(bool areMovable) { m_areItemsMovable = areMovable; }
    /// Mouse and keys pass over disabled items.
    void SetEnabledOnly(bool isOn) { m_isEnabledOnly = isOn; }

    // Rows and columns, in the control's coordinates.

    int GetColumnCount() const { return m_rows.GetColumnCount(); }
    void SetColumnCount(int count);
    /// With SetComputeColumnCount there are as many columns of this width as fit; otherwise they fill the list. The
    /// style scales it.
    void SetColumnWidth(int width);
    void SetComputeColumnCount(bool isOn);

    int GetFirstVisible() const { return m_rows.GetFirst(); }
    void SetFirstVisible(int index);
    void EnsureVisible(int index);
    ZyRect GetItemRect(int index) const { return m_rows.GetRect(index); }     ///< Empty when it is not in view.
    ZyRect GetCheckBoxRect(int index) const;                                  ///< Empty unless one is shown.
    int ItemFromPoint(ZyPoint point) const { return m_rows.FindItem(point); } ///< The nearest; -1 in an empty list.
    /// Not so for the room around the rows, where a click fires the same events.
    bool HitsCurrentItem(const ZyOnClickParams& click) const;
    void InvalidateItem(int index) { InvalidateRect(GetItemRect(index)); }

    ZyEvent<ZyOnListItemParams> OnItemChecked;
    ZyEvent<ZyEventParams> OnItemsMoved;   ///< With each step of a drag.
    ZyEvent<ZyEventParams> OnMoveFinished; ///< At the end of a drag that moved items.
    /// Enter, where it neither checks nor selects. Without a handler the key goes on to the default button.
    ZyEvent<ZyEventParams> OnEnterPressed;

    void Refresh() override;
    ZySize ComputeMinimalSize() override;
    void Paint(ZyDrawer& drawer) override;
    /// Appends an item for each element "item".
    void LoadFromXml(const ZyXMLItem& item) override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;
    void GetHelpText(ZyHelpDescription& help) const override;

protected:
    /// Between the content and the left and right ends of its room.
    static constexpr int contentInset = 2;

    virtual void PaintItem(ZyDrawer& drawer, const ZyRect& row, int index);
    /// The rectangle is what the check box leaves of the row.
    virtual void PaintItemContent(ZyDrawer& drawer, const ZyRect& rect, int index);
    /// The mouse or a key points at an item.
    virtual void OnItemEvent(const ZyInputEvent& event, int index);
    /// The left button was released above the current item.
    virtual void OnItemReleased() {}
    virtual int ComputeColumnCount(int clientWidth) const;
    /// What a row takes while GetItemHeight is 0.
    virtual int MeasureItem(int index) const;
    int GetCheckBoxColumnWidth() const { return GetCheckBoxSize() + 2 * GetCheckBoxGap(); }
    /// The attributes alone, without the items.
    void LoadAttributes(const ZyXMLItem& item);

    Scrolling ArrangeRows() override;
    void ScrollToPosition(int first) override { SetFirstVisible(first); }
    bool OnPress(const ZyMouseEvent& event) override;
    bool OnDrag(const ZyMouseEvent& event) override;
    bool OnRelease(const ZyMouseEvent& event) override;
    void OnCaptureLost() override { EndDrag(); }
    bool OnMouseMove(const ZyMouseEvent& event) override;
    bool OnWheel(const ZyWheelEvent& event) override;
    bool OnKeyDown(const ZyKeyEvent& event) override;
    void OnStyleChanged() override;
    ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const override;

private:
    enum class Drag
    {
        None,
        Pressed,
        Moved
    };

    template <typename Predicate>
    int FindFirst(Predicate fits) const;
    int GetChosenColumnWidth() const;
    void KeepCurrentValid();
    void ShowScrolling(int previousFirst);
    bool CanBeCurrent(int index) const;
    bool HasActiveCheckBox(int index) const;
    bool StoreItemStates(ZyXMLItem& state) const;
    void LoadItemStates(const ZyXMLItem& state);

    void PointAt(const ZyInputEvent& event, int index, int step = 0);
    void ChangeMultiSelection(const ZyInputEvent& event, int index);
    bool MoveByKey(const ZyKeyEvent& event);
    bool PressEnter();
    int FindDragTarget(ZyPoint point) const;
    void DragTo(int target);
    void MoveSelectedItems(int distance);
    void EndDrag();

    std::vector<std::unique_ptr<ZyListBoxItem>> m_items;
    std::set<const ZyListBoxItem*> m_selection; ///< Only with multi-selection.
    ZyListRows m_rows;
    int m_current = 0;
    int m_anchor = 0; ///< Where a range that is selected with Shift begins.
    int m_columnCount = 1, m_columnWidth = 10;
    Drag m_drag = Drag::None;
    bool m_isMultiSelect = false, m_selectsOnMove = false, m_areItemsMovable = false, m_isEnabledOnly = false;
    bool m_computesColumnCount = false;
};
