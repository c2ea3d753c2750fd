#pragma once

#include "gui/base/layouts/ZyLayout.h"

#include <algorithm>
#include <functional>
#include <span>

/// A table at the top of the area. Columns are as wide as their widest control, or share the free width by ratio.
///
/// A cursor walks the cells row by row, and each control that is added takes the cell under it.
class ZyLayoutGrid final : public ZyLayout
{
public:
    explicit ZyLayoutGrid(int columns, int rows = 0);

    void AddControl(ZyControl& control) override;
    void Detach(ZyControl& control) override;
    ZyRect Arrange(ZyControl& owner, const ZyRect& area) override;
    void ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer measure) override;
    ZyVector2DT<bool> GetAdaptSize() const override;

    // Both let go of the controls in columns or rows that vanish.
    void SetColumnCount(int count);
    void SetRowCount(int count);
    int GetRowCount() const { return static_cast<int>(m_rows.size()); }
    void AppendRow();              ///< The next control comes first in a new row.
    void SkipCells(int count = 1); ///< Leaves cells empty.

    /// Rows share the area's height by the ratios of their controls.
    void SetVerticalFill(bool fill) { m_verticalFill = fill; }
    /// Columns that are this far apart get one width where one of them is fixed. 0 leaves all as they are.
    void SetColumnSpanCount(int count) { m_columnSpanCount = count; }
    /// Where a row is too narrow for what must be read in it, it goes on below, broken behind a multiple of that many
    /// columns. No control may lie across such a place, nor span rows. 0 keeps all rows whole.
    void SetRowBreak(int columns) { m_rowBreak = static_cast<std::size_t>(std::max(columns, 0)); }

private:
    struct Row
    {
        std::vector<ZyControl*> cells;
        int height = 0;
        int ratio = 0;
        bool plastic = false; ///< The heights of its controls follow from the widths of the columns.
    };

    struct Column
    {
        int width = 0;
        int ratio = 0;

        friend bool operator==(const Column&, const Column&) = default;
    };

    using Columns = std::vector<Column>;

    /// A control with its place in the grid.
    struct Cell
    {
        const ZyControl& control;
        const Row& row;
        std::size_t column;
        int span; ///< The columns that it covers.

        std::span<Column> GetCovered(Columns& all) const
        {
            return std::span(all).subspan(column, static_cast<std::size_t>(span));
        }
    };

    std::vector<Cell> GetCells() const;
    int GetColumnSpan(const ZyControl& control, std::size_t column) const;

    void MeasureRows(const std::function<int(const ZyControl&)>& getHeight);
    void FillHeight(int height);
    void MeasurePlasticRows(const Columns& columns);
    /// What makes a column wider: only what never gets narrower, also what must be read, all that shows, or hidden
    /// controls too.
    enum class Needs
    {
        Fixed,
        Readable,
        Shown,
        All
    };
    Columns FitColumns(Needs needs) const;
    static void LetEmptyColumnsGrow(Columns& columns, const std::vector<Cell>& cells);
    Columns MeasureColumns(SizeComputer measure) const;
    static void KeepRatios(Columns& columns);
    static void Widen(std::span<Column> columns, int need);
    static void WidenEvenly(std::span<Column> columns, int lack);
    void AlignColumnGroups(Columns& columns) const;
    int ComputeWidth(const Columns& columns) const;
    Columns ShareWidth(int width) const;
    ZySize MeasureTable(SizeComputer measure);
    void PlaceRow(std::size_t row, ZyPoint start, const Columns& columns) const;

    bool BreakRows(int width);
    bool TryColumns(std::size_t columns, int width);
    void Refill(std::size_t columns);

    std::vector<Row> m_rows;
    std::size_t m_columns;
    std::size_t m_wholeColumns; ///< Of a row that is not broken.
    std::size_t m_rowBreak = 0;
    std::size_t m_row = 0, m_column = 0;
    int m_columnSpanCount = 0;
    bool m_verticalFill = false;
};
