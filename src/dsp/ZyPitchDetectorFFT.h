#pragma once

#include "dsp/ZyAudioFFTReader.h"

#include <complex>
#include <optional>
#include <span>
#include <vector>

/// Finds the fundamental frequency of a signal with one voice.
class ZyPitchDetectorFFT
{
public:
    static constexpr std::size_t frameSize = 4096;

    struct Settings
    {
        double minimumFrequency = 50; ///< Hz. Candidates outside the two limits are ignored.
        double maximumFrequency = 2000;
        double silenceThreshold = 0; ///< Frames without a partial of twice this amplitude are ignored.
        double stabilityTime = 0;    ///< Seconds for which a candidate must stay before it is reported.
        double glide = 1;            ///< Below 1, the pitch follows more slowly.
    };

    explicit ZyPitchDetectorFFT(double sampleRate) : ZyPitchDetectorFFT(sampleRate, Settings()) {}
    ZyPitchDetectorFFT(double sampleRate, const Settings& settings);

    void Feed(std::span<const float> samples);

    /// In Hz; 0 until one was found.
    double GetPitch() const { return m_pitch; }

private:
    void Analyse(std::span<const std::complex<float>> spectrum);
    void TrackPhases(std::span<const std::complex<float>> spectrum);
    std::optional<std::size_t> FindFundamental();
    void IsolatePeaks();
    std::size_t MultiplyHarmonics(std::size_t strongest, float threshold);
    std::size_t FindStrongest(std::size_t begin, std::size_t end) const;
    std::size_t CheckOctave(std::size_t bin) const;
    void Consider(double frequency);
    void Report(double frequency);

    Settings m_settings;
    double m_binWidth;
    std::size_t m_lowestBin;
    std::size_t m_highestBin;
    int m_stableFrames;
    std::optional<double> m_longestGlide; ///< Of the pitch's decimal logarithm, per report.

    ZyAudioFFTReader m_reader;
    std::vector<double> m_phases;
    std::vector<double> m_frequencies; ///< What each bin's phase says about its partial.
    std::vector<float> m_magnitudes;
    std::vector<float> m_work;

    double m_pitch = 0;
    double m_lastCandidate = 0;
    int m_countdown = 0;
};
