/*
 * Paints small numbered or random pictures into others and compares single pixels or whole
 * pictures with what they must hold. Rectangles include both of their corners, and a view limited
 * by a clip rectangle keeps the coordinates of its picture, so one call can be repeated under
 * other clips. Where a numbered picture is copied, the blue and green of a result tell which
 * source column and row it came from. The last case paints each random blit once whole and once in
 * pieces and wants equal pictures.
 */
#include "raster/ZyBlits.h"
#include "support/Picture.h"

#include <gmock/gmock.h>

#include <random>

using testing::ElementsAre;

namespace
{
using enum ZyColorOp;

/// A picture whose blue bytes number its columns and whose green bytes number its rows, from 1.
Picture MakeNumbered(int width, int height)
{
    Picture picture(width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            picture.At(x, y) = {static_cast<std::uint8_t>(x + 1), static_cast<std::uint8_t>(y + 1), 0, 255};
    return picture;
}

std::vector<int> GetBlue(Picture& picture, int y, int x1, int x2)
{
    std::vector<int> blue;
    for (int x = x1; x <= x2; ++x)
        blue.push_back(picture.At(x, y).blue);
    return blue;
}

std::vector<int> GetGreen(Picture& picture, int x, int y1, int y2)
{
    std::vector<int> green;
    for (int y = y1; y <= y2; ++y)
        green.push_back(picture.At(x, y).green);
    return green;
}
} // namespace

TEST(BitBlt, KeepsSourceAndDestinationTogetherWhenClipped)
{
    Picture source = MakeNumbered(10, 4);
    Picture target(20, 20);
    // Cutting five columns off the left of the destination must skip five columns of the source
    // too: target column 0 shows source column 5, whose blue is 6. Row 4 stays empty because the
    // source has only four rows.
    ZyRaster::BitBlt(target.GetView(), {-5, 0, 4, 9}, source.GetView(), {0, 0}, 255, Copy);
    EXPECT_THAT(GetBlue(target, 3, 0, 6), ElementsAre(6, 7, 8, 9, 10, 0, 0));
    EXPECT_THAT(GetGreen(target, 0, 0, 5), ElementsAre(1, 2, 3, 4, 0, 0));

    // A source point before the picture shifts it: destination column 10 stands for source column
    // -3, so column 13 is the first with a pixel. Opacity 0 still copies the colours, as Copy
    // scales only alpha by it.
    ZyRaster::BitBlt(target.GetView(), {10, 10, 19, 19}, source.GetView(), {-3, -2}, 0, Copy);
    EXPECT_THAT(GetBlue(target, 12, 10, 15), ElementsAre(0, 0, 0, 1, 2, 3));
    EXPECT_THAT(GetGreen(target, 13, 10, 14), ElementsAre(0, 0, 1, 2, 3));
}

TEST(BitBlt, WithoutPixelsDrawsNothing)
{
    Picture source = MakeNumbered(10, 4);
    Picture target(5, 5);
    const Picture before = target;
    // Each call lacks pixels for some reason: a source point or part outside the picture, a
    // destination that ends before it begins, or a view of no pixels at all.
    ZyRaster::BitBlt(target.GetView(), {0, 0, 4, 4}, source.GetView(), {10, 0}, 255, Copy);
    ZyRaster::BitBlt(target.GetView(), {3, 0, 2, 4}, source.GetView(), {0, 0}, 255, Copy);
    ZyRaster::BitBlt(target.GetView(), {0, 0, 4, 4}, {}, {0, 0}, 255, Copy);
    ZyRaster::StretchBlt(target.GetView(), {0, 0, 4, 4}, {}, {0, 0, 4, 4}, 255, Copy);
    ZyRaster::StretchBlt(target.GetView(), {0, 0, 4, 4}, {}, {-5, -5, 20, 20}, 255, Copy);
    ZyRaster::StretchBlt(target.GetView(), {3, 0, 2, 4}, source.GetView(), {0, 0, 19, 3}, 255, Copy);
    ZyRaster::PatBlt(target.GetView(), {0, 0, 4, 4}, source.GetView(), {10, 0, 12, 2}, 255, Copy);
    ZyRaster::StretchBltH(target.GetView(), {0, 0, 4, 4}, source.GetView(), {0, 20, 9, 29}, 255, Copy);
    EXPECT_EQ(target, before);
}

TEST(PatBlt, TilesFromTheDestinationsCorner)
{
    Picture source = MakeNumbered(8, 8);
    Picture target(20, 20);
    // The tile is four columns by three rows and starts at the destination's corner (2, 2), not at
    // the clip's (4, 5). Column 4 is thus the third of a tile and shows source column 4, blue 5.
    // Starting at the clip would shift the pattern whenever another part is repainted.
    ZyRaster::PatBlt(target.GetView({4, 5, 19, 19}), {2, 2, 12, 12}, source.GetView(), {2, 3, 5, 5}, 255, Copy);
    EXPECT_THAT(GetBlue(target, 6, 3, 13), ElementsAre(0, 5, 6, 3, 4, 5, 6, 3, 4, 5, 0));
    EXPECT_THAT(GetGreen(target, 4, 4, 13), ElementsAre(0, 4, 5, 6, 4, 5, 6, 4, 5, 0));

    ZyRaster::PatBlt(target.GetView(), {0, 0, 3, 0}, source.GetView(), {6, 0, 99, 99}, 255, Copy);
    EXPECT_THAT(GetBlue(target, 0, 0, 3), ElementsAre(7, 8, 7, 8)) << "only what the source has";
}

TEST(StretchBlt, MeetsBothEndsOfTheSource)
{
    Picture source(9, 2);
    for (int x = 0; x < 9; ++x)
        source.At(x, 0) = source.At(x, 1) = {static_cast<std::uint8_t>(20 * x), 0, 0, 255};
    Picture target(20, 2);
    // The first and last pixels of both sides meet, so the step is (9 - 1) / (5 - 1) = 2. Pixel 2
    // reads column 4, which holds 80, and comes out as 78: the mixing costs up to two levels, in
    // alpha too, where 255 becomes 253.
    ZyRaster::StretchBlt(target.GetView(), {0, 0, 4, 1}, source.GetView(), {0, 0, 8, 1}, 255, Copy);
    EXPECT_THAT(GetBlue(target, 0, 0, 5), ElementsAre(0, 38, 78, 118, 158, 0));
    EXPECT_EQ(target.At(2, 1).alpha, 253);

    Picture beyond(20, 2);
    ZyRaster::StretchBlt(beyond.GetView(), {0, 0, 9, 1}, source.GetView(), {-5, 0, 4, 1}, 255, Copy);
    EXPECT_THAT(beyond.GetCoverage(0, 3, 6), ElementsAre(0, 0, 253, 253));
    EXPECT_THAT(GetBlue(beyond, 0, 5, 9), ElementsAre(0, 18, 38, 58, 78));
}

TEST(StretchBlt, ScalesOneAxisAndTilesTheOther)
{
    Picture source = MakeNumbered(4, 10);
    // The extra 2 makes up for the levels lost in mixing, so that 42 is read back as 40.
    for (int y = 0; y < 10; ++y)
        for (int x = 0; x < 4; ++x)
            source.At(x, y).green = static_cast<std::uint8_t>(20 * y + 2);
    Picture across(8, 25), down(25, 8);
    // Source rows 2 to 4 repeat from destination row 0 on. The clip begins at row 3, where the
    // second tile starts, so rows 3 to 5 show 40, 60 and 80, and row 9 starts over with 40.
    ZyRaster::StretchBltH(across.GetView({0, 3, 7, 24}), {0, 0, 7, 9}, source.GetView(), {0, 2, 3, 4}, 255, Copy);
    EXPECT_THAT(GetGreen(across, 5, 2, 10), ElementsAre(0, 40, 60, 80, 40, 60, 80, 40, 0));

    Picture turned(10, 4);
    for (int x = 0; x < 10; ++x)
        for (int y = 0; y < 4; ++y)
            turned.At(x, y) = {static_cast<std::uint8_t>(20 * x + 2), 0, 0, 255};
    ZyRaster::StretchBltV(down.GetView({3, 0, 24, 7}), {0, 0, 9, 7}, turned.GetView(), {2, 0, 4, 3}, 255, Copy);
    EXPECT_THAT(GetBlue(down, 5, 2, 10), ElementsAre(0, 40, 60, 80, 40, 60, 80, 40, 0));
}

TEST(CompositedBlit, KeepsEvenColorsAndTransparency)
{
    constexpr ZyColor red{10, 20, 250, 255};
    Picture source(4, 4, red);
    source.At(3, 3) = {0, 255, 0, 0};
    Picture target(9, 9, {1, 2, 3, 255});
    ZyPixelView view = target.GetView();
    view.isComposited = true;
    // Four pixels onto seven is a step of one half. Target (5, 5) falls midway between three red
    // pixels and the transparent green one, where a plain mean would have a green of (3 * 20 +
    // 255) / 4, about 79. Colours must be weighted by alpha to stay below 20.
    ZyRaster::StretchBlt(view, {0, 0, 6, 6}, source.GetView(), {0, 0, 3, 3}, 255, Alphablend);
    EXPECT_EQ(target.At(0, 0), red);
    EXPECT_EQ(target.At(3, 2), red);
    EXPECT_EQ(target.At(6, 6), (ZyColor{1, 2, 3, 255}));
    EXPECT_LE(target.At(5, 5).green, 20) << "a transparent neighbour lends no colour";
    ZyRaster::BitBlt(view, {5, 5, 8, 8}, source.GetView(), {0, 0}, 255, Alphablend);
    EXPECT_EQ(target.At(5, 5), red);
    EXPECT_EQ(target.At(8, 8), (ZyColor{1, 2, 3, 255}));
}

TEST(AlphaMask, PaintsOnlyItsRunsWhereItHasThem)
{
    const std::vector<std::uint8_t> coverage{0,  255, 128, 0, //
                                             64, 0,   0,   255};
    const std::vector<ZyAlphaMaskRun> runs{{0, 1, 2}, {1, 0, 0}, {1, 3, 3}};
    const ZyColor color{9, 9, 9, 255};
    const auto paint = [&](ZyMaskView mask, ZyPoint from) {
        // Alpha 77 marks pixels that were never visited, because Copy would set the alpha of an
        // uncovered pixel to 0.
        Picture target(6, 2, {5, 5, 5, 77});
        ZyRaster::AlphaMask(target.GetView(), {0, 0, 5, 1}, mask, from, color, Copy);
        return std::vector{target.GetCoverage(0, 0, 5), target.GetCoverage(1, 0, 5)};
    };
    EXPECT_THAT(paint({coverage.data(), 4, 2}, {0, 0}),
                ElementsAre(ElementsAre(0, 255, 128, 0, 77, 77), ElementsAre(64, 0, 0, 255, 77, 77)));
    EXPECT_THAT(paint({coverage.data(), 4, 2, runs}, {0, 0}),
                ElementsAre(ElementsAre(77, 255, 128, 77, 77, 77), ElementsAre(64, 77, 77, 255, 77, 77)));
    EXPECT_THAT(paint({coverage.data(), 4, 2, runs}, {2, 0}),
                ElementsAre(ElementsAre(128, 77, 77, 77, 77, 77), ElementsAre(77, 255, 77, 77, 77, 77)));
    EXPECT_THAT(paint({coverage.data(), 4, 2, runs}, {-2, 1}),
                ElementsAre(ElementsAre(77, 77, 64, 77, 77, 255), ElementsAre(77, 77, 77, 77, 77, 77)));
}

TEST(Blits, PaintedInPiecesEqualTheWhole)
{
    std::mt19937 random(2);
    const auto pick = [&](int low, int high) { return std::uniform_int_distribution(low, high)(random); };
    const auto pickByte = [&] { return static_cast<std::uint8_t>(pick(0, 255)); };
    const auto pickColor = [&] {
        const std::uint8_t alphas[]{0, 255, pickByte()};
        return ZyColor{pickByte(), pickByte(), pickByte(), alphas[pick(0, 2)]};
    };
    const auto pickRect = [&](int low, int high) {
        const int x = pick(low, high), y = pick(low, high);
        return ZyRect{x, y, pick(x - 1, high + 5), pick(y - 1, high + 5)};
    };
    Picture background(53, 31);
    for (int y = 0; y < 31; ++y)
        for (int x = 0; x < 53; ++x)
            background.At(x, y) = pickColor();

    for (int round = 0; round < 4000; ++round)
    {
        Picture source(pick(1, 40), pick(1, 40));
        const ZyImageView image = source.GetView();
        std::vector<std::uint8_t> coverage;
        for (int y = 0; y < image.height; ++y)
            for (int x = 0; x < image.width; ++x)
            {
                source.At(x, y) = pickColor();
                coverage.push_back(source.At(x, y).alpha);
            }
        // A side from -2,000,000,000 to 2,000,000,000 is longer than a 32-bit int can count, so
        // sizes and steps need wider arithmetic, though the corners themselves still fit.
        const int far = round % 9 == 0 ? 2'000'000'000 : 45;
        const ZyRect destination = pickRect(-far, far), part = pickRect(-8, 40);
        const std::uint8_t opacity = round % 3 == 0 ? 255 : pickByte();
        const ZyColor color = pickColor();
        const auto op = static_cast<ZyColorOp>(pick(1, 16));
        const int blit = pick(0, 5);
        // All random values are picked before, so each call repeats the same blit and only the
        // view differs.
        const auto draw = [&](ZyPixelView view) {
            view.isComposited = round % 2 == 0;
            switch (blit)
            {
            case 0:
                return ZyRaster::BitBlt(view, destination, image, {part.x1, part.y1}, opacity, op);
            case 1:
                return ZyRaster::PatBlt(view, destination, image, part, opacity, op);
            case 2:
                return ZyRaster::StretchBlt(view, destination, image, part, opacity, op);
            case 3:
                return ZyRaster::StretchBltH(view, destination, image, part, opacity, op);
            case 4:
                return ZyRaster::StretchBltV(view, destination, image, part, opacity, op);
            default:
                return ZyRaster::AlphaMask(view, destination, {coverage.data(), image.width, image.height},
                                           {part.x1, part.y1}, color, op);
            }
        };

        Picture whole = background, pieces = background;
        draw(whole.GetView());
        const int x = pick(0, 52), y = pick(0, 30);
        // The first three clips split the picture at column x and row y without overlap, and one
        // of them is empty when x is 52 or y is 30. The fourth lies below the picture and must
        // paint nothing.
        for (const ZyRect& clip :
             {ZyRect{0, 0, x, y}, ZyRect{x + 1, 0, 52, y}, ZyRect{0, y + 1, 52, 30}, ZyRect{0, far, far, far}})
            draw(pieces.GetView(clip));
        ASSERT_EQ(pieces, whole) << "blit " << blit << " operation " << static_cast<int>(op) << " round " << round;
    }
}
