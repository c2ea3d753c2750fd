#include "gui/lists/ZyMenuList.h"

#include "gui/base/ZyStyle.h"
#include "gui/controls/ZyScrollBar.h"

#include <algorithm>

static int DivideRoundingUp(int dividend, int divisor) { return (dividend + divisor - 1) / divisor; }

ZyMenu::List::List(ZyMenu& menu) : ZyListBox("list"), m_menu(menu)
{
    SetControlType(ZyControlType::Menu);
    SetSelectOnMove(true);
    SetEnabledOnly(true);
    SetMinimalVisibleRows(1);
}

int ZyMenu::List::GetArrowColumnWidth() const
{
    constexpr int arrowGap = 12;
    return m_hasSubmenus ? GetStyle().GetStdIcon(ZyStdIcon::Right).GetWidth() + arrowGap : 0;
}

void ZyMenu::List::FitInto(ZySize screen)
{
    const ZySize room = screen - GetStyle().GetBorders(*this);
    const int count = GetItemCount(), leastRowHeight = ZyListBox::GetItemHeight();
    m_hasSubmenus = false;
    for (int index = 0; index < count; ++index)
        m_hasSubmenus = m_hasSubmenus || m_menu.GetItem(index).GetSubmenu();

    const int besideContent =
        GetArrowColumnWidth() + (HasItemChecks() ? GetCheckBoxColumnWidth() : 0) + 2 * contentInset;
    ZySize largest{1, 1};
    for (int index = 0; index < count; ++index)
        largest = Max(largest, GetItem(index).GetContent().Measure(GetDrawStyle(), room.x - besideContent));
    const int columnWidth = largest.x + besideContent;
    m_rowHeight = std::max(leastRowHeight, largest.y + 2);

    const int rowsOnScreen = std::max(1, room.y / m_rowHeight);
    const int wantedColumns = std::max(ZyListBox::ComputeColumnCount(0), DivideRoundingUp(count, rowsOnScreen));
    m_fittedColumnCount = std::max(1, std::min(wantedColumns, room.x / columnWidth));
    const int rows = DivideRoundingUp(count, m_fittedColumnCount);
    m_isTooLong = rows > rowsOnScreen;
    GetScrollBar().Show(m_isTooLong);
    m_neededSize = {std::min(room.x, std::max(columnWidth, GetCheckBoxColumnWidth()) * m_fittedColumnCount),
                    std::max(std::min(rows, rowsOnScreen) * m_rowHeight, GetMinimalVisibleRows() * leastRowHeight)};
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

/// The desktop gives the keys to the newest pop-up, which need not be the one that the user is in.
bool ZyMenu::List::OnKeyDown(const ZyKeyEvent& event)
{
    return m_menu.GetTopMenu().GetMenuWithKeyboard().HandleKey(event);
}

bool ZyMenu::List::OnKeyUp(const ZyKeyEvent& event)
{
    return event.key == ZyKeyEnter || event.key == ZyKeySpace || ZyListBox::OnKeyUp(event);
}

ZyStdCursor ZyMenu::List::GetCursor(ZyPoint, const ZyCursor*&) const
{
    return GetItemCount() > 0 ? ZyStdCursor::Link : ZyStdCursor::No;
}
