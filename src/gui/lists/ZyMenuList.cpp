#include "gui/lists/ZyMenuList.h"

#include "gui/base/ZyStyle.h"
#include "gui/controls/ZyScrollBar.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace
{
int DivideRoundingUp(int dividend, int divisor) { return (dividend + divisor - 1) / divisor; }
} // namespace

ZyMenu::List::List(ZyMenu& menu) : ZyListBox("list"), m_menu(menu)
{
    SetControlType(ZyControlType::Menu);
    SetSelectOnMove(true);
    SetEnabledOnly(true);
    SetMinimalVisibleRows(1);
}

int ZyMenu::List::GetArrowColumnWidth() const
{
    return m_hasSubmenus ? GetStyle().GetStdIcon(ZyStdIcon::Right).GetWidth() + GetStyle().ScaleX(12) : 0;
}

int ZyMenu::List::MeasureItem(int index) const
{
    return m_menu.GetItem(index).isSeparator ? m_rowHeight / 2 : m_rowHeight;
}

/// How many the items fill when none is higher than that.
int ZyMenu::List::CountColumns(int height) const
{
    int columns = 1, used = 0;
    for (int index = 0; index < GetItemCount(); ++index)
    {
        const int row = MeasureItem(index);
        const bool isFull = used > 0 && used + row > height;
        columns += isFull;
        used = row + (isFull ? 0 : used);
    }
    return columns;
}

/// The least at which the items fit into the columns.
int ZyMenu::List::ComputeColumnHeight() const
{
    int height = 0;
    for (int index = 0; index < GetItemCount(); ++index)
        height += MeasureItem(index);
    height = std::max(m_rowHeight, DivideRoundingUp(height, m_fittedColumnCount));
    while (CountColumns(height) > m_fittedColumnCount)
        ++height;
    return height;
}

void ZyMenu::List::FitInto(ZySize screen)
{
    ZySize room = screen - GetStyle().GetBorders(*this);
    const int leastRowHeight = ZyListBox::GetItemHeight();
    m_hasSubmenus = m_hasSeparators = false;
    for (int index = 0; index < GetItemCount(); ++index)
    {
        m_hasSubmenus = m_hasSubmenus || m_menu.GetItem(index).GetSubmenu();
        m_hasSeparators = m_hasSeparators || m_menu.GetItem(index).isSeparator;
    }
    const int besideContent =
        GetArrowColumnWidth() + (HasItemChecks() ? GetCheckBoxColumnWidth() : 0) + 2 * contentInset;
    ZySize largest{1, 1};
    for (int index = 0; index < GetItemCount(); ++index)
        largest = ZyMax(largest, GetItem(index).GetContent().Measure(GetDrawStyle(), room.x - besideContent));
    const int columnWidth = largest.x + besideContent;
    m_rowHeight = std::max(leastRowHeight, largest.y + 2);

    const int wantedColumns = std::max(ZyListBox::ComputeColumnCount(0), CountColumns(room.y));
    const auto fitColumns = [&] {
        m_fittedColumnCount = std::clamp(wantedColumns, 1, std::max(1, room.x / columnWidth));
        return CountColumns(room.y) <= m_fittedColumnCount;
    };
    m_isTooLong = !fitColumns();
    GetScrollBar().Show(m_isTooLong);
    if (m_isTooLong)
    {
        room.x -=
            GetStyle().GetDefaultControlSize(GetScrollBar()).x + GetStyle().GetMetric(ZyStyleMetric::DefLayoutSpace);
        fitColumns();
    }
    m_neededSize = {std::min(room.x, std::max(columnWidth, GetCheckBoxColumnWidth()) * m_fittedColumnCount),
                    std::max(m_isTooLong ? std::max(1, room.y / m_rowHeight) * m_rowHeight : ComputeColumnHeight(),
                             GetMinimalVisibleRows() * leastRowHeight)};
}

void ZyMenu::List::PaintItemContent(ZyDrawer& drawer, const ZyRect& rect, int index)
{
    const ZyMenuItem& item = m_menu.GetItem(index);
    if (!item.isEnabled && !item.GetSubmenu())
        return ZyListBox::PaintItemContent(drawer, rect, index); // A separator runs on below the arrows.
    const int contentEnd = rect.x2 - GetArrowColumnWidth();
    if (item.GetSubmenu())
        ZyContentData(ZyStdIcon::Right).SetBorders({0, 0}).Draw(drawer, {contentEnd + 1, rect.y1, rect.x2, rect.y2});
    ZyListBox::PaintItemContent(drawer, {rect.x1, rect.y1, contentEnd, rect.y2}, index);
}

void ZyMenu::List::OnItemEvent(const ZyInputEvent& event, int index)
{
    ZyListBox::OnItemEvent(event, index);
    m_menu.TakeKeyboard();
    m_menu.OpenCurrentSubmenu();
}

/// The nearest that can be chosen. Of two that are as near, the way back takes the other one.
int ZyMenu::List::FindItemBeside(int direction) const
{
    const ZyRect from = GetItemRect(GetCurrentIndex());
    int nearest = -1;
    std::pair nearestWay(0, 0);
    for (int index = 0; index < GetItemCount(); ++index)
    {
        const ZyRect row = GetItemRect(index);
        if (row.IsEmpty() || !GetItem(index).isEnabled || row.x1 != from.x1 + direction * from.GetWidth())
            continue;
        const int downwards = row.y1 + row.y2 - from.y1 - from.y2;
        if (const std::pair way(std::abs(downwards), downwards * direction); nearest < 0 || way < nearestWay)
        {
            nearest = index;
            nearestWay = way;
        }
    }
    return nearest;
}

bool ZyMenu::List::MoveToColumnBeside(const ZyKeyEvent& event, int direction)
{
    const int index = FindItemBeside(direction);
    if (index >= 0)
        OnItemEvent(event, index);
    return index >= 0;
}

/// The desktop gives the keys to the newest pop-up, which need not be the one that the user is in.
bool ZyMenu::List::OnKeyDown(const ZyKeyEvent& event)
{
    return m_menu.GetTopMenu().GetMenuWithKeyboard().HandleKey(event);
}

ZyStdCursor ZyMenu::List::GetCursor(ZyPoint, const ZyCursor*&) const
{
    return GetItemCount() > 0 ? ZyStdCursor::Link : ZyStdCursor::No;
}
