/*
 * Checks how a colour is combined with the one below it, first against fixed results and then by
 * comparing the routines for many pixels with the one for a single pixel. Combine looks an
 * operation up and applies it to a copy of the ground, so the tables need no pictures. Operations
 * are numbered 1 to 16, and drawing with a number outside that range must leave a picture as it
 * was. Source-over has an accessor of its own instead of a number.
 */
#include "core/ZyException.h"
#include "raster/ZyShapes.h"
#include "raster/ZySpanOp.h"
#include "support/Picture.h"

#include <gtest/gtest.h>

#include <random>

namespace
{
using enum ZyColorOp;

constexpr ZyColor black{0, 0, 0, 255};
constexpr ZyColor white{255, 255, 255, 255};

constexpr ZyColor Gray(int level, int alpha = 255)
{
    const auto channel = static_cast<std::uint8_t>(level);
    return {channel, channel, channel, static_cast<std::uint8_t>(alpha)};
}

ZyColor Combine(ZyColorOp op, ZyColor below, ZyColor color, std::uint8_t coverage = 255)
{
    ZySpanOp::Find(op)->paint(below, color, coverage);
    return below;
}

struct Case
{
    ZyColorOp op;
    ZyColor below;
    ZyColor color;
    int coverage;
    ZyColor result;
};
} // namespace

TEST(ColorOp, CombinesColorsByItsFormula)
{
    // The results include each formula's rounding: white over black gives 254. Copy multiplies
    // alpha by coverage, 128 * 128 / 255 = 64, and writes the colour even where that is 0. Lighten
    // raises the largest channel and scales the others with it: 100 + 99 = 199 takes 50 to 99 and
    // 25 to 49. AddAndOverflow ignores alpha and coverage and wraps round, 200 + 100 - 256 = 44.
    const Case cases[] = {
        {Alphablend, black, white, 255, Gray(254)},
        {Alphablend, Gray(128), {16, 32, 48, 128}, 255, {71, 79, 87, 255}},
        {Alphablend, Gray(200), white, 0, Gray(200)},
        {Alphablend, Gray(200), Gray(255, 0), 255, Gray(200)},
        {Modulate, Gray(100), white, 255, Gray(99)},
        {Modulate, Gray(100), black, 255, Gray(0)},
        {Copy, black, Gray(7, 128), 128, Gray(7, 64)},
        {Copy, white, Gray(7, 0), 255, Gray(7, 0)},
        {Copy, white, Gray(7), 0, Gray(7, 0)},
        {Overlay, Gray(90, 0), Gray(7, 100), 255, Gray(7, 100)},
        {Overlay, Gray(90, 0), Gray(7, 100), 0, Gray(90, 0)},
        {Overlay, Gray(0, 200), Gray(255, 100), 255, Gray(99, 255)},
        {Color, {10, 20, 200, 255}, {250, 5, 5, 255}, 255, {199, 11, 9, 255}},
        {Color, Gray(90), {250, 5, 5, 255}, 255, Gray(89)},
        {Invert, black, black, 255, Gray(254)},
        {Add, Gray(200), Gray(100), 255, Gray(255)},
        {Add, Gray(20), Gray(100, 128), 255, Gray(70)},
        {Subtract, Gray(10), {255, 0, 0, 255}, 255, {0, 10, 10, 255}},
        {Lighten, black, {10, 99, 5, 255}, 255, Gray(99)},
        {Lighten, {50, 100, 25, 255}, Gray(99), 255, {99, 199, 49, 255}},
        {Darken, {50, 100, 25, 255}, Gray(206), 255, {25, 51, 12, 255}},
        {Darken, Gray(80), white, 255, Gray(80)},
        {Difference, Gray(50), Gray(90), 255, Gray(39)},
        {Difference, Gray(90), Gray(50), 128, Gray(44)},
        {IncContrast, Gray(128), black, 255, Gray(143)},
        {IncContrast, {140, 0, 127, 255}, black, 255, {254, 0, 126, 255}},
        {DecContrast, {3, 127, 255, 255}, black, 255, Gray(126)},
        {LightenByContrast, Gray(3), white, 255, white},
        {LightenByContrast, Gray(100), Gray(127), 255, Gray(199)},
        {DarkenByContrast, Gray(250), black, 255, black},
        {DarkenByContrast, {100, 200, 50, 255}, Gray(128), 255, {0, 145, 0, 255}},
        {AddAndOverflow, Gray(200), Gray(100, 0), 0, Gray(44)},
    };
    for (const Case& test : cases)
        EXPECT_EQ(Combine(test.op, test.below, test.color, static_cast<std::uint8_t>(test.coverage)), test.result)
            << "operation " << static_cast<int>(test.op) << " below " << static_cast<int>(test.below.blue);
}

TEST(ColorOp, WithoutWeightOnlyCopyAndAddAndOverflowAct)
{
    const ZyColor below{10, 120, 230, 77};
    for (std::uint32_t op = 1; op <= 16; ++op)
    {
        // Copy acts by setting alpha to 0, and AddAndOverflow by adding 255, which wraps each
        // colour channel to one less, 10 to 9.
        const bool acts = static_cast<ZyColorOp>(op) == Copy || static_cast<ZyColorOp>(op) == AddAndOverflow;
        EXPECT_EQ(Combine(static_cast<ZyColorOp>(op), below, white, 0) != below, acts) << "operation " << op;
    }
}

TEST(ColorOp, NamelessValuesDrawNothing)
{
    Picture picture(3, 3, Gray(9));
    const Picture before = picture;
    for (const std::uint32_t op : {0u, 17u, 0xffffffffu})
    {
        ZyRaster::FillRectangle(picture.GetView(), {0, 0, 2, 2}, white, static_cast<ZyColorOp>(op));
        ZyRaster::LineF(picture.GetView(), {0, 0}, {2, 2}, white, static_cast<ZyColorOp>(op));
    }
    EXPECT_EQ(picture, before);
}

TEST(ColorOp, IsReadByName)
{
    EXPECT_EQ(ZyParseColorOp(""), Alphablend);
    EXPECT_EQ(ZyParseColorOp("none"), None);
    EXPECT_EQ(ZyParseColorOp("DecContrast"), DecContrast);
    // Capitals do not matter in a name, but a name that is not known throws instead of falling
    // back to some operation.
    EXPECT_EQ(ZyParseColorOp("ADDANDOVERFLOW"), AddAndOverflow);
    EXPECT_THROW(ZyParseColorOp("Alpha"), ZyException);
}

// Some operations have faster ways for many pixels.
TEST(ColorOp, TreatsManyPixelsAsItTreatsOne)
{
    std::mt19937 random(3);
    const auto pick = [&] {
        constexpr std::uint8_t extremes[]{0, 1, 254, 255};
        const std::uint32_t bits = static_cast<std::uint32_t>(random());
        // Bit 8 decides whether the byte is an extreme or any value. It lies outside the bits that
        // give the value, so the two choices are independent. Extremes come up in half the picks
        // because shortcuts and rounding show at the ends of the range.
        return bits & 256 ? extremes[bits & 3] : static_cast<std::uint8_t>(bits);
    };
    const auto pickColor = [&] { return ZyColor{pick(), pick(), pick(), pick()}; };
    for (int round = 0; round < 20000; ++round)
    {
        // Remainder 0 stands for source-over, so "operation 0" in a failure message means that
        // one.
        const ZySpanOp& op =
            round % 17 ? *ZySpanOp::Find(static_cast<ZyColorOp>(round % 17)) : ZySpanOp::GetSourceOver();
        // Lengths from 0 to 39 include empty runs and runs that leave a remainder when pixels are
        // taken in blocks.
        const std::size_t count = random() % 40;
        std::vector<ZyColor> below(count), source(count);
        std::vector<std::uint8_t> coverage(count);
        std::generate(below.begin(), below.end(), pickColor);
        std::generate(source.begin(), source.end(), pickColor);
        std::generate(coverage.begin(), coverage.end(), pick);
        // Two rounds in three have an opaque ground. As 3 and 17 share no factor, each operation
        // meets both kinds.
        if (round % 3)
            std::for_each(below.begin(), below.end(), [](ZyColor& pixel) { pixel.alpha = 255; });
        const ZyColor color = pickColor();
        const std::uint8_t opacity = pick();

        std::vector<ZyColor> filled = below, covered = below, blended = below;
        op.fill(filled.data(), count, color, 1);
        op.cover(covered.data(), count, color, coverage.data());
        op.blend(blended.data(), count, source.data(), opacity);
        for (std::size_t i = 0; i < count; ++i)
        {
            // The reference starts from below, which stays unchanged because each routine worked
            // on its own copy.
            const auto paint = [&](ZyColor with, std::uint8_t by) {
                ZyColor pixel = below[i];
                op.paint(pixel, with, by);
                return pixel;
            };
            ASSERT_EQ(filled[i], paint(color, 255)) << "operation " << round % 17;
            ASSERT_EQ(covered[i], paint(color, coverage[i])) << "operation " << round % 17;
            ASSERT_EQ(blended[i], paint(source[i], opacity)) << "operation " << round % 17;
        }
    }
}

TEST(SourceOver, KeepsReplacesOrMixesByAlpha)
{
    const auto over = [](ZyColor below, ZyColor color) {
        ZySpanOp::GetSourceOver().blend(&below, 1, &color, 255);
        return below;
    };
    EXPECT_EQ(over({1, 2, 3, 4}, Gray(200, 0)), (ZyColor{1, 2, 3, 4}));
    EXPECT_EQ(over({1, 2, 3, 4}, Gray(200)), Gray(200));
    EXPECT_EQ(over(Gray(90, 0), Gray(200, 40)), Gray(200, 40));
    EXPECT_EQ(over(black, Gray(255, 128)), Gray(128));
    // Two half-transparent layers give an alpha of 128 + 128 * 127 / 255 = 192. The colour is
    // divided by that again, 240 * 128 / 192 = 160, so it is stored without being multiplied by
    // alpha.
    EXPECT_EQ(over(Gray(0, 128), Gray(240, 128)), Gray(160, 192));
}
