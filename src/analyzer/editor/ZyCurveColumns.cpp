/*
 * Reduces a curve of many points to one height for each column of pixels. The constructor works
 * out where the columns' borders fall between the points and which column each point belongs to.
 * Read then only looks up these tables, so one object can serve many curves.
 */
#include "analyzer/editor/ZyCurveColumns.h"

#include "dsp/ZyVector.h"

#include <algorithm>
#include <cmath>

ZyCurveColumns::ZyCurveColumns(int count, double first, double last)
{
    constexpr double highest = std::tuple_size_v<ZyCurve> - 1;
    const double step = (last - first) / std::max(count - 1, 1);
    for (int i = 0; count > 0 && i <= count; ++i)
    {
        const double position = std::clamp(ZyGetCurvePoint(first + step * (i - 0.5)), 0.0, highest);
        // At most the last point but one, so that point + 1 exists; the end of the curve gets the
        // fraction 1.
        const double point = std::min(std::floor(position), highest - 1);
        m_borders.push_back({static_cast<std::size_t>(point), static_cast<float>(position - point)});
        // Borders at 2.5, 3.5 and 5.2 give {0, 1, 1}: point 3 lies in column 0, points 4 and 5 in
        // column 1.
        if (i > 0)
            m_columnsOfPoints.resize(m_borders.back().point - m_borders.front().point, i - 1);
    }
}

/// The borders count too: with whole points alone, a smooth slope would get steps.
void ZyCurveColumns::Read(const ZyCurve& heights, std::vector<float>& columns) const
{
    columns.resize(m_borders.size());
    if (columns.empty())
        return;
    std::ranges::transform(m_borders, columns.begin(), [&](const Border& border) { return border.Read(heights); });
    for (std::size_t i = 0; i + 1 < columns.size(); ++i)
        columns[i] = std::max(columns[i], columns[i + 1]);
    columns.pop_back();
    const float* point = &heights[m_borders.front().point + 1];
    for (const int column : m_columnsOfPoints)
    {
        float& highest = columns[static_cast<std::size_t>(column)];
        highest = std::max(highest, *point++);
    }
    ZyVectorClamp(columns, 0, 1);
}
