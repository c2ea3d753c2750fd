#pragma once

#include "core/ZyColor.h"
#include "core/ZyRect.h"
#include "raster/ZyColorOp.h"

#include <algorithm>

class ZyDrawerToZyBitmap;

/// The same hue a step darker, or a step brighter where the colour is dark: the other end of a slight gradient.
constexpr ZyColor ZyMakeContrastColor(ZyColor color, int step)
{
    const int brightness = std::max({color.red, color.green, color.blue});
    const auto wanted = static_cast<std::uint8_t>(brightness < 128 ? brightness + step : brightness - step);
    for (std::uint8_t* channel : {&color.red, &color.green, &color.blue})
        *channel = static_cast<std::uint8_t>(brightness > 0 ? *channel * wanted / brightness : wanted);
    return color;
}

/// Makes a rectangle look raised: the colour at its top and bottom, and the contrast colour across its middle.
void ZyFillRaised(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, ZyColor color, int step,
                  ZyColorOp op = ZyColorOp::Alphablend);
