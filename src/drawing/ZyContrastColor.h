#pragma once

#include "core/ZyColor.h"
#include "core/ZyRect.h"
#include "raster/ZyColorOp.h"
#include "raster/ZyHsv.h"

class ZyDrawerToZyBitmap;

/// The same hue a step darker, or a step brighter where the colour is dark: the other end of a slight gradient.
constexpr ZyColor ZyMakeContrastColor(ZyColor color, int step)
{
    const int brightness = ZyGetBrightness(color);
    return ZySetBrightness(color, static_cast<std::uint8_t>(brightness < 128 ? brightness + step : brightness - step));
}

/// Makes a rectangle look raised: the colour at its top and bottom, and the contrast colour across its middle.
void ZyFillRaised(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, ZyColor color, int step,
                  ZyColorOp op = ZyColorOp::Alphablend);
