/*
 * Forwards each drawing call to the parent after adding the origin to whatever is a position on
 * the surface. Rectangles and centers are moved directly, while lists of points or rows are copied
 * first and the copies moved. Positions inside a bitmap or mask, lengths, colors and opacities
 * pass unchanged. Nothing is painted or clipped here; that is left to the parent.
 */
#include "drawing/ZySubDrawer.h"

#include <vector>

namespace
{
// Works on a copy, because the span is read-only and belongs to the caller. The copy lives until
// the parent's call returns, so the parent may not keep the span it gets.
std::vector<ZyPoint> MovePoints(std::span<const ZyPoint> points, ZyPoint by)
{
    std::vector<ZyPoint> moved(points.begin(), points.end());
    for (ZyPoint& point : moved)
        point = point + by;
    return moved;
}

// Curves give one row for each column, so only the vertical part of the origin belongs in here.
// Fractions are kept: a row of 4.5 moved by 10 is 14.5.
std::vector<double> MoveDown(std::span<const double> rows, int by)
{
    std::vector<double> moved(rows.begin(), rows.end());
    for (double& row : moved)
        row += by;
    return moved;
}
} // namespace

void ZySubDrawer::BitBlt(const ZyRect& destination, const ZyBitmap& bitmap, ZyPoint from, std::uint8_t opacity,
                         ZyColorOp op)
{
    // The point to copy from lies in the bitmap and must not move with the destination.
    m_parent.BitBlt(Move(destination, m_origin), bitmap, from, opacity, op);
}

void ZySubDrawer::PatBlt(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, std::uint8_t opacity,
                         ZyColorOp op)
{
    // The part is a rectangle of the bitmap, so it stays as it is; the same holds for the
    // stretching calls below.
    m_parent.PatBlt(Move(destination, m_origin), bitmap, part, opacity, op);
}

void ZySubDrawer::StretchBlt(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                             std::uint8_t opacity, ZyColorOp op)
{
    m_parent.StretchBlt(Move(destination, m_origin), bitmap, part, opacity, op);
}

void ZySubDrawer::StretchBltH(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                              std::uint8_t opacity, ZyColorOp op)
{
    m_parent.StretchBltH(Move(destination, m_origin), bitmap, part, opacity, op);
}

void ZySubDrawer::StretchBltV(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                              std::uint8_t opacity, ZyColorOp op)
{
    m_parent.StretchBltV(Move(destination, m_origin), bitmap, part, opacity, op);
}

void ZySubDrawer::AlphaMask(const ZyRect& destination, const ZyAlphaMask& mask, ZyPoint from, ZyColor color,
                            ZyColorOp op)
{
    m_parent.AlphaMask(Move(destination, m_origin), mask, from, color, op);
}

void ZySubDrawer::AlignedTextOut(const ZyFont& font, const ZyRect& rect, const ZyString& text, std::uint8_t placement,
                                 ZyColor color, ZyColorOp op)
{
    // The placement is relative to the rectangle and needs no change once that has moved.
    m_parent.AlignedTextOut(font, Move(rect, m_origin), text, placement, color, op);
}

void ZySubDrawer::PolyLine(std::span<const ZyPoint> points, ZyColor color, ZyColorOp op)
{
    m_parent.PolyLine(MovePoints(points, m_origin), color, op);
}

void ZySubDrawer::Rectangle(const ZyRect& rect, ZyColor color, ZyColorOp op)
{
    m_parent.Rectangle(Move(rect, m_origin), color, op);
}

void ZySubDrawer::FillRectangle(const ZyRect& rect, ZyColor color, ZyColorOp op)
{
    m_parent.FillRectangle(Move(rect, m_origin), color, op);
}

void ZySubDrawer::RoundRectangle(const ZyRect& rect, int radius, ZyColor color, ZyColorOp op)
{
    // A radius is a length, which the origin doesn't affect.
    m_parent.RoundRectangle(Move(rect, m_origin), radius, color, op);
}

void ZySubDrawer::FillRoundRectangle(const ZyRect& rect, int radius, ZyColor color, ZyColorOp op)
{
    m_parent.FillRoundRectangle(Move(rect, m_origin), radius, color, op);
}

void ZySubDrawer::Circle(ZyPoint center, int radius, ZyColor color, ZyColorOp op)
{
    m_parent.Circle(center + m_origin, radius, color, op);
}

void ZySubDrawer::FillCircle(ZyPoint center, int radius, ZyColor color, ZyColorOp op)
{
    m_parent.FillCircle(center + m_origin, radius, color, op);
}

void ZySubDrawer::FillPolygon(std::span<const ZyPoint> points, ZyColor color, ZyColorOp op)
{
    m_parent.FillPolygon(MovePoints(points, m_origin), color, op);
}

void ZySubDrawer::Curve(int firstColumn, std::span<const double> rows, ZyColor color, int lineWidth)
{
    m_parent.Curve(firstColumn + m_origin.x, MoveDown(rows, m_origin.y), color, lineWidth);
}

void ZySubDrawer::FillCurve(int firstColumn, std::span<const double> rows, double baseline, ZyColor color, ZyColorOp op)
{
    // The baseline is a row like the others and has to move with them, or the filled area would
    // change its height. With an origin of (30, 10), column 5, row 4.5 and baseline 20 become 35,
    // 14.5 and 30.
    m_parent.FillCurve(firstColumn + m_origin.x, MoveDown(rows, m_origin.y), baseline + m_origin.y, color, op);
}
