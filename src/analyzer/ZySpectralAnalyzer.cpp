#include "analyzer/ZySpectralAnalyzer.h"

#include "core/ZyMultiversion.h"
#include "dsp/ZyFastLog.h"
#include "dsp/ZySignalWindow.h"
#include "dsp/ZyVector.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <numbers>
#include <numeric>

namespace
{
/// Rates above 100 kHz are analysed at half of them, or a quarter, so that the result stays above 50 kHz.
std::size_t GetDecimation(double sampleRate)
{
    if (sampleRate <= 100'000)
        return 1;
    const auto factor = std::bit_ceil(static_cast<std::size_t>(sampleRate) / 50'000);
    return sampleRate / static_cast<double>(factor) < 50'000 ? factor / 2 : factor;
}

/// Multiples of the golden ratio fill the step evenly, however many there are and wherever their numbers begin.
std::size_t GetPlaceInStep(int turn)
{
    return static_cast<std::size_t>(std::fmod(turn * std::numbers::phi, 1.0) * ZySpectrum::step);
}

using Window = std::array<float, ZySpectrum::blockSize>; // Without an end: a host may still play while it exits.

/// The same for all tracks, scaled so that a sine's magnitude is half its amplitude.
const Window& GetWindow()
{
    static const Window window = [] {
        const auto values = ZyComputeSignalWindow(ZySpectrum::blockSize, ZySignalWindow::Hann);
        Window scaled;
        std::ranges::copy(values, scaled.begin());
        ZyVectorScaleInPlace(scaled, 1 / std::accumulate(values.begin(), values.end(), 0.0f));
        return scaled;
    }();
    return window;
}
} // namespace

ZySpectralAnalyzer::ZySpectralAnalyzer(double sampleRate, const ZySpectrumSettings& settings,
                                       ZyPublishedSpectra& published, int turn)
    : m_published(published),
      m_placeInStep(GetPlaceInStep(turn)),
      m_inputRate(sampleRate),
      m_input(GetDecimation(sampleRate), 24'900, sampleRate)
{
    GetWindow(); // Made before the audio thread asks for it.
    double rate = sampleRate / static_cast<double>(GetDecimation(sampleRate));
    for (std::size_t i = 0; i < (settings.superResolution ? ZySpectrum::levelCount : 1); ++i, rate /= 2)
    {
        const auto blockCount = static_cast<std::size_t>(std::max(1.0, rate / ZySpectrum::step * settings.averageTime));
        m_levels.push_back({rate, std::make_unique<ZyBlockProcessorAverage>(blockCount), &published.Demand(i)});
    }
    Restart();
}

void ZySpectralAnalyzer::Restart()
{
    for (Level& level : m_levels)
        level.frames.Start(m_placeInStep);
}

void ZySpectralAnalyzer::Start(ZySpectralAnalyzer* previous)
{
    const bool goesOn = previous && previous->m_inputRate == m_inputRate;
    if (previous)
        m_number = previous->m_number;
    if (goesOn)
        TakeOver(*previous);
    // Nobody shall see what a level held long ago.
    for (std::size_t i = goesOn ? previous->m_levels.size() : 0; i < m_levels.size(); ++i)
        Publish(i);
}

void ZySpectralAnalyzer::TakeOver(ZySpectralAnalyzer& previous)
{
    m_input = previous.m_input;
    for (std::size_t i = 0; i < std::min(m_levels.size(), previous.m_levels.size()); ++i)
    {
        Level& level = m_levels[i];
        Level& former = previous.m_levels[i];
        std::swap(level.frames, former.frames);
        level.toNextLevel = former.toNextLevel;
        level.pauses = former.pauses;
        if (level.average->GetBlockCount() == former.average->GetBlockCount())
            level.average.swap(former.average);
    }
}

void ZySpectralAnalyzer::Process(std::span<const float> samples)
{
    while (!samples.empty())
    {
        Part decimated;
        const auto part = samples.first(std::min(samples.size(), decimated.size()));
        Append(0, m_input.Process(part, decimated));
        samples = samples.subspan(part.size());
    }
}

void ZySpectralAnalyzer::Append(std::size_t index, std::span<const float> samples)
{
    Level& level = m_levels[index];
    if (index + 1 < m_levels.size())
    {
        Part decimated;
        Append(index + 1, level.toNextLevel.Process(samples, decimated));
    }
    level.frames.Feed(samples, [&](std::span<const float> frame) { Analyse(index, frame); });
}

void ZySpectralAnalyzer::Analyse(std::size_t index, std::span<const float> frame)
{
    std::array<float, ZySpectrum::binCount> bins;
    ComputeBins(frame, bins);
    Level& level = m_levels[index];
    level.average->ProcessBlock(bins, level.pauses.IsPause(frame, level.frames.GetAdvance() == ZySpectrum::step));
    Publish(index);
}

ZY_MULTIVERSION void ZySpectralAnalyzer::ComputeBins(std::span<const float> frame, ZySpectrum::Bins bins) const
{
    // On the stack, where all tracks of a thread use the same memory: it stays in the processor's cache.
    alignas(64) std::array<float, ZySpectrum::blockSize> signal;
    alignas(64) std::array<float, ZySpectrum::blockSize> work;
    const float* window = GetWindow().data();
    for (std::size_t i = 0; i < signal.size(); ++i)
        signal[i] = frame[i] * window[i];
    m_fft.ForwardToPowers(signal.data(), work.data(), bins.data());
    for (float& bin : bins)
        bin = 0.5f * ZyFastLog(std::max(bin, 1e-20f));
}

void ZySpectralAnalyzer::Publish(std::size_t index)
{
    Level& level = m_levels[index];
    ZySpectrum& spectrum = level.newest->GetNext();
    spectrum.sampleRate = level.sampleRate;
    spectrum.number = ++m_number;
    spectrum.advance = level.frames.GetAdvance();
    spectrum.level = index;
    spectrum.isOnlyLevel = m_levels.size() == 1;
    spectrum.isSilent = level.average->IsSilent();
    level.average->GetResult(spectrum.bins);
    if (ZyPublishedSpectra::Queue* queue = m_published.GetQueue())
        queue->Push(spectrum);
    level.newest->Publish();
}
