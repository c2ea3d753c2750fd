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

    /// Looks at the middle half only, since the window all but hides the rest. `goesOn` says that the frame begins a
    /// quarter of its length after the last one.
    bool IsPause(std::span<const float> frame, bool goesOn);

private:
    double Follow(std::span<const float> samples);

    static constexpr double notFollowed = INFINITY;

    std::array<ZyBiquadFilter, 3> m_highPass;
    std::array<ZyBiquadState<double>, 3> m_states;
    float m_offset = 0;            ///< Where the filter started.
    double m_energy = notFollowed; ///< Above 20 Hz, in the quarter that was followed last.
};
