/*
 * Checks the conversion between RGB and HSV and the filters that change a picture in place.
 * Colours are written blue, green, red, alpha, and the alphas 33 and 77 show whether that byte is
 * left alone. Results may lie a level below the exact value through rounding.
 */
#include "raster/ZyHsv.h"
#include "raster/ZyImageFilters.h"
#include "support/Picture.h"

#include <gtest/gtest.h>

namespace
{
ZyColor FromHsv(int hue, int saturation, int value)
{
    ZyColor color{0, 0, 0, 33};
    ZyHsvToRgb(color, {static_cast<std::uint8_t>(hue), static_cast<std::uint8_t>(saturation),
                       static_cast<std::uint8_t>(value)});
    return color;
}
} // namespace

TEST(Hsv, GoesOnceAroundTheColors)
{
    EXPECT_EQ(FromHsv(99, 0, 7), (ZyColor{7, 7, 7, 33}));
    EXPECT_EQ(FromHsv(0, 255, 255), (ZyColor{0, 0, 255, 33}));
    // Hue has 256 steps to the circle, so 85 stops just short of a third and leaves red at 1, and
    // 255 has not quite come back to pure red.
    EXPECT_EQ(FromHsv(85, 255, 255), (ZyColor{0, 255, 1, 33}));
    EXPECT_EQ(FromHsv(170, 255, 255), (ZyColor{255, 3, 0, 33}));
    EXPECT_EQ(FromHsv(255, 255, 255), (ZyColor{5, 0, 255, 33}));
    EXPECT_EQ(ZyRgbToHsv({0, 200, 0, 0}), (ZyHsv{85, 255, 200}));
    EXPECT_EQ(ZyRgbToHsv({100, 50, 100, 0}), (ZyHsv{214, 127, 100}));
    EXPECT_EQ(ZyRgbToHsv({8, 8, 8, 0}), (ZyHsv{0, 0, 8}));
}

TEST(ImageFilters, ChangeEveryPixelAndKeepAlpha)
{
    const ZyColor before{10, 100, 200, 77};
    const auto apply = [&](auto filter, auto... arguments) {
        Picture picture(3, 3, before);
        filter(picture.GetView(), arguments...);
        return picture.At(2, 2);
    };
    EXPECT_EQ(apply(ZyRaster::AdjustContrastBrightness, 255, 0), before);
    EXPECT_EQ(apply(ZyRaster::AdjustContrastBrightness, 0, 0), (ZyColor{127, 127, 127, 77}));
    EXPECT_EQ(apply(ZyRaster::AdjustContrastBrightness, 255, 100), (ZyColor{110, 200, 255, 77}));
    EXPECT_EQ(apply(ZyRaster::AdjustSaturation, -255, 1.0f), (ZyColor{200, 200, 200, 77}));
    EXPECT_EQ(apply(ZyRaster::ColorizeHue, ZyColor{255, 0, 0, 0}), (ZyColor{9, 99, 199, 77}));
    EXPECT_EQ(apply(ZyRaster::ColorizeHueSaturation, ZyColor{9, 9, 9, 255}), (ZyColor{199, 199, 199, 77}));
}

TEST(ImageFilters, SmoothLeavesTheOutermostPixels)
{
    Picture picture(4, 3, {100, 100, 100, 100});
    picture.At(2, 0) = {200, 0, 0, 100};
    ZyRaster::Smooth(picture.GetView(), 1.0f);
    EXPECT_EQ(picture.At(1, 1), (ZyColor{99, 99, 99, 99}));
    // The mean of the four direct neighbours, of which the left one already holds 99: (99 + 100 +
    // 200 + 100) / 4 is 124.75 and ends as 123 after rounding. For (1, 1) the odd pixel is only a
    // diagonal neighbour and has no effect.
    EXPECT_EQ(picture.At(2, 1), (ZyColor{123, 73, 73, 98})) << "its left neighbour was smoothed before";
    EXPECT_EQ(picture.At(3, 1), (ZyColor{100, 100, 100, 100}));
}

TEST(ImageFilters, RunsAreModulatedInsideTheClipRectangle)
{
    Picture picture(6, 6, {200, 200, 200, 255});
    // The clip ends the run at column 4. Colours are multiplied, 200 * 128 / 255 ending as 99,
    // while alpha is replaced by 50.
    ZyRaster::ModulateRowRun(picture.GetView({1, 1, 4, 4}), 9, 2, 3, {128, 128, 128, 255}, 50);
    EXPECT_EQ(picture.At(2, 2).alpha, 255);
    EXPECT_EQ(picture.At(3, 2), (ZyColor{99, 99, 99, 50}));
    EXPECT_EQ(picture.At(4, 2), (ZyColor{99, 99, 99, 50}));
    EXPECT_EQ(picture.At(5, 2).alpha, 255);
    ZyRaster::ModulateColumnRun(picture.GetView({1, 1, 4, 4}), 5, 0, 5, {}, 50);
    EXPECT_EQ(picture.At(5, 3).alpha, 255);
}
