#pragma once

#include <bit>
#include <cstdint>

/// The natural logarithm of a positive normal number, to seven digits. Written so that a loop over it becomes vector
/// code.
inline float ZyFastLog(float value)
{
    constexpr std::int32_t rootOfHalf = 0x3F3504F3;
    const auto bits = std::bit_cast<std::int32_t>(value);
    const std::int32_t exponent = (bits - rootOfHalf) >> 23;
    const float x = std::bit_cast<float>(bits - (exponent << 23)) - 1; // from √½ - 1 to √2 - 1

    float series = 7.0376836292e-2f;
    series = series * x - 1.1514610310e-1f;
    series = series * x + 1.1676998740e-1f;
    series = series * x - 1.2420140846e-1f;
    series = series * x + 1.4249322787e-1f;
    series = series * x - 1.6668057665e-1f;
    series = series * x + 2.0000714765e-1f;
    series = series * x - 2.4999993993e-1f;
    series = series * x + 3.3333331174e-1f;
    return x + (series * x - 0.5f) * x * x + static_cast<float>(exponent) * 0.6931471806f;
}
