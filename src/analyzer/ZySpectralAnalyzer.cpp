#include "analyzer/ZySpectralAnalyzer.h"

#include "core/ZyMultiversion.h"
#include "dsp/ZyFastLog.h"
#include "dsp/ZySignalWindow.h"
#include "dsp/ZyVector.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <limits>
#include <numbers>
#include <numeric>
#include <utility>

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
double GetPlaceInStep(int turn) { return std::fmod(turn * std::numbers::phi, 1.0); }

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
      m_inputRate(sampleRate),
      m_input(GetDecimation(sampleRate), 24'900, sampleRate),
      m_steps(ZySpectrum::step * GetDecimation(sampleRate)),
      m_mayRest(settings.averageTime < 0.2 && !settings.superResolution) // Others take longer to come back.
{
    GetWindow(); // Made before the audio thread asks for it.
    double rate = sampleRate / static_cast<double>(GetDecimation(sampleRate));
    // With all levels, the first half of each step belongs to the lower ones together, and the second to the highest.
    const std::size_t step = m_steps.GetLength(), share = settings.superResolution ? step / 2 : step;
    const auto place = static_cast<std::size_t>(GetPlaceInStep(turn) * static_cast<double>(share));
    const std::size_t highestPlace = step - share + place;
    for (std::size_t i = 0; i < (settings.superResolution ? ZySpectrum::levelCount : 1); ++i, rate /= 2)
    {
        const auto blockCount = static_cast<std::size_t>(std::max(1.0, rate / ZySpectrum::step * settings.averageTime));
        m_levels.push_back({rate, std::make_unique<ZyBlockProcessorAverage>(blockCount), &published.Demand(i),
                            i == 0 ? highestPlace : place});
    }
}

double ZySpectralAnalyzer::GetSpectraPerSecond(double sampleRate)
{
    return sampleRate / static_cast<double>(ZySpectrum::step * GetDecimation(sampleRate));
}

void ZySpectralAnalyzer::Interrupt()
{
    for (Level& level : m_levels)
        level.frames.Interrupt();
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
        Prepare(i);
    Publish();
}

void ZySpectralAnalyzer::TakeOver(ZySpectralAnalyzer& previous)
{
    m_input = previous.m_input;
    m_steps = previous.m_steps;
    m_lastStep = previous.m_lastStep;
    m_sinceStep = previous.m_sinceStep;
    for (std::size_t i = 0; i < std::min(m_levels.size(), previous.m_levels.size()); ++i)
    {
        Level& level = m_levels[i];
        Level& former = previous.m_levels[i];
        std::swap(level.frames, former.frames);
        level.toNextLevel = former.toNextLevel;
        level.pauses = former.pauses;
        level.isDue = former.isDue;
        level.isReady = former.isReady;
        if (level.average->GetBlockCount() == former.average->GetBlockCount())
        {
            level.average.swap(former.average);
            m_wakeSteps = previous.m_wakeSteps;
        }
    }
    AlignLevels();
}

/// Like tracks take the same samples to the lower levels.
void ZySpectralAnalyzer::AlignLevels()
{
    std::int64_t position = m_input.Align(m_steps.GetTime());
    for (Level& level : m_levels)
        position = level.toNextLevel.Align(position);
}

void ZySpectralAnalyzer::Process(std::span<const float> samples, std::int64_t time)
{
    if (m_steps.Follow(time))
        AlignLevels();
    while (!samples.empty())
    {
        Part decimated;
        const auto part =
            samples.first(std::min({samples.size(), decimated.size(), m_steps.GetRest(), GetRestToTurn()}));
        Append(0, m_input.Process(part, decimated));
        m_sinceStep += part.size();
        if (m_steps.Pass(part.size()))
            EndStep();
        TakeTurns();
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
    level.frames.Append(samples);
}

/// Comes with the same sample for like tracks.
void ZySpectralAnalyzer::EndStep()
{
    m_sinceRead = m_published.GetQueue() || m_levels[0].newest->IsRead() ? 0 : m_sinceRead + 1;
    Publish();
    m_lastStep = m_steps.GetNumber();
    m_sinceStep = 0;
    // Of the lower levels, one at most has a frame that ends with a step, so that all steps have the same work: the
    // second level's end with every other step, the third's with every fourth, and so on.
    for (std::size_t i = 0; i < m_levels.size(); ++i)
        if (const int period = 1 << i; (m_lastStep & (period - 1)) == period / 2)
            m_levels[i].isDue = m_levels[i].frames.EndFrame();
}

std::size_t ZySpectralAnalyzer::GetRestToTurn() const
{
    std::size_t rest = std::numeric_limits<std::size_t>::max();
    for (const Level& level : m_levels)
        if (level.isDue)
            rest = std::min(rest, level.turn - std::min(level.turn, m_sinceStep));
    return rest;
}

void ZySpectralAnalyzer::TakeTurns()
{
    for (std::size_t i = 0; i < m_levels.size(); ++i)
        if (m_levels[i].isDue && m_levels[i].turn <= m_sinceStep)
            Analyse(i);
}

void ZySpectralAnalyzer::Analyse(std::size_t index)
{
    Level& level = m_levels[index];
    // On the stack, where all tracks of a thread use the same memory: it stays in the processor's cache.
    alignas(64) Frame frame;
    std::array<float, ZySpectrum::binCount> bins;
    level.frames.Read(frame);
    level.isDue = false;
    const bool isPause = level.pauses.IsPause(frame, level.frames.GetAdvance());
    constexpr std::size_t minute = 3000; // Hosts may render faster than editors look.
    if (m_mayRest && m_sinceRead > minute)
        m_wakeSteps = level.average->GetBlockCount();
    else
    {
        ComputeBins(frame, bins);
        level.average->ProcessBlock(bins, isPause);
        m_wakeSteps -= std::min<std::size_t>(m_wakeSteps, 1);
    }
    Prepare(index);
}

/// Spoils the frame.
ZY_MULTIVERSION void ZySpectralAnalyzer::ComputeBins(Frame& frame, ZySpectrum::Bins bins) const
{
    alignas(64) Frame work;
    const float* window = GetWindow().data();
    for (std::size_t i = 0; i < frame.size(); ++i)
        frame[i] *= window[i];
    m_fft.ForwardToPowers(frame.data(), work.data(), bins.data());
    for (float& bin : bins)
        bin = 0.5f * ZyFastLog(std::max(bin, 1e-20f));
}

void ZySpectralAnalyzer::Prepare(std::size_t index)
{
    Level& level = m_levels[index];
    ZySpectrum& spectrum = level.newest->GetNext();
    spectrum.sampleRate = level.sampleRate;
    spectrum.number = ++m_number;
    spectrum.time = m_lastStep;
    spectrum.level = index;
    spectrum.isOnlyLevel = m_levels.size() == 1;
    spectrum.isSilent = level.average->IsSilent() || m_wakeSteps > 0;
    if (m_wakeSteps > 0) // The mean of fewer may be far higher, and whoever holds peaks would keep it.
        spectrum.bins.fill(ZySpectrum::silence);
    else
        level.average->GetResult(spectrum.bins);
    if (ZyPublishedSpectra::Queue* queue = m_published.GetQueue())
        queue->Push(spectrum);
    level.isReady = true;
}

void ZySpectralAnalyzer::Publish()
{
    for (Level& level : m_levels)
        if (std::exchange(level.isReady, false))
            level.newest->Publish();
    m_published.Release(m_number);
}
