#include "raster/ZyPainter.h"
#include "raster/ZyShapes.h"

#include <cmath>

namespace
{
/// What keeps all coordinates of a line within range: no picture is as large.
constexpr double farAway = 1 << 24;

constexpr double samePoint = 1e-50;

bool IsFinite(ZyPointF point) { return std::isfinite(point.x) && std::isfinite(point.y); }

bool IsNear(ZyPointF point) { return std::abs(point.x) <= farAway && std::abs(point.y) <= farAway; }

/// Cuts off what lies too far away. Returns false if nothing is left, or if a point is not finite. It doesn't depend on
/// what is visible, so that every part of a line is painted alike.
bool CutFarAway(ZyPointF& from, ZyPointF& to)
{
    if (!IsFinite(from) || !IsFinite(to))
        return false;
    const long double dx = (long double)to.x - from.x;
    const long double dy = (long double)to.y - from.y;
    long double first = 0, last = 1;
    const auto cut = [&](long double start, long double distance) {
        if (distance == 0 && std::abs(start) > farAway)
            last = -1;
        if (distance == 0)
            return;
        const auto [enter, leave] = std::minmax({(-farAway - start) / distance, (farAway - start) / distance});
        first = std::max(first, enter);
        last = std::min(last, leave);
    };
    cut(from.x, dx);
    cut(from.y, dy);
    const ZyPointF start = from;
    from = {static_cast<double>(start.x + dx * first), static_cast<double>(start.y + dy * first)};
    to = {static_cast<double>(start.x + dx * last), static_cast<double>(start.y + dy * last)};
    return first <= last;
}

std::int64_t ToFixed(double value)
{
    return static_cast<std::int64_t>(value *
                                     static_cast<double>(static_cast<std::int64_t>(1) << ZyLineSamples::places));
}

/// Both are counted from a line's start along the axis on which it is longer.
struct Steps
{
    std::int64_t first;
    std::int64_t last;
};

/// The steps at which a coordinate that begins at a start and moves by +1 or -1 lies from low to high.
Steps FindSteps(std::int64_t start, int direction, std::int64_t low, std::int64_t high)
{
    return direction > 0 ? Steps{low - start, high - start} : Steps{start - high, start - low};
}

/// Leaves out the samples at both ends that can't reach a visible pixel.
ZyLineSamples CutToVisible(ZyLineSamples samples, const ZyRect& visible)
{
    const bool isSteep = std::abs(samples.stepY) > std::abs(samples.stepX);
    const std::int64_t start = isSteep ? samples.y : samples.x;
    const std::int64_t step = isSteep ? samples.stepY : samples.stepX;
    const auto find = [=](int pixel) {
        return ((static_cast<std::int64_t>(pixel) << ZyLineSamples::places) - start) / step;
    };
    const auto [first, last] = isSteep ? std::minmax({find(visible.y1 - 1), find(visible.y2 + 1)})
                                       : std::minmax({find(visible.x1 - 1), find(visible.x2 + 1)});
    const std::int64_t skipped = std::max<std::int64_t>(first, 0);
    samples.x += skipped * samples.stepX;
    samples.y += skipped * samples.stepY;
    samples.count = std::min(last + 1, samples.count) - skipped;
    return samples;
}

/// Walks a line whose longer side is `length` and whose other side is `rise`, and calls paint with the step, the
/// distance risen and the coverage. Positions follow from the whole line, so that every part of it looks the same.
template <typename Paint>
void WalkLine(std::int64_t length, std::int64_t rise, Steps steps, const Paint& paint)
{
    __extension__ using Wide = __int128;
    steps = {std::max<std::int64_t>(steps.first, 0), std::min(steps.last, length)};
    const Wide risen = Wide(2 * rise) * steps.first;
    std::int64_t row = static_cast<std::int64_t>((risen + length) / (2 * length));
    std::int64_t error = static_cast<std::int64_t>(risen - Wide(2 * length) * row); // from -length to length - 1
    for (std::int64_t step = steps.first; step <= steps.last; ++step)
    {
        const int spill = static_cast<int>(256 * error / (2 * length));
        paint(step, row, 255 - std::abs(spill));
        if (spill != 0)
            paint(step, row + (spill > 0 ? 1 : -1), std::abs(spill));

        error += 2 * rise;
        if (error >= length)
        {
            error -= 2 * length;
            ++row;
        }
    }
}
} // namespace

void ZyRaster::Line(const ZyPixelView& target, ZyPoint from, ZyPoint to, ZyColor color, ZyColorOp op)
{
    if (from == to)
        return;
    if (from.x > to.x)
        std::swap(from, to);
    const ZyPainter painter(target, color, op);
    const ZyRect& visible = painter.GetVisible();
    const std::int64_t width = static_cast<std::int64_t>(to.x) - from.x;
    const std::int64_t height = std::abs(static_cast<std::int64_t>(to.y) - from.y);
    const int down = to.y < from.y ? -1 : 1;
    const auto paint = [&](std::int64_t x, std::int64_t y, int coverage) {
        painter.PaintPixel(from.x + x, from.y + down * y, static_cast<std::uint8_t>(coverage));
    };

    if (width > height)
        WalkLine(width, height, FindSteps(from.x, 1, visible.x1, visible.x2), paint);
    else
        WalkLine(height, width, FindSteps(from.y, down, visible.y1, visible.y2),
                 [&](std::int64_t y, std::int64_t x, int coverage) { paint(x, y, coverage); });
}

void ZyRaster::LineF(const ZyPixelView& target, ZyPointF from, ZyPointF to, ZyColor color, ZyColorOp op)
{
    if (std::abs(from.x - to.x) < samePoint && std::abs(from.y - to.y) < samePoint)
        return;
    if (from.x > to.x)
        std::swap(from, to);
    if (!(IsNear(from) && IsNear(to)) && !CutFarAway(from, to))
        return;

    const ZyPointF distance = to - from;
    const double length = std::sqrt(distance.x * distance.x + distance.y * distance.y);
    const double inverse = 1 / length;
    ZyPointF step = length > 0 ? ZyPointF{distance.x * inverse, distance.y * inverse} : ZyPointF{1, 0};
    if (step.x < 0.001 && step.y < 0) // All but upright lines begin at their left end, these at their top.
    {
        from = to;
        step = {-step.x, -step.y};
    }

    constexpr std::int64_t rounding = 1 << 12; // Keeps samples that fall on whole pixels there.
    const ZyLineSamples samples{ToFixed(from.x) + rounding, ToFixed(from.y) + rounding, ToFixed(step.x),
                                ToFixed(step.y), static_cast<std::int64_t>(length) + 1};
    const ZyPainter painter(target, color, op);
    if (!painter.PaintSamples(samples))
        CutToVisible(samples, painter.GetVisible()).Spread([&](int column, int row, int left, int right) {
            if (left != 0)
                painter.PaintPixel(column, row, static_cast<std::uint8_t>(left));
            if (right != 0)
                painter.PaintPixel(column + 1, row, static_cast<std::uint8_t>(right));
        });
}

void ZyRaster::PolyLine(const ZyPixelView& target, std::span<const ZyPoint> points, ZyColor color, ZyColorOp op)
{
    for (std::size_t i = 1; i < points.size(); ++i)
        Line(target, points[i - 1], points[i], color, op);
}
