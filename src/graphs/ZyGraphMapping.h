#pragma once

#include "core/ZyVector2D.h"

#include <algorithm>
#include <cmath>

/// The values from one end of an axis to the other.
struct ZyGraphRange
{
    double from = 0;
    double to = 1;

    double GetSpan() const { return to - from; }
    /// The value at a share of the way; 0 is `from`, 1 is `to`.
    double GetValueAt(double share) const { return from + GetSpan() * share; }
    double GetShareOf(double value) const { return GetSpan() != 0 ? (value - from) / GetSpan() : 0; }
    /// What lies between two shares of the way.
    ZyGraphRange GetPart(ZyGraphRange shares) const { return {GetValueAt(shares.from), GetValueAt(shares.to)}; }
    double Clamp(double value) const { return std::clamp(value, std::min(from, to), std::max(from, to)); }

    friend bool operator==(const ZyGraphRange&, const ZyGraphRange&) = default;
};

using ZyGraphRanges = ZyVector2DT<ZyGraphRange>;

/// Where the values of one axis lie on the screen.
struct ZyGraphScale
{
    ZyGraphRange values; ///< Those that are visible.
    ZyGraphRange pixels; ///< Of the two ends; upwards they count down.

    double ToPixel(double value) const { return pixels.GetValueAt(values.GetShareOf(value)); }
    double ToValue(double pixel) const { return values.GetValueAt(pixels.GetShareOf(pixel)); }
};

/// Turns a graph's values into the pixels of its editor, and back.
struct ZyGraphMapping
{
    ZyGraphScale x, y;

    ZyPointF ToPixel(ZyPointF value) const { return {x.ToPixel(value.x), y.ToPixel(value.y)}; }
    ZyPointF ToValue(ZyPoint pixel) const { return {x.ToValue(pixel.x), y.ToValue(pixel.y)}; }
};

/// Cuts off the fraction. A deep zoom moves points further away than an integer reaches: they stay far outside.
inline int ZyTruncatePixel(double pixel)
{
    constexpr double farAway = 1 << 28;
    return std::isnan(pixel) ? 0 : static_cast<int>(std::clamp(pixel, -farAway, farAway));
}

/// The same to the nearest pixel, halves upwards.
inline int ZyRoundPixel(double pixel) { return ZyTruncatePixel(std::floor(pixel + 0.5)); }
