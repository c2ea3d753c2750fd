#pragma once

#include "dsp/ZyBiquadFilter.h"

#include <array>
#include <cmath>
#include <cstddef>
#include <span>

/// Finds the pauses among the frames of one analysis level: silence and the dither of 16-bit files, also on an offset
/// or on rumble below 20 Hz, which no picture shows.
///
/// For the audio thread: music costs it next to nothing.
class ZyPauseDetector
{
public:
    explicit ZyPauseDetector(double sampleRate);

    /// Looks at the middle half only, since the window all but hides the rest. The frame begins `advance` samples after
    /// the last one: a quarter of its length, or more where the clock has leapt.
    bool IsPause(std::span<const float> frame, std::size_t advance);

private:
    double Follow(std::span<const float> samples);

    static constexpr double notFollowed = INFINITY;

    std::array<ZyBiquadFilter, 3> m_highPass;
    std::array<ZyBiquadState<double>, 3> m_states;
    float m_offset = 0;           ///< Where the filter started.
    double m_power = notFollowed; ///< Above 20 Hz, in what was followed last.
};
