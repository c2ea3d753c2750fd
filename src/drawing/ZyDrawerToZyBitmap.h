#pragma once

#include "core/ZyColor.h"
#include "core/ZyObject.h"
#include "core/ZyRect.h"
#include "core/text/ZyEnumNames.h"
#include "raster/ZyColorOp.h"

#include <span>

class ZyAlphaMask;
class ZyBitmap;
class ZyFont;
class ZyString;
struct ZyCurveArea;
struct ZyPixelView;

/// How a picture fills a larger area.
enum class ZyBitmapFill : std::uint8_t
{
    Stretch,
    HPattern, ///< Repeated across, stretched down.
    VPattern, ///< Repeated down, stretched across.
    Pattern
};
inline constexpr auto zyBitmapFillNames =
    ZyEnumNames::UpTo<ZyBitmapFill::Pattern>(u"Stretch|HPattern|VPattern|Pattern");

/// Where a picture lies in its area, as bits that add up. Without any it is centred.
enum ZyBitmapPlacement : std::uint8_t
{
    ZyBitmapLeft = 1,
    ZyBitmapRight = 2,
    ZyBitmapFullWidth = 4,
    ZyBitmapTop = 8,
    ZyBitmapBottom = 16,
    ZyBitmapFullHeight = 32,
};

/// How a text lies in its rectangle, as bits that add up. Without any it begins at the top left.
enum ZyTextPlacement : std::uint8_t
{
    ZyTextCenter = 1,
    ZyTextRight = 2,
    ZyTextJustify = 3,
    ZyTextBottom = 4,
    ZyTextMiddle = 8, ///< Centred between top and bottom.
    ZyTextSingleLine = 16,
    ZyTextEllipsis = 32,       ///< A single line without room for all of it has "…" in its middle.
    ZyTextEllipsisBehind = 64, ///< The same at its end: for numbers, whose last digits say least.
};

/// A picture whose corners keep their size while edges and centre fill the rest.
struct ZyBitmapFrame
{
    ZySize corner;
    ZyBitmapFill center = ZyBitmapFill::Stretch;
    ZyBitmapFill topAndBottom = ZyBitmapFill::Stretch;
    ZyBitmapFill leftAndRight = ZyBitmapFill::Stretch;
};

/// Paints shapes, pictures and text into a bitmap, in coordinates that begin at any point of it.
///
/// Belongs to the GUI thread. Painting outside the clip rectangle changes nothing, and no painting operation fails.
/// An opacity of 255 is full strength. What is virtual is so for tests, which write down what arrives.
class ZyDrawerToZyBitmap : public ZyObject
{
public:
    /// The bitmap must outlive the drawer.
    explicit ZyDrawerToZyBitmap(ZyBitmap& bitmap, ZyPoint origin = {}) : m_bitmap(bitmap), m_origin(origin) {}
    /// Paints into the same bitmap. The origin is a point of the other drawer.
    ZyDrawerToZyBitmap(const ZyDrawerToZyBitmap& other, ZyPoint origin)
        : m_bitmap(other.m_bitmap), m_origin(other.m_origin + origin), m_textShadowAlpha(other.m_textShadowAlpha)
    {}

    /// The bitmap keeps it.
    ZyRect GetClipRect() const;
    void SetClipRect(const ZyRect& rect);

    /// How strong the shadow is that texts get in the inverse colour, if their font is higher than 10 pixels.
    void SetTextShadowAlpha(std::uint8_t alpha) { m_textShadowAlpha = alpha; }

    /// Puts the bitmap's pixels, from the given point on, into the rectangle. Copy ignores the opacity.
    virtual void BitBlt(const ZyRect& destination, const ZyBitmap& bitmap, ZyPoint from, std::uint8_t opacity,
                        ZyColorOp op);
    /// Tiles the rectangle with a part of the bitmap, beginning at its top left corner.
    void PatBlt(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, std::uint8_t opacity,
                ZyColorOp op);
    virtual void StretchBlt(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, std::uint8_t opacity,
                            ZyColorOp op);
    /// Stretches across, tiles down.
    void StretchBltH(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, std::uint8_t opacity,
                     ZyColorOp op);
    /// Stretches down, tiles across.
    void StretchBltV(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, std::uint8_t opacity,
                     ZyColorOp op);
    /// Paints a colour through a mask, whose given point lands on the rectangle's top left corner.
    virtual void AlphaMask(const ZyRect& destination, const ZyAlphaMask& mask, ZyPoint from, ZyColor color,
                           ZyColorOp op);

    /// Wraps the text at the rectangle's width. Lines that begin inside the rectangle are painted whole. The placement
    /// adds up ZyTextPlacement bits.
    virtual void AlignedTextOut(const ZyFont& font, const ZyRect& rect, const ZyString& text, std::uint8_t placement,
                                ZyColor color, ZyColorOp op);

    /// Smooth lines from where the last one ended. The points of MoveTo and MoveToF are independent of each other.
    void MoveTo(ZyPoint point) { m_pen = point; }
    void LineTo(ZyPoint point, ZyColor color, ZyColorOp op);
    void MoveToF(ZyPointF point) { m_penF = point; }
    void LineToF(ZyPointF point, ZyColor color, ZyColorOp op);
    /// Leaves the pen of MoveTo at the last point.
    void PolyLine(std::span<const ZyPoint> points, ZyColor color, ZyColorOp op);

    void Rectangle(const ZyRect& rect, ZyColor color, ZyColorOp op);
    void FillRectangle(const ZyRect& rect, ZyColor color, ZyColorOp op);
    void RoundRectangle(const ZyRect& rect, int radius, ZyColor color, ZyColorOp op);
    void FillRoundRectangle(const ZyRect& rect, int radius, ZyColor color, ZyColorOp op);
    void Circle(ZyPoint center, int radius, ZyColor color, ZyColorOp op);
    void FillCircle(ZyPoint center, int radius, ZyColor color, ZyColorOp op);
    void FillPolygon(std::span<const ZyPoint> points, ZyColor color, ZyColorOp op);
    /// Blends a smooth line through one y for each column from firstColumn on.
    void Curve(int firstColumn, std::span<const double> rows, ZyColor color, int lineWidth);
    /// Fills between a curve, given as one y for each column from firstColumn on, and its baseline.
    void FillCurve(int firstColumn, std::span<const double> rows, double baseline, ZyColor color, ZyColorOp op);
    /// The same for many that share a baseline, each over the one before. In a large picture that is a lot faster.
    void FillCurves(int firstColumn, std::span<const ZyCurveArea> areas, double baseline, ZyColorOp op);

    /// Outside the clip rectangle every pixel reads as opaque black.
    ZyColor GetPixel(ZyPoint point) const;
    void SetPixel(ZyPoint point, ZyColor color);

    /// From left to right, or from top to bottom.
    void FillRectangleGradient(const ZyRect& rect, ZyColor first, ZyColor last, bool isAcross, ZyColorOp op);

    /// Shrinks a part that is too large and keeps its proportions. The placement adds up ZyBitmapPlacement bits.
    void BltAligned(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, std::uint8_t placement,
                    std::uint8_t opacity, ZyColorOp op);
    void DrawBitmapLayout(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, ZyBitmapFill fill,
                          std::uint8_t opacity, ZyColorOp op);
    void DrawBitmapFramed(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                          const ZyBitmapFrame& frame, std::uint8_t opacity, ZyColorOp op);

private:
    ZyPixelView GetView() const;

    ZyBitmap& m_bitmap;
    ZyPoint m_origin;
    ZyPoint m_pen;
    ZyPointF m_penF;
    std::uint8_t m_textShadowAlpha = 0;
};

/// Narrows a drawer's clip rectangle until the scope ends.
class ZyClipScope
{
public:
    ZyClipScope(ZyDrawerToZyBitmap& drawer, const ZyRect& rect) : m_drawer(drawer), m_previous(drawer.GetClipRect())
    {
        drawer.SetClipRect(ZyIntersect(m_previous, rect));
    }
    ~ZyClipScope() { m_drawer.SetClipRect(m_previous); }
    ZyClipScope(const ZyClipScope&) = delete;
    ZyClipScope& operator=(const ZyClipScope&) = delete;

    /// Nothing that is painted now would be seen.
    bool IsEmpty() const { return m_drawer.GetClipRect().IsEmpty(); }

private:
    ZyDrawerToZyBitmap& m_drawer;
    ZyRect m_previous;
};
