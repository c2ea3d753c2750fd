// How high the rows of a grid are, how wide its columns, and where that puts the controls.
//
// A row or column is fixed (its ratio is 0), or it shares the free room with the others by its ratio. Heights come
// first, since a plastic control, such as text that wraps, takes its width from its row. Only in a row of nothing but
// plastic controls is it the other way round: they take their heights from their columns, last of all.

#include "gui/base/ZyControl.h"
#include "gui/base/layouts/ZyLayoutGrid.h"

#include <algorithm>
#include <numeric>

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

/// Rows with a ratio share what the others leave of the height.
void ZyLayoutGrid::FillHeight(int height)
{
    int ratios = 0, shownRows = 0, free = height;
    for (const Row& row : m_rows)
    {
        ratios += row.ratio;
        free -= row.ratio == 0 ? row.height : 0;
        shownRows += row.ratio != 0 || row.height > 0;
    }
    free -= std::max(0, shownRows - 1) * GetSpacing();
    for (Row& row : m_rows)
        if (row.ratio != 0)
            row.height = ZyTakeShare(row.ratio, free, ratios);
}

/// The columns for the controls as large as they are now. Those that share the free width only have what they need.
ZyLayoutGrid::Columns ZyLayoutGrid::FitColumns(Needs needs) const
{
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
        if (cell.control.IsPlastic() || ratio == 0)
            column.width = std::max(column.width, getWidth(cell));
        else
            column.ratio = std::max(column.ratio, ratio);
    }
    LetEmptyColumnsGrow(columns, cells);
    for (const Cell& cell : cells)
        if (cell.span > 1 && cell.control.GetPlacement().ratio.x == 0)
            Widen(cell.GetCovered(columns), getWidth(cell));
        else if (needs >= (cell.span > 1 ? Needs::Spanning : Needs::All) && cell.control.IsVisible() &&
                 !cell.row.plastic)
            Widen(cell.GetCovered(columns), cell.control.GetMinimalSize().x + 2 * GetMargin(cell.control, ZyAxis::X));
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

/// Gives the free width to the columns with a ratio, none of which becomes narrower. Where it is scarce, it comes with
/// what they would need.
void ZyLayoutGrid::FillWidth(Columns& columns, int width, const Columns& scarce) const
{
    int free = width - static_cast<int>(m_columns - 1) * GetSpacing(), ratios = 0;
    std::vector<Column*> sharing;
    for (Column& column : columns)
    {
        free -= column.ratio == 0 ? column.width : 0;
        ratios += column.ratio;
        if (column.ratio > 0)
            sharing.push_back(&column);
    }
    const auto compareToShare = [&](int need, const Column& column) {
        return std::int64_t{need} * ratios <=> std::int64_t{column.ratio} * free;
    };
    const auto settle = [&](const auto& isSettled) {
        std::vector<Column*>::iterator settled;
        while ((settled = std::ranges::find_if(sharing, isSettled)) != sharing.end())
        {
            free -= (*settled)->width;
            ratios -= (*settled)->ratio;
            sharing.erase(settled);
        }
    };
    // Who needs more than its share keeps its width, and that is what the others lack.
    settle([&](const Column* column) { return compareToShare(column->width, *column) > 0; });
    // All give way, but nobody takes a share that is of no use to it.
    if (!scarce.empty())
        settle([&](Column* column) {
            const int need = scarce[static_cast<std::size_t>(column - columns.data())].width;
            const bool hasEnough = compareToShare(need, *column) < 0;
            column->width = hasEnough ? need : column->width;
            return hasEnough;
        });
    for (Column* const column : sharing)
        column->width = ZyTakeShare(column->ratio, free, ratios);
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
                row.height =
                    std::max(row.height, control->ComputePlasticSizeWithBorders(ZyAxis::X, columns[index].width));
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

ZyRect ZyLayoutGrid::Arrange(ZyControl&, const ZyRect& area)
{
    MeasureRows([](const ZyControl& control) { return GetCurrentExtent(control, ZyAxis::Y); });
    if (m_verticalFill)
        FillHeight(area.GetHeight());
    Columns columns = FitColumns(Needs::Spanning), scarce;
    if (ComputeWidth(columns) > area.GetWidth())
    {
        columns = FitColumns(Needs::Fixed);
        scarce = FitColumns(Needs::All);
    }
    FillWidth(columns, area.GetWidth(), scarce);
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

void ZyLayoutGrid::ComputeSize(ZyControl&, ZyLayoutSizes& sizes, SizeComputer measure)
{
    if (!std::ranges::any_of(GetControls(), &ZyControl::IsVisible))
        return;
    const int spacing = GetSpacing();
    MeasureRows([measure](const ZyControl& control) { return Measure(control, ZyAxis::Y, measure); });
    Columns columns = MeasureColumns(measure);
    MeasurePlasticRows(columns);
    AlignColumnGroups(columns);

    const int width = ComputeWidth(columns);
    int height = 0;
    for (const Row& row : m_rows)
        height += row.height > 0 ? row.height + spacing : 0;
    height = std::max(height, spacing);

    // The grid is a strip at the top. What the layouts before it need along their sides, it covers with its height.
    sizes.used.y += height;
    sizes.need.y -= height;
    sizes.spareLow = {0, std::max(0, std::min(-sizes.need.y, spacing))};
    sizes.spareHigh.x = 0;
    sizes.need = {std::max(sizes.need.x, width), std::max(0, sizes.need.y)};
}
