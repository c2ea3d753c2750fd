/*
 * Gives a part of a drawer's surface its own coordinates, so that code can paint there as if it
 * began at (0, 0). Positions going to the parent have the origin added, and the clip rectangle
 * coming back has it subtracted. Style, state, clipping and pen are the parent's own, so a change
 * made here is also seen by whoever paints on the parent. As the parent may be such a drawer
 * itself, origins add up: (30, 10) and (5, 5) make (35, 15).
 */
#pragma once

#include "drawing/ZyDrawer.h"

#include <optional>

/// Paints a part of another drawer's surface in coordinates of its own: the origin is added to every point.
///
/// The other drawer must outlive it.
class ZySubDrawer final : public ZyDrawer
{
public:
    /// Without a size, the surface ends where the other one does.
    ZySubDrawer(ZyDrawer& parent, ZyPoint origin, std::optional<ZySize> size = {})
        : m_parent(parent), m_origin(origin), m_size(size)
    {}

    // Without a size of its own the width is worked out at each call and follows the parent: 200
    // wide with an origin at 30 leaves 170. The size is only reported; drawing isn't clipped to
    // it.
    int GetWidth() const override { return m_size ? m_size->x : m_parent.GetWidth() - m_origin.x; }
    int GetHeight() const override { return m_size ? m_size->y : m_parent.GetHeight() - m_origin.y; }
    // The way back from the parent's coordinates: with an origin at 30, a clip from 50 to 90 reads
    // as 20 to 60. Handing the result to SetClipRect restores the same clip.
    ZyRect GetClipRect() const override { return Move(m_parent.GetClipRect(), ZyPoint{} - m_origin); }
    // Replaces the parent's clip, which stays in force after this drawer is gone. Whoever narrows
    // it has to put the old one back.
    void SetClipRect(const ZyRect& rect) override { m_parent.SetClipRect(Move(rect, m_origin)); }

    // What the style provides has no position, so these calls pass straight through.
    const ZyBitmap& GetStdIcon(ZyStdIcon icon) const override { return m_parent.GetStdIcon(icon); }
    const ZyBitmap& GetStdBitmap(ZyStdBitmap bitmap) const override { return m_parent.GetStdBitmap(bitmap); }
    const ZyFont& GetStdFont(ZyStdFont font) const override { return m_parent.GetStdFont(font); }
    ZyColor GetStdColor(ZyStdColor color) const override { return m_parent.GetStdColor(color); }
    int GetMetric(ZyStyleMetric metric) const override { return m_parent.GetMetric(metric); }
    std::uint8_t GetStateAlpha() const override { return m_parent.GetStateAlpha(); }
    // Scales a length and not a position, hence without the origin.
    int ScaleX(int length) const override { return m_parent.ScaleX(length); }
    int ScaleY(int length) const override { return m_parent.ScaleY(length); }
    ZyDrawState GetState() const override { return m_parent.GetState(); }
    // Changes the state for the parent and for other drawers on top of it too.
    void SetState(ZyDrawState state) override { m_parent.SetState(state); }

    void BitBlt(const ZyRect& destination, const ZyBitmap& bitmap, ZyPoint from, std::uint8_t opacity,
                ZyColorOp op) override;
    void PatBlt(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, std::uint8_t opacity,
                ZyColorOp op) override;
    void StretchBlt(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, std::uint8_t opacity,
                    ZyColorOp op) override;
    void StretchBltH(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, std::uint8_t opacity,
                     ZyColorOp op) override;
    void StretchBltV(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, std::uint8_t opacity,
                     ZyColorOp op) override;
    void AlphaMask(const ZyRect& destination, const ZyAlphaMask& mask, ZyPoint from, ZyColor color,
                   ZyColorOp op) override;
    void AlignedTextOut(const ZyFont& font, const ZyRect& rect, const ZyString& text, std::uint8_t placement,
                        ZyColor color, ZyColorOp op) override;

    // The pen is kept by the parent. Moving it there between MoveTo and LineTo changes where the
    // line starts.
    void MoveTo(ZyPoint point) override { m_parent.MoveTo(point + m_origin); }
    void LineTo(ZyPoint point, ZyColor color, ZyColorOp op) override { m_parent.LineTo(point + m_origin, color, op); }
    void MoveToF(ZyPointF point) override { m_parent.MoveToF(Translate(point)); }
    void LineToF(ZyPointF point, ZyColor color, ZyColorOp op) override
    {
        m_parent.LineToF(Translate(point), color, op);
    }
    void PolyLine(std::span<const ZyPoint> points, ZyColor color, ZyColorOp op) override;

    void Rectangle(const ZyRect& rect, ZyColor color, ZyColorOp op) override;
    void FillRectangle(const ZyRect& rect, ZyColor color, ZyColorOp op) override;
    void RoundRectangle(const ZyRect& rect, int radius, ZyColor color, ZyColorOp op) override;
    void FillRoundRectangle(const ZyRect& rect, int radius, ZyColor color, ZyColorOp op) override;
    void Circle(ZyPoint center, int radius, ZyColor color, ZyColorOp op) override;
    void FillCircle(ZyPoint center, int radius, ZyColor color, ZyColorOp op) override;
    void FillPolygon(std::span<const ZyPoint> points, ZyColor color, ZyColorOp op) override;
    void Curve(int firstColumn, std::span<const double> rows, ZyColor color, int lineWidth) override;
    void FillCurve(int firstColumn, std::span<const double> rows, double baseline, ZyColor color,
                   ZyColorOp op) override;

    ZyColor GetPixel(ZyPoint point) const override { return m_parent.GetPixel(point + m_origin); }
    void SetPixel(ZyPoint point, ZyColor color) override { m_parent.SetPixel(point + m_origin, color); }

private:
    // Moves by whole pixels and keeps the fraction: with an origin of (30, 10), the point (2.5,
    // 3.25) becomes (32.5, 13.25).
    ZyPointF Translate(ZyPointF point) const { return point + ZyPointF{double(m_origin.x), double(m_origin.y)}; }

    ZyDrawer& m_parent;
    ZyPoint m_origin;
    // Empty means the rest of the parent's surface, which is different from a size of zero.
    std::optional<ZySize> m_size;
};
