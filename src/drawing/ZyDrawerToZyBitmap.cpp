#include "drawing/ZyDrawerToZyBitmap.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "drawing/ZyAlphaMask.h"
#include "drawing/ZyFont.h"
#include "drawing/ZyTextLayouter.h"
#include "raster/ZyBlits.h"
#include "raster/ZyShapes.h"
#include "raster/ZySpanOp.h"

namespace
{
/// Lines in other operations don't move the pen either.
bool DrawsAnything(ZyColorOp op) { return ZySpanOp::Find(op) != nullptr; }

[[noreturn]] void ThrowNoStyle() { throw ZyException(ZyTranslate("This drawer has no style.")); }

void PaintLine(const ZyPixelView& target, const ZyFont& font, const ZyString& text, ZyTextLine line, ZyColor color,
               ZyColorOp op)
{
    ZyPoint pen = line.position + ZyPoint{0, font.GetAscent()};
    for (std::size_t i = line.start; i < line.start + line.length; ++i)
    {
        const char16_t character = text[i];
        const bool isBlank = character == ' ' || character == '\t';
        if (character < ' ' && !isBlank)
            continue;

        const ZyGlyph& glyph = font.FindGlyph(character);
        const ZyPoint corner = pen + glyph.position;
        const ZyRect area = ZyRect::FromSize(corner.x, corner.y, glyph.mask.GetWidth(), glyph.mask.GetHeight());
        ZyRaster::AlphaMask(target, area, glyph.mask.GetView(), {}, color, op);

        pen = pen + glyph.advance + ZyPoint{font.GetSpaceBetweenChars() + line.extraSpace, 0};
        if (isBlank && line.blankCount > 0)
        {
            const int share = line.blankSpace / line.blankCount--;
            line.blankSpace -= share;
            pen.x += share;
        }
    }
}

void PaintText(const ZyPixelView& target, const ZyFont& font, const ZyRect& rect, const ZyString& text,
               std::uint8_t placement, ZyColor color, ZyColorOp op)
{
    if (color.alpha == 0)
        return;
    if (placement & ZyTextEllipsis)
        return PaintText(target, font, rect, font.Shorten(text, rect.GetWidth()), placement & ~ZyTextEllipsis, color,
                         op);
    const ZyTextLayouter layouter(font, rect, text, placement);
    for (const ZyTextLine& line : layouter.GetLines())
    {
        if (line.position.y > rect.y2 && line.start > 0)
            break;
        PaintLine(target, font, text, line, color, op);
    }
}
} // namespace

const ZyBitmap& ZyDrawerToZyBitmap::GetStdIcon(ZyStdIcon) const { ThrowNoStyle(); }
const ZyBitmap& ZyDrawerToZyBitmap::GetStdBitmap(ZyStdBitmap) const { ThrowNoStyle(); }
const ZyFont& ZyDrawerToZyBitmap::GetStdFont(ZyStdFont) const { ThrowNoStyle(); }
ZyColor ZyDrawerToZyBitmap::GetStdColor(ZyStdColor) const { ThrowNoStyle(); }
int ZyDrawerToZyBitmap::GetMetric(ZyStyleMetric) const { ThrowNoStyle(); }
std::uint8_t ZyDrawerToZyBitmap::GetStateAlpha() const { ThrowNoStyle(); }
int ZyDrawerToZyBitmap::ScaleX(int) const { ThrowNoStyle(); }
int ZyDrawerToZyBitmap::ScaleY(int) const { ThrowNoStyle(); }
ZyDrawState ZyDrawerToZyBitmap::GetState() const { ThrowNoStyle(); }
void ZyDrawerToZyBitmap::SetState(ZyDrawState) { ThrowNoStyle(); }

void ZyDrawerToZyBitmap::BitBlt(const ZyRect& destination, const ZyBitmap& bitmap, ZyPoint from, std::uint8_t opacity,
                                ZyColorOp op)
{
    ZyRaster::BitBlt(m_bitmap.GetView(), destination, bitmap.GetView(), from, opacity, op);
}

void ZyDrawerToZyBitmap::PatBlt(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                                std::uint8_t opacity, ZyColorOp op)
{
    ZyRaster::PatBlt(m_bitmap.GetView(), destination, bitmap.GetView(), part, opacity, op);
}

void ZyDrawerToZyBitmap::StretchBlt(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                                    std::uint8_t opacity, ZyColorOp op)
{
    ZyRaster::StretchBlt(m_bitmap.GetView(), destination, bitmap.GetView(), part, opacity, op);
}

void ZyDrawerToZyBitmap::StretchBltH(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                                     std::uint8_t opacity, ZyColorOp op)
{
    ZyRaster::StretchBltH(m_bitmap.GetView(), destination, bitmap.GetView(), part, opacity, op);
}

void ZyDrawerToZyBitmap::StretchBltV(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                                     std::uint8_t opacity, ZyColorOp op)
{
    ZyRaster::StretchBltV(m_bitmap.GetView(), destination, bitmap.GetView(), part, opacity, op);
}

void ZyDrawerToZyBitmap::AlphaMask(const ZyRect& destination, const ZyAlphaMask& mask, ZyPoint from, ZyColor color,
                                   ZyColorOp op)
{
    ZyRaster::AlphaMask(m_bitmap.GetView(), destination, mask.GetView(), from, color, op);
}

void ZyDrawerToZyBitmap::AlignedTextOut(const ZyFont& font, const ZyRect& rect, const ZyString& text,
                                        std::uint8_t placement, ZyColor color, ZyColorOp op)
{
    if (font.GetLineHeight() > 10)
    {
        const ZyColor shadow = color.Inverted().Faded(m_textShadowAlpha);
        PaintText(m_bitmap.GetView(), font, Move(rect, {1, 1}), text, placement, shadow, op);
    }
    PaintText(m_bitmap.GetView(), font, rect, text, placement, color, op);
}

void ZyDrawerToZyBitmap::LineTo(ZyPoint point, ZyColor color, ZyColorOp op)
{
    if (!DrawsAnything(op))
        return;
    ZyRaster::Line(m_bitmap.GetView(), m_pen, point, color, op);
    m_pen = point;
}

void ZyDrawerToZyBitmap::LineToF(ZyPointF point, ZyColor color, ZyColorOp op)
{
    if (!DrawsAnything(op))
        return;
    ZyRaster::LineF(m_bitmap.GetView(), m_penF, point, color, op);
    m_penF = point;
}

void ZyDrawerToZyBitmap::PolyLine(std::span<const ZyPoint> points, ZyColor color, ZyColorOp op)
{
    if (points.empty() || !DrawsAnything(op))
        return;
    ZyRaster::PolyLine(m_bitmap.GetView(), points, color, op);
    m_pen = points.back();
}

void ZyDrawerToZyBitmap::Rectangle(const ZyRect& rect, ZyColor color, ZyColorOp op)
{
    ZyRaster::Rectangle(m_bitmap.GetView(), rect, color, op);
}

void ZyDrawerToZyBitmap::FillRectangle(const ZyRect& rect, ZyColor color, ZyColorOp op)
{
    ZyRaster::FillRectangle(m_bitmap.GetView(), rect, color, op);
}

void ZyDrawerToZyBitmap::RoundRectangle(const ZyRect& rect, int radius, ZyColor color, ZyColorOp op)
{
    ZyRaster::RoundRectangle(m_bitmap.GetView(), rect, radius, color, op);
}

void ZyDrawerToZyBitmap::FillRoundRectangle(const ZyRect& rect, int radius, ZyColor color, ZyColorOp op)
{
    ZyRaster::FillRoundRectangle(m_bitmap.GetView(), rect, radius, color, op);
}

void ZyDrawerToZyBitmap::Circle(ZyPoint center, int radius, ZyColor color, ZyColorOp op)
{
    ZyRaster::Circle(m_bitmap.GetView(), center, radius, color, op);
}

void ZyDrawerToZyBitmap::FillCircle(ZyPoint center, int radius, ZyColor color, ZyColorOp op)
{
    ZyRaster::FillCircle(m_bitmap.GetView(), center, radius, color, op);
}

void ZyDrawerToZyBitmap::FillPolygon(std::span<const ZyPoint> points, ZyColor color, ZyColorOp op)
{
    ZyRaster::FillPolygon(m_bitmap.GetView(), points, color, op);
}

void ZyDrawerToZyBitmap::Curve(int firstColumn, std::span<const double> rows, ZyColor color, int lineWidth)
{
    ZyRaster::Curve(m_bitmap.GetView(), firstColumn, rows, color, lineWidth);
}

void ZyDrawerToZyBitmap::FillCurve(int firstColumn, std::span<const double> rows, double baseline, ZyColor color,
                                   ZyColorOp op)
{
    ZyRaster::FillCurve(m_bitmap.GetView(), firstColumn, rows, baseline, color, op);
}

ZyColor ZyDrawerToZyBitmap::GetPixel(ZyPoint point) const
{
    return m_bitmap.GetClipRect().Contains(point) ? m_bitmap.GetRow(point.y)[point.x] : ZyColor::FromRGB(0);
}

void ZyDrawerToZyBitmap::SetPixel(ZyPoint point, ZyColor color)
{
    if (m_bitmap.GetClipRect().Contains(point))
        m_bitmap.GetRow(point.y)[point.x] = color;
}
