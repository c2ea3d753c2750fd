#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

/// The nearest integer; halves go up. What no int can hold gives the nearest limit, and "not a number" 0.
inline int ZyRoundHalfUp(double value)
{
    using Limits = std::numeric_limits<int>;
    return std::isnan(value)
               ? 0
               : static_cast<int>(std::clamp<double>(std::floor(value + 0.5), Limits::min(), Limits::max()));
}
