// How high the rows of a grid are, how wide its columns, and where that puts the controls.
//
// A row or column is fixed (its ratio is 0), or it shares the free room with the others by its ratio. Heights come
// first, since a plastic control, such as text that wraps, takes its width from its row. Only in a row of nothing but
// plastic controls is it the other way round: they take their heights from their columns, last of all.

#include "gui/base/ZyControl.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/layouts/ZyShareRoom.h"
#include "gui/base/windows/ZyWindow.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace
{
int GetCurrentExtent(const ZyControl& control, ZyAxis axis)
{
    return ZyAt(control.GetCurrentSize(), axis) + 2 * ZyLayout::GetMargin(control, axis);
}

/// A control that spans several rows takes what those come to.
bool CountsForRowHeight(const ZyControl* control)
{
    return control && control->IsVisible() && control->GetPlacement().rows <= 1;
}
} // namespace

/// The cells that hold a control, column by column.
std::vector<ZyLayoutGrid::Cell> ZyLayoutGrid::GetCells() const
{
    std::vector<Cell> cells;
    for (std::size_t column = 0; column < m_columns; ++column)
        for (const Row& row : m_rows)
            if (const ZyControl* control = row.cells[column])
                cells.push_back({*control, row, column, GetColumnSpan(*control, column)});
    return cells;
}

int ZyLayoutGrid::GetColumnSpan(const ZyControl& control, std::size_t column) const
{
    return std::clamp(control.GetPlacement().columns, 1, static_cast<int>(m_columns - column));
}

/// Each row takes the greatest height and the greatest ratio of its controls.
void ZyLayoutGrid::MeasureRows(const std::function<int(const ZyControl&)>& getHeight)
{
    for (Row& row : m_rows)
    {
        row.height = row.ratio = 0;
        row.plastic = true;
        for (const ZyControl* control : row.cells)
        {
            if (!CountsForRowHeight(control))
                continue;
            row.height = std::max(row.height, getHeight(*control));
            if (!control->IsCollapsed())
                row.ratio = std::max(row.ratio, control->GetPlacement().ratio.y);
            row.plastic &= control->IsPlastic();
        }
    }
}

/// Rows with a ratio share what the others leave of the height, like the controls of a column.
void ZyLayoutGrid::FillHeight(int height)
{
    int shownRows = 0, free = height;
    std::vector<ZyShare> shares;
    for (const Row& row : m_rows)
    {
        ZyShare& share = shares.emplace_back(ZyShare{.ratio = row.ratio});
        for (const ZyControl* control : row.cells)
            if (row.ratio != 0 && CountsForRowHeight(control))
                share.least = std::max(share.least, Measure(*control, ZyAxis::Y, SizeComputer::Minimal));
        free -= row.ratio == 0 ? row.height : 0;
        shownRows += row.ratio != 0 || row.height > 0;
    }
    ZyShareScarceRoom(shares, std::max(0, free - std::max(0, shownRows - 1) * GetSpacing()));
    for (std::size_t row = 0; row < m_rows.size(); ++row)
        if (m_rows[row].ratio != 0)
            m_rows[row].height = shares[row].length;
}

/// The columns for the controls as large as they are now. Those that share the free width only have what they need.
ZyLayoutGrid::Columns ZyLayoutGrid::FitColumns(Needs needs) const
{
    const auto takesRoom = [needs](const Cell& cell) { return needs == Needs::All || cell.control.IsVisible(); };
    const auto getWidth = [](const Cell& cell) {
        return cell.control.IsPlastic() ? cell.control.ComputePlasticSizeWithBorders(ZyAxis::Y, cell.row.height)
                                        : GetCurrentExtent(cell.control, ZyAxis::X);
    };
    const std::vector<Cell> cells = GetCells();
    Columns columns(m_columns);
    for (const Cell& cell : cells)
    {
        if (cell.row.plastic || cell.span > 1)
            continue;
        Column& column = columns[cell.column];
        const int ratio = cell.control.GetPlacement().ratio.x;
        if (!takesRoom(cell)) // At most it gets what the others leave.
            column.ratio = std::max(column.ratio, needs == Needs::Shown ? ZyPlacement().ratio.x : 0);
        else if (cell.control.IsPlastic() || ratio == 0)
            column.width = std::max(column.width, getWidth(cell));
        else
            column.ratio = std::max(column.ratio, ratio);
    }
    LetEmptyColumnsGrow(columns, cells);
    const auto getNeed = [needs](const ZyControl& control) {
        const int width = needs >= Needs::Shown ? control.GetMinimalSize().x : control.GetReadableWidth();
        return width + 2 * GetMargin(control, ZyAxis::X);
    };
    for (const Cell& cell : cells)
        if (cell.control.GetPlacement().ratio.x == 0)
        {
            if (cell.span > 1 && takesRoom(cell))
                Widen(cell.GetCovered(columns), getWidth(cell));
        }
        else if (needs != Needs::Fixed && cell.control.IsVisible() && !cell.row.plastic)
            Widen(cell.GetCovered(columns), getNeed(cell.control));
    AlignColumnGroups(columns);
    return columns;
}

/// A column that no control gave a width or a ratio still shares the free width when a wider control starts in it, or
/// when it follows a column with a width.
void ZyLayoutGrid::LetEmptyColumnsGrow(Columns& columns, const std::vector<Cell>& cells)
{
    for (std::size_t index = 0; index < columns.size(); ++index)
    {
        if (columns[index] != Column{})
            continue;
        const bool startsSpan = std::ranges::any_of(
            cells, [index](const Cell& cell) { return cell.column == index && cell.span > 1 && !cell.row.plastic; });
        const bool followsWidth = index > 0 && columns[index - 1].width > 0;
        if (startsSpan || followsWidth)
            columns[index].ratio = ZyPlacement().ratio.x;
    }
}

/// Makes room for a control in the columns that it spans: in those with a ratio if there are any, else in all.
void ZyLayoutGrid::Widen(std::span<Column> columns, int need)
{
    int leadingWidth = 0; // Up to and with the first column that has a ratio.
    int fixedWidth = 0, ratios = 0;
    for (const Column& column : columns)
    {
        leadingWidth += ratios == 0 ? column.width : 0;
        ratios += column.ratio;
        fixedWidth += column.ratio == 0 ? column.width : 0;
    }
    if (leadingWidth >= need)
        return;
    if (ratios == 0)
        return WidenEvenly(columns, need - fixedWidth);
    for (Column& column : columns)
        column.width =
            std::max(column.width, static_cast<int>(std::int64_t{column.ratio} * (need - fixedWidth) / ratios));
}

/// What doesn't divide evenly goes to the first column.
void ZyLayoutGrid::WidenEvenly(std::span<Column> columns, int lack)
{
    const int count = static_cast<int>(columns.size());
    for (Column& column : columns)
        column.width += lack / count;
    columns.front().width += lack % count;
}

/// For tables that repeat side by side, such as label and knob twice in a row: where one of the columns that belong
/// together is fixed, those with a ratio become fixed too, as wide as the widest.
void ZyLayoutGrid::AlignColumnGroups(Columns& columns) const
{
    const auto period = static_cast<std::size_t>(std::max(m_columnSpanCount, 0));
    if (period == 0 || period >= m_columns)
        return;
    for (std::size_t first = 0; first < period; ++first)
    {
        int width = 0;
        bool hasRatio = false, isFixed = false;
        for (std::size_t index = first; index < m_columns; index += period)
        {
            width = std::max(width, columns[index].width);
            (columns[index].ratio != 0 ? hasRatio : isFixed) = true;
        }
        if (!hasRatio || !isFixed)
            continue;
        for (std::size_t index = first; index < m_columns; index += period)
            if (columns[index].ratio != 0)
                columns[index] = {width, 0};
    }
}

int ZyLayoutGrid::ComputeWidth(const Columns& columns) const
{
    return std::accumulate(columns.begin(), columns.end(), static_cast<int>(m_columns - 1) * GetSpacing(),
                           [](int sum, const Column& column) { return sum + column.width; });
}

/// The columns with a ratio share the free width. Where there is no room for all, what must be read comes first, and
/// hidden controls get what the others leave.
ZyLayoutGrid::Columns ZyLayoutGrid::ShareWidth(int width) const
{
    Columns wanted = FitColumns(Needs::All);
    const bool isScarce = ComputeWidth(wanted) > width;
    Columns columns = isScarce ? FitColumns(Needs::Shown) : wanted;
    if (ComputeWidth(columns) > width)
        wanted = std::exchange(columns, FitColumns(Needs::Readable));
    if (ComputeWidth(columns) > width)
        columns = FitColumns(Needs::Fixed);

    int free = width - static_cast<int>(m_columns - 1) * GetSpacing();
    std::vector<ZyShare> shares;
    for (std::size_t index = 0; index < m_columns; ++index)
    {
        const auto& [least, ratio] = columns[index];
        free -= ratio == 0 ? least : 0;
        shares.push_back({.ratio = ratio, .least = least});
        if (isScarce)
            shares.back().enough = std::max(least, wanted[index].width);
    }
    ZyShareRoom(shares, free);
    for (std::size_t index = 0; index < m_columns; ++index)
        if (columns[index].ratio > 0)
            columns[index].width = shares[index].length;
    return columns;
}

/// Fills the rows anew. True when the width has room for what must be read.
bool ZyLayoutGrid::TryColumns(std::size_t columns, int width)
{
    Refill(columns);
    return ComputeWidth(FitColumns(Needs::Readable)) <= width;
}

/// True when the rows are others than before.
bool ZyLayoutGrid::BreakRows(int width)
{
    if (m_rowBreak == 0 || m_rows.empty())
        return false;
    const std::size_t before = m_columns;
    std::size_t columns = m_wholeColumns;
    while (!TryColumns(columns, width) && columns > m_rowBreak)
        columns -= m_rowBreak;
    if (columns < m_wholeColumns)
    {
        // As many rows can be of about the same length.
        const std::size_t cells = m_row * m_columns + m_column, even = (cells + m_rows.size() - 1) / m_rows.size();
        if (!TryColumns((even + m_rowBreak - 1) / m_rowBreak * m_rowBreak, width))
            Refill(columns);
    }
    return m_columns != before;
}

void ZyLayoutGrid::MeasurePlasticRows(const Columns& columns)
{
    for (Row& row : m_rows)
    {
        if (!row.plastic)
            continue;
        row.height = 0;
        for (std::size_t index = 0; index < m_columns; ++index)
            if (const ZyControl* control = row.cells[index]; CountsForRowHeight(control) && control->IsPlastic())
                row.height = std::max(row.height, MeasurePlastic(*control, ZyAxis::X, columns[index].width));
    }
}

void ZyLayoutGrid::PlaceRow(std::size_t row, ZyPoint start, const Columns& columns) const
{
    const int spacing = GetSpacing();
    for (std::size_t column = 0; column < m_columns; ++column)
    {
        if (ZyControl* control = m_rows[row].cells[column])
        {
            const int span = GetColumnSpan(*control, column);
            const int rows = std::clamp(control->GetPlacement().rows, 1, static_cast<int>(m_rows.size() - row));
            const int width = std::accumulate(&columns[column], &columns[column] + span, (span - 1) * spacing,
                                              [](int sum, const Column& part) { return sum + part.width; });
            const int height = std::accumulate(&m_rows[row], &m_rows[row] + rows, (rows - 1) * spacing,
                                               [](int sum, const Row& part) { return sum + part.height; });
            PlaceInCell(*control, ZyRect::FromSize(start.x, start.y, width, height));
        }
        start.x += columns[column].width + spacing;
    }
}

ZyRect ZyLayoutGrid::Arrange(ZyControl& owner, const ZyRect& area)
{
    if (BreakRows(area.GetWidth()) && owner.GetWindow())
        owner.GetWindow()->MeasureAfterPlacing();
    MeasureRows([](const ZyControl& control) { return GetCurrentExtent(control, ZyAxis::Y); });
    if (m_verticalFill)
        FillHeight(area.GetHeight());
    const Columns columns = ShareWidth(area.GetWidth());
    MeasurePlasticRows(columns);

    ZyRect rest = area;
    for (std::size_t row = 0; row < m_rows.size(); ++row)
        if (m_rows[row].height > 0)
        {
            PlaceRow(row, {rest.x1, rest.y1}, columns);
            rest.y1 += m_rows[row].height + GetSpacing();
        }
    return rest;
}

/// The columns as wide as their controls need them.
ZyLayoutGrid::Columns ZyLayoutGrid::MeasureColumns(SizeComputer measure) const
{
    const std::vector<Cell> cells = GetCells();
    Columns columns(m_columns);
    for (const auto& [control, row, index, span] : cells)
    {
        if (!control.IsVisible() || row.plastic || span > 1)
            continue;
        const int width = control.IsPlastic() ? control.ComputePlasticSizeWithBorders(ZyAxis::Y, row.height)
                                              : Measure(control, ZyAxis::X, measure);
        columns[index].width = std::max(columns[index].width, width);
        columns[index].ratio = std::max(columns[index].ratio, control.GetPlacement().ratio.x);
    }
    for (const Cell& cell : cells)
        if (cell.span > 1 && cell.control.IsVisible())
            Widen(cell.GetCovered(columns), Measure(cell.control, ZyAxis::X, measure));
    KeepRatios(columns);
    return columns;
}

/// Widens the columns with a ratio until their widths stand in those ratios.
void ZyLayoutGrid::KeepRatios(Columns& columns)
{
    long long ratios = 0, sharedWidth = 0;
    for (const Column& column : columns)
        ratios += column.ratio;
    for (const Column& column : columns)
        if (column.ratio > 0)
            sharedWidth = std::max(sharedWidth, column.width * ratios / column.ratio);
    for (Column& column : columns)
        if (column.ratio > 0)
            column.width = static_cast<int>(column.ratio * sharedWidth / ratios);
}

ZySize ZyLayoutGrid::MeasureTable(SizeComputer measure)
{
    MeasureRows([measure](const ZyControl& control) { return Measure(control, ZyAxis::Y, measure); });
    Columns columns = MeasureColumns(measure);
    MeasurePlasticRows(columns);
    AlignColumnGroups(columns);
    ZySize size{ComputeWidth(columns), 0};
    for (const Row& row : m_rows)
        size.y += row.height > 0 ? row.height + GetSpacing() : 0;
    return size;
}

void ZyLayoutGrid::ComputeSize(ZyControl&, ZyLayoutSizes& sizes, SizeComputer measure)
{
    if (!std::ranges::any_of(GetControls(), &ZyControl::IsVisible))
        return;
    ZySize size = MeasureTable(measure);
    if (const std::size_t shownColumns = m_columns; shownColumns != m_wholeColumns)
    {
        // Rows that had to be broken still ask for the width at which they would be whole.
        Refill(m_wholeColumns);
        size.x = MeasureTable(measure).x;
        Refill(shownColumns);
    }
    const int spacing = GetSpacing(), height = std::max(size.y, spacing);

    // The grid is a strip at the top. What the layouts before it need along their sides, it covers with its height.
    sizes.spareLow = {0, sizes.AddStrip(ZyAxis::Y, height, spacing)};
    sizes.spareHigh.x = 0;
    sizes.need.x = std::max(sizes.need.x, size.x);
}
