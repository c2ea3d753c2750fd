#pragma once

#include "dsp/ZyBiquadFilter.h"

#include <cstddef>
#include <cstdint>
#include <span>

/// Takes every n-th sample of a signal after a low-pass, wherever the blocks of the signal begin and end.
class ZyDecimator
{
public:
    /// A factor of 1 passes everything through, unfiltered.
    ZyDecimator(std::size_t factor, double cutOff, double sampleRate);

    /// Returns the part of `output` that was filled. It must have room for as many samples as come in.
    std::span<const float> Process(std::span<const float> input, std::span<float> output);

    /// Chooses which samples it takes: those whose numbers are multiples of n, where the next one has the number
    /// `position`. Returns the number that the next output has in turn.
    std::int64_t Align(std::int64_t position);

private:
    std::size_t m_factor;
    std::size_t m_skip = 0; ///< Samples to leave out before the next one that is taken.
    ZyLowPass m_lowPass;
};
