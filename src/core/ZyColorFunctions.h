#pragma once

#include "core/ZyColor.h"

/// The colour at a part of its strength: an opacity of 255 leaves an opaque colour as it is.
constexpr ZyColor ScaleAlpha(ZyColor color, std::uint8_t opacity)
{
    color.alpha = static_cast<std::uint8_t>((color.alpha + 1) * opacity >> 8);
    return color;
}

/// The opposite red, green and blue with the same alpha.
constexpr ZyColor Invert(ZyColor color)
{
    const auto invert = [](std::uint8_t channel) { return static_cast<std::uint8_t>(255 - channel); };
    return {invert(color.blue), invert(color.green), invert(color.red), color.alpha};
}
