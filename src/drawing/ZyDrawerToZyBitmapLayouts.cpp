/*
 * Builds gradients, aligned pictures and framed pictures out of the drawer's simpler operations. A
 * gradient becomes lines of one colour each. An aligned picture is shrunk to fit, placed on each
 * axis separately and then copied or stretched. A framed one is cut into three columns and three
 * rows, whose corners are copied while the other pieces go through DrawBitmapLayout.
 */
#include "drawing/ZyDrawerToZyBitmap.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "drawing/ZyBitmap.h"
#include "raster/ZyBlend.h"

#include <algorithm>

namespace
{
/// One axis of a picture that is placed in an area; lengths are one less than the number of pixels.
struct Extent
{
    int start;
    int length;
};

// The first flag that is set wins, in the order full, start, end; without any the picture is
// centred. In an area from 0 to 9 a length of 3 is centred at 3 to 6, and at the end it lies at 6
// to 9.
Extent Place(int areaStart, int areaEnd, int length, bool atStart, bool atEnd, bool isFull)
{
    if (isFull)
        return {areaStart, areaEnd - areaStart};
    if (atStart)
        return {areaStart, length};
    if (atEnd)
        return {areaEnd - length, length};
    return {areaStart + (areaEnd - areaStart - length) / 2, length};
}

/// The size at which a source fits into an area, with its proportions.
ZySize ShrinkToFit(ZySize source, ZySize area)
{
    if (source.x <= area.x && source.y <= area.y)
        return source;
    // Compares the proportions without dividing, in 64 bits as the products can outgrow an int. A
    // source of 200 by 100 in an area of 50 by 50 gives 10000 and 5000, so the width is the limit
    // and the result is 50 by 25.
    const auto byHeight = static_cast<std::int64_t>(area.y) * source.x;
    const auto byWidth = static_cast<std::int64_t>(area.x) * source.y;
    if (byHeight < byWidth)
        return {static_cast<int>(byHeight / source.y), area.y};
    return {area.x, static_cast<int>(byWidth / source.x)};
}

/// The part of a framed picture in a column and a row, each from 0 to 2.
ZyRect GetPiece(const ZyRect& rect, ZySize corner, int column, int row)
{
    // Each piece ends just before the next cut. Columns 0 to 9 with a corner of 3 are cut at 0, 3,
    // 7 and 10, which gives 0 to 2, 3 to 6 and 7 to 9. With a corner of 0 the outer pieces are
    // empty.
    const int x[] = {rect.x1, rect.x1 + corner.x, rect.x2 - corner.x + 1, rect.x2 + 1};
    const int y[] = {rect.y1, rect.y1 + corner.y, rect.y2 - corner.y + 1, rect.y2 + 1};
    return {x[column], y[row], x[column + 1] - 1, y[row + 1] - 1};
}
} // namespace

void ZyDrawerToZyBitmap::FillRectangleGradient(const ZyRect& rect, ZyColor first, ZyColor last, bool isAcross,
                                               ZyColorOp op)
{
    if (rect.IsEmpty())
        return;
    // Only visible lines are painted, but colours are counted from the start of the whole
    // rectangle, so a partial repaint matches what is already there.
    const ZyRect visible = ZyIntersect(rect, GetClipRect());
    const int start = isAcross ? rect.x1 : rect.y1;
    const int length = std::max((isAcross ? rect.x2 : rect.y2) - start, 1);
    const int end = isAcross ? visible.x2 : visible.y2;
    for (int i = isAcross ? visible.x1 : visible.y1; i <= end; ++i)
    {
        const ZyColor color =
            ZyBlend(first, last, static_cast<int>(static_cast<std::int64_t>(i - start) * 255 / length));
        FillRectangle(isAcross ? ZyRect{i, rect.y1, i, rect.y2} : ZyRect{rect.x1, i, rect.x2, i}, color, op);
    }
}

void ZyDrawerToZyBitmap::BltAligned(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                                    std::uint8_t placement, std::uint8_t opacity, ZyColorOp op)
{
    const ZySize source{part.x2 - part.x1, part.y2 - part.y1};
    const ZySize area{destination.x2 - destination.x1, destination.y2 - destination.y1};
    // Lengths are one less than the pixels, so a part or area that is one pixel wide or high
    // paints nothing. This also keeps the divisors in ShrinkToFit above zero.
    if (std::min({source.x, source.y, area.x, area.y}) < 1)
        return;

    const ZySize size = ShrinkToFit(source, area);
    const Extent x = Place(destination.x1, destination.x2, size.x, placement & ZyBitmapLeft, placement & ZyBitmapRight,
                           placement & ZyBitmapFullWidth);
    const Extent y = Place(destination.y1, destination.y2, size.y, placement & ZyBitmapTop, placement & ZyBitmapBottom,
                           placement & ZyBitmapFullHeight);
    const ZyRect target{x.start, y.start, x.start + x.length, y.start + y.length};
    // A full width or height can stretch one axis alone, so both are compared before the plain
    // copy is chosen.
    if (x.length == source.x && y.length == source.y)
        BitBlt(target, bitmap, {part.x1, part.y1}, opacity, op);
    else
        StretchBlt(target, bitmap, part, opacity, op);
}

void ZyDrawerToZyBitmap::DrawBitmapLayout(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                                          ZyBitmapFill fill, std::uint8_t opacity, ZyColorOp op)
{
    switch (fill)
    {
    case ZyBitmapFill::Stretch:
        return StretchBlt(destination, bitmap, part, opacity, op);
    // The names cross over: the pattern is named after the axis that repeats, the blit after the
    // one that stretches.
    case ZyBitmapFill::HPattern:
        return StretchBltV(destination, bitmap, part, opacity, op);
    case ZyBitmapFill::VPattern:
        return StretchBltH(destination, bitmap, part, opacity, op);
    case ZyBitmapFill::Pattern:
        return PatBlt(destination, bitmap, part, opacity, op);
    }
    // Reached only by a value that is none of the four above.
    throw ZyException(ZyTranslate("Invalid bitmap layout flags specified for processing."));
}

void ZyDrawerToZyBitmap::DrawBitmapFramed(const ZyRect& destination, const ZyBitmap& bitmap, const ZyRect& part,
                                          const ZyBitmapFrame& frame, std::uint8_t opacity, ZyColorOp op)
{
    // At equal size every piece would land where it already lies in the picture, so one copy does
    // for all.
    if (destination.GetWidth() == part.GetWidth() && destination.GetHeight() == part.GetHeight())
        return BitBlt(destination, bitmap, {part.x1, part.y1}, opacity, op);

    const auto drawPiece = [&](int column, int row, ZyBitmapFill fill) {
        DrawBitmapLayout(GetPiece(destination, frame.corner, column, row), bitmap,
                         GetPiece(part, frame.corner, column, row), fill, opacity, op);
    };
    const auto drawCorner = [&](int column, int row) {
        const ZyRect piece = GetPiece(part, frame.corner, column, row);
        BitBlt(GetPiece(destination, frame.corner, column, row), bitmap, {piece.x1, piece.y1}, opacity, op);
    };
    // Without a corner height, the middle row already spans the full height and there is nothing
    // above or below it.
    if (frame.corner.y > 0)
    {
        drawPiece(1, 0, frame.topAndBottom);
        drawPiece(1, 2, frame.topAndBottom);
    }
    if (frame.corner.x > 0 && frame.corner.y > 0)
    {
        drawCorner(0, 0);
        drawCorner(0, 2);
        drawCorner(2, 0);
        drawCorner(2, 2);
    }
    if (frame.corner.x > 0)
    {
        drawPiece(0, 1, frame.leftAndRight);
        drawPiece(2, 1, frame.leftAndRight);
    }
    drawPiece(1, 1, frame.center);
}
