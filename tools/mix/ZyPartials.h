#pragma once

#include "analyzer/ZyCurve.h"

#include <vector>

/// Finds the audible frequencies that carry most of a recording's energy.
///
/// It takes the mean of powers: in a mean of logarithms, as the editor shows it, every pause would outweigh the music.
class ZyPartials
{
public:
    /// Takes the spectra of single blocks; those that it has seen already don't count again.
    void Add(const ZySpectrumLevels& levels);

    /// In Hz, the strongest first; not more than `count`. What is much fainter, or less than a whole tone away from a
    /// stronger one, is left out, and so is the noise of a track without any.
    std::vector<double> FindStrongest(std::size_t count) const;

private:
    struct Level
    {
        double sampleRate = 0;
        std::uint64_t newest = 0; ///< The number of the spectrum that was added last.
        std::uint64_t count = 0;
        std::array<double, ZySpectrum::binCount> powers{};

        ZySpectrum GetMean() const;
    };

    std::array<Level, ZySpectrum::levelCount> m_levels;
};
