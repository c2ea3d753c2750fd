#pragma once

#include "drawing/ZyBitmap.h"
#include "drawing/ZyDrawer.h"

/// Paints into a bitmap, limited to the bitmap's clip rectangle. It has no style; who adds one derives from it.
class ZyDrawerToZyBitmap : public ZyDrawer
{
public:
    /// The bitmap must outlive the drawer.
    explicit ZyDrawerToZyBitmap(ZyBitmap& bitmap) : m_bitmap(bitmap) {}

    /// How strong the shadow is that texts get in the inverse colour, if their font is higher than 10 pixels.
    void SetTextShadowAlpha(std::uint8_t alpha) { m_textShadowAlpha = alpha; }

    int GetWidth() const override { return m_bitmap.GetWidth(); }
    int GetHeight() const override { return m_bitmap.GetHeight(); }
    ZyRect GetClipRect() const override { return m_bitmap.GetClipRect(); }
    void SetClipRect(const ZyRect& rect) override { m_bitmap.SetClipRect(rect); }

    const ZyBitmap& GetStdIcon(ZyStdIcon icon) const override;
    const ZyBitmap& GetStdBitmap(ZyStdBitmap bitmap) const override;
    const ZyFont& GetStdFont(ZyStdFont font) const override;
    ZyColor GetStdColor(ZyStdColor color) const override;
    int GetMetric(ZyStyleMetric metric) const override;
    std::uint8_t GetStateAlpha() const override;
    int ScaleX(int length) const override;
    int ScaleY(int length) const override;
    ZyDrawState GetState() const override;
    void SetState(ZyDrawState state) override;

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

    void MoveTo(ZyPoint point) override { m_pen = point; }
    void LineTo(ZyPoint point, ZyColor color, ZyColorOp op) override;
    void MoveToF(ZyPointF point) override { m_penF = point; }
    void LineToF(ZyPointF point, ZyColor color, ZyColorOp op) override;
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

    ZyColor GetPixel(ZyPoint point) const override;
    void SetPixel(ZyPoint point, ZyColor color) override;

private:
    ZyBitmap& m_bitmap;
    ZyPoint m_pen;
    ZyPointF m_penF;
    std::uint8_t m_textShadowAlpha = 0;
};
