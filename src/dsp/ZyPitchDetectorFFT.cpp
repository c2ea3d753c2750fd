#include "dsp/ZyPitchDetectorFFT.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace
{
constexpr std::size_t frameSize = ZyPitchDetectorFFT::frameSize;
constexpr std::size_t step = frameSize / 2;
constexpr std::size_t binCount = frameSize / 2;
constexpr double turn = 2 * std::numbers::pi;

/// One that exists, whatever rate a file claims.
std::size_t GetBin(double frequency, double sampleRate)
{
    return static_cast<std::size_t>(std::clamp<double>(frameSize * frequency / sampleRate, 1, binCount - 1));
}
} // namespace

ZyPitchDetectorFFT::ZyPitchDetectorFFT(double sampleRate, const Settings& settings)
    : m_settings(settings),
      m_binWidth(sampleRate / frameSize),
      m_lowestBin(GetBin(50, sampleRate)),
      m_highestBin(GetBin(2000, sampleRate)),
      m_stableFrames(static_cast<int>(std::floor(sampleRate / step * settings.stabilityTime + 0.5))),
      m_reader(frameSize, frameSize - step),
      m_phases(binCount),
      m_frequencies(binCount),
      m_magnitudes(binCount),
      m_work(binCount)
{
    if (settings.glide < 1)
        m_longestGlide = (std::pow(settings.glide, 4) * 20 + 0.01) * step / sampleRate * std::max(m_stableFrames, 1);
}

void ZyPitchDetectorFFT::Feed(std::span<const float> samples)
{
    m_reader.Feed(samples, [this](std::span<const std::complex<float>> spectrum) { Analyse(spectrum); });
}

void ZyPitchDetectorFFT::Analyse(std::span<const std::complex<float>> spectrum)
{
    TrackPhases(spectrum);
    for (std::size_t i = 0; i < binCount; ++i)
        m_magnitudes[i] = std::abs(spectrum[i]);
    const float highest = *std::max_element(m_magnitudes.begin(), m_magnitudes.end());
    if (highest < binCount * m_settings.silenceThreshold)
        return;
    const std::optional<std::size_t> bin = FindFundamental();
    if (bin && m_frequencies[*bin] >= m_settings.minimumFrequency && m_frequencies[*bin] <= m_settings.maximumFrequency)
        Consider(m_frequencies[*bin]);
}

/// A partial's phase advances between two frames by what its true frequency asks for.
void ZyPitchDetectorFFT::TrackPhases(std::span<const std::complex<float>> spectrum)
{
    constexpr double oversampling = static_cast<double>(frameSize) / step;
    for (std::size_t i = m_lowestBin; i < m_highestBin; ++i)
    {
        const double phase = std::arg(spectrum[i]);
        const double expected = static_cast<double>(i) * turn / oversampling;
        const double deviation = std::remainder(phase - m_phases[i] - expected, turn);
        m_phases[i] = phase;
        m_frequencies[i] = (static_cast<double>(i) + deviation * oversampling / turn) * m_binWidth;
    }
}

std::optional<std::size_t> ZyPitchDetectorFFT::FindFundamental()
{
    m_work = m_magnitudes;
    if (*std::max_element(m_work.begin(), m_work.end()) < 1)
        return std::nullopt;
    IsolatePeaks();
    const std::size_t strongest = FindStrongest(m_lowestBin, m_highestBin);
    const float threshold = 0.01f * m_work[strongest];
    std::size_t start = m_lowestBin;
    if (strongest > m_lowestBin + 1 && m_work[FindStrongest(m_lowestBin, strongest - 1)] >= threshold)
        start = MultiplyHarmonics(strongest, threshold);
    return CheckOctave(FindStrongest(start, m_highestBin));
}

/// Flattens the flanks of all peaks, so that only their tops count.
void ZyPitchDetectorFFT::IsolatePeaks()
{
    const float lowest = *std::min_element(m_work.begin(), m_work.end());
    for (std::size_t i = 1; i + 1 < binCount; ++i)
    {
        if (m_work[i] <= m_work[i - 1] || m_work[i] <= m_work[i + 1])
            continue;
        float previous = m_work[i];
        for (std::size_t left = i - 1; left >= 1 && m_work[left] < previous; --left)
            previous = std::exchange(m_work[left], lowest);
        previous = m_work[i];
        for (; i + 1 < binCount && m_work[i + 1] < previous; ++i)
            previous = std::exchange(m_work[i + 1], lowest);
    }
}

/// Several partials: the one whose harmonics are strong too is the fundamental. Returns the first bin to look at.
std::size_t ZyPitchDetectorFFT::MultiplyHarmonics(std::size_t strongest, float threshold)
{
    m_work = m_magnitudes;
    std::size_t start = strongest;
    for (std::size_t i = strongest; i-- > m_lowestBin;)
        if (m_work[i] >= threshold)
            start = i;
        else
            m_work[i] = 0;
    std::size_t end = binCount;
    for (std::size_t harmonic = 2; harmonic <= 4; ++harmonic)
    {
        end = std::max(start, (binCount + harmonic - 1) / harmonic);
        for (std::size_t i = start; i < end; ++i)
            m_work[i] *= m_magnitudes[harmonic * i];
    }
    std::fill(m_work.begin() + static_cast<std::ptrdiff_t>(end), m_work.end(), 0.0f);
    return start;
}

std::size_t ZyPitchDetectorFFT::FindStrongest(std::size_t begin, std::size_t end) const
{
    const auto first = m_work.begin();
    return static_cast<std::size_t>(
        std::max_element(first + static_cast<std::ptrdiff_t>(begin), first + static_cast<std::ptrdiff_t>(end)) - first);
}

/// Prefers the bin an octave below when there is something.
std::size_t ZyPitchDetectorFFT::CheckOctave(std::size_t bin) const
{
    if (bin < 2 * m_lowestBin)
        return bin;
    const std::size_t half = bin / 2;
    for (const std::size_t candidate : {half, half + 1, half - 1})
        if (m_work[candidate] >= 0.1f * m_work[bin])
            return candidate;
    return bin;
}

void ZyPitchDetectorFFT::Consider(double frequency)
{
    if (m_stableFrames <= 0)
        return Report(frequency);
    const bool isStable = frequency >= 0.8 * m_lastCandidate && frequency <= 1.25 * m_lastCandidate;
    m_lastCandidate = frequency;
    if (isStable && --m_countdown > 0)
        return;
    m_countdown = m_stableFrames;
    if (isStable)
        Report(frequency);
}

void ZyPitchDetectorFFT::Report(double frequency)
{
    if (!m_longestGlide || m_pitch < 1)
    {
        m_pitch = frequency;
        return;
    }
    const double current = std::log10(m_pitch);
    m_pitch = std::pow(10, std::clamp(std::log10(frequency), current - *m_longestGlide, current + *m_longestGlide));
}
