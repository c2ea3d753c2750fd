#pragma once

#include "core/ZyColor.h"
#include "core/ZyRect.h"
#include "core/text/ZyEnumNames.h"
#include "drawing/ZyDrawStyle.h"
#include "raster/ZyColorOp.h"

#include <span>

class ZyAlphaMask;
class ZyBitmap;
class ZyFont;
class ZyString;

/// How a picture fills a larger area.
enum class ZyBitmapFill : std::uint8_t
{
    Stretch,
    HPattern, ///< Repeated across, stretched down.
    VPattern, ///< Repeated down, stretched across.
    Pattern
};
inline constexpr ZyEnumNames zyBitmapFillNames(u"Stretch|HPattern|VPattern|Pattern");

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
    ZyTextEllipsis = 32, ///< A single line without room for all of it has "…" in its middle.
};

/// A picture whose corners keep their size while edges and centre fill the rest.
struct ZyBitmapFrame
{
    ZySize corner;
    ZyBitmapFill center = ZyBitmapFill::Stretch;
    ZyBitmapFill topAndBottom = ZyBitmapFill::Stretch;
    ZyBitmapFill leftAndRight = ZyBitmapFill::Stretch;
};

/// What controls paint through: shapes, pictures and text on a surface, and the style that they are painted in.
///
/// Belongs to the GUI thread. Painting outside the clip rectangle changes nothing, and no painting operation fails.
/// An opacity of 255 is full strength.
class ZyDrawer : public ZyDrawStyle
{
public:
    virtual int GetWidth() const = 0;
    virtual int GetHeight() const = 0;
    virtual ZyRect GetClipRect() const = 0;
    virtual void SetClipRect(const ZyRect& rect) = 0;

    /// The state that the style's answers are for. A drawer without a style throws at every question about it.
    virtual ZyDrawState GetState() const = 0;
    virtual void SetState(ZyDrawState state) = 0;

    /// Puts the bitmap's pixels, from the given point on, into the rectangle. Copy ignores the opacity.
    virtual void BitBlt(const ZyRect& destination, const ZyBitmap& bitmap, ZyPoint from, std::uint8_t opacity,
                        ZyColorOp op) = 0;
    /// Tiles the rectangle with a part of the bitmap, beginning at its top left corner.
    virtual void PatBlt(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, std::uint8_t opacity,
                        ZyColorOp op) = 0;
    virtual void StretchBlt(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, std::uint8_t opacity,
                            ZyColorOp op) = 0;
    /// Stretches across, tiles down.
    virtual void StretchBltH(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                             std::uint8_t opacity, ZyColorOp op) = 0;
    /// Stretches down, tiles across.
    virtual void StretchBltV(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                             std::uint8_t opacity, ZyColorOp op) = 0;
    /// Paints a colour through a mask, whose given point lands on the rectangle's top left corner.
    virtual void AlphaMask(const ZyRect& destination, const ZyAlphaMask& mask, ZyPoint from, ZyColor color,
                           ZyColorOp op) = 0;

    /// Wraps the text at the rectangle's width. Lines that begin inside the rectangle are painted whole. The placement
    /// adds up ZyTextPlacement bits.
    virtual void AlignedTextOut(const ZyFont& font, const ZyRect& rect, const ZyString& text, std::uint8_t placement,
                                ZyColor color, ZyColorOp op) = 0;

    /// Smooth lines from where the last one ended. The points of MoveTo and MoveToF are independent of each other.
    virtual void MoveTo(ZyPoint point) = 0;
    virtual void LineTo(ZyPoint point, ZyColor color, ZyColorOp op) = 0;
    virtual void MoveToF(ZyPointF point) = 0;
    virtual void LineToF(ZyPointF point, ZyColor color, ZyColorOp op) = 0;
    /// Leaves the pen of MoveTo at the last point.
    virtual void PolyLine(std::span<const ZyPoint> points, ZyColor color, ZyColorOp op) = 0;

    virtual void Rectangle(const ZyRect& rect, ZyColor color, ZyColorOp op) = 0;
    virtual void FillRectangle(const ZyRect& rect, ZyColor color, ZyColorOp op) = 0;
    virtual void RoundRectangle(const ZyRect& rect, int radius, ZyColor color, ZyColorOp op) = 0;
    virtual void FillRoundRectangle(const ZyRect& rect, int radius, ZyColor color, ZyColorOp op) = 0;
    virtual void Circle(ZyPoint center, int radius, ZyColor color, ZyColorOp op) = 0;
    virtual void FillCircle(ZyPoint center, int radius, ZyColor color, ZyColorOp op) = 0;
    virtual void FillPolygon(std::span<const ZyPoint> points, ZyColor color, ZyColorOp op) = 0;
    /// Blends a smooth line through one y for each column from firstColumn on.
    virtual void Curve(int firstColumn, std::span<const double> rows, ZyColor color, int lineWidth) = 0;
    /// Fills between a curve, given as one y for each column from firstColumn on, and its baseline.
    virtual void FillCurve(int firstColumn, std::span<const double> rows, double baseline, ZyColor color,
                           ZyColorOp op) = 0;

    /// Outside the clip rectangle every pixel reads as opaque black.
    virtual ZyColor GetPixel(ZyPoint point) const = 0;
    virtual void SetPixel(ZyPoint point, ZyColor color) = 0;

    /// From left to right, or from top to bottom.
    void FillRectangleGradient(const ZyRect& rect, ZyColor first, ZyColor last, bool isAcross, ZyColorOp op);

    /// Shrinks a part that is too large and keeps its proportions. The placement adds up ZyBitmapPlacement bits.
    void BltAligned(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, std::uint8_t placement,
                    std::uint8_t opacity, ZyColorOp op);
    void DrawBitmapLayout(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part, ZyBitmapFill fill,
                          std::uint8_t opacity, ZyColorOp op);
    void DrawBitmapFramed(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                          const ZyBitmapFrame& frame, std::uint8_t opacity, ZyColorOp op);
};

/// Narrows a drawer's clip rectangle until the scope ends.
class ZyClipScope
{
public:
    ZyClipScope(ZyDrawer& drawer, const ZyRect& rect) : m_drawer(drawer), m_previous(drawer.GetClipRect())
    {
        drawer.SetClipRect(Intersect(m_previous, rect));
    }
    ~ZyClipScope() { m_drawer.SetClipRect(m_previous); }
    ZyClipScope(const ZyClipScope&) = delete;
    ZyClipScope& operator=(const ZyClipScope&) = delete;

    /// Nothing that is painted now would be seen.
    bool IsEmpty() const { return m_drawer.GetClipRect().IsEmpty(); }

private:
    ZyDrawer& m_drawer;
    ZyRect m_previous;
};
