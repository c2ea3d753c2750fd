// What the mouse and the keys do in a list.

#include "gui/lists/ZyListBox.h"

#include <algorithm>
#include <utility>

/// Where the item cannot become current, those that lie further steps away are tried.
void ZyListBox::PointAt(const ZyInputEvent& event, int index, int step)
{
    while (step != 0 && IsValidIndex(index) && !CanBeCurrent(index))
        index += step;
    if (CanBeCurrent(index))
        OnItemEvent(event, index);
}

void ZyListBox::OnItemEvent(const ZyInputEvent& event, int index)
{
    if (!m_isMultiSelect)
        return SetCurrentIndex(index, ZyNotify::Yes);
    ChangeMultiSelection(event, index);
    OnSelectionChanged.Post({this});
}

void ZyListBox::ChangeMultiSelection(const ZyInputEvent& event, int index)
{
    // A press on the current item keeps the selection, so that all of it can be dragged.
    if (!event.HasControl() && (index != m_current || !IsItemSelected(index)))
        SelectAll(false);
    if (event.HasShift())
    {
        for (int inRange = std::min(index, m_anchor); inRange <= std::max(index, m_anchor); ++inRange)
            SetItemSelected(inRange, true);
        InvalidateItem(std::exchange(m_current, index));
        InvalidateItem(index);
        return;
    }
    SetItemSelected(index, !event.HasControl() || !IsItemSelected(index));
    SetCurrentIndex(index);
    m_anchor = index;
}

// The mouse.

bool ZyListBox::OnPress(const ZyMouseEvent& event)
{
    if (m_items.empty() || !event.IsLeft() || !GetClientRect().Contains(event.position))
        return false;
    const int index = ItemFromPoint(event.position);
    if (GetCheckBoxRect(index).Contains(event.position))
    {
        ToggleCheck(index, ZyNotify::Yes);
        return true;
    }
    m_drag = Drag::Pressed;
    PointAt(event, index);
    return true;
}

bool ZyListBox::OnMouseMove(const ZyMouseEvent& event)
{
    if (m_selectsOnMove && GetClientRect().Contains(event.position))
        PointAt(event, ItemFromPoint(event.position));
    return !m_items.empty();
}

bool ZyListBox::OnDrag(const ZyMouseEvent& event)
{
    if (m_drag == Drag::None || !m_areItemsMovable || m_selectsOnMove)
        return false;
    DragTo(FindDragTarget(event.position));
    return true;
}

/// The item has to lie under the mouse afterwards, or beside a higher one it would jump to and fro.
int ZyListBox::FindDragTarget(ZyPoint point) const
{
    const int target = ItemFromPoint(point), height = GetItemRect(m_current).GetHeight();
    const ZyRect other = ZyIntersect(GetItemRect(target), GetClientRect());
    if (m_rows.HasEqualRows() || other.IsEmpty())
        return target;
    if (target < m_current)
        return target + (point.y >= other.y1 + height);
    return target - (target > m_current && point.y <= other.y2 - height);
}

void ZyListBox::DragTo(int target)
{
    if (!IsValidIndex(target) || target == m_current)
        return;
    if (m_isMultiSelect)
        MoveSelectedItems(target - m_current);
    else
        MoveItem(m_current, target);
    SetCurrentIndex(target);
    m_drag = Drag::Moved;
    OnItemsMoved.Post({this});
}

/// The foremost goes first. At the end of the list they close up, and keep their order.
void ZyListBox::MoveSelectedItems(int distance)
{
    const int direction = distance > 0 ? 1 : -1;
    const int end = distance > 0 ? GetItemCount() - 1 : 0;
    int limit = end;
    for (int index = end; IsValidIndex(index); index -= direction)
        if (IsItemSelected(index))
        {
            const int target = distance > 0 ? std::min(limit, index + distance) : std::max(limit, index + distance);
            MoveItem(index, target);
            limit = target - direction;
        }
}

void ZyListBox::EndDrag()
{
    if (std::exchange(m_drag, Drag::None) == Drag::Moved)
        OnMoveFinished.Post({this});
}

bool ZyListBox::OnRelease(const ZyMouseEvent& event)
{
    if (!event.IsLeft())
        return false;
    EndDrag();
    if (m_items.empty() || !GetClientRect().Contains(event.position))
        return false;
    if (ItemFromPoint(event.position) == m_current)
        OnItemReleased();
    return true;
}

bool ZyListBox::OnWheel(const ZyWheelEvent& event)
{
    if (m_items.empty())
        return false;
    if (!ScrollByWheel(event) && !m_selectsOnMove)
        PointAt(event, m_current - event.GetSteps() * m_rows.GetStepDown());
    return true;
}

ZyStdCursor ZyListBox::GetCursor(ZyPoint point, const ZyCursor*& own) const
{
    const int index = ItemFromPoint(point);
    if (!GetCheckBoxRect(index).Contains(point))
        return ZyItemView::GetCursor(point, own);
    return GetItem(index).isEnabled ? ZyStdCursor::Link : ZyStdCursor::No;
}

// The keys.

bool ZyListBox::OnKeyDown(const ZyKeyEvent& event)
{
    if (m_items.empty())
        return false;
    if (event.key == ZyKeyEnter)
        return PressEnter();
    if (event.key == ZyKeySpace && HasActiveCheckBox(m_current))
        ToggleCheck(m_current, ZyNotify::Yes);
    else if (event.key == 'A' && event.HasControl() && m_isMultiSelect)
        SelectAll(true, ZyNotify::Yes);
    else
        return MoveByKey(event);
    return true;
}

bool ZyListBox::PressEnter()
{
    if (m_isMultiSelect)
        SetItemSelected(m_current, !IsItemSelected(m_current), ZyNotify::Yes);
    else if (HasActiveCheckBox(m_current))
        ToggleCheck(m_current, ZyNotify::Yes);
    else
        return OnEnterPressed.Post({this});
    return true;
}

bool ZyListBox::MoveByKey(const ZyKeyEvent& event)
{
    const int row = m_rows.GetStepDown(), page = m_rows.GetShownCount();
    const auto pointAt = [&](int index, int step) {
        PointAt(event, index, step);
        return true;
    };
    switch (event.key)
    {
    case ZyKeyUp:
        return pointAt(m_current - row, -row);
    case ZyKeyDown:
        return pointAt(m_current + row, row);
    case ZyKeyLeft:
        return pointAt(m_rows.FindItemBeside(m_current, -1), -1);
    case ZyKeyRight:
        return pointAt(m_rows.FindItemBeside(m_current, 1), 1);
    case ZyKeyPageUp:
        return pointAt(m_current - page, -1);
    case ZyKeyPageDown:
        return pointAt(m_current + page, 1);
    case ZyKeyHome:
        return pointAt(0, 1);
    case ZyKeyEnd:
        return pointAt(GetItemCount() - 1, -1);
    default:
        return false;
    }
}
