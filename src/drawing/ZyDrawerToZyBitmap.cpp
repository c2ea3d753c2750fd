#include "drawing/ZyDrawerToZyBitmap.h"

#include "core/ZyException.h"
#include "core/ZyTranslate.h"
#include "drawing/ZyAlphaMask.h"
#include "raster/ZyBlits.h"
#include "raster/ZyShapes.h"

namespace
{
[[noreturn]] void ThrowNoStyle() { throw ZyException(ZyTranslate("This drawer has no style.")); }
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

void ZyDrawerToZyBitmap::LineTo(ZyPoint point, ZyColor color, ZyColorOp op)
{
    ZyRaster::Line(m_bitmap.GetView(), m_pen, point, color, op);
    m_pen = point;
}

void ZyDrawerToZyBitmap::LineToF(ZyPointF point, ZyColor color, ZyColorOp op)
{
    ZyRaster::LineF(m_bitmap.GetView(), m_penF, point, color, op);
    m_penF = point;
}

void ZyDrawerToZyBitmap::PolyLine(std::span<const ZyPoint> points, ZyColor color, ZyColorOp op)
{
    if (points.empty())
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
