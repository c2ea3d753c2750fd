/*
 * Paints test cards as grids with a row for each colour operation and a column for each way of
 * drawing, so that a change in one combination shows in a cell of its own. PaintRows makes the
 * card, names the rows, and calls each painter with a drawer for its cell and the operation to
 * use. PaintShapes and PaintPictures only supply the painters, whose number sets the card's width.
 * The pictures come from one small bitmap, computed here rather than loaded.
 */
#include "Cards.h"
#include "drawing/ZyAlphaMask.h"
#include "drawing/ZyDrawerToZyBitmap.h"

#include <array>
#include <cmath>

namespace
{
constexpr int nameWidth = 130;
constexpr int cellSize = 40;
// Row 0 stands for the operation numbered 1, so the operations must run from 1 to 16 without a
// gap.
constexpr int operationCount = 16;

/// A ground on which every operation shows: from dark to light, in several colours, transparent at the bottom right.
void PaintGround(ZyDrawerToZyBitmap& drawer)
{
    // Copy overwrites the alpha too, so nothing of the card's background remains in the cell.
    drawer.FillRectangleGradient({0, 0, 39, 39}, {40, 24, 8, 255}, {120, 200, 255, 255}, true, ZyColorOp::Copy);
    drawer.FillRectangleGradient({0, 13, 39, 26}, {8, 60, 30, 255}, {255, 120, 90, 255}, true, ZyColorOp::Copy);
    // Comes last, since the gradients would cover it. Both corners belong to a rectangle, so this
    // clears 14 by 14 pixels.
    drawer.FillRectangle({26, 26, 39, 39}, {0, 0, 0, 0}, ZyColorOp::Copy);
}

/// One row for each operation, with a cell for each painter.
template <std::size_t count>
ZyBitmap PaintRows(const std::array<void (*)(ZyDrawerToZyBitmap&, ZyColorOp), count>& painters)
{
    // A cell and its gap take 44 pixels, so twelve painters make a card 130 + 528 = 658 wide and
    // 16 * 44 + 4 = 708 high.
    ZyBitmap card(ZySize{nameWidth + static_cast<int>(count) * (cellSize + 4), operationCount * (cellSize + 4) + 4});
    ZyDrawerToZyBitmap drawer(card);
    drawer.FillRectangle(card.GetBounds(), ZyColor::FromRGB(0x15181A), ZyColorOp::Copy);
    const ZyFont font = LoadFont("DejaVu Sans", 12);
    for (int row = 0; row < operationCount; ++row)
    {
        const auto op = static_cast<ZyColorOp>(row + 1);
        const int y = row * (cellSize + 4) + 4;
        drawer.AlignedTextOut(font, ZyRect::FromSize(8, y, nameWidth, cellSize), zyColorOpNames.GetName(op),
                              ZyTextMiddle, ZyColor::FromRGB(0xE9E6E1, 230), ZyColorOp::Alphablend);
        for (int column = 0; column < static_cast<int>(count); ++column)
        {
            // Puts the origin at the cell's corner, for column 2 in row 1 at (218, 48), so that
            // painters count from 0 to 39. The clip keeps them out of the neighbouring cells.
            ZyDrawerToZyBitmap cell(card, {nameWidth + column * (cellSize + 4), y});
            const ZyClipScope clip(cell, {0, 0, cellSize - 1, cellSize - 1});
            PaintGround(cell);
            painters[static_cast<std::size_t>(column)](cell, op);
        }
    }
    return card;
}

// Not quite opaque, so that an operation's use of the alpha shows.
constexpr ZyColor color{60, 160, 230, 200};

/// A disc that fades towards its rim, on nothing.
const ZyBitmap& GetBall()
{
    static const ZyBitmap ball = [] {
        ZyBitmap picture(ZySize{16, 16});
        for (int y = 0; y < 16; ++y)
            for (int x = 0; x < 16; ++x)
            {
                // The middle of 16 pixels lies at 7.5. The alpha falls with the square of the
                // distance: 253 at (7, 7), 29 at (0, 7), and 0 in the corners, where max keeps it
                // from turning negative.
                const double distance = std::hypot(x - 7.5, y - 7.5) / 8;
                picture.GetRow(y)[x] = {static_cast<std::uint8_t>(16 * x), static_cast<std::uint8_t>(255 - 12 * y),
                                        static_cast<std::uint8_t>(100 + 8 * y),
                                        static_cast<std::uint8_t>(255 * std::max(0.0, 1 - distance * distance))};
            }
        return picture;
    }();
    return ball;
}
const ZyRect& GetBallArea()
{
    static const ZyRect area = GetBall().GetBounds();
    return area;
}
} // namespace

ZyFont LoadFont(const ZyString& faceName, double size)
{
    ZyFont font;
    font.LoadSystemFont(faceName, false, false, false);
    font.SetSize(size);
    return font;
}

ZyBitmap PaintShapes()
{
    // The number must match the painters: with too few, the array would end in null pointers,
    // which PaintRows would call. The type is written out because a template can't deduce function
    // pointers from lambdas.
    return PaintRows(std::array<void (*)(ZyDrawerToZyBitmap&, ZyColorOp), 12>{
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            drawer.FillRectangle({5, 5, 34, 34}, color, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            drawer.Rectangle({3, 3, 36, 36}, color, op);
            // Top and bottom are the same row, the case where a frame shrinks to a line.
            drawer.Rectangle({8, 12, 31, 12}, color, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            drawer.RoundRectangle({2, 2, 37, 37}, 3, color, op);
            drawer.RoundRectangle({6, 6, 33, 33}, 12, color, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            drawer.FillRoundRectangle({3, 3, 36, 36}, 9, color, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            for (const int radius : {2, 5, 10, 17})
                drawer.Circle({20, 20}, radius, color, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            drawer.FillCircle({23, 23}, 14, color, op);
            drawer.FillCircle({6, 6}, 4, color, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            for (int x = 0; x < 40; x += 6)
            {
                drawer.MoveTo({20, 37});
                drawer.LineTo({x, 3}, color, op);
            }
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            drawer.MoveToF({1, 20});
            for (int x = 2; x < 40; ++x)
                drawer.LineToF({static_cast<double>(x), 20 + 14 * std::sin(x * 0.3)}, color, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            drawer.PolyLine(std::array<ZyPoint, 5>{{{3, 36}, {8, 4}, {20, 30}, {30, 6}, {36, 36}}}, color, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            // A five-pointed star in one stroke: its edges cross, and the middle, which they
            // circle twice, shows how overlaps are filled.
            drawer.FillPolygon(std::array<ZyPoint, 5>{{{20, 2}, {31, 37}, {3, 15}, {37, 15}, {9, 37}}}, color, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            // The rows run from 4 to 32, so the curve crosses row 30 and lies below it around x =
            // 19.
            std::array<double, 36> rows;
            for (std::size_t x = 0; x < rows.size(); ++x)
                rows[x] = 18 - 14 * std::sin(static_cast<double>(x) * 0.25);
            drawer.FillCurve(2, rows, 30, color, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            static const ZyFont font = LoadFont("DejaVu Sans", 22);
            drawer.AlignedTextOut(font, {0, 0, 39, 39}, "Zy", ZyTextCenter | ZyTextMiddle, color, op);
        },
    });
}

ZyBitmap PaintPictures()
{
    return PaintRows(std::array<void (*)(ZyDrawerToZyBitmap&, ZyColorOp), 9>{
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            drawer.BitBlt(ZyRect::FromSize(3, 3, 16, 16), GetBall(), {}, 255, op);
            drawer.BitBlt(ZyRect::FromSize(21, 21, 16, 16), GetBall(), {}, 128, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            // Ten pixels of the ball go into 36, so the repeats don't come out even.
            drawer.PatBlt({2, 2, 37, 37}, GetBall(), {3, 3, 12, 12}, 255, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            drawer.StretchBlt({2, 2, 37, 37}, GetBall(), GetBallArea(), 255, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            // Half the size both ways; the next is half as high but one and a half times as wide.
            drawer.StretchBlt({2, 2, 9, 9}, GetBall(), GetBallArea(), 255, op);
            drawer.StretchBlt({14, 10, 37, 17}, GetBall(), GetBallArea(), 255, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            drawer.StretchBltH({2, 2, 37, 37}, GetBall(), GetBallArea(), 255, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            drawer.StretchBltV({2, 2, 37, 37}, GetBall(), GetBallArea(), 255, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            drawer.DrawBitmapFramed({2, 2, 37, 30}, GetBall(), GetBallArea(), {{5, 5}}, 255, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            // Only the fills differ from the cell before, which leaves them at their defaults.
            constexpr auto fill = ZyBitmapFill::Pattern;
            drawer.DrawBitmapFramed({2, 2, 37, 30}, GetBall(), GetBallArea(), {{5, 5}, fill, fill, fill}, 255, op);
        },
        [](ZyDrawerToZyBitmap& drawer, ZyColorOp op) {
            // The ball gives only its alpha here, at its own size of 16 pixels.
            drawer.AlphaMask({12, 12, 27, 27}, GetBall().ExtractAlphaMask(), {}, color, op);
        },
    });
}
