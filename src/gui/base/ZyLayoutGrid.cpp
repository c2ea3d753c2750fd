#include "gui/base/ZyLayoutGrid.h"

#include "gui/base/ZyControl.h"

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

ZyLayoutGrid::ZyLayoutGrid(int columns, int rows) : m_columns(static_cast<std::size_t>(std::max(columns, 1)))
{
    SetRowCount(rows);
}

void ZyLayoutGrid::SetRowCount(int count)
{
    const auto rows = static_cast<std::size_t>(std::max(count, 0));
    for (std::size_t row = rows; row < m_rows.size(); ++row)
        for (ZyControl* control : m_rows[row].cells)
            if (control)
                ZyLayout::Detach(*control);
    m_rows.resize(rows, {std::vector<ZyControl*>(m_columns)});
    if (m_row > rows)
    {
        m_row = rows;
        m_column = 0;
    }
}

void ZyLayoutGrid::SetColumnCount(int count)
{
    const auto columns = static_cast<std::size_t>(std::max(count, 1));
    std::vector<ZyControl*> removed;
    for (Row& row : m_rows)
    {
        for (std::size_t column = columns; column < m_columns; ++column)
            if (row.cells[column])
                removed.push_back(row.cells[column]);
    }
    for (ZyControl* control : removed)
        Detach(*control);
    m_columns = columns;
    for (Row& row : m_rows)
        row.cells.resize(columns);
    if (m_column >= m_columns)
    {
        m_column = 0;
        m_row = std::min(m_row + 1, m_rows.size());
    }
}

void ZyLayoutGrid::AppendRow()
{
    m_rows.push_back({std::vector<ZyControl*>(m_columns)});
    m_row = m_rows.size() - 1;
    m_column = 0;
}

void ZyLayoutGrid::SkipCells(int count)
{
    for (; count > 0; --count)
    {
        if (m_row == m_rows.size())
            AppendRow();
        if (++m_column == m_columns)
        {
            m_column = 0;
            ++m_row;
        }
    }
}

void ZyLayoutGrid::AddControl(ZyControl& control)
{
    if (m_row == m_rows.size())
        AppendRow();
    ZyControl*& cell = m_rows[m_row].cells[m_column];
    if (cell)
        ZyLayout::Detach(*cell);
    ZyLayout::AddControl(control);
    cell = &control;
    SkipCells();
}

void ZyLayoutGrid::Detach(ZyControl& control)
{
    ZyLayout::Detach(control);
    for (std::size_t row = 0; row < m_rows.size(); ++row)
    {
        auto& cells = m_rows[row].cells;
        const auto cell = std::ranges::find(cells, &control);
        if (cell == cells.end())
            continue;
        *cell = nullptr;
        if (std::ranges::any_of(cells, [](const ZyControl* other) { return other != nullptr; }))
            return;
        m_rows.erase(m_rows.begin() + static_cast<std::ptrdiff_t>(row));
        // Behind the last row nothing is in the way of the next control.
        if (m_row == row)
            m_column = 0;
        m_row = m_row == row ? m_rows.size() : m_row > row ? m_row - 1 : m_row;
        return;
    }
}

int ZyLayoutGrid::GetColumnSpan(const ZyControl& control, std::size_t column) const
{
    return std::clamp(control.GetPlacement().columns, 1, static_cast<int>(m_columns - column));
}

void ZyLayoutGrid::MeasureRows(SizeComputer measure)
{
    for (Row& row : m_rows)
    {
        row.height = row.ratio = 0;
        row.plastic = true;
        for (const ZyControl* control : row.cells)
        {
            if (!IsSingleRow(control))
                continue;
            row.height = std::max(row.height, measure == SizeComputer::Current ? GetCurrentExtent(*control, ZyAxis::Y)
                                                                               : Measure(*control, ZyAxis::Y, measure));
            row.ratio = std::max(row.ratio, control->GetPlacement().ratio.y);
            row.plastic &= control->IsPlastic();
        }
    }
}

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

/// Widens the columns of one control: the first one most, or the ones that share the free width by their ratios.
void ZyLayoutGrid::WidenSpan(std::span<Column> columns, int need)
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

ZyLayoutGrid::Columns ZyLayoutGrid::MeasureColumns() const
{
    Columns columns(m_columns);
    const auto measure = [](const ZyControl& control, const Row& row) {
        return control.IsPlastic() ? control.ComputePlasticSizeWithBorders(ZyAxis::Y, row.height)
                                   : GetCurrentExtent(control, ZyAxis::X);
    };
    for (std::size_t index = 0; index < m_columns; ++index)
    {
        Column& column = columns[index];
        bool spanned = false;
        for (const Row& row : m_rows)
        {
            const ZyControl* control = row.cells[index];
            if (!control || row.plastic)
                continue;
            const int ratio = control->GetPlacement().ratio.x;
            if (GetColumnSpan(*control, index) > 1)
                spanned = true;
            else if (control->IsPlastic() || ratio == 0)
                column.width = std::max(column.width, measure(*control, row));
            else
                column.ratio = std::max(column.ratio, ratio);
        }
        if (column.width == 0 && column.ratio == 0 && (spanned || (index > 0 && columns[index - 1].width > 0)))
            column.ratio = 100;
    }
    for (std::size_t index = 0; index < m_columns; ++index)
        for (const Row& row : m_rows)
            if (const ZyControl* control = row.cells[index]; control && control->GetPlacement().ratio.x == 0)
                if (const int span = GetColumnSpan(*control, index); span > 1)
                    WidenSpan(std::span(columns).subspan(index, static_cast<std::size_t>(span)),
                              measure(*control, row));
    AlignColumnGroups(columns);
    return columns;
}

ZyLayoutGrid::Columns ZyLayoutGrid::MeasureColumns(SizeComputer measure) const
{
    Columns columns(m_columns);
    for (std::size_t index = 0; index < m_columns; ++index)
        for (const Row& row : m_rows)
        {
            const ZyControl* control = row.cells[index];
            if (!control || !control->IsVisible() || row.plastic || GetColumnSpan(*control, index) > 1)
                continue;
            columns[index].width =
                std::max(columns[index].width, control->IsPlastic()
                                                   ? control->ComputePlasticSizeWithBorders(ZyAxis::Y, row.height)
                                                   : Measure(*control, ZyAxis::X, measure));
            columns[index].ratio = std::max(columns[index].ratio, control->GetPlacement().ratio.x);
        }
    for (std::size_t index = 0; index < m_columns; ++index)
        for (const Row& row : m_rows)
            if (const ZyControl* control = row.cells[index]; control && control->IsVisible())
                if (const int span = GetColumnSpan(*control, index); span > 1)
                    WidenSpan(std::span(columns).subspan(index, static_cast<std::size_t>(span)),
                              Measure(*control, ZyAxis::X, measure));

    // Columns that share the free width by ratio all grow when one of them needs more.
    int ratios = 0;
    long long shared = 0;
    for (const Column& column : columns)
        ratios += column.ratio;
    for (const Column& column : columns)
        if (column.ratio > 0)
            shared = std::max(shared, static_cast<long long>(column.width) * ratios / column.ratio);
    for (Column& column : columns)
        if (column.ratio > 0)
            column.width = static_cast<int>(column.ratio * shared / ratios);
    return columns;
}

void ZyLayoutGrid::AlignColumnGroups(Columns& columns) const
{
    const auto period = static_cast<std::size_t>(std::max(m_columnSpanCount, 0));
    if (period == 0 || period >= m_columns)
        return;
    for (std::size_t first = 0; first < period; ++first)
    {
        int width = 0;
        bool weighted = false, fixed = false;
        for (std::size_t index = first; index < m_columns; index += period)
        {
            width = std::max(width, columns[index].width);
            (columns[index].ratio != 0 ? weighted : fixed) = true;
        }
        if (!weighted || !fixed)
            continue;
        for (std::size_t index = first; index < m_columns; index += period)
            if (columns[index].ratio != 0)
                columns[index] = {width, 0};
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

void ZyLayoutGrid::PlaceRow(std::size_t row, int x, int y, const Columns& columns) const
{
    const int spacing = GetSpacing();
    for (std::size_t column = 0; column < m_columns; ++column)
    {
        if (ZyControl* control = m_rows[row].cells[column])
        {
            const int span = GetColumnSpan(*control, column);
            const int rows = std::clamp(control->GetPlacement().rows, 1, static_cast<int>(m_rows.size() - row));
            int width = (span - 1) * spacing, height = (rows - 1) * spacing;
            for (int index = 0; index < span; ++index)
                width += columns[column + static_cast<std::size_t>(index)].width;
            for (int index = 0; index < rows; ++index)
                height += m_rows[row + static_cast<std::size_t>(index)].height;
            PlaceInCell(*control, ZyRect::FromSize(x, y, width, height));
        }
        x += columns[column].width + spacing;
    }
}

ZyRect ZyLayoutGrid::Arrange(ZyControl&, const ZyRect& area)
{
    const int spacing = GetSpacing();
    MeasureRows(SizeComputer::Current);
    if (m_verticalFill)
        FillHeight(area.GetHeight());

    Columns columns = MeasureColumns();
    int free = area.GetWidth() - static_cast<int>(m_columns - 1) * spacing, ratios = 0;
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
    MeasurePlasticRows(columns);

    ZyRect rest = area;
    for (std::size_t row = 0; row < m_rows.size(); ++row)
    {
        if (m_rows[row].height <= 0)
            continue;
        PlaceRow(row, area.x1, rest.y1, columns);
        rest.y1 += m_rows[row].height + spacing;
    }
    return rest;
}

void ZyLayoutGrid::ComputeSize(ZyControl&, ZyLayoutSizes& sizes, SizeComputer measure)
{
    if (!std::ranges::any_of(GetControls(), &ZyControl::IsVisible))
        return;
    const int spacing = GetSpacing();
    MeasureRows(measure);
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

ZyVector2DT<bool> ZyLayoutGrid::GetAdaptSize() const
{
    ZyVector2DT<bool> axes{false, false};
    for (const ZyControl* control : GetControls())
    {
        if (!control->IsVisible())
            continue;
        const ZyVector2DT<bool> wanted = control->GetAdaptSize();
        axes.x |= wanted.x && control->GetPlacement().ratio.x > 0;
        axes.y |= wanted.y && control->GetPlacement().ratio.y > 0 && m_verticalFill;
    }
    return axes;
}
