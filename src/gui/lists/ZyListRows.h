#pragma once

#include "core/ZyRect.h"

#include <functional>
#include <vector>

/// Where the items of a list lie that are in view. It never looks at the others, so its cost is that of one page.
///
/// Items of equal height fill row after row. Items of their own height fill column after column.
class ZyListRows
{
public:
    struct Grid
    {
        ZyRect area;
        int itemCount = 0;
        int columnCount = 1; ///< At least 1, like the width.
        int columnWidth = 1;
        int rowHeight = 1;                     ///< 0 when each item has its own.
        std::function<int(int index)> measure; ///< An item's own height, at least 1.
    };

    /// Lays the items out from the given one on, or from an earlier one where the end of the view would stay empty.
    void Arrange(Grid grid, int first);
    void ScrollTo(int first);
    /// Scrolls until the item is seen whole. Without room for a single row it becomes the first.
    void BringIntoView(int index);

    int GetFirst() const { return m_first; }
    /// How many items have a place in the view, those that are cut off included.
    int GetShownCount() const { return m_shownCount; }
    /// How many are seen whole. With equal heights both count the places, whether or not an item fills them.
    int GetPageCount() const { return m_pageCount; }
    /// What lies between an item and the one below it.
    int GetStepDown() const { return HasEqualRows() ? m_grid.columnCount : 1; }
    /// The items, and the empty places behind them in their last row.
    int GetPlaceCount() const;
    bool HasEqualRows() const { return m_grid.rowHeight > 0; }
    int GetColumnCount() const { return m_grid.columnCount; }
    int GetColumnWidth() const { return m_grid.columnWidth; }

    ZyRect GetRect(int index) const; ///< Empty for an item that is not in view.
    /// The nearest item; beyond the area's top and bottom the rows go on. -1 without items.
    int FindItem(ZyPoint point) const;
    /// Where the keys lead from an item: -1 to the left, 1 to the right. It may be no item.
    int FindItemBeside(int index, int direction) const;

private:
    void ArrangeEqualRows(int first);
    void ArrangeOwnHeights(int first);
    bool Flow(int first);
    int FindItemOfOwnHeight(int column, int y) const;

    Grid m_grid;
    int m_first = 0, m_shownCount = 0, m_pageCount = 0;
    std::vector<ZyRect> m_rects; ///< Of items with their own heights, from the first one on.
};
