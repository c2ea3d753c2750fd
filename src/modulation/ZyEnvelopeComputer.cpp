#include "modulation/ZyEnvelopeComputer.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

namespace
{
using Point = ZyEnvelope::Point;
using Place = ZyEnvelopeSegment::Place;

constexpr double endless = std::numeric_limits<double>::infinity();

bool AreTogether(const Point& a, const Point& b) { return std::abs(a.x - b.x) <= 1e-8; }

/// The mean of the slopes towards both neighbours; level at the ends and in valleys.
double GetSplineSlope(const std::vector<Point>& points, std::size_t index)
{
    if (index == 0 || index + 1 == points.size())
        return 0;
    const Point &before = points[index - 1], &point = points[index], &after = points[index + 1];
    if (AreTogether(before, point) || AreTogether(point, after) || point.y - 1e-20 <= std::min(before.y, after.y))
        return 0;
    return ((point.y - before.y) / (point.x - before.x) + (after.y - point.y) / (after.x - point.x)) / 2;
}

/// The stretch around a point that is to be rounded.
std::optional<ZyEnvelope::Range> FindCorner(const ZyEnvelope& envelope, std::size_t index)
{
    const std::vector<Point>& points = envelope.points;
    const Point& point = points[index];
    if ((index > 0 && AreTogether(points[index - 1], point)) ||
        (index + 1 < points.size() && AreTogether(point, points[index + 1])))
        return std::nullopt;
    const double left = std::clamp(point.smoothX1, 0.0, 1.0);
    const double right = point.Has(ZyEnvelope::LockSides) ? left : std::clamp(point.smoothX2, 0.0, 1.0);
    if (std::max(left, right) < 1e-5)
        return std::nullopt;
    const ZyEnvelope::Range range = envelope.GetSmoothingRange(index);
    return ZyEnvelope::Range{std::lerp(point.x, range.left, left), std::lerp(point.x, range.right, right)};
}

/// A cubic with the slopes of its neighbours.
ZyEnvelopeSegment Connect(const ZyEnvelopeSegment& before, Place from, Place to, const ZyEnvelopeSegment& after)
{
    const double width = to.x - from.x;
    return ZyEnvelopeSegment::MakeCubic(from, before.GetSlopeLeft(from.x, width), to, after.GetSlopeRight(to.x, width));
}

/// What leads from one segment to the next, or nothing where there is no corner to be seen.
std::optional<ZyEnvelopeSegment> MakeRounding(const Point& point, ZyEnvelope::Range corner,
                                              const ZyEnvelopeSegment& before, const ZyEnvelopeSegment& after)
{
    const Place from{corner.left, before.GetValueAt(corner.left)};
    const Place to{corner.right, after.GetValueAt(corner.right)};
    constexpr double negligible = 1e-9; // A corner made by rounding would come and go while the point is dragged.
    if (std::abs(from.y - to.y) < negligible && std::abs(from.y - point.y) < negligible)
        return std::nullopt;
    const double startSlope = before.GetSlopeLeft(from.x);
    const double endSlope = after.GetSlopeRight(to.x);
    if (point.smoothingType == ZyEnvelope::SmoothingType::Mode1 && std::abs(startSlope - endSlope) >= 1e-50)
    {
        const double toCrossing = (from.y - to.y - (from.x - to.x) * endSlope) / (endSlope - startSlope);
        if (toCrossing >= 1e-10 && toCrossing <= to.x - from.x - 1e-10) // It may well begin or end upright.
            return ZyEnvelopeSegment::MakeBezier(from, {from.x + toCrossing, from.y + toCrossing * startSlope}, to);
    }
    return Connect(before, from, to, after);
}

/// How many of `count` positions x, x + step and so on lie before the end.
std::size_t CountBefore(double end, double x, double step, std::size_t count)
{
    const double estimate = std::ceil((end - x) / step);
    std::size_t before =
        estimate < static_cast<double>(count) ? static_cast<std::size_t>(std::max(estimate, 0.0)) : count;
    // The division rounds differently from the positions themselves.
    if (before > 0 && x + static_cast<double>(before - 1) * step >= end)
        --before;
    else if (before < count && x + static_cast<double>(before) * step < end)
        ++before;
    return before;
}
} // namespace

ZyEnvelopeComputer::ZyEnvelopeComputer(const ZyEnvelope& envelope)
{
    const std::vector<Point>& points = envelope.points;
    if (points.size() < 2)
    {
        const double value = points.empty() ? (envelope.minY + envelope.maxY) / 2 : points.front().y;
        m_segments.push_back(ZyEnvelopeSegment::MakeConstant(value, endless));
        return;
    }
    m_segments.push_back(ZyEnvelopeSegment::MakeConstant(points.front().y, points.front().x));
    for (std::size_t i = 1; i < points.size(); ++i)
        m_segments.push_back(ZyEnvelopeSegment::Between(points[i - 1], points[i]));
    m_segments.push_back(ZyEnvelopeSegment::MakeConstant(points.back().y, endless));
    for (std::size_t i = 1; i < points.size(); ++i)
        ResolveSpline(points, i);
    RoundCorners(envelope);
}

void ZyEnvelopeComputer::ResolveSpline(const std::vector<Point>& points, std::size_t segment)
{
    const Point &from = points[segment - 1], &to = points[segment];
    if (AreTogether(from, to))
        return;
    const Place start{from.x, from.y}, end{to.x, to.y};
    if (from.type == ZyEnvelope::PointType::Smooth1)
        m_segments[segment] = Connect(m_segments[segment - 1], start, end, m_segments[segment + 1]);
    else if (from.type == ZyEnvelope::PointType::Smooth2)
        m_segments[segment] = ZyEnvelopeSegment::MakeCubic(start, GetSplineSlope(points, segment - 1), //
                                                           end, GetSplineSlope(points, segment));
}

void ZyEnvelopeComputer::RoundCorners(const ZyEnvelope& envelope)
{
    std::vector<ZyEnvelopeSegment> rounded;
    for (std::size_t i = 0; i < envelope.points.size(); ++i)
    {
        rounded.push_back(m_segments[i]);
        const auto corner = FindCorner(envelope, i);
        if (!corner)
            continue;
        if (const auto rounding = MakeRounding(envelope.points[i], *corner, m_segments[i], m_segments[i + 1]))
        {
            rounded.back().CutAt(corner->left);
            rounded.push_back(*rounding);
        }
    }
    rounded.push_back(m_segments.back());
    m_segments = std::move(rounded);
}

const ZyEnvelopeSegment* ZyEnvelopeComputer::Find(double x) const
{
    return &*std::partition_point(m_segments.begin(), m_segments.end() - 1,
                                  [x](const ZyEnvelopeSegment& segment) { return segment.GetEnd() <= x; });
}

template <typename T>
void ZyEnvelopeComputer::Compute(std::span<T> output, double x, double step) const
{
    if (!(step > 0))
        return void(std::ranges::fill(output, T(GetValueAt(x))));
    std::size_t done = 0;
    for (const ZyEnvelopeSegment* segment = Find(x); done < output.size(); ++segment)
    {
        const std::size_t end = std::max(done, CountBefore(segment->GetEnd(), x, step, output.size()));
        segment->ComputeBlock(output.subspan(done, end - done), x + static_cast<double>(done) * step, step);
        done = end;
    }
}

void ZyEnvelopeComputer::ComputeBlock(std::span<float> output, double x, double step) const
{
    Compute(output, x, step);
}

void ZyEnvelopeComputer::ComputeBlock(std::span<double> output, double x, double step) const
{
    Compute(output, x, step);
}
