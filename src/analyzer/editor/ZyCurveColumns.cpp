#include "analyzer/editor/ZyCurveColumns.h"

#include "dsp/ZyVector.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int pointCount = std::tuple_size_v<ZyCurve>;
} // namespace

ZyCurveColumns::ZyCurveColumns(int count, double firstPlace, double lastPlace)
    : m_isDense(count > 0 && (lastPlace - firstPlace) * pointCount > count)
{
    const double step = (lastPlace - firstPlace) / std::max(count - 1, 1);
    const double first = m_isDense ? firstPlace - step / 2 : firstPlace;
    for (int i = 0; i < count + (m_isDense ? 1 : 0); ++i)
    {
        const double position = std::clamp(first + step * i, 0.0, 1.0) * (pointCount - 1);
        const double point = std::min<double>(std::floor(position), pointCount - 2);
        m_places.push_back({static_cast<std::size_t>(point), static_cast<float>(position - point)});
    }
}

void ZyCurveColumns::Read(const ZyCurve& heights, std::vector<float>& columns) const
{
    columns.resize(GetCount());
    if (m_isDense)
        ReadHighest(heights, columns);
    else
        std::ranges::transform(m_places, columns.begin(), [&](const Place& place) { return place.Read(heights); });
    ZyVectorClamp(columns, 0, 1);
}

/// The edges count too: with whole points alone, a smooth slope would get steps.
void ZyCurveColumns::ReadHighest(const ZyCurve& heights, std::span<float> columns) const
{
    float left = m_places[0].Read(heights);
    for (std::size_t i = 0; i < columns.size(); ++i)
    {
        const float right = m_places[i + 1].Read(heights);
        float highest = std::max(left, right);
        for (std::size_t point = m_places[i].point + 1; point <= m_places[i + 1].point; ++point)
            highest = std::max(highest, heights[point]);
        columns[i] = highest;
        left = right;
    }
}
