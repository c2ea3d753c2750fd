#include "gui/base/layouts/ZyLayoutGrid.h"

#include "gui/base/ZyControl.h"

#include <algorithm>

ZyLayoutGrid::ZyLayoutGrid(int columns, int rows)
    : m_columns(static_cast<std::size_t>(std::max(columns, 1))), m_wholeColumns(m_columns)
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
    m_columns = m_wholeColumns = columns;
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
    ZyLayout::AddControl(control); // Which may leave another cell, and a row empty.
    if (m_row == m_rows.size())
        AppendRow();
    ZyControl*& cell = m_rows[m_row].cells[m_column];
    if (cell)
        ZyLayout::Detach(*cell);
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

/// Puts the cells into rows of another length, in the same order.
void ZyLayoutGrid::Refill(std::size_t columns)
{
    if (columns == m_columns)
        return;
    std::vector<ZyControl*> cells;
    for (const Row& row : m_rows)
        cells.insert(cells.end(), row.cells.begin(), row.cells.end());
    cells.resize(m_row * m_columns + m_column); // No control lies behind the cursor.
    m_columns = columns;
    m_rows.clear();
    m_row = m_column = 0;
    for (ZyControl* const control : cells)
    {
        if (m_row == m_rows.size())
            AppendRow();
        m_rows[m_row].cells[m_column] = control;
        SkipCells();
    }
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
