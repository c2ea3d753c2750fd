#pragma once

#include "core/ZyColor.h"

/// Goes from a level to another one, by a weight of 255. It comes out a little dark: the weights add up to 255, but
/// their sum is divided by 256.
constexpr int ZyBlend(int from, int to, int weight) { return (to * weight + from * (255 - weight)) >> 8; }

/// The same for all four channels, alpha included.
constexpr ZyColor ZyBlend(ZyColor from, ZyColor to, int weight)
{
    const auto blend = [weight](int a, int b) { return static_cast<std::uint8_t>(ZyBlend(a, b, weight)); };
    return {blend(from.blue, to.blue), blend(from.green, to.green), blend(from.red, to.red),
            blend(from.alpha, to.alpha)};
}
