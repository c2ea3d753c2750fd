#pragma once

#include "analyzer/ZyBlockProcessor.h"
#include "analyzer/ZyPauseDetector.h"
#include "analyzer/ZyPublishedSpectra.h"
#include "dsp/ZyDecimator.h"
#include "dsp/ZyFFT.h"
#include "dsp/ZyOverlappingFrames.h"

#include <array>
#include <memory>
#include <span>
#include <vector>

/// How the spectra of a track are made.
struct ZySpectrumSettings
{
    double averageTime = 0.1;     ///< Seconds, up to 5.
    bool superResolution = false; ///< Analyses low frequencies more finely, and more slowly.

    friend bool operator==(const ZySpectrumSettings&, const ZySpectrumSettings&) = default;
};

/// Turns one signal into spectra, one for every 1024 samples.
///
/// Made on any thread, then used by the audio thread only, where it neither allocates nor waits.
class ZySpectralAnalyzer
{
public:
    /// What it finds goes to `published`, which must outlive it.
    ///
    /// Analyzers that start together with different `turn` numbers transform at different moments. Otherwise all
    /// tracks of a mix would do so in the same block of the host, and make that block late.
    ZySpectralAnalyzer(double sampleRate, const ZySpectrumSettings& settings, ZyPublishedSpectra& published, int turn);

    void Process(std::span<const float> samples);
    /// Before samples that don't go on where the last ones ended: no transform looks at both.
    void Restart();

    /// The first thing that the audio thread does with it: goes on where the previous one, if any, stopped, as far as
    /// their settings agree.
    void Start(ZySpectralAnalyzer* previous);

private:
    struct Level
    {
        double sampleRate;
        std::unique_ptr<ZyBlockProcessorAverage> average;
        ZyPublishedSpectra::Newest* newest;
        ZyOverlappingFrames frames{ZySpectrum::blockSize, ZySpectrum::blockSize - ZySpectrum::step};
        ZyDecimator toNextLevel{2, 1, 4};
        ZyPauseDetector pauses{sampleRate};
    };

    using Part = std::array<float, 256>; ///< Blocks are worked on in parts.

    void TakeOver(ZySpectralAnalyzer& previous);
    void Append(std::size_t level, std::span<const float> samples);
    void Analyse(std::size_t level, std::span<const float> frame);
    void ComputeBins(std::span<const float> frame, ZySpectrum::Bins bins) const;
    void Publish(std::size_t level);

    ZyPublishedSpectra& m_published;
    std::vector<Level> m_levels;
    std::uint64_t m_number = 0; ///< Of the newest spectrum.
    ZyFFTPlan m_fft{ZySpectrum::blockSize};
    std::size_t m_placeInStep;
    double m_inputRate;
    ZyDecimator m_input;
};
