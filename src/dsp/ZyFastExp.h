#pragma once

#include <bit>
#include <cstdint>

/// e to the power of a number, to six digits; 0 below -87. Written so that a loop over it becomes vector code.
inline float ZyFastExp(float value)
{
    constexpr float smallest = -87.0f;
    const float raised = value > smallest ? value : smallest;
    const float limited = raised < 88.0f ? raised : 88.0f;
    const float scaled = limited * 1.4426950409f;
    const auto whole = static_cast<std::int32_t>(scaled + 128.5f) - 128; // The nearest one.
    const float x = (limited - static_cast<float>(whole) * 0.693359375f) + static_cast<float>(whole) * 2.12194440e-4f;

    float series = 1.9875691500e-4f;
    series = series * x + 1.3981999507e-3f;
    series = series * x + 8.3334519073e-3f;
    series = series * x + 4.1665795894e-2f;
    series = series * x + 1.6666665459e-1f;
    series = series * x + 5.0000001201e-1f;
    const float power = std::bit_cast<float>((whole + 127) << 23);
    return value > smallest ? (series * x * x + x + 1) * power : 0.0f;
}
