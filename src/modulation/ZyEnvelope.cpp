#include "modulation/ZyEnvelope.h"

#include "core/ZyException.h"
#include "modulation/ZyEnvelopeComputer.h"

#include <algorithm>
#include <array>

namespace
{
using Point = ZyEnvelope::Point;

constexpr const char* splineDescription =
    "Fast, no curvature, provides smooth connection between neighboring segments.";
constexpr std::array<ZyEnvelope::PointTypeInfo, ZyEnvelope::pointTypeCount> pointTypes{{
    {false, true, true, false, "Fastest, minimal curvature freedom."},
    {false, true, true, false, "Fast, average curvature freedom."},
    {false, true, true, false, "Very slow, very high curvature freedom."},
    {true, true, false, false, "Normal speed, curvature adjustable in both axes."},
    {false, true, true, false, "Double curved shape."},
    {false, false, true, false, splineDescription},
    {false, false, true, false, splineDescription},
    {false, true, false, true, "Stairs-like image, curvature controls number of stairs."},
    {false, true, false, true, "Pulses, curvature controls number of pulses."},
    {false, true, false, true, "Saw, curvature controls number of saw teeth."},
    {false, true, false, true, "Triangles, curvature controls number of triangles."},
    {false, true, false, true, "Sines, curvature controls number of waves."},
}};

std::size_t GetIndex(ZyEnvelope::PointType type)
{
    if (static_cast<std::size_t>(type) >= pointTypes.size())
        throw ZyException("Invalid control point type.");
    return static_cast<std::size_t>(type);
}

/// Unlike std::clamp, it takes limits in the wrong order and what is no number.
double Limit(double value, double low, double high) { return std::max(low, std::min(value, high)); }

bool IsMovable(const Point& point) { return !point.Has(ZyEnvelope::FixedX | ZyEnvelope::Locked); }

/// Knows its index from before it was moved.
struct TracedPoint : Point
{
    std::size_t origin;
};
using TracedPoints = std::vector<TracedPoint>;

bool ComesFirst(const Point& a, const Point& b) { return a.x != b.x ? a.x < b.x : a.IsFixed() && !b.IsFixed(); }

/// Pushes each movable point beyond the one before it, and drops what this pushes over the end.
void SeparateRightwards(TracedPoints& points, double maxX)
{
    TracedPoints kept;
    for (TracedPoint point : points)
    {
        const bool collides = IsMovable(point) && !kept.empty() && point.x <= kept.back().x;
        if (collides)
            point.x = kept.back().x + ZyEnvelope::pointDistance;
        if (!collides || point.x <= maxX)
            kept.push_back(point);
    }
    points = std::move(kept);
}

/// Pushes movable points back from those that cannot give way, and drops what is squeezed between two of those.
void SeparateLeftwards(TracedPoints& points, double minX)
{
    TracedPoints kept; // From right to left.
    for (auto point = points.rbegin(); point != points.rend(); ++point)
    {
        if (IsMovable(*point) && !kept.empty() && point->x >= kept.back().x)
            point->x = kept.back().x - ZyEnvelope::pointDistance;
        while (!IsMovable(*point) && !kept.empty() && IsMovable(kept.back()) && kept.back().x <= point->x)
            kept.pop_back();
        if (point->x >= minX)
            kept.push_back(*point);
    }
    points.assign(kept.rbegin(), kept.rend());
}
} // namespace

const ZyEnvelope::PointTypeInfo& ZyEnvelope::GetInfo(PointType type) { return pointTypes[GetIndex(type)]; }

ZyString ZyEnvelope::GetName(PointType type) { return pointTypeNames.GetName(GetIndex(type)); }

std::vector<std::size_t> ZyEnvelope::Normalize()
{
    TracedPoints traced;
    for (Point& point : points)
    {
        point.x = Limit(point.x, minX, maxX);
        point.y = Limit(point.y, minY, maxY);
        traced.push_back({point, traced.size()});
    }
    std::ranges::stable_sort(traced, ComesFirst);
    SeparateRightwards(traced, maxX);
    SeparateLeftwards(traced, minX);
    points.assign(traced.begin(), traced.end());
    std::vector<std::size_t> origins(traced.size());
    std::ranges::transform(traced, origins.begin(), &TracedPoint::origin);
    return origins;
}

void ZyEnvelope::MovePointX(std::size_t index, double x)
{
    const double left = index > 0 ? points[index - 1].x + pointDistance : minX;
    const double right = index + 1 < points.size() ? points[index + 1].x - pointDistance : maxX;
    if (left <= right)
        points[index].x = Limit(x, left, right);
}

ZyEnvelope::Range ZyEnvelope::GetSmoothingRange(std::size_t index) const
{
    // An outer point takes the distance to its only neighbour for both sides.
    const std::size_t last = points.size() - 1;
    const double x = points[index].x;
    double left = (index > 0 ? x - points[index - 1].x : points[std::min(index + 1, last)].x - x) / 2;
    double right = index < last ? (points[index + 1].x - x) / 2 : left;
    if (points[index].Has(Proportional))
        left = right = std::min(left, right);
    return {x - left, x + right};
}

double ZyEnvelope::GetValueAt(double x) const { return ZyEnvelopeComputer(*this).GetValueAt(x); }
