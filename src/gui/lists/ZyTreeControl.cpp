// A tree's rows, their painting, and what the mouse and the keys do with them.

#include "gui/lists/ZyTreeControl.h"

#include "drawing/ZyDrawer.h"
#include "gui/base/ZyStyle.h"

#include <algorithm>
#include <utility>

namespace
{
constexpr int margin = 2; ///< Left of the top level.

struct BranchMeasures
{
    int indent;     ///< The width of one level.
    int lineOffset; ///< Where a level's line runs inside of that width.
    int lineGap;    ///< Between an item and the line that leads to it.
    int expanderSize;
};

/// They never shrink, for an expander's signs have no pixel to spare.
BranchMeasures MeasureBranches(const ZyStyle& style)
{
    const auto scale = [&style](int length) { return std::max(length, style.ScaleX(length)); };
    const int expanderReach = std::max(6, std::min(style.ScaleX(6), style.ScaleY(6))) - 1;
    return {scale(14), scale(6) - 1, scale(4), 2 * expanderReach + 1};
}
} // namespace

ZyTreeControl::ZyTreeControl(ZyString name)
    : ZyItemView(std::move(name), ZyControlType::TreeControl, ZyStyleMetric::DefaultTreeItemHeight,
                 ZyStyleMetric::TreeItemCheckBoxSize)
{}

void ZyTreeControl::SetRoot(std::unique_ptr<ZyTreeControlItem> root)
{
    m_selected = m_firstVisible = nullptr;
    ForgetRows();
    m_root = std::move(root);
    if (m_root)
        m_root->m_tree = this;
    Refresh();
}

ZyTreeControlItem& ZyTreeControl::ResetRoot(ZyContentData content)
{
    SetRoot(std::make_unique<ZyTreeControlItem>(std::move(content)));
    return *m_root;
}

void ZyTreeControl::SetShowRoot(bool isShown)
{
    m_showsRoot = isShown;
    if (m_selected && IsHiddenRoot(*m_selected))
        m_selected = nullptr;
    ForgetRows();
    Refresh();
}

void ZyTreeControl::SetShowLines(bool areShown)
{
    m_showsLines = areShown;
    Invalidate();
}

void ZyTreeControl::SelectItem(ZyTreeControlItem* item, ZyNotify notify)
{
    if (item == m_selected)
        return;
    for (const ZyTreeControlItem* changed : {std::exchange(m_selected, item), item})
        if (changed)
            InvalidateItem(*changed);
    if (notify == ZyNotify::Yes)
        OnSelectionChanged.Post({this});
}

void ZyTreeControl::ToggleItemOpen(ZyTreeControlItem& item)
{
    if (!item.HasChildren())
        return;
    if (item.IsOpen() && item.Contains(m_selected))
        m_selected = &item;
    item.SetOpen(!item.IsOpen());
    if (item.IsOpen() && !item.GetChildren().empty())
    {
        MakeItemVisible(*item.GetChildren().back());
        MakeItemVisible(item);
    }
    Refresh();
    OnItemOpened.Post({{this}, ZyWeakPointer<ZyTreeControlItem>(&item)});
}

void ZyTreeControl::ToggleItemCheck(ZyTreeControlItem& item)
{
    if (!item.isEnabled)
        return;
    item.check = item.GetToggledCheck();
    InvalidateItem(item);
    OnItemChecked.Post({{this}, ZyWeakPointer<ZyTreeControlItem>(&item)});
}

// The rows.

void ZyTreeControl::ForgetBranch(const ZyTreeControlItem& item)
{
    ForgetRows();
    if (item.Contains(m_selected))
        m_selected = nullptr;
    if (item.Contains(m_firstVisible))
        m_firstVisible = item.GetParent();
}

const std::vector<ZyTreeControlItem*>& ZyTreeControl::GetRows() const
{
    if (!m_areRowsListed)
    {
        m_rows.clear();
        if (m_root)
            ListRows(*m_root);
        m_areRowsListed = true; // Only now, for items that load their children have the rows forgotten.
    }
    return m_rows;
}

void ZyTreeControl::ListRows(ZyTreeControlItem& item) const
{
    if (!IsHiddenRoot(item))
    {
        item.m_row = m_rows.size();
        m_rows.push_back(&item);
    }
    if (item.IsOpen() || IsHiddenRoot(item))
        for (const auto& child : item.GetChildren())
            ListRows(*child);
}

ZyTreeControlItem* ZyTreeControl::GetItemAtIndex(int row) const
{
    return row >= 0 && row < GetRowCount() ? m_rows[static_cast<std::size_t>(row)] : nullptr;
}

int ZyTreeControl::GetVisibleIndex(const ZyTreeControlItem* item) const
{
    const auto& rows = GetRows();
    return item && item->m_row < rows.size() && rows[item->m_row] == item ? static_cast<int>(item->m_row) : -1;
}

// Scrolling.

int ZyTreeControl::GetItemHeight() const { return std::max(1, ZyItemView::GetItemHeight()); }

int ZyTreeControl::GetWholeRowCount() const { return std::max(0, GetClientRect().GetHeight() / GetItemHeight()); }

/// A branch that closed around the item takes its place. -1 for a hidden root, and without an item.
int ZyTreeControl::FindRow(const ZyTreeControlItem* item) const
{
    for (; item; item = item->GetParent())
        if (const int row = GetVisibleIndex(item); row >= 0)
            return row;
    return -1;
}

/// So that no room stays empty at the bottom while rows are hidden at the top.
int ZyTreeControl::LimitFirstRow(int row) const
{
    return std::max(0, std::min(row, GetRowCount() - std::max(1, GetWholeRowCount())));
}

int ZyTreeControl::FindFirstRowToShow(ZyTreeControlItem& item)
{
    item.OpenAncestors();
    const int row = GetVisibleIndex(&item);
    return row < 0 ? GetFirstRow() : std::clamp(GetFirstRow(), row - std::max(1, GetWholeRowCount()) + 1, row);
}

ZyItemView::Scrolling ZyTreeControl::ArrangeRows()
{
    if (GetClientRect().IsEmpty())
        return {};
    const bool mustShowSelection = !std::exchange(m_wasPlaced, true) || !m_selected;
    if (!m_selected)
        m_selected = GetItemAtIndex(0);
    const int first = LimitFirstRow(mustShowSelection && m_selected ? FindFirstRowToShow(*m_selected) : GetFirstRow());
    m_firstVisible = first > 0 ? GetItemAtIndex(first) : nullptr;
    return {GetRowCount(), first, GetWholeRowCount()};
}

void ZyTreeControl::ScrollToPosition(int first)
{
    first = LimitFirstRow(first);
    if (GetClientRect().IsEmpty() || first == GetFirstRow())
        return;
    if (!m_selected)
        m_selected = GetItemAtIndex(0); // Chosen later, it would come into view.
    m_firstVisible = GetItemAtIndex(first);
    Refresh();
    OnScroll.Post({this});
}

void ZyTreeControl::SetFirstVisibleItem(ZyTreeControlItem& item)
{
    if (IsHiddenRoot(item))
        return;
    item.OpenAncestors();
    ScrollToPosition(GetVisibleIndex(&item));
    Refresh();
}

void ZyTreeControl::MakeItemVisible(ZyTreeControlItem& item)
{
    const bool wasRow = GetVisibleIndex(&item) >= 0;
    ScrollToPosition(FindFirstRowToShow(item));
    if (!wasRow)
        Refresh();
}

// Geometry.

ZyTreeControlItem* ZyTreeControl::GetItemAt(int y) const
{
    const int top = GetClientRect().y1;
    return y < top ? nullptr : GetItemAtIndex(GetFirstRow() + (y - top) / GetItemHeight());
}

ZyRect ZyTreeControl::GetItemRect(const ZyTreeControlItem& item) const
{
    const ZyRect& client = GetClientRect();
    const int place = client.IsEmpty() ? -1 : GetVisibleIndex(&item) - GetFirstRow();
    if (place < 0 || place > GetWholeRowCount())
        return {};
    return ZyRect::FromSize(client.x1, client.y1 + place * GetItemHeight(), client.GetWidth(), GetItemHeight());
}

/// Where the check box begins, or the content without one.
int ZyTreeControl::GetItemX(const ZyTreeControlItem& item) const
{
    return GetClientRect().x1 + margin + (item.GetLevel() + (m_showsRoot ? 1 : 0)) * MeasureBranches(GetStyle()).indent;
}

ZyRect ZyTreeControl::GetCheckBoxRect(const ZyTreeControlItem& item) const
{
    const ZyRect row = GetItemRect(item);
    return row.IsEmpty() || !ShowsCheckBox(item) ? ZyRect() : PlaceCheckBox(row, GetItemX(item));
}

ZyRect ZyTreeControl::GetExpanderZone(ZyTreeControlItem& item) const
{
    const ZyRect row = GetItemRect(item);
    const int indent = MeasureBranches(GetStyle()).indent;
    return row.IsEmpty() || !item.HasChildren() ? ZyRect()
                                                : ZyRect{GetItemX(item) - indent, row.y1, GetItemX(item), row.y2};
}

bool ZyTreeControl::HitsSelectedItem(const ZyOnClickParams& click) const
{
    const ZyPoint point = click.position - GetWindowPosition();
    return m_selected && GetItemRect(*m_selected).Contains(point) && !GetExpanderZone(*m_selected).Contains(point);
}

// Painting.

void ZyTreeControl::Paint(ZyDrawer& drawer)
{
    const ZyDrawState state = drawer.GetState();
    const ZyRect band = ZyIntersect(drawer.GetClipRect(), GetClientRect());
    if (band.IsEmpty())
        return;
    for (int y = band.y1; y <= band.y2 && GetItemAt(y);)
    {
        ZyTreeControlItem& item = *GetItemAt(y);
        const ZyRect row = GetItemRect(item);
        const ZyClipScope clip(drawer, ZyIntersect(row, band));
        PaintItem(drawer, row, item);
        y = row.y2 + 1;
    }
    drawer.SetState(state);
}

void ZyTreeControl::PaintItem(ZyDrawer& drawer, const ZyRect& row, ZyTreeControlItem& item)
{
    const bool isSelected = &item == m_selected;
    drawer.SetState(GetItemDrawState(item));
    GetStyle().DrawItemBackground(*this, drawer, row, {item.isEnabled, isSelected && item.isEnabled, isSelected});
    if (m_showsLines)
        PaintLines(drawer, row, item);
    const ZyRect checkBox = GetCheckBoxRect(item);
    const int x = checkBox.IsEmpty() ? GetItemX(item) : checkBox.x2 + GetCheckBoxGap();
    item.GetContent().Draw(drawer, {x, row.y1, row.x2, row.y2});
    if (!checkBox.IsEmpty())
        GetStyle().DrawCheckIcon(drawer, item.check, checkBox);
}

void ZyTreeControl::PaintLines(ZyDrawer& drawer, const ZyRect& row, ZyTreeControlItem& item) const
{
    const ZyStyle& style = GetStyle();
    const auto [indent, lineOffset, lineGap, expanderSize] = MeasureBranches(style);
    const ZyPoint joint{GetItemX(item) - indent + lineOffset, (row.y1 + row.y2) / 2};
    if (item.GetParent())
        style.DrawTreeLine(drawer, {joint.x, row.y1}, {joint.x, item.HasNextSibling() ? row.y2 : joint.y});
    style.DrawTreeLine(drawer, joint, {GetItemX(item) - lineGap, joint.y});
    if (item.HasChildren())
    {
        const ZyPoint corner{joint.x - expanderSize / 2, joint.y - expanderSize / 2};
        const ZyRect expander{corner.x, corner.y, corner.x + expanderSize, corner.y + expanderSize};
        style.DrawTreeExpander(drawer, expander, joint, item.IsOpen());
    }
    int x = joint.x - indent;
    for (const ZyTreeControlItem* ancestor = item.GetParent(); ancestor; ancestor = ancestor->GetParent(), x -= indent)
        if (ancestor->HasNextSibling())
            style.DrawTreeLine(drawer, {x, row.y1}, {x, row.y2});
}

// Mouse and keys.

/// The whole height of the row counts.
bool ZyTreeControl::IsOnCheckBox(const ZyTreeControlItem& item, ZyPoint point) const
{
    return ShowsCheckBox(item) && point.x >= GetItemX(item) && point.x <= GetItemX(item) + GetCheckBoxSize();
}

bool ZyTreeControl::Press(const ZyMouseEvent& event, bool isDouble)
{
    if (!m_root || !event.IsLeft() || !GetClientRect().Contains(event.position))
        return false;
    ZyTreeControlItem* item = GetItemAt(event.position.y);
    if (!item)
        return true;
    if (IsOnCheckBox(*item, event.position))
        ToggleItemCheck(*item);
    else if (GetExpanderZone(*item).Contains(event.position))
        ToggleItemOpen(*item);
    else
    {
        SelectItem(item, ZyNotify::Yes);
        if (isDouble)
            ToggleItemOpen(*item);
    }
    return true;
}

ZyStdCursor ZyTreeControl::GetCursor(ZyPoint point, const ZyCursor*& own) const
{
    ZyTreeControlItem* item = GetClientRect().Contains(point) ? GetItemAt(point.y) : nullptr;
    const bool isOnLink = item && (IsOnCheckBox(*item, point) || GetExpanderZone(*item).Contains(point));
    return isOnLink ? ZyStdCursor::Link : ZyItemView::GetCursor(point, own);
}

/// Stops at the ends. Always true, as the answer to the key that asked for it.
bool ZyTreeControl::MoveSelection(int rows)
{
    if (!m_selected || GetRowCount() == 0)
        return true;
    ZyTreeControlItem& item = *GetItemAtIndex(std::clamp(FindRow(m_selected) + rows, 0, GetRowCount() - 1));
    SelectItem(&item, ZyNotify::Yes);
    MakeItemVisible(item);
    return true;
}

bool ZyTreeControl::OnWheel(const ZyWheelEvent& event)
{
    return m_root && (ScrollByWheel(event) || MoveSelection(std::clamp(-event.GetSteps(), -1, 1)));
}

bool ZyTreeControl::OnKeyDown(const ZyKeyEvent& event)
{
    if (!m_root)
        return false;
    switch (event.key)
    {
    case ZyKeySpace:
    case ZyKeyEnter:
        if (m_selected && event.key == ZyKeySpace && ShowsCheckBox(*m_selected))
            ToggleItemCheck(*m_selected);
        else if (m_selected)
            ToggleItemOpen(*m_selected);
        return true;
    case ZyKeyUp:
        return MoveSelection(-1);
    case ZyKeyDown:
        return MoveSelection(1);
    case ZyKeyPageUp:
    case ZyKeyPageDown:
    {
        const ZyTreeControlItem* before = m_selected;
        MoveSelection(event.key == ZyKeyPageUp ? -GetWholeRowCount() : GetWholeRowCount());
        if (m_selected && m_selected == before) // These two keys tell of the selection at the ends, too.
            OnSelectionChanged.Post({this});
        return true;
    }
    case ZyKeyHome:
        return MoveSelection(-GetRowCount());
    case ZyKeyEnd:
        return MoveSelection(GetRowCount());
    default:
        return false;
    }
}
