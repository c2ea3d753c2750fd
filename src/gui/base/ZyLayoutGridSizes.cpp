// How high the rows of a grid are, how wide its columns, and where that puts the controls.

#include "gui/base/ZyControl.h"
#include "gui/base/ZyLayoutGrid.h"

#include <algorithm>
#include <numeric>

namespace
{
int GetCurrentExtent(const ZyControl& control, ZyAxis axis)
{
    return At(control.GetCurrentSize(), axis) + 2 * At(control.GetPlacement().border, axis);
}

bool IsSingleRow(const ZyControl* control)
{
    return control && control->IsVisible() && control->GetPlacement().rows <= 1;
}
} // namespace

/// Goes through the cells that hold a control, column by column.
template <typename Function>
void ZyLayoutGrid::ForEachCell(Function&& function) const
{
    for (std::size_t column = 0; column < m_columns; ++column)
        for (const Row& row : m_rows)
            if (const ZyControl* control = row.cells[column])
                function(*control, row, column);
}

int ZyLayoutGrid::GetColumnSpan(const ZyControl& control, std::size_t column) const
{
    return std::clamp(control.GetPlacement().columns, 1, static_cast<int>(m_columns - column));
}

void ZyLayoutGrid::MeasureRows(const std::function<int(const ZyControl&)>& getHeight)
{
    for (Row& row : m_rows)
    {
        row.height = row.ratio = 0;
        row.plastic = true;
        for (const ZyControl* control : row.cells)
        {
            if (!IsSingleRow(control))
                continue;
            row.height = std::max(row.height, getHeight(*control));
            row.ratio = std::max(row.ratio, control->GetPlacement().ratio.y);
            row.plastic &= control->IsPlastic();
        }
    }
}

/// Rows with a ratio share what the others leave of the height.
void ZyLayoutGrid::FillHeight(int height)
{
    int ratios = 0, count = 0, free = height;
    for (const Row& row : m_rows)
    {
        ratios += row.ratio;
        free -= row.ratio == 0 ? row.height : 0;
        count += row.ratio != 0 || row.height > 0;
    }
    free -= std::max(0, count - 1) * GetSpacing();
    for (Row& row : m_rows)
        if (row.ratio != 0)
            row.height = TakeShare(row.ratio, free, ratios);
}

/// Columns that share the free width have a ratio and no width yet.
ZyLayoutGrid::Columns ZyLayoutGrid::FitColumns() const
{
    const auto getWidth = [](const ZyControl& control, const Row& row) {
        return control.IsPlastic() ? control.ComputePlasticSizeWithBorders(ZyAxis::Y, row.height)
                                   : GetCurrentExtent(control, ZyAxis::X);
    };
    Columns columns(m_columns);
    std::vector<bool> isSpanned(m_columns);
    ForEachCell([&](const ZyControl& control, const Row& row, std::size_t index) {
        Column& column = columns[index];
        const int ratio = control.GetPlacement().ratio.x;
        if (row.plastic)
            return;
        if (GetColumnSpan(control, index) > 1)
            isSpanned[index] = true;
        else if (control.IsPlastic() || ratio == 0)
            column.width = std::max(column.width, getWidth(control, row));
        else
            column.ratio = std::max(column.ratio, ratio);
    });
    for (std::size_t index = 0; index < m_columns; ++index)
        if (columns[index] == Column{} && (isSpanned[index] || (index > 0 && columns[index - 1].width > 0)))
            columns[index].ratio = 100;
    ForEachCell([&](const ZyControl& control, const Row& row, std::size_t index) {
        if (const int span = GetColumnSpan(control, index); span > 1 && control.GetPlacement().ratio.x == 0)
            Widen(std::span(columns).subspan(index, static_cast<std::size_t>(span)), getWidth(control, row));
    });
    AlignColumnGroups(columns);
    return columns;
}

/// Widens the columns of one control: the first one most, or the ones that share the free width by their ratios.
void ZyLayoutGrid::Widen(std::span<Column> columns, int need)
{
    int width = 0, fixed = 0, ratios = 0;
    for (const Column& column : columns)
    {
        width += ratios == 0 ? column.width : 0;
        ratios += column.ratio;
        fixed += column.ratio == 0 ? column.width : 0;
    }
    if (width >= need)
        return;
    if (ratios != 0)
    {
        for (Column& column : columns)
            column.width = std::max(column.width, column.ratio * (need - fixed) / ratios);
        return;
    }
    const int others = static_cast<int>(columns.size()) - 1;
    const int part = (need - width) / (others + 1);
    columns[0].width += need - width - others * part;
    for (Column& column : columns.subspan(1))
        column.width += part;
}

void ZyLayoutGrid::AlignColumnGroups(Columns& columns) const
{
    const auto period = static_cast<std::size_t>(std::max(m_columnSpanCount, 0));
    if (period == 0 || period >= m_columns)
        return;
    for (std::size_t first = 0; first < period; ++first)
    {
        int width = 0;
        bool isWeighted = false, isFixed = false;
        for (std::size_t index = first; index < m_columns; index += period)
        {
            width = std::max(width, columns[index].width);
            (columns[index].ratio != 0 ? isWeighted : isFixed) = true;
        }
        if (!isWeighted || !isFixed)
            continue;
        for (std::size_t index = first; index < m_columns; index += period)
            if (columns[index].ratio != 0)
                columns[index] = {width, 0};
    }
}

/// Gives the free width to the columns with a ratio, none of which becomes narrower.
void ZyLayoutGrid::FillWidth(Columns& columns, int width) const
{
    int free = width - static_cast<int>(m_columns - 1) * GetSpacing(), ratios = 0;
    for (const Column& column : columns)
    {
        free -= column.ratio == 0 ? column.width : 0;
        ratios += column.ratio;
    }
    for (Column& column : columns)
    {
        if (column.ratio <= 0)
            continue;
        int left = free;
        column.width = std::max(column.width, TakeShare(column.ratio, left, ratios));
        free -= column.width;
    }
}

void ZyLayoutGrid::MeasurePlasticRows(const Columns& columns)
{
    for (Row& row : m_rows)
    {
        if (!row.plastic)
            continue;
        row.height = 0;
        for (std::size_t index = 0; index < m_columns; ++index)
            if (const ZyControl* control = row.cells[index]; IsSingleRow(control) && control->IsPlastic())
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
    Columns columns = FitColumns();
    FillWidth(columns, area.GetWidth());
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

/// All columns with a ratio grow when one of them needs more.
ZyLayoutGrid::Columns ZyLayoutGrid::MeasureColumns(SizeComputer measure) const
{
    Columns columns(m_columns);
    ForEachCell([&](const ZyControl& control, const Row& row, std::size_t index) {
        if (!control.IsVisible() || row.plastic || GetColumnSpan(control, index) > 1)
            return;
        const int width = control.IsPlastic() ? control.ComputePlasticSizeWithBorders(ZyAxis::Y, row.height)
                                              : Measure(control, ZyAxis::X, measure);
        columns[index] = {std::max(columns[index].width, width),
                          std::max(columns[index].ratio, control.GetPlacement().ratio.x)};
    });
    ForEachCell([&](const ZyControl& control, const Row&, std::size_t index) {
        if (const int span = GetColumnSpan(control, index); span > 1 && control.IsVisible())
            Widen(std::span(columns).subspan(index, static_cast<std::size_t>(span)),
                  Measure(control, ZyAxis::X, measure));
    });

    long long ratios = 0, shared = 0;
    for (const Column& column : columns)
        ratios += column.ratio;
    for (const Column& column : columns)
        if (column.ratio > 0)
            shared = std::max(shared, column.width * ratios / column.ratio);
    for (Column& column : columns)
        if (column.ratio > 0)
            column.width = static_cast<int>(column.ratio * shared / ratios);
    return columns;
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

    const int width = std::accumulate(columns.begin(), columns.end(), static_cast<int>(m_columns - 1) * spacing,
                                      [](int sum, const Column& column) { return sum + column.width; });
    int height = 0;
    for (const Row& row : m_rows)
        height += row.height > 0 ? row.height + spacing : 0;
    height = std::max(height, spacing);

    sizes.used.y += height;
    sizes.need.y -= height;
    sizes.spareLow = {0, std::max(0, std::min(-sizes.need.y, spacing))};
    sizes.spareHigh.x = 0;
    sizes.need = {std::max(sizes.need.x, width), std::max(0, sizes.need.y)};
}
