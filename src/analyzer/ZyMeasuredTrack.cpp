#include "analyzer/ZyMeasuredTrack.h"

#include "core/ZyMultiversion.h"
#include "dsp/ZyCleanSample.h"
#include "dsp/ZyFlushToZero.h"

#include <algorithm>
#include <utility>

namespace
{
using Mix = std::array<float, 256>;

/// The mean of all channels.
ZY_MULTIVERSION void MixDown(std::span<const float* const> channels, std::size_t first, std::span<float> mix)
{
    const float* samples = channels[0] + first;
    for (std::size_t i = 0; i < mix.size(); ++i)
        mix[i] = ZyCleanSample(samples[i]);
    if (channels.size() == 1)
        return;
    for (const float* channel : channels.subspan(1))
    {
        samples = channel + first;
        for (std::size_t i = 0; i < mix.size(); ++i)
            mix[i] += ZyCleanSample(samples[i]);
    }
    const float scale = 1 / static_cast<float>(channels.size());
    for (float& sample : mix)
        sample *= scale;
}
} // namespace

ZyMeasuredTrack::ZyMeasuredTrack(int turn, std::shared_ptr<ZySongClock> song) : m_turn(turn), m_clock(std::move(song))
{}

void ZyMeasuredTrack::Initialize(double sampleRate, const ZyEffectChannels& channels)
{
    const std::lock_guard guard(m_lock);
    if (sampleRate == GetSampleRate() && channels == m_channels)
        return;
    m_sampleRate = sampleRate;
    m_channels = channels;
    Prepare();
    m_meter.Publish(std::make_unique<ZyLoudnessMeter>(sampleRate, channels)); // Last: it tells that all is there.
}

void ZyMeasuredTrack::Configure(const ZySpectrumSettings& settings)
{
    const std::lock_guard guard(m_lock);
    if (settings == m_settings)
        return;
    m_settings = settings;
    Prepare();
}

void ZyMeasuredTrack::Prepare()
{
    m_spectra.Collect();
    if (GetSampleRate() > 0)
        m_analyzer.Publish(std::make_unique<ZySpectralAnalyzer>(GetSampleRate(), m_settings, m_spectra, m_turn));
}

ZyNewestSpectrum& ZyMeasuredTrack::GetSpectrum()
{
    m_newest.Update();
    return m_newest;
}

void ZyMeasuredTrack::Collect()
{
    m_analyzer.Collect();
    m_spectra.Collect();
}

const ZyIntegratedLoudness& ZyMeasuredTrack::GetIntegratedLoudness()
{
    m_integrated.Update(m_loudness);
    return m_integrated;
}

void ZyMeasuredTrack::ResetLoudness(bool isSuspended)
{
    if (isSuspended)
        m_hasNewMeasurement = true;
    m_integrated.Reset(m_loudness);
    m_loudness.moving.ResetHighest();
}

void ZyMeasuredTrack::Interrupt()
{
    m_clock.Interrupt();
    m_isInterrupted = m_isLoudnessInterrupted = true;
}

void ZyMeasuredTrack::Process(std::span<const float* const> channels, std::size_t sampleCount,
                              const ZyBlockTime& blockTime) noexcept
{
    const std::int64_t time = m_clock.Pass(blockTime, sampleCount, GetSampleRate());
    ZyLoudnessMeter* const meter = m_meter.Get();
    if (!meter || channels.size() < meter->GetChannelCount() || channels.empty())
        return Interrupt();
    const ZyFlushToZero flushToZero;
    const bool hasNewMeasurement = m_hasNewMeasurement.load(std::memory_order_relaxed);
    if (hasNewMeasurement)
        m_hasNewMeasurement = false;
    if (std::exchange(m_isLoudnessInterrupted, false) || hasNewMeasurement)
        meter->Interrupt();
    meter->Process(channels, sampleCount, time, m_loudness);
    if (m_paused.load(std::memory_order_relaxed))
    {
        m_isInterrupted = true;
        return;
    }
    // Only now: what a newer one has not measured yet would be missing in a paused picture.
    ZySpectralAnalyzer* const analyzer =
        m_analyzer.Get([](ZySpectralAnalyzer& next, ZySpectralAnalyzer* previous) { next.Start(previous); });
    if (std::exchange(m_isInterrupted, false))
        analyzer->Interrupt();
    FeedAnalyzer(*analyzer, channels, sampleCount, time);
}

void ZyMeasuredTrack::FeedAnalyzer(ZySpectralAnalyzer& analyzer, std::span<const float* const> channels,
                                   std::size_t sampleCount, std::int64_t time)
{
    Mix mix;
    for (std::size_t first = 0; first < sampleCount; first += mix.size())
    {
        const auto part = std::span(mix).first(std::min(mix.size(), sampleCount - first));
        MixDown(channels, first, part);
        analyzer.Process(part, time + static_cast<std::int64_t>(first));
    }
}
