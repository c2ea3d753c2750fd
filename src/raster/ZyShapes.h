#pragma once

#include "raster/ZyColorOp.h"
#include "raster/ZyPixelView.h"

#include <optional>
#include <span>

/// Makes a colour weaker from row to row, with the square of the distance that is left to the weakest one.
struct ZyRowFade
{
    double strongest; ///< The row that gets all of the colour, as do those beyond it.
    double weakest;   ///< The row that gets the least of it, as do those beyond it.
    float least;      ///< A share of the colour's alpha.
};

/// What lies between a curve and a baseline.
struct ZyCurveArea
{
    std::span<const double> rows;
    ZyColor color;
    std::optional<ZyRowFade> fade{};
};

/// Draws shapes into pixels, only inside the target's clip rectangle.
///
/// Painting a shape in any set of clip rectangles gives the picture that painting it whole gives. Shapes may reach any
/// distance beyond the pixels; coordinates that are not finite draw nothing.
namespace ZyRaster
{
/// With Copy, and with Alphablend in an opaque colour, the pixels become exactly that colour, alpha included.
void FillRectangle(const ZyPixelView& target, const ZyRect& rect, ZyColor color, ZyColorOp op);

/// One pixel wide; each pixel is painted once.
void Rectangle(const ZyPixelView& target, const ZyRect& rect, ZyColor color, ZyColorOp op);

/// A radius that is too large for the rectangle is reduced.
void RoundRectangle(const ZyPixelView& target, const ZyRect& rect, int radius, ZyColor color, ZyColorOp op);
void FillRoundRectangle(const ZyPixelView& target, const ZyRect& rect, int radius, ZyColor color, ZyColorOp op);

void Circle(const ZyPixelView& target, ZyPoint center, int radius, ZyColor color, ZyColorOp op);
void FillCircle(const ZyPixelView& target, ZyPoint center, int radius, ZyColor color, ZyColorOp op);

/// A smooth line that includes both ends. Equal ends draw nothing.
void Line(const ZyPixelView& target, ZyPoint from, ZyPoint to, ZyColor color, ZyColorOp op);

/// A smooth line between points that need not lie on whole pixels. Equal ends draw nothing.
void LineF(const ZyPixelView& target, ZyPointF from, ZyPointF to, ZyColor color, ZyColorOp op);

/// Joins the points by lines; each joint is painted by both of its lines.
void PolyLine(const ZyPixelView& target, std::span<const ZyPoint> points, ZyColor color, ZyColorOp op);

/// The polygon is closed by itself.
void FillPolygon(const ZyPixelView& target, std::span<const ZyPoint> points, ZyColor color, ZyColorOp op);

/// Blends a smooth line through one row for each column from firstColumn on. It looks like lines of LineF from each
/// point to the next, and takes a fraction of their time. A wider line is as wide in every direction.
void Curve(const ZyPixelView& target, int firstColumn, std::span<const double> rows, ZyColor color, int lineWidth = 1);

/// Fills between a curve and its baseline. The curve has one row for each column from firstColumn on; rows are rounded
/// to whole pixels, halves upwards, and both ends of a column are painted.
void FillCurve(const ZyPixelView& target, int firstColumn, std::span<const double> rows, double baseline, ZyColor color,
               ZyColorOp op);

/// One after the other, as FillCurve does, but with each row of a large picture in the processor's cache.
void FillCurves(const ZyPixelView& target, int firstColumn, std::span<const ZyCurveArea> areas, double baseline,
                ZyColorOp op);
} // namespace ZyRaster
