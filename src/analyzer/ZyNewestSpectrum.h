#pragma once

#include "analyzer/ZyCurve.h"
#include "analyzer/ZyPublishedSpectra.h"

#include <span>
#include <vector>

/// A track's newest spectrum, made into a curve once for all editors that ask for the same. Belongs to the GUI thread.
class ZyNewestSpectrum
{
public:
    explicit ZyNewestSpectrum(ZyPublishedSpectra& spectra) : m_spectra(spectra) {}

    /// Takes in what the track has published.
    void Update();
    /// After their updates, has all tracks show the same moment. While the host works on a block, some have published
    /// their next spectra and others not yet, and in between they may have been paused.
    static void Match(std::span<ZyNewestSpectrum* const> tracks);

    /// Rises with every transform of the track. 0 before the first.
    std::uint64_t GetNumber() const { return m_number; }
    /// As ZySpectrum tells it, of all levels.
    bool IsSilent() const;
    /// All zeros before the first spectrum. Valid until it or Update is called again.
    const ZyCurve& GetCurve(double deharmonize);

private:
    struct Curve
    {
        double deharmonize;
        ZyCurve points{};
    };

    void Show(bool isPrevious);

    ZyPublishedSpectra& m_spectra;
    ZySpectrumLevels m_levels{};
    std::uint64_t m_number = 0;
    std::vector<Curve> m_curves; ///< Of this spectrum.
};
