/*
 * Draws shapes into small pictures and reads back the alpha of their pixels as coverage. Cover
 * runs a drawing call on a fresh picture and returns its rows, Print turns these into characters,
 * and PrintPolygon does so for a polygon. Copy serves where coverage is to be read, Overlay where
 * a pixel painted twice must show, since it adds to alpha each time. Other cases compare a shape
 * with a second way of drawing it, and the last paints random shapes whole and in pieces.
 */
#include "raster/ZyShapes.h"
#include "support/Picture.h"

#include <gmock/gmock.h>

#include <cmath>
#include <functional>
#include <limits>
#include <random>

using testing::Each;
using testing::ElementsAre;
using testing::ElementsAreArray;

namespace
{
constexpr ZyColor white{255, 255, 255, 255};

/// Each row of a shape that is copied in an opaque colour onto transparent pixels shows its coverage.
using Rows = std::vector<std::vector<int>>;

Rows GetRows(Picture& picture, const ZyRect& area)
{
    Rows rows;
    for (int y = area.y1; y <= area.y2; ++y)
        rows.push_back(picture.GetCoverage(y, area.x1, area.x2));
    return rows;
}

Rows Cover(ZySize size, const std::function<void(const ZyPixelView&)>& draw)
{
    Picture picture(size.x, size.y);
    draw(picture.GetView());
    return GetRows(picture, {0, 0, size.x - 1, size.y - 1});
}

/// '#' for painted pixels.
std::vector<std::string> Print(ZySize size, const std::function<void(const ZyPixelView&)>& draw)
{
    std::vector<std::string> lines;
    for (const std::vector<int>& row : Cover(size, draw))
    {
        lines.emplace_back();
        for (const int coverage : row)
            lines.back() += coverage ? '#' : '.';
    }
    return lines;
}

std::vector<std::string> PrintPolygon(ZySize size, const std::vector<ZyPoint>& points)
{
    return Print(size, [&](const ZyPixelView& view) { ZyRaster::FillPolygon(view, points, white, ZyColorOp::Copy); });
}
} // namespace

TEST(FillRectangle, ReplacesInOpaqueColorsAndBlendsOthers)
{
    Picture picture(100, 100, {0, 0, 0, 9});
    // An opaque colour is stored as it is, alpha included, so the level is 255 and not the 254
    // that blending gives. With alpha 254 the blend is computed and the ground keeps its alpha of
    // 9.
    ZyRaster::FillRectangle(picture.GetView(), {-10, -10, 5, 5}, white, ZyColorOp::Alphablend);
    EXPECT_EQ(picture.At(5, 5), white);
    EXPECT_EQ(picture.At(6, 5), (ZyColor{0, 0, 0, 9}));
    ZyRaster::FillRectangle(picture.GetView(), {6, 5, 6, 5}, {255, 255, 255, 254}, ZyColorOp::Alphablend);
    EXPECT_EQ(picture.At(6, 5), (ZyColor{253, 253, 253, 9}));
}

TEST(Rectangle, PaintsEachPixelOfItsOutlineOnce)
{
    const ZyColor half{255, 255, 255, 100};
    struct Case
    {
        ZyRect rect;
        int pixels;
    };
    // A 5 by 5 outline has 16 pixels and not 20, because each corner belongs to two sides. In flat
    // and narrow rectangles opposite sides meet or coincide. The last one has left and right
    // exchanged and must still give 16.
    for (const Case& test : {Case{{2, 3, 6, 7}, 16}, Case{{2, 3, 6, 3}, 5}, Case{{2, 3, 6, 4}, 10},
                             Case{{4, 1, 4, 5}, 5}, Case{{4, 4, 4, 4}, 1}, Case{{6, 3, 2, 7}, 16}})
    {
        Picture picture(10, 10, {0, 0, 0, 10});
        ZyRaster::Rectangle(picture.GetView(), test.rect, half, ZyColorOp::Overlay);
        int painted = 0;
        for (int y = 0; y < 10; ++y)
            for (const int alpha : picture.GetCoverage(y, 0, 9))
            {
                EXPECT_TRUE(alpha == 10 || alpha == 110);
                painted += alpha == 110;
            }
        EXPECT_EQ(painted, test.pixels);
    }
}

TEST(Circle, SharesCoverageBetweenTwoPixels)
{
    const auto circle = [](int radius) {
        return Cover({9, 9}, [=](const ZyPixelView& view) {
            ZyRaster::Circle(view, {4, 4}, radius, white, ZyColorOp::Copy);
        });
    };
    // One column from the centre, the circle of radius 2 lies sqrt(4 - 1) = 1.73 rows above it.
    // The pixel two rows up gets 0.73 * 255 = 186 and the one beneath it the remaining 69, so that
    // together they make 255.
    EXPECT_THAT(circle(2),
                ElementsAre(ElementsAre(0, 0, 0, 0, 0, 0, 0, 0, 0), ElementsAre(0, 0, 0, 0, 0, 0, 0, 0, 0),
                            ElementsAre(0, 0, 0, 186, 255, 186, 0, 0, 0), ElementsAre(0, 0, 186, 69, 0, 69, 186, 0, 0),
                            ElementsAre(0, 0, 255, 0, 0, 0, 255, 0, 0), ElementsAre(0, 0, 186, 69, 0, 69, 186, 0, 0),
                            ElementsAre(0, 0, 0, 186, 255, 186, 0, 0, 0), ElementsAre(0, 0, 0, 0, 0, 0, 0, 0, 0),
                            ElementsAre(0, 0, 0, 0, 0, 0, 0, 0, 0)));
    EXPECT_THAT(circle(3)[1], ElementsAre(0, 0, 60, 211, 255, 211, 60, 0, 0));
    EXPECT_THAT(circle(3)[2], ElementsAre(0, 60, 195, 44, 0, 44, 195, 60, 0));
}

TEST(FillCircle, IsSmoothBeyondItsRadius)
{
    const auto disc = [](int radius) {
        return Cover({9, 9}, [=](const ZyPixelView& view) {
            ZyRaster::FillCircle(view, {4, 4}, radius, white, ZyColorOp::Copy);
        });
    };
    EXPECT_EQ(disc(0), Rows(9, std::vector<int>(9)));
    // A rim pixel fades with its distance beyond the radius. At radius 1 the diagonal neighbour is
    // 1.414 away and gets (1 - 0.414) * 255 = 149; at radius 2 the pixel one across and two up is
    // 2.236 away and gets 194.
    EXPECT_THAT(disc(1)[3], ElementsAre(0, 0, 0, 149, 255, 149, 0, 0, 0));
    EXPECT_THAT(disc(2)[2], ElementsAre(0, 0, 0, 194, 255, 194, 0, 0, 0));
    EXPECT_THAT(disc(2)[3], ElementsAre(0, 0, 194, 255, 255, 255, 194, 0, 0));
    EXPECT_THAT(disc(3)[1], ElementsAre(0, 0, 100, 213, 255, 213, 100, 0, 0));
    EXPECT_THAT(disc(3)[2], ElementsAre(0, 100, 255, 255, 255, 255, 255, 100, 0));
    EXPECT_THAT(disc(3)[4], ElementsAre(0, 255, 255, 255, 255, 255, 255, 255, 0));
}

TEST(RoundRectangle, RoundsItsCorners)
{
    Picture picture(24, 20);
    ZyRaster::RoundRectangle(picture.GetView(), {2, 2, 20, 15}, 5, white, ZyColorOp::Copy);
    // This corner's arc is centred at (15, 7). Three columns to the right it lies exactly sqrt(25
    // - 9) = 4 rows up, so row 3 takes the full 255 and the pixel above it is copied with 0.
    EXPECT_EQ(GetRows(picture, {15, 2, 20, 7}), (Rows{{255, 229, 148, 0, 0, 0},
                                                      {0, 26, 107, 255, 0, 0},
                                                      {0, 0, 0, 0, 255, 0},
                                                      {0, 0, 0, 0, 107, 148},
                                                      {0, 0, 0, 0, 26, 229},
                                                      {0, 0, 0, 0, 0, 255}}));
    EXPECT_EQ(picture.At(18, 2), (ZyColor{255, 255, 255, 0})) << "copied without coverage";
    EXPECT_EQ(picture.At(20, 2), ZyColor{}) << "never visited";
    EXPECT_EQ(GetRows(picture, {2, 7, 2, 10}), (Rows{{255}, {255}, {255}, {255}}));
}

TEST(RoundRectangle, WithEqualSidesIsACircle)
{
    for (int radius = 1; radius < 20; ++radius)
    {
        Picture rounded(50, 50), circle(50, 50);
        // Radius 99 has to be cut to half the side. A side of 2 * radius + 1 pixels has a single
        // middle pixel, which is the circle's centre.
        ZyRaster::RoundRectangle(rounded.GetView(), {3, 4, 3 + 2 * radius, 4 + 2 * radius}, 99, white, ZyColorOp::Copy);
        ZyRaster::Circle(circle.GetView(), {3 + radius, 4 + radius}, radius, white, ZyColorOp::Copy);
        EXPECT_EQ(rounded, circle) << "radius " << radius;
    }
}

TEST(RoundRectangle, WithoutRoomForCornersPaintsEachPixelOnce)
{
    const ZyColor half{255, 255, 255, 100};
    for (const ZyRect& rect : {ZyRect{2, 3, 6, 7}, ZyRect{2, 3, 6, 4}, ZyRect{4, 1, 4, 5}, ZyRect{4, 4, 4, 4}})
    {
        Picture rounded(9, 9, {0, 0, 0, 10}), plain = rounded;
        // Overlay would add alpha twice wherever sides or corners met, so equality with the plain
        // rectangle shows that each pixel was painted once.
        ZyRaster::RoundRectangle(rounded.GetView(), rect, 0, half, ZyColorOp::Overlay);
        ZyRaster::Rectangle(plain.GetView(), rect, half, ZyColorOp::Overlay);
        EXPECT_EQ(rounded, plain);
    }
    Picture dot(3, 3, {0, 0, 0, 10});
    ZyRaster::Circle(dot.GetView(), {1, 1}, 0, half, ZyColorOp::Overlay);
    EXPECT_EQ(dot.At(1, 1).alpha, 110);
}

TEST(FillRoundRectangle, RoundsItsCorners)
{
    const auto fill = [](const ZyRect& rect, int radius) {
        return Cover({14, 10}, [&](const ZyPixelView& view) {
            ZyRaster::FillRoundRectangle(view, rect, radius, white, ZyColorOp::Copy);
        });
    };
    const Rows large = fill({0, 0, 9, 9}, 3);
    EXPECT_THAT(large[0], ElementsAre(0, 100, 213, 255, 255, 255, 255, 213, 100, 0, 0, 0, 0, 0));
    EXPECT_THAT(large[1], ElementsAre(100, 255, 255, 255, 255, 255, 255, 255, 255, 100, 0, 0, 0, 0));
    EXPECT_THAT(large[7], ElementsAre(213, 255, 255, 255, 255, 255, 255, 255, 255, 213, 0, 0, 0, 0));
    EXPECT_EQ(large[9], large[0]);
    // The rectangle is six rows high, so radius 10 is cut to (7 - 2) / 2 = 2 in whole numbers. The
    // corner is then centred at (4, 4), and pixel (2, 2), 2.83 away, gets (3 - 2.83) * 255 = 43.
    const Rows reduced = fill({2, 2, 12, 7}, 10);
    EXPECT_THAT(reduced[2], ElementsAre(0, 0, 43, 194, 255, 255, 255, 255, 255, 255, 255, 194, 43, 0));
    EXPECT_THAT(reduced[3], ElementsAre(0, 0, 194, 255, 255, 255, 255, 255, 255, 255, 255, 255, 194, 0));
    EXPECT_EQ(fill({1, 1, 3, 1}, 0)[1], fill({1, 1, 3, 2}, 5)[2]) << "without a radius all of the rectangle";
    EXPECT_THAT(fill({1, 1, 3, 1}, 0)[1], ElementsAre(0, 255, 255, 255, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0));
}

TEST(Line, SharesCoverageWithItsNeighbour)
{
    // The line falls 0.3 rows per column and splits 255 between the two rows nearest to it. At
    // column 1 it lies at row 0.3, so row 0 gets 0.7 of 255, or 179, and row 1 gets 76.
    const Rows expected{{255, 179, 102, 25, 0, 0, 0, 0, 0, 0, 0},
                        {0, 76, 153, 230, 204, 128, 51, 0, 0, 0, 0},
                        {0, 0, 0, 0, 51, 127, 204, 230, 153, 76, 0},
                        {0, 0, 0, 0, 0, 0, 0, 25, 102, 179, 255}};
    const auto draw = [](ZyPoint from, ZyPoint to) {
        return Cover({11, 4}, [=](const ZyPixelView& view) { ZyRaster::Line(view, from, to, white, ZyColorOp::Copy); });
    };
    EXPECT_EQ(draw({0, 0}, {10, 3}), expected);
    // Direction must not matter. At column 5 the line lies midway between two rows, and the odd
    // level, 128 against 127, stays with the row nearer its left end, so the rising line is an
    // exact mirror of the falling one.
    EXPECT_EQ(draw({10, 3}, {0, 0}), expected);
    EXPECT_EQ(draw({0, 3}, {10, 0}), Rows(expected.rbegin(), expected.rend()));
    EXPECT_EQ(draw({0, 0}, {3, 3})[2], (std::vector{0, 0, 255, 0, 0, 0, 0, 0, 0, 0, 0}));
    EXPECT_EQ(draw({2, 2}, {2, 2}), Rows(4, std::vector<int>(11)));
}

TEST(LineF, SpreadsItsSamplesOverFourPixels)
{
    const auto add = [](ZyPointF from, ZyPointF to, int y) {
        Picture picture(12, 6);
        ZyRaster::LineF(picture.GetView(), from, to, white, ZyColorOp::Add);
        std::vector<int> levels;
        for (int x = 0; x < 5; ++x)
            levels.push_back(picture.At(x, y).blue);
        return levels;
    };
    // Samples lie one pixel apart along the line, here at columns 0, 1 and 2, and the remaining
    // half adds none. Add sums up what they give to each pixel, with 255 as the limit.
    EXPECT_THAT(add({0, 0}, {2.5, 0}, 0), ElementsAre(255, 255, 255, 0, 0));
    EXPECT_THAT(add({0, 0.5}, {3, 0.5}, 0), ElementsAre(128, 128, 128, 128, 0));
    EXPECT_THAT(add({0, 0.5}, {3, 0.5}, 1), ElementsAre(127, 127, 127, 127, 0));
    EXPECT_THAT(add({0, 0}, {3, 3}, 0), ElementsAre(255, 53, 0, 0, 0));
    // On the diagonal, samples advance by 0.707 each way. Pixel (1, 1) gets 0.707 * 0.707 of the
    // one at 0.707 and 0.586 * 0.586 of the one at 1.414, together 0.843 * 255 = 215.
    EXPECT_THAT(add({0, 0}, {3, 3}, 1), ElementsAre(53, 215, 62, 0, 0));
    // Drawn backwards, the line is still sampled from (0, 0), which gives pixel (2, 2) its 248.
    // Counting from (3, 3) would give it 215.
    EXPECT_THAT(add({3, 3}, {0, 0}, 2), ElementsAre(0, 61, 248, 63, 0));
    EXPECT_THAT(add({2, 4}, {2, 1}, 4), ElementsAre(0, 0, 255, 0, 0));
}

TEST(FillPolygon, FillsBetweenItsEdges)
{
    // Two points enclose no area, yet their edge is painted, one pixel per row. Half columns are
    // rounded down: row 2 has x = 2 + (2 - 1) / 2 = 2.5 and paints column 2.
    EXPECT_THAT(PrintPolygon({8, 10}, {{2, 1}, {6, 9}}),
                ElementsAre("........", "..#.....", "..#.....", "...#....", "...#....", "....#...", "....#...",
                            ".....#..", ".....#..", "......#."));
    EXPECT_THAT(
        PrintPolygon({7, 9}, {{1, 0}, {5, 4}, {1, 8}}),
        ElementsAre(".#.....", ".##....", ".###...", ".####..", ".#####.", ".####..", ".###...", ".##....", ".#....."));
    // The notch is open at columns 5 to 7 down to row 5. Row 6 is closed because the notch's lower
    // edge belongs to the polygon.
    EXPECT_THAT(PrintPolygon({13, 11}, {{0, 0}, {4, 0}, {4, 6}, {8, 6}, {8, 0}, {12, 0}, {12, 10}, {0, 10}}),
                ElementsAreArray({"#####...#####", "#####...#####", "#####...#####", "#####...#####", "#####...#####",
                                  "#####...#####", "#####...#####", "#############", "#############", "#############",
                                  "#############"}));
    const std::vector<std::string> slot =
        PrintPolygon({17, 15}, {{0, 14}, {0, 2}, {4, 7}, {8, 2}, {8, 10}, {12, 10}, {12, 2}, {16, 2}, {16, 14}});
    // Row 7 touches the corner at (4, 7), where two edges arrive from above and none goes on.
    // Taking it for a single crossing would exchange inside and outside for the rest of the row.
    EXPECT_EQ(slot[7], "#########...#####");
    const std::vector<std::string> star = PrintPolygon({21, 20}, {{10, 0}, {16, 18}, {1, 7}, {19, 7}, {4, 18}});
    EXPECT_EQ(star[7], ".###################.");
    // Edges cross this row near columns 6, 8, 12 and 14. The middle is filled too, since the
    // outline winds round it twice; alternating at each crossing would leave a hole there.
    EXPECT_EQ(star[12], "......#########......");
    EXPECT_EQ(star[18], "....#...........#....");
}

TEST(FillPolygon, ReachesFarBeyondThePicture)
{
    // The distance from -far to far does not fit an int, so slopes need wider arithmetic. The
    // sloping edge of the second polygon passes exactly through (0, 0) and may not drift by a
    // pixel.
    constexpr int far = std::numeric_limits<int>::max();
    EXPECT_THAT(PrintPolygon({3, 2}, {{-far, -far}, {1, -far}, {1, far}, {-far, far}}), ElementsAre("##.", "##."));
    EXPECT_THAT(PrintPolygon({4, 4}, {{-far, -far}, {far, far}, {-far, far}}),
                ElementsAre("#...", "##..", "###.", "####"));
}

TEST(FillCurve, FillsColumnsBetweenCurveAndBaseline)
{
    constexpr double infinite = std::numeric_limits<double>::infinity();
    // Values are rounded to the nearest row, with halves going down the picture, so 1.5 gives row
    // 2. Infinity and NaN leave their columns empty, but -1e300 is finite and fills up to the top.
    // Both the curve's row and the baseline's row 3 are painted.
    const std::vector<double> rows{1.5, 1.4, 3, 4.6, infinite, std::nan(""), -1e300};
    EXPECT_THAT(
        Print({8, 6}, [&](const ZyPixelView& view) { ZyRaster::FillCurve(view, 1, rows, 3, white, ZyColorOp::Copy); }),
        ElementsAre(".......#", "..#....#", ".##....#", ".####..#", "....#...", "....#..."));
}

TEST(FillCurve, PaintsWhatRectanglesOfOneColumnWould)
{
    std::mt19937 random(4);
    const ZyColor color{200, 100, 50, 90};
    for (int round = 0; round < 500; ++round)
    {
        std::vector<double> rows(30);
        std::generate(rows.begin(), rows.end(), [&] { return std::uniform_real_distribution(-9.0, 29.0)(random); });
        rows[random() % 30] = std::nan("");
        const int baseline = static_cast<int>(random() % 40) - 10;
        Picture area(30, 20, {9, 9, 9, 9}), columns = area;
        ZyRaster::FillCurve(area.GetView(), 0, rows, baseline, color, ZyColorOp::Overlay);
        for (int x = 0; x < 30; ++x)
            if (const double row = rows[static_cast<std::size_t>(x)]; !std::isnan(row))
            {
                // The curve may lie on either side of the baseline, so the two are ordered first.
                // The minmax of a list returns values, so nothing here refers to a temporary that
                // is gone.
                const auto [top, bottom] = std::minmax({baseline, static_cast<int>(std::floor(row + 0.5))});
                ZyRaster::FillRectangle(columns.GetView(), {x, top, x, bottom}, color, ZyColorOp::Overlay);
            }
        ASSERT_EQ(area, columns) << "round " << round;
    }
}

TEST(FillCurve, FadesWithTheSquareOfTheDistance)
{
    const auto fade = [](const ZyRowFade& rows) {
        Picture picture(1, 8);
        const std::array curve{0.0};
        const ZyCurveArea area{curve, white, rows};
        ZyRaster::FillCurves(picture.GetView(), 0, {&area, 1}, 7, ZyColorOp::Copy);
        std::vector<int> strengths;
        for (int y = 0; y < 8; ++y)
            strengths.push_back(picture.At(0, y).alpha);
        return strengths;
    };
    // Strength is full up to row 1 and 0.2 from row 5 on. Between them the extra 0.8 shrinks with
    // the square of what is left of the way: row 2 has 3/4 left, so 0.2 + 0.8 * 0.5625 = 0.65, and
    // 0.65 * 255 rounds to 166.
    EXPECT_THAT(fade({1, 5, 0.2f}), ElementsAre(255, 255, 166, 102, 64, 51, 51, 51));
    EXPECT_THAT(fade({5, 1, 0.2f}), ElementsAre(51, 51, 64, 102, 166, 255, 255, 255));
    EXPECT_THAT(fade({3, 3, 0.2f}), Each(51)) << "nothing lies between them";
}

TEST(FillCurve, ManyWeakLayersReachTheColorsThatTheyAddUpTo)
{
    const ZyColor ground{13, 14, 15, 255};
    for (const ZyColor& color : {white, ZyColor{30, 120, 220, 255}, ZyColor{0, 0, 0, 255}})
        for (const float share : {0.02f, 0.03f, 0.1f, 0.3f})
        {
            const std::vector<double> rows(21);
            // Both rows of the fade lie above the picture, so row 0 is past its end and gets the
            // plain share.
            const std::vector<ZyCurveArea> areas(40, {rows, color, ZyRowFade{-2, -1, share}});
            Picture picture(21, 1, ground);
            ZyRaster::FillCurves(picture.GetView(), 0, areas, 0, ZyColorOp::Alphablend);
            // Each layer leaves 1 - share of the distance to its colour, so after 40 layers at
            // 0.02 about 0.45 of it is left. Rounding errors shrink by the same factor with each
            // further layer, so errors of up to 0.6 add up to no more than 0.6 / share, the
            // tolerance below.
            const double left = std::pow(1 - share, 40);
            for (const int x : {0, 20})
                for (const auto channel : {&ZyColor::blue, &ZyColor::green, &ZyColor::red})
                    EXPECT_NEAR(picture.At(x, 0).*channel, color.*channel + left * (ground.*channel - color.*channel),
                                0.6 / share)
                        << share;
            EXPECT_EQ(picture.At(0, 0).alpha, 255);
        }
}

TEST(FillCurve, ManyAtOnceGiveThePictureOfOneAfterTheOther)
{
    std::mt19937 random(8);
    for (const ZyColorOp op : {ZyColorOp::Alphablend, ZyColorOp::Copy, ZyColorOp::None})
    {
        std::vector<std::vector<double>> curves;
        std::vector<ZyCurveArea> areas;
        // Starting at column -3, the curve of 7 values ends at column 3 and that of 33 at column
        // 29, so the number of layers changes along the picture. The empty curve must add none.
        for (const std::size_t length : {50u, 7u, 0u, 33u, 50u})
        {
            std::vector<double>& rows = curves.emplace_back(length);
            std::generate(rows.begin(), rows.end(), [&] { return std::uniform_real_distribution(-9.0, 29.0)(random); });
        }
        for (const std::vector<double>& rows : curves)
            areas.push_back({rows,
                             {static_cast<std::uint8_t>(random()), static_cast<std::uint8_t>(random()), 50,
                              static_cast<std::uint8_t>(90 + random() % 166)}});
        Picture together(40, 20, {9, 9, 9, 255}), single = together;
        ZyRaster::FillCurves(together.GetView({2, 3, 36, 18}), -3, areas, 15, op);
        for (const ZyCurveArea& area : areas)
            ZyRaster::FillCurve(single.GetView({2, 3, 36, 18}), -3, area.rows, 15, area.color, op);
        EXPECT_EQ(together, single);
    }
}

TEST(Curve, CoversWhatSingleLinesWould)
{
    for (const double rise : {0.0, 0.3, -0.8, 2.5, -7.0})
    {
        std::vector<double> rows(20);
        // row is changed before it is returned, so the values are 80.25 + (i - 9) * rise. Even at
        // -7 they stay inside the 160 rows, running from 143.25 to 10.25.
        std::generate(rows.begin(), rows.end(), [&, row = 80.25 - 10 * rise]() mutable { return row += rise; });
        Picture curve(20, 160, {0, 0, 0, 255}), lines = curve;
        ZyRaster::Curve(curve.GetView(), 0, rows, white);
        for (std::size_t i = 1; i < rows.size(); ++i)
            ZyRaster::LineF(lines.GetView(), {static_cast<double>(i) - 1, rows[i - 1]},
                            {static_cast<double>(i), rows[i]}, white, ZyColorOp::Alphablend);
        for (const int x : {3, 8, 17})
            for (int y = 0; y < 160; ++y)
                ASSERT_NEAR(curve.At(x, y).red, lines.At(x, y).red, rise == 0 ? 4 : 56) << rise << ' ' << x << ' ' << y;
    }
}

TEST(Curve, IsAsWideInEveryDirectionAndNoHigherAtItsPeaks)
{
    constexpr int length = 41, middle = length / 2, peak = 20;
    for (const int width : {1, 2, 3, 6})
        for (const double rise : {0.0, 1.0, 12.0})
        {
            std::vector<double> rows;
            for (int x = 0; x < length; ++x)
                rows.push_back(peak + rise * std::abs(x - middle));
            Picture picture(length, 300, {0, 0, 0, 255});
            ZyRaster::Curve(picture.GetView(), 0, rows, white, width);

            // A vertical cut through a sloping line is longer than the line is wide, by sqrt(1 +
            // rise * rise). At a rise of 12, a width of 1 fills about 12 pixels of the column. The
            // column lies ten away from the peak, so only one arm crosses it.
            double across = 0;
            for (int y = 0; y < 300; ++y)
                across += picture.At(middle + 10, y).red / 255.0 / std::sqrt(1 + rise * rise);
            EXPECT_NEAR(across, width, 0.5) << width << ' ' << rise;
            // The peak is the topmost point of the curve. Joining its steep arms in a sharp point
            // would reach far above it, so the row just past half the width must stay black.
            for (int x = 0; x < length; ++x)
                EXPECT_EQ(picture.At(x, peak - width / 2 - 1).red, 0) << width << ' ' << rise << ' ' << x;
        }
}

// Repaints are cut into arbitrary clip rectangles, and their seams must never show.
TEST(Shapes, PaintedInPiecesEqualTheWhole)
{
    // The seed is fixed, so a failing round comes up again in the next run. Adding or moving a
    // pick changes the rounds after it.
    std::mt19937 random(1);
    const auto pick = [&](int low, int high) { return std::uniform_int_distribution(low, high)(random); };
    const auto pickByte = [&] { return static_cast<std::uint8_t>(pick(0, 255)); };
    const auto pickReal = [&] { return std::uniform_real_distribution(-20.0, 80.0)(random); };
    const ZySize size{61, 47};
    Picture background(size.x, size.y);
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x)
            background.At(x, y) = {pickByte(), pickByte(), pickByte(), pickByte()};

    for (int round = 0; round < 6000; ++round)
    {
        // Here a sum such as centre plus radius may no longer fit an int.
        const int far = round % 7 == 0 ? 2'000'000'000 : 80;
        const auto point = [&] { return ZyPoint{pick(-20, far), pick(-20, far)}; };
        const ZyPoint a = point(), b = point(), center = point();
        const ZyRect rect{std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
        const int radius = pick(0, round % 5 == 0 ? far : 20);
        // Scaled line ends lie up to 8e13 away, outside the range of int and too far to walk
        // sample by sample. from.y and to.x stay unscaled, as the curves below use them for
        // baselines and fades.
        const double reach = round % 11 == 0 ? 1e12 : 1;
        const ZyPointF from{pickReal() * reach, pickReal()}, to{pickReal(), pickReal() * reach};
        std::vector<ZyPoint> points(static_cast<std::size_t>(pick(0, 9)));
        std::generate(points.begin(), points.end(), point);
        std::vector<double> curve(static_cast<std::size_t>(pick(0, 70)));
        std::generate(curve.begin(), curve.end(), pickReal);
        const ZyColor color{pickByte(), pickByte(), pickByte(),
                            round % 3 == 0 ? pickByte() : static_cast<std::uint8_t>(255)};
        const auto op = static_cast<ZyColorOp>(pick(1, 16));

        const ZyCurveArea fading{curve, color, ZyRowFade{from.y, to.x, 0.1f}};

        const int shape = pick(0, 12);
        const auto draw = [&](const ZyPixelView& view) {
            switch (shape)
            {
            case 0:
                return ZyRaster::FillRectangle(view, rect, color, op);
            case 1:
                return ZyRaster::Rectangle(view, rect, color, op);
            case 2:
                return ZyRaster::RoundRectangle(view, rect, radius, color, op);
            case 3:
                return ZyRaster::FillRoundRectangle(view, rect, radius, color, op);
            case 4:
                return ZyRaster::Circle(view, center, radius, color, op);
            case 5:
                return ZyRaster::FillCircle(view, center, radius, color, op);
            case 6:
                return ZyRaster::Line(view, a, b, color, op);
            case 7:
                return ZyRaster::LineF(view, from, to, color, op);
            case 8:
                return ZyRaster::PolyLine(view, points, color, op);
            case 9:
                return ZyRaster::FillPolygon(view, points, color, op);
            case 10:
                // a.x is at least -20, so the first column lies between -20 and 29, and curves may
                // start left of the picture.
                return ZyRaster::Curve(view, a.x % 30, curve, color, 1 + std::abs(b.x) % 7);
            case 11:
                return ZyRaster::FillCurve(view, a.x % 30, curve, from.y, color, op);
            default:
                return ZyRaster::FillCurves(view, a.x % 30, {&fading, 1}, to.x, op);
            }
        };

        Picture whole = background, pieces = background;
        draw(whole.GetView());
        const int x = pick(0, size.x - 1), y = pick(0, size.y - 1), narrow = std::min(x + 1, size.x - 1);
        // Together the clips hold each pixel of the picture once. The second is a single column,
        // the tightest place for shapes that carry a state from column to column. With x in the
        // last column it is empty, and the third lies right of the picture. The last clip lies
        // below it and must paint nothing.
        for (const ZyRect& clip : {ZyRect{0, 0, x, y}, ZyRect{x + 1, 0, narrow, y}, ZyRect{narrow + 1, 0, size.x, y},
                                   ZyRect{0, y + 1, size.x - 1, size.y - 1}, ZyRect{0, far, far, far}})
            draw(pieces.GetView(clip));
        ASSERT_EQ(pieces, whole) << "shape " << shape << " operation " << static_cast<int>(op) << " round " << round;
    }
}
