#pragma once

#include <cmath>

/// A sample as measurements take it: what is no number, or louder than any signal can be, counts as silence, so that it
/// never stays in a filter or a sum.
inline float ZyCleanSample(float sample)
{
    constexpr float limit = 1e15f;
    return std::abs(sample) < limit ? sample : 0.0f;
}
