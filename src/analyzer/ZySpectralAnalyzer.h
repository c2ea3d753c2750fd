#pragma once

#include "analyzer/ZyBlockProcessor.h"
#include "analyzer/ZySpectrum.h"
#include "dsp/ZyBiquadFilter.h"
#include "dsp/ZyFFT.h"

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <vector>

/// How the spectra of a track are made.
struct ZySpectrumSettings
{
    double averageTime = 0.1;     ///< Seconds, up to 5.
    bool superResolution = false; ///< Analyses low frequencies more finely, and more slowly.
    /// Which kinds are kept up to date, by ZySpectrumKind.
    std::array<bool, ZySpectrum::kindCount> kinds{true};

    friend bool operator==(const ZySpectrumSettings&, const ZySpectrumSettings&) = default;
};

/// Turns one signal into spectra, one for every 1024 samples.
///
/// Made on any thread, then used by the audio thread only, where it neither allocates nor waits.
class ZySpectralAnalyzer
{
public:
    /// What it finds goes to `published`, which must outlive it.
    ZySpectralAnalyzer(double sampleRate, const ZySpectrumSettings& settings, ZyPublishedSpectra& published);

    void Process(std::span<const float> samples);

    /// Goes on where another one stopped, as far as their settings agree.
    void TakeOver(ZySpectralAnalyzer& previous);

private:
    struct Processor
    {
        std::unique_ptr<ZyBlockProcessor> blocks;
        ZyPublishedSpectra::Slot* published = nullptr;
    };
    struct Level
    {
        double sampleRate = 0;
        std::uint64_t number = 0;
        std::size_t fill = 0;
        std::vector<float> samples;
        ZyLowPass halfBand{1, 4};
        std::array<Processor, ZySpectrum::kindCount> processors;
    };

    void Append(std::size_t level, std::span<const float> samples);
    void Analyse(std::size_t level);
    void HandOn(std::size_t level);
    void ComputeBins(std::span<const float> samples);
    void Publish(Level& level, Processor& processor);
    std::span<const float> Decimate(std::span<const float> samples);

    std::vector<Level> m_levels;
    ZyFFT m_fft;
    std::vector<float> m_window;
    std::array<float, ZySpectrum::binCount> m_bins{};
    std::array<float, ZySpectrum::step> m_handedOn{};

    double m_inputRate;
    std::size_t m_decimation;
    std::size_t m_skip = 0; ///< Filtered samples to leave out before the next one that is taken.
    ZyLowPass m_antiAlias;
    std::array<float, ZySpectrum::step> m_decimated{};
};
