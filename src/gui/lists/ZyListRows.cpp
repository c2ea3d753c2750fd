#include "gui/lists/ZyListRows.h"

#include <algorithm>

void ZyListRows::Arrange(Grid grid, int first)
{
    m_grid = std::move(grid);
    ScrollTo(first);
}

void ZyListRows::ScrollTo(int first)
{
    m_rects.clear();
    m_first = std::clamp(first, 0, std::max(0, m_grid.itemCount - 1));
    m_shownCount = m_pageCount = 0;
    if (m_grid.itemCount == 0 || m_grid.area.IsEmpty())
        return;
    HasEqualRows() ? ArrangeEqualRows(m_first) : ArrangeOwnHeights(m_first);
}

int ZyListRows::GetPlaceCount() const
{
    const int step = GetStepDown();
    return (m_grid.itemCount + step - 1) / step * step;
}

void ZyListRows::ArrangeEqualRows(int first)
{
    const int columns = m_grid.columnCount, height = m_grid.area.GetHeight();
    m_pageCount = height / m_grid.rowHeight * columns;
    m_shownCount = m_pageCount + (height % m_grid.rowHeight != 0 ? columns : 0);
    m_first = std::min(first / columns * columns, std::max(0, GetPlaceCount() - m_pageCount));
}

void ZyListRows::ArrangeOwnHeights(int first)
{
    if (Flow(first))
    {
        while (first > 0 && Flow(first - 1))
            --first;
        Flow(first);
    }
    m_first = first;
    m_shownCount = static_cast<int>(m_rects.size());
    const bool isLastCutOff = m_rects.back().y2 > m_grid.area.y2;
    m_pageCount = std::max(1, m_shownCount - (isLastCutOff ? 1 : 0));
}

/// Fills the columns from an item on. True when all items up to the last are seen whole.
bool ZyListRows::Flow(int first)
{
    const ZyRect& area = m_grid.area;
    m_rects.clear();
    int column = 0, y = area.y1;
    for (int index = first; index < m_grid.itemCount; ++index)
    {
        const int height = m_grid.measure(index);
        if (y + height - 1 > area.y2 && y > area.y1 && column + 1 < m_grid.columnCount)
        {
            ++column;
            y = area.y1;
        }
        if (y > area.y2)
            return false;
        m_rects.push_back(ZyRect::FromSize(area.x1 + column * m_grid.columnWidth, y, m_grid.columnWidth, height));
        y += height;
    }
    return y - 1 <= area.y2;
}

void ZyListRows::BringIntoView(int index)
{
    index = std::clamp(index, 0, std::max(0, m_grid.itemCount - 1));
    if (m_pageCount == 0 || index < m_first)
        return ScrollTo(index);
    // Items of their own height make another page wherever the view stops.
    for (int first = index - m_pageCount + 1; index >= m_first + m_pageCount && first <= index; ++first)
        ScrollTo(first);
}

ZyRect ZyListRows::GetRect(int index) const
{
    const int place = index - m_first;
    if (place < 0 || place >= m_shownCount || index >= m_grid.itemCount)
        return {};
    if (!HasEqualRows())
        return m_rects[static_cast<std::size_t>(place)];
    return ZyRect::FromSize(m_grid.area.x1 + place % m_grid.columnCount * m_grid.columnWidth,
                            m_grid.area.y1 + place / m_grid.columnCount * m_grid.rowHeight, m_grid.columnWidth,
                            m_grid.rowHeight);
}

int ZyListRows::FindItem(ZyPoint point) const
{
    if (m_grid.itemCount == 0)
        return -1;
    const int column = std::clamp((point.x - m_grid.area.x1) / m_grid.columnWidth, 0, m_grid.columnCount - 1);
    const int index = HasEqualRows()
                          ? m_first + (point.y - m_grid.area.y1) / m_grid.rowHeight * m_grid.columnCount + column
                          : FindItemOfOwnHeight(column, point.y);
    return std::clamp(index, 0, m_grid.itemCount - 1);
}

int ZyListRows::FindItemOfOwnHeight(int column, int y) const
{
    const ZyRect& area = m_grid.area;
    if (m_rects.empty())
        return m_first;
    if (y < area.y1)
        return m_first + (y - area.y1) / m_rects.front().GetHeight();
    if (y > area.y2)
        return m_first + m_shownCount + (y - area.y2) / m_rects.front().GetHeight();
    const int x = area.x1 + column * m_grid.columnWidth;
    const auto isReached = [=](const ZyRect& rect) { return rect.x1 > x || (rect.x1 == x && rect.y2 >= y); };
    return m_first + static_cast<int>(std::ranges::find_if(m_rects, isReached) - m_rects.begin());
}

int ZyListRows::FindItemBeside(int index, int direction) const
{
    if (m_grid.columnCount == 1)
        return -1;
    if (HasEqualRows())
        return index + direction;
    const ZyRect rect = GetRect(index);
    const int x = (rect.x1 + rect.x2) / 2 + direction * m_grid.columnWidth;
    if (!rect.IsEmpty() && x >= m_grid.area.x1 && x <= m_grid.area.x2)
        return FindItem({x, rect.y1});
    return direction < 0 ? m_first : m_first + m_shownCount - 1;
}
