#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>

/// One analysis level's spectrum as natural logarithms of magnitudes; a sine at full scale reads ln 0.5.
struct ZySpectrum
{
    static constexpr std::size_t blockSize = 4096; ///< Samples that one analysis looks at.
    static constexpr std::size_t step = blockSize / 4;
    static constexpr std::size_t binCount = blockSize / 2;
    static constexpr std::size_t levelCount = 5; ///< Each has half the sample rate of the one before.
    static constexpr float silence = -23.02585f; ///< ln 1e-10

    using Bins = std::span<float, binCount>;
    using ConstBins = std::span<const float, binCount>;

    ZySpectrum() { bins.fill(silence); }

    double sampleRate = 0;    ///< Of this level; 0 before the first analysis.
    std::uint64_t number = 0; ///< No two spectra of a track have the same.
    std::int64_t time = 0;    ///< Of its end on the track's clock, in steps of the highest level.
    std::size_t level = 0;
    bool isOnlyLevel = true; ///< Without super-resolution, level 0 serves all frequencies.
    /// Nothing was played in the blocks that it is made of, or only what pauses hold: the dither of 16-bit files lies
    /// below the limit, the end of a fade at -60 dBFS above it.
    bool isSilent = true;
    std::array<float, binCount> bins;
};
