#pragma once

#include "core/ZyColor.h"

#include <algorithm>

/// The same hue a step darker, or a step brighter where the colour is dark: the other end of a slight gradient.
constexpr ZyColor ZyMakeContrastColor(ZyColor color, int step)
{
    const int brightness = std::max({color.red, color.green, color.blue});
    const int wanted = brightness < 128 ? brightness + step : brightness - step;
    for (std::uint8_t* channel : {&color.red, &color.green, &color.blue})
        *channel = static_cast<std::uint8_t>(brightness > 0 ? *channel * wanted / brightness : wanted);
    return color;
}
