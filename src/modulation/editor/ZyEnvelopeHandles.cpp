#include "modulation/editor/ZyEnvelopeHandles.h"

#include "gui/base/ZyStyle.h"

#include <numeric>

namespace
{
ZyPoint Truncate(ZyPointF pixel) { return {ZyTruncatePixel(pixel.x), ZyTruncatePixel(pixel.y)}; }

/// Nothing when the pixel is out of reach along an axis.
std::optional<double> GetDistance(ZyPointF place, ZyPoint pixel, int reach)
{
    const ZyPoint apart = Truncate(place) - pixel;
    if (std::abs(apart.x) > reach || std::abs(apart.y) > reach)
        return std::nullopt;
    return std::hypot(place.x - pixel.x, place.y - pixel.y);
}
} // namespace

int ZyEnvelopeHandles::Scale(int length) const { return m_style.ScaleY(length); }
int ZyEnvelopeHandles::GetRadius() const { return Scale(3); }
int ZyEnvelopeHandles::GetBarReach() const { return Scale(5); }

template <typename Function>
ZyEnvelopeHandles::Index ZyEnvelopeHandles::FindNearest(const Function& getDistance) const
{
    Index found;
    double nearest = 0;
    for (std::size_t index = 0; index < m_envelope.points.size(); ++index)
    {
        std::optional<double> distance = getDistance(index);
        if (!distance)
            continue;
        if (m_envelope.points[index].IsFixed() || m_envelope.points[index].Has(ZyEnvelope::Locked))
            *distance += 1; // What lies on it could never be moved again.
        if (found && *distance >= nearest)
            continue;
        found = index;
        nearest = *distance;
    }
    return found;
}

ZyPointF ZyEnvelopeHandles::GetPoint(std::size_t index) const
{
    return m_mapping.ToPixel({m_envelope.points[index].x, m_envelope.points[index].y});
}

std::optional<ZyPoint> ZyEnvelopeHandles::GetCurvatureCircle(std::size_t segment) const
{
    if (segment + 1 >= m_envelope.points.size())
        return std::nullopt;
    const ZyEnvelope::Point &from = m_envelope.points[segment], &to = m_envelope.points[segment + 1];
    const ZyEnvelope::PointTypeInfo& info = ZyEnvelope::GetInfo(from.type);
    if (!info.isCurvatureEditable && !info.isCurvatureXEditable)
        return std::nullopt;

    ZyPointF value{std::midpoint(from.x, to.x), std::midpoint(from.y, to.y)};
    if (!info.isCurvatureRelative)
        value = {std::lerp(value.x, to.x, from.cx), std::lerp(value.y, to.y, from.c)};
    else if (to.x - from.x >= 1e-5)
        value.y = m_computer.GetValueAt(value.x);
    return Truncate(m_mapping.ToPixel(value));
}

ZyGraphRange ZyEnvelopeHandles::GetSmoothingEnds(std::size_t index) const
{
    const ZyEnvelope::Point& point = m_envelope.points[index];
    const auto [left, right] = m_envelope.GetSmoothingRange(index);
    const double rightAmount = point.Has(ZyEnvelope::LockSides) ? point.smoothX1 : point.smoothX2;
    const double centre = m_mapping.x.ToPixel(point.x);
    const int least = Scale(8);
    return {std::min(m_mapping.x.ToPixel(std::lerp(point.x, left, point.smoothX1)), centre - least),
            std::max(m_mapping.x.ToPixel(std::lerp(point.x, right, rightAmount)), centre + least)};
}

ZyEnvelopeHandles::Index ZyEnvelopeHandles::FindPoint(ZyPoint pixel) const
{
    return FindNearest([&](std::size_t index) { return GetDistance(GetPoint(index), pixel, Scale(5)); });
}

ZyEnvelopeHandles::Index ZyEnvelopeHandles::FindCurvatureCircle(ZyPoint pixel) const
{
    return FindNearest([&](std::size_t segment) {
        const std::optional<ZyPoint> circle = GetCurvatureCircle(segment);
        return circle ? GetDistance({static_cast<double>(circle->x), static_cast<double>(circle->y)}, pixel, Scale(4))
                      : std::nullopt;
    });
}

ZyEnvelopeHandles::Index ZyEnvelopeHandles::FindSmoothingHandle(ZyPoint pixel) const
{
    if (m_envelope.points.size() < 2)
        return std::nullopt;
    return FindNearest([&](std::size_t index) -> std::optional<double> {
        const ZyGraphRange ends = GetSmoothingEnds(index);
        const ZyPoint point = Truncate(GetPoint(index));
        if (std::abs(point.y - pixel.y) > GetBarReach() || pixel.x < ZyTruncatePixel(ends.from) ||
            pixel.x > ZyTruncatePixel(ends.to))
            return std::nullopt;
        return std::abs(point.x - pixel.x);
    });
}

ZyEnvelopeHandles::Index ZyEnvelopeHandles::FindLine(ZyPoint pixel) const
{
    const double x = m_mapping.x.ToValue(pixel.x);
    if (std::abs(ZyTruncatePixel(m_mapping.y.ToPixel(m_computer.GetValueAt(x))) - pixel.y) > Scale(2))
        return std::nullopt;
    const auto& points = m_envelope.points;
    for (std::size_t segment = 0; segment + 1 < points.size(); ++segment)
        if (points[segment].x <= x && x < points[segment + 1].x)
            return segment;
    return std::nullopt;
}
