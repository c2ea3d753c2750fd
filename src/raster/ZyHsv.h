#pragma once

#include "core/ZyColor.h"

#include <algorithm>

/// Hue, saturation and brightness, each from 0 to 255. The hue goes once around: red 0, green 85, blue 170.
struct ZyHsv
{
    std::uint8_t hue = 0;
    std::uint8_t saturation = 0;
    std::uint8_t value = 0;

    friend constexpr bool operator==(const ZyHsv&, const ZyHsv&) = default;
};

/// Greys have hue 0 and saturation 0.
ZyHsv ZyRgbToHsv(ZyColor color);

/// Writes blue, green and red; alpha stays as it is.
void ZyHsvToRgb(ZyColor& color, ZyHsv hsv);

/// The brightest of blue, green and red.
constexpr int ZyGetBrightness(ZyColor color) { return std::max({color.blue, color.green, color.red}); }

/// Scales the colour so that its brightest channel gets a new value. Black becomes grey; alpha stays.
constexpr ZyColor ZySetBrightness(ZyColor color, int value)
{
    const int brightness = ZyGetBrightness(color);
    for (std::uint8_t* channel : {&color.blue, &color.green, &color.red})
        *channel = static_cast<std::uint8_t>(brightness == 0 ? value : *channel * value / brightness);
    return color;
}

/// Light becomes dark and dark light; hue and alpha stay.
ZyColor ZyInvertBrightness(ZyColor color);
/// How bright a colour looks: the grey that stands for it.
std::uint8_t ZyGetLuminance(ZyColor color);
