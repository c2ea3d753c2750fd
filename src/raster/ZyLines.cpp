#include "raster/ZyPainter.h"
#include "raster/ZyShapes.h"

#include <cmath>

namespace
{
/// What keeps all coordinates of a line within range: no picture is as large.
constexpr double farAway = 1 << 24;

constexpr double samePoint = 1e-50;

bool IsFar(ZyPointF point) { return std::max(std::abs(point.x), std::abs(point.y)) > farAway; }

/// Cuts off what lies too far away. Returns false if nothing is left. It doesn't depend on what is visible, so that
/// every part of a line is painted alike.
bool CutFarAway(ZyPointF& from, ZyPointF& to)
{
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
    from = {double(start.x + dx * first), double(start.y + dy * first)};
    to = {double(start.x + dx * last), double(start.y + dy * last)};
    return first <= last;
}

int Floor(double value)
{
    const int whole = int(value);
    return whole - (value < whole);
}

/// Spreads one sample of a line over the four pixels around it.
void PaintSample(const ZyPainter& painter, double x, double y)
{
    const int column = Floor(x);
    const int row = Floor(y);
    const int right = int((x - column) * 255);
    const int down = int((y - row) * 255);
    const auto paint = [&](int px, int py, int coverage) {
        if (coverage != 0)
            painter.PaintPixel(px, py, static_cast<std::uint8_t>(coverage));
    };
    paint(column + 1, row + 1, (down * (right + 1)) >> 8);
    paint(column + 1, row, ((255 - down) * (right + 1)) >> 8);
    paint(column, row + 1, ((256 - right) * down) >> 8);
    paint(column, row, ((256 - right) * (255 - down)) >> 8);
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

/// Walks a line whose longer side is `length` and whose other side is `rise`, and calls paint with the step, the
/// distance risen and the coverage. Positions follow from the whole line, so that every part of it looks the same.
template <typename Paint>
void WalkLine(std::int64_t length, std::int64_t rise, Steps steps, const Paint& paint)
{
    __extension__ using Wide = __int128;
    const Wide risen = Wide(2 * rise) * steps.first;
    std::int64_t row = std::int64_t((risen + length) / (2 * length));
    std::int64_t error = std::int64_t(risen - Wide(2 * length) * row); // from -length to length - 1
    for (std::int64_t step = steps.first; step <= steps.last; ++step)
    {
        const int spill = int(256 * error / (2 * length));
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
    const std::int64_t width = std::int64_t(to.x) - from.x;
    const std::int64_t height = std::abs(std::int64_t(to.y) - from.y);
    const int down = to.y < from.y ? -1 : 1;
    const auto paint = [&](std::int64_t x, std::int64_t y, int coverage) {
        painter.PaintPixel(from.x + x, from.y + down * y, static_cast<std::uint8_t>(coverage));
    };

    if (width > height)
    {
        const Steps steps = FindSteps(from.x, 1, visible.x1, visible.x2);
        WalkLine(width, height, {std::max<std::int64_t>(steps.first, 0), std::min(steps.last, width)}, paint);
    }
    else
    {
        const Steps steps = FindSteps(from.y, down, visible.y1, visible.y2);
        WalkLine(height, width, {std::max<std::int64_t>(steps.first, 0), std::min(steps.last, height)},
                 [&](std::int64_t y, std::int64_t x, int coverage) { paint(x, y, coverage); });
    }
}

void ZyRaster::LineF(const ZyPixelView& target, ZyPointF from, ZyPointF to, ZyColor color, ZyColorOp op)
{
    const auto is_finite = [](ZyPointF point) { return std::isfinite(point.x) && std::isfinite(point.y); };
    if (!is_finite(from) || !is_finite(to) ||
        (std::abs(from.x - to.x) < samePoint && std::abs(from.y - to.y) < samePoint))
        return;
    if (from.x > to.x)
        std::swap(from, to);
    if ((IsFar(from) || IsFar(to)) && !CutFarAway(from, to))
        return;

    const double length = std::sqrt((to.x - from.x) * (to.x - from.x) + (to.y - from.y) * (to.y - from.y));
    ZyPointF step = length > 0 ? ZyPointF{(to.x - from.x) / length, (to.y - from.y) / length} : ZyPointF{1, 0};
    if (step.x < 0.001 && step.y < 0) // All but upright lines begin at their left end, these at their top.
    {
        from = to;
        step = {-step.x, -step.y};
    }

    // Samples lie one pixel apart from the start on. Only those are visited that can reach a visible pixel.
    const ZyPainter painter(target, color, op);
    const ZyRect& visible = painter.GetVisible();
    const bool is_steep = std::abs(step.y) > step.x;
    const double speed = is_steep ? step.y : step.x;
    const auto [near, far] = std::minmax({((is_steep ? visible.y1 - from.y : visible.x1 - from.x) - 1) / speed,
                                          ((is_steep ? visible.y2 - from.y : visible.x2 - from.x) + 1) / speed});
    const int last = int(std::min(far, length));
    for (int sample = int(std::max(near, 0.0)); sample <= last; ++sample)
        PaintSample(painter, from.x + sample * step.x, from.y + sample * step.y);
}

void ZyRaster::PolyLine(const ZyPixelView& target, std::span<const ZyPoint> points, ZyColor color, ZyColorOp op)
{
    for (std::size_t i = 1; i < points.size(); ++i)
        Line(target, points[i - 1], points[i], color, op);
}
