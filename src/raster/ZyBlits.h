#pragma once

#include "raster/ZyColorOp.h"
#include "raster/ZyPixelView.h"

/// Draws pictures and masks into pixels, only inside the target's clip rectangle.
///
/// Source rectangles and points may lie outside their picture: what isn't there is not drawn. Target and source may be
/// the same pixels as long as the areas don't overlap.
namespace ZyRaster
{
/// Puts the source's pixels, from the given point on, into the rectangle. Copy takes over all four bytes, whatever the
/// opacity.
void BitBlt(const ZyPixelView& target, const ZyRect& destination, const ZyImageView& source, ZyPoint from,
            std::uint8_t opacity, ZyColorOp op);

/// Tiles the rectangle with a part of the source, beginning at the rectangle's top left corner.
void PatBlt(const ZyPixelView& target, const ZyRect& destination, const ZyImageView& source, const ZyRect& part,
            std::uint8_t opacity, ZyColorOp op);

/// Scales a part of the source to the rectangle.
void StretchBlt(const ZyPixelView& target, const ZyRect& destination, const ZyImageView& source, const ZyRect& part,
                std::uint8_t opacity, ZyColorOp op);

/// Scales across, tiles down.
void StretchBltH(const ZyPixelView& target, const ZyRect& destination, const ZyImageView& source, const ZyRect& part,
                 std::uint8_t opacity, ZyColorOp op);

/// Scales down, tiles across.
void StretchBltV(const ZyPixelView& target, const ZyRect& destination, const ZyImageView& source, const ZyRect& part,
                 std::uint8_t opacity, ZyColorOp op);

/// Paints a colour through a mask, whose given point lands on the rectangle's top left corner.
void AlphaMask(const ZyPixelView& target, const ZyRect& destination, const ZyMaskView& mask, ZyPoint from,
               ZyColor color, ZyColorOp op);
} // namespace ZyRaster
