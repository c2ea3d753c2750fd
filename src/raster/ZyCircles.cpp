#include "raster/ZyPainter.h"
#include "raster/ZyShapes.h"

#include <cmath>

namespace
{
/// A rectangle with round corners, given by the centres of its corners. A circle is one whose corners coincide.
struct Rounded
{
    std::int64_t left, top, right, bottom;
    std::int64_t radius;
};

Rounded Round(const ZyRect& rect, int radius)
{
    const std::int64_t room = std::min((static_cast<std::int64_t>(rect.x2) - rect.x1) / 2,
                                       (static_cast<std::int64_t>(rect.y2) - rect.y1) / 2);
    const std::int64_t r = std::clamp<std::int64_t>(radius, 0, room);
    return {rect.x1 + r, rect.y1 + r, rect.x2 - r, rect.y2 - r, r};
}

/// Where the exact circle crosses a column: between the outer row and the one inside it, which share the coverage.
struct Crossing
{
    std::int64_t outer;
    std::uint8_t coverage;
};

Crossing Cross(std::int64_t radius, std::int64_t column)
{
    const float exact = std::sqrt(static_cast<float>(radius * radius - column * column));
    const std::int64_t outer = static_cast<std::int64_t>(exact + 1.0f);
    const float gap =
        std::min(std::abs(static_cast<float>(outer) - exact), 1.0f); // Of huge circles, floats know only even rows.
    return {outer, static_cast<std::uint8_t>(255.0f - gap * 255.0f)};
}

/// The first column at which the arc that began at the top has reached the diagonal.
std::int64_t FindDiagonal(std::int64_t radius)
{
    std::int64_t column =
        std::max<std::int64_t>(1, static_cast<std::int64_t>(static_cast<double>(radius) * 0.70710678) - 2);
    while (Cross(radius, column).outer > column + 1)
        ++column;
    return column;
}

/// Paints an eighth of a circle.
///
/// @param first, last  the columns that can be seen, counted from the centre
/// @param ownsDiagonal  whether the pixel on the diagonal belongs to this eighth, not to its neighbour
/// @param paint  takes a column, a row and a coverage
template <typename Paint>
void PaintArc(std::int64_t radius, std::int64_t first, std::int64_t last, bool ownsDiagonal, const Paint& paint)
{
    const std::int64_t diagonal = FindDiagonal(radius);
    last = std::min(last, diagonal);
    for (std::int64_t column = std::max<std::int64_t>(first, 1); column <= last; ++column)
    {
        const Crossing crossing = Cross(radius, column);
        const bool endsOutside = column == diagonal && crossing.outer <= column;
        if (ownsDiagonal || !endsOutside)
            paint(column, crossing.outer, crossing.coverage);
        if (crossing.coverage < 255 && (column < diagonal || (ownsDiagonal && !endsOutside)))
            paint(column, crossing.outer - 1, static_cast<std::uint8_t>(255 - crossing.coverage));
    }
}

void PaintArcs(const ZyPainter& painter, const Rounded& shape)
{
    const ZyRect& visible = painter.GetVisible();
    const std::int64_t r = shape.radius;
    for (const int side : {1, -1})
    {
        const std::int64_t x = side > 0 ? shape.right : shape.left;
        PaintArc(r, side > 0 ? visible.x1 - x : x - visible.x2, side > 0 ? visible.x2 - x : x - visible.x1, true,
                 [&](std::int64_t column, std::int64_t row, std::uint8_t coverage) {
                     painter.PaintPixel(x + side * column, shape.bottom + row, coverage);
                     painter.PaintPixel(x + side * column, shape.top - row, coverage);
                 });
        const std::int64_t y = side > 0 ? shape.bottom : shape.top;
        PaintArc(r, side > 0 ? visible.y1 - y : y - visible.y2, side > 0 ? visible.y2 - y : y - visible.y1, false,
                 [&](std::int64_t column, std::int64_t row, std::uint8_t coverage) {
                     painter.PaintPixel(shape.right + row, y + side * column, coverage);
                     painter.PaintPixel(shape.left - row, y + side * column, coverage);
                 });
    }
}

void PaintOutline(const ZyPixelView& target, const Rounded& shape, ZyColor color, ZyColorOp op)
{
    if (shape.radius == 0)
        return ZyRaster::Rectangle(target,
                                   {static_cast<int>(shape.left), static_cast<int>(shape.top),
                                    static_cast<int>(shape.right), static_cast<int>(shape.bottom)},
                                   color, op);
    const ZyPainter painter(target, color, op);
    if (painter.GetVisible().IsEmpty())
        return;
    painter.PaintRow(shape.top - shape.radius, shape.left, shape.right);
    painter.PaintRow(shape.bottom + shape.radius, shape.left, shape.right);
    painter.PaintColumn(shape.left - shape.radius, shape.top, shape.bottom);
    painter.PaintColumn(shape.right + shape.radius, shape.top, shape.bottom);
    PaintArcs(painter, shape);
}

/// How much of a pixel the disc covers: all up to the radius, then less over the next pixel outward.
std::uint8_t GetRimCoverage(std::int64_t radius, std::int64_t dx, std::int64_t dy)
{
    const float covered = static_cast<float>(radius) - std::sqrt(static_cast<float>(dx * dx + dy * dy)) + 1.0f;
    return static_cast<std::uint8_t>(std::clamp(covered, 0.0f, 1.0f) * 255.0f);
}

/// Paints a row that the corners shorten by a distance from their centres. Its ends are smooth; in the outermost rows
/// all of the corner is.
void PaintShortRow(const ZyPainter& painter, const Rounded& shape, std::int64_t y, std::int64_t dy, float reach)
{
    const double edge = static_cast<double>(std::abs(dy)) - 0.5;
    const float exact = std::sqrt(static_cast<float>(static_cast<double>(shape.radius * shape.radius) - edge * edge));
    const std::int64_t half = static_cast<std::int64_t>(exact + reach);
    const std::int64_t smooth = std::abs(dy) == shape.radius ? half : 1;

    painter.PaintRow(y, shape.left - half + smooth, shape.right + half - smooth);
    for (std::int64_t dx = half; dx > half - smooth; --dx)
    {
        const std::uint8_t coverage = GetRimCoverage(shape.radius, dx, dy);
        painter.PaintPixel(shape.left - dx, y, coverage);
        painter.PaintPixel(shape.right + dx, y, coverage);
    }
}

/// @param reach  how far a row must reach into a pixel, from 1 downwards, to paint it
void PaintInside(const ZyPainter& painter, const Rounded& shape, float reach)
{
    const ZyRect& visible = painter.GetVisible();
    const std::int64_t last = std::min<std::int64_t>(visible.y2, shape.bottom + shape.radius);
    for (std::int64_t y = std::max<std::int64_t>(visible.y1, shape.top - shape.radius); y <= last; ++y)
    {
        const std::int64_t dy = std::min<std::int64_t>(y - shape.top, 0) + std::max<std::int64_t>(y - shape.bottom, 0);
        if (dy == 0)
            painter.PaintRow(y, shape.left - shape.radius, shape.right + shape.radius);
        else
            PaintShortRow(painter, shape, y, dy, reach);
    }
}
} // namespace

void ZyRaster::RoundRectangle(const ZyPixelView& target, const ZyRect& rect, int radius, ZyColor color, ZyColorOp op)
{
    if (!rect.IsEmpty())
        PaintOutline(target, Round(rect, radius), color, op);
}

void ZyRaster::FillRoundRectangle(const ZyPixelView& target, const ZyRect& rect, int radius, ZyColor color,
                                  ZyColorOp op)
{
    if (!rect.IsEmpty())
        PaintInside(ZyPainter(target, color, op), Round(rect, radius), 0.99f);
}

void ZyRaster::Circle(const ZyPixelView& target, ZyPoint center, int radius, ZyColor color, ZyColorOp op)
{
    if (radius >= 0)
        PaintOutline(target, {center.x, center.y, center.x, center.y, radius}, color, op);
}

void ZyRaster::FillCircle(const ZyPixelView& target, ZyPoint center, int radius, ZyColor color, ZyColorOp op)
{
    if (radius > 0)
        PaintInside(ZyPainter(target, color, op), {center.x, center.y, center.x, center.y, radius}, 0.5f);
}
