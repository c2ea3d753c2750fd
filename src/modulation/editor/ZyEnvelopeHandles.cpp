#include "modulation/editor/ZyEnvelopeHandles.h"

#include <numeric>

namespace
{
constexpr int pointReach = 5, circleReach = 4, lineReach = 2;

ZyPoint Truncate(ZyPointF pixel) { return {ZyTruncatePixel(pixel.x), ZyTruncatePixel(pixel.y)}; }

bool IsNear(ZyPoint a, ZyPoint b, int reach) { return std::abs(a.x - b.x) <= reach && std::abs(a.y - b.y) <= reach; }

ZyEnvelopeHandles::Index FindFirst(const ZyEnvelope& envelope, const auto& isHit)
{
    for (std::size_t index = 0; index < envelope.points.size(); ++index)
        if (isHit(index))
            return index;
    return std::nullopt;
}
} // namespace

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
    return {std::min(m_mapping.x.ToPixel(std::lerp(point.x, left, point.smoothX1)), centre - leastSmoothingReach),
            std::max(m_mapping.x.ToPixel(std::lerp(point.x, right, rightAmount)), centre + leastSmoothingReach)};
}

ZyEnvelopeHandles::Index ZyEnvelopeHandles::FindPoint(ZyPoint pixel) const
{
    return FindFirst(m_envelope,
                     [&](std::size_t index) { return IsNear(Truncate(GetPoint(index)), pixel, pointReach); });
}

ZyEnvelopeHandles::Index ZyEnvelopeHandles::FindCurvatureCircle(ZyPoint pixel) const
{
    return FindFirst(m_envelope, [&](std::size_t segment) {
        const std::optional<ZyPoint> circle = GetCurvatureCircle(segment);
        return circle && IsNear(*circle, pixel, circleReach);
    });
}

ZyEnvelopeHandles::Index ZyEnvelopeHandles::FindSmoothingHandle(ZyPoint pixel) const
{
    if (m_envelope.points.size() < 2)
        return std::nullopt;
    return FindFirst(m_envelope, [&](std::size_t index) {
        const ZyGraphRange ends = GetSmoothingEnds(index);
        return std::abs(Truncate(GetPoint(index)).y - pixel.y) <= pointReach && pixel.x >= ZyTruncatePixel(ends.from) &&
               pixel.x <= ZyTruncatePixel(ends.to);
    });
}

ZyEnvelopeHandles::Index ZyEnvelopeHandles::FindLine(ZyPoint pixel) const
{
    const double x = m_mapping.x.ToValue(pixel.x);
    if (std::abs(ZyTruncatePixel(m_mapping.y.ToPixel(m_computer.GetValueAt(x))) - pixel.y) > lineReach)
        return std::nullopt;
    const auto& points = m_envelope.points;
    return FindFirst(m_envelope, [&](std::size_t segment) {
        return segment + 1 < points.size() && points[segment].x <= x && x < points[segment + 1].x;
    });
}
