/*
 * Works out once which curve points each pixel column needs, then reads any number of curves with
 * that table. The density of points per column decides between interpolation and taking a maximum.
 */
#include "analyzer/ZyCurveColumns.h"

#include "dsp/ZyVector.h"

#include <algorithm>

namespace
{
constexpr int pointCount = std::tuple_size_v<ZyCurve>;
} // namespace

ZyCurveColumns::ZyCurveColumns(int count, double firstPlace, double lastPlace)
    : m_pointsPerColumn((lastPlace - firstPlace) * pointCount / std::max(count, 1))
{
    for (int column = 0; column < count; ++column)
    {
        // A single column lies at firstPlace; the lower bound of 1 avoids dividing zero by zero.
        const double place = firstPlace + (lastPlace - firstPlace) * column / std::max(count - 1, 1);
        const double position = std::clamp(place, 0.0, 1.0) * (pointCount - 1);
        // Stopping at point 1022 keeps the next point readable. The place 1 becomes point 1022
        // with a fraction of 1.
        m_points.push_back(std::min(static_cast<int>(position), pointCount - 2));
        m_fractions.push_back(static_cast<float>(position - m_points.back()));
    }
}

void ZyCurveColumns::Read(const ZyCurve& heights, std::vector<float>& columns) const
{
    columns.resize(GetCount());
    const float* const height = heights.data();
    if (m_pointsPerColumn <= 1)
        std::ranges::transform(m_points, m_fractions, columns.begin(), [=](int point, float fraction) {
            return height[point] + fraction * (height[point + 1] - height[point]);
        });
    else if (m_pointsPerColumn <= 3)
        std::ranges::transform(m_points, columns.begin(),
                               [=](int point) { return std::max(height[point], height[point + 1]); });
    else
        std::ranges::transform(m_points, columns.begin(),
                               [=, reach = static_cast<int>(m_pointsPerColumn) / 2](int point) {
                                   // Five points per column give a reach of 2, so point - 2 to
                                   // point + 2 are searched, less at the ends of the curve.
                                   return *std::max_element(height + std::max(point - reach, 0),
                                                            height + std::min(point + reach + 1, pointCount));
                               });
    ZyVectorClamp(columns, 0, 1);
}
