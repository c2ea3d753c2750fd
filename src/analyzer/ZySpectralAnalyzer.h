#pragma once

#include "analyzer/ZyBlockProcessor.h"
#include "analyzer/ZyPauseDetector.h"
#include "analyzer/ZyPublishedSpectra.h"
#include "analyzer/ZyTimeGrid.h"
#include "dsp/ZyDecimator.h"
#include "dsp/ZyFFT.h"
#include "dsp/ZyLateFrames.h"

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
/// Like tracks look at the same samples, and publish what they find at the same time: with the end of the next step.
/// In between they take turns with their transforms.
///
/// Spectra that nobody has read for a minute are silent, which takes half the work. A reader hears the track again as
/// soon as the average is whole.
///
/// Made on any thread, then used by the audio thread only, where it neither allocates nor waits.
class ZySpectralAnalyzer
{
public:
    /// What it finds goes to `published`, which must outlive it.
    ///
    /// Analyzers with different `turn` numbers transform at different moments. Otherwise all tracks of a mix would do
    /// so in the same block of the host, and make that block late.
    ZySpectralAnalyzer(double sampleRate, const ZySpectrumSettings& settings, ZyPublishedSpectra& published, int turn);

    /// How many it makes in a second of such a signal.
    static double GetSpectraPerSecond(double sampleRate);

    /// `time` is that of the first sample on the track's clock.
    void Process(std::span<const float> samples, std::int64_t time);
    /// The next samples don't go on where the last ones ended: no transform looks at both.
    void Interrupt();

    /// The first thing that the audio thread does with it: goes on where the previous one, if any, stopped, as far as
    /// their settings agree.
    void Start(ZySpectralAnalyzer* previous);

private:
    struct Level
    {
        double sampleRate;
        std::unique_ptr<ZyBlockProcessorAverage> average;
        ZyPublishedSpectra::Newest* newest;
        std::size_t turn; ///< When it transforms, in samples since the end of a step.
        ZyLateFrames frames{ZySpectrum::blockSize, ZySpectrum::step};
        ZyDecimator toNextLevel{2, 1, 4};
        ZyPauseDetector pauses{sampleRate};
        bool isDue = false;   ///< A frame waits for its transform.
        bool isReady = false; ///< A spectrum waits for the end of the step.
    };

    using Part = std::array<float, 256>; ///< Blocks are worked on in parts.
    using Frame = std::array<float, ZySpectrum::blockSize>;

    void TakeOver(ZySpectralAnalyzer& previous);
    void AlignLevels();
    void Append(std::size_t level, std::span<const float> samples);
    void EndStep();
    std::size_t GetRestToTurn() const;
    void TakeTurns();
    void Analyse(std::size_t level);
    void ComputeBins(Frame& frame, ZySpectrum::Bins bins) const;
    void Prepare(std::size_t level);
    void Publish();

    ZyPublishedSpectra& m_published;
    std::vector<Level> m_levels;
    std::uint64_t m_number = 0; ///< Of the newest spectrum.
    ZyFFTPlan m_fft{ZySpectrum::blockSize};
    double m_inputRate;
    ZyDecimator m_input;
    ZyTimeGrid m_steps;
    std::int64_t m_lastStep = 0; ///< When it ended, in steps.
    std::size_t m_sinceStep = 0; ///< Samples.
    bool m_mayRest;              ///< While nobody reads.
    std::size_t m_sinceRead = 0; ///< Steps.
    std::size_t m_wakeSteps = 0; ///< Until the average knows only what has sounded since a rest.
};
