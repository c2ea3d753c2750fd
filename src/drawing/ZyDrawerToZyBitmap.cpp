/*
 * Paints into a bitmap in the coordinates of a drawer. Shapes and pictures are passed on to
 * ZyRaster, together with a view of the bitmap that has the drawer's origin. The clip rectangle
 * lives in the bitmap, so drawers of the same bitmap share it, while each drawer has two pens of
 * its own. Text takes a longer way: it is shortened if the placement asks for it, laid out in
 * lines and painted glyph by glyph through masks.
 */
#include "drawing/ZyDrawerToZyBitmap.h"

#include "drawing/ZyAlphaMask.h"
#include "drawing/ZyBitmap.h"
#include "drawing/ZyFont.h"
#include "drawing/ZyTextLayouter.h"
#include "raster/ZyBlits.h"
#include "raster/ZyShapes.h"
#include "raster/ZySpanOp.h"

namespace
{
/// Lines in other operations don't move the pen either.
bool DrawsAnything(ZyColorOp op) { return ZySpanOp::Find(op) != nullptr; }

// Moves a pen along the baseline and paints each glyph's mask where the pen stands. The line comes
// by value, so the spread that hands out the extra room here is a copy of the layouter's.
void PaintLine(const ZyPixelView& target, const ZyFont& font, const ZyString& text, ZyTextLine line, ZyColor color,
               ZyColorOp op)
{
    // The line's position is its top; the ascent leads down to the baseline.
    ZyPoint pen = line.position + ZyPoint{0, font.GetAscent()};
    for (std::size_t i = line.start; i < line.start + line.length; ++i)
    {
        const char16_t character = text[i];
        // A hidden character takes no room either: the pen stays where it is.
        if (ZyIsHidden(character))
            continue;

        const ZyGlyph& glyph = font.FindGlyph(character);
        ZyRaster::AlphaMask(target, glyph.GetArea(pen), glyph.mask.GetView(), {}, color, op);
        // The gap goes behind every character that isn't hidden, blanks included; a blank then
        // gets its own share on top.
        pen = pen + glyph.advance + ZyPoint{font.GetSpaceBetweenChars() + line.spread.GetGap(), 0};
        if (ZyIsBlank(character))
            pen.x += line.spread.TakeBlank();
    }
}

void PaintText(const ZyPixelView& target, const ZyFont& font, const ZyRect& rect, const ZyString& text,
               std::uint8_t placement, ZyColor color, ZyColorOp op)
{
    // Saves the layout, and holds for every operation, even one that would copy the colour.
    if (color.alpha == 0)
        return;
    // Calls itself once with the shortened text and without the ellipsis bits, or it would never
    // end. Placement 34 shortens in the middle and goes on as 2, aligned right. If both bits are
    // set, the middle wins.
    if (constexpr int ellipses = ZyTextEllipsis | ZyTextEllipsisBehind; placement & ellipses)
        return PaintText(target, font, rect, font.Shorten(text, rect.GetWidth(), placement & ZyTextEllipsis),
                         placement & ~ellipses, color, op);
    const ZyTextLayouter layouter(font, rect, text, placement);
    for (const ZyTextLine& line : layouter.GetLines())
    {
        // Relies on lines that come from top to bottom. The first line is painted even if it
        // begins below the rectangle; a later one that begins exactly at y2 still counts as
        // inside.
        if (line.position.y > rect.y2 && line.start > 0)
            break;
        PaintLine(target, font, text, line, color, op);
    }
}
} // namespace

ZyPixelView ZyDrawerToZyBitmap::GetView() const
{
    // With the origin in the view, its rows and columns are counted in the drawer's coordinates,
    // as GetPixel and SetPixel need it.
    ZyPixelView view = m_bitmap.GetView();
    view.origin = m_origin;
    return view;
}

// The bitmap counts from its own corner, so the origin is taken off here and added in SetClipRect.
// With an origin of 10, columns 10 to 50 of the bitmap read as 0 to 40.
ZyRect ZyDrawerToZyBitmap::GetClipRect() const { return ZyMove(m_bitmap.GetClipRect(), ZyPoint{} - m_origin); }

void ZyDrawerToZyBitmap::SetClipRect(const ZyRect& rect) { m_bitmap.SetClipRect(ZyMove(rect, m_origin)); }

void ZyDrawerToZyBitmap::BitBlt(const ZyRect& destination, const ZyBitmap& bitmap, ZyPoint from, std::uint8_t opacity,
                                ZyColorOp op)
{
    // Only the target's view gets this drawer's origin; the point to copy from is counted in the
    // source bitmap.
    ZyRaster::BitBlt(GetView(), destination, bitmap.GetView(), from, opacity, op);
}

void ZyDrawerToZyBitmap::PatBlt(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                                std::uint8_t opacity, ZyColorOp op)
{
    ZyRaster::PatBlt(GetView(), destination, bitmap.GetView(), part, opacity, op);
}

void ZyDrawerToZyBitmap::StretchBlt(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                                    std::uint8_t opacity, ZyColorOp op)
{
    ZyRaster::StretchBlt(GetView(), destination, bitmap.GetView(), part, opacity, op);
}

void ZyDrawerToZyBitmap::StretchBltH(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                                     std::uint8_t opacity, ZyColorOp op)
{
    ZyRaster::StretchBltH(GetView(), destination, bitmap.GetView(), part, opacity, op);
}

void ZyDrawerToZyBitmap::StretchBltV(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                                     std::uint8_t opacity, ZyColorOp op)
{
    ZyRaster::StretchBltV(GetView(), destination, bitmap.GetView(), part, opacity, op);
}

void ZyDrawerToZyBitmap::AlphaMask(const ZyRect& destination, const ZyAlphaMask& mask, ZyPoint from, ZyColor color,
                                   ZyColorOp op)
{
    ZyRaster::AlphaMask(GetView(), destination, mask.GetView(), from, color, op);
}

void ZyDrawerToZyBitmap::AlignedTextOut(const ZyFont& font, const ZyRect& rect, const ZyString& text,
                                        std::uint8_t placement, ZyColor color, ZyColorOp op)
{
    // A line height of 10 gets no shadow, 11 does. The shadow is painted first so that the text
    // lies over it, and its rectangle is moved but not resized, so both wrap at the same width.
    if (font.GetLineHeight() > 10)
    {
        const ZyColor shadow = color.Inverted().Faded(m_textShadowAlpha);
        PaintText(GetView(), font, ZyMove(rect, {1, 1}), text, placement, shadow, op);
    }
    PaintText(GetView(), font, rect, text, placement, color, op);
}

void ZyDrawerToZyBitmap::LineTo(ZyPoint point, ZyColor color, ZyColorOp op)
{
    if (!DrawsAnything(op))
        return;
    ZyRaster::Line(GetView(), m_pen, point, color, op);
    // Has to follow the painting, as the old pen is where the line begins.
    m_pen = point;
}

void ZyDrawerToZyBitmap::LineToF(ZyPointF point, ZyColor color, ZyColorOp op)
{
    if (!DrawsAnything(op))
        return;
    ZyRaster::LineF(GetView(), m_penF, point, color, op);
    m_penF = point;
}

void ZyDrawerToZyBitmap::PolyLine(std::span<const ZyPoint> points, ZyColor color, ZyColorOp op)
{
    // An empty span has no last point for the pen to move to.
    if (points.empty() || !DrawsAnything(op))
        return;
    ZyRaster::PolyLine(GetView(), points, color, op);
    m_pen = points.back();
}

void ZyDrawerToZyBitmap::Rectangle(const ZyRect& rect, ZyColor color, ZyColorOp op)
{
    ZyRaster::Rectangle(GetView(), rect, color, op);
}

void ZyDrawerToZyBitmap::FillRectangle(const ZyRect& rect, ZyColor color, ZyColorOp op)
{
    ZyRaster::FillRectangle(GetView(), rect, color, op);
}

void ZyDrawerToZyBitmap::RoundRectangle(const ZyRect& rect, int radius, ZyColor color, ZyColorOp op)
{
    ZyRaster::RoundRectangle(GetView(), rect, radius, color, op);
}

void ZyDrawerToZyBitmap::FillRoundRectangle(const ZyRect& rect, int radius, ZyColor color, ZyColorOp op)
{
    ZyRaster::FillRoundRectangle(GetView(), rect, radius, color, op);
}

void ZyDrawerToZyBitmap::Circle(ZyPoint center, int radius, ZyColor color, ZyColorOp op)
{
    ZyRaster::Circle(GetView(), center, radius, color, op);
}

void ZyDrawerToZyBitmap::FillCircle(ZyPoint center, int radius, ZyColor color, ZyColorOp op)
{
    ZyRaster::FillCircle(GetView(), center, radius, color, op);
}

void ZyDrawerToZyBitmap::FillPolygon(std::span<const ZyPoint> points, ZyColor color, ZyColorOp op)
{
    ZyRaster::FillPolygon(GetView(), points, color, op);
}

void ZyDrawerToZyBitmap::Curve(int firstColumn, std::span<const double> rows, ZyColor color, int lineWidth)
{
    ZyRaster::Curve(GetView(), firstColumn, rows, color, lineWidth);
}

void ZyDrawerToZyBitmap::FillCurve(int firstColumn, std::span<const double> rows, double baseline, ZyColor color,
                                   ZyColorOp op)
{
    ZyRaster::FillCurve(GetView(), firstColumn, rows, baseline, color, op);
}

void ZyDrawerToZyBitmap::FillCurves(int firstColumn, std::span<const ZyCurveArea> areas, double baseline, ZyColorOp op)
{
    ZyRaster::FillCurves(GetView(), firstColumn, areas, baseline, op);
}

ZyColor ZyDrawerToZyBitmap::GetPixel(ZyPoint point) const
{
    // The clip rectangle and the view use the same coordinates, so the point needs no conversion.
    // The test comes first: pixels are accessed only inside the clip rectangle.
    return GetClipRect().Contains(point) ? GetView().GetRow(point.y)[point.x] : ZyColor::FromRGB(0);
}

void ZyDrawerToZyBitmap::SetPixel(ZyPoint point, ZyColor color)
{
    // Replaces the pixel, its alpha included, instead of blending with it.
    if (GetClipRect().Contains(point))
        GetView().GetRow(point.y)[point.x] = color;
}
