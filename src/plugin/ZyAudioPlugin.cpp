#include "plugin/ZyAudioPlugin.h"

#include "core/ZyException.h"

#include <algorithm>
#include <immintrin.h>

namespace
{
/// Numbers too small to hear cost much; the host's own setting comes back afterwards.
class FlushToZero
{
public:
    FlushToZero() { _mm_setcsr(m_before | 0x8040); }
    ~FlushToZero() { _mm_setcsr(m_before); }
    FlushToZero(const FlushToZero&) = delete;
    FlushToZero& operator=(const FlushToZero&) = delete;

private:
    unsigned m_before = _mm_getcsr();
};
} // namespace

ZyAudioPlugin::ZyAudioPlugin() { PrepareRoad(); }

ZyAudioPlugin::~ZyAudioPlugin() = default;

void ZyAudioPlugin::ReducePortsToStereo()
{
    {
        const std::lock_guard guard(m_lock);
        const auto inputs = std::min<std::size_t>(m_inputPortNames.size(), GetInputGroupCount() * 2u);
        m_inputPortNames.resize(inputs);
        m_outputPortNames.resize(std::min<std::size_t>(m_outputPortNames.size(), 2));
        m_channelsPerGroup = 2;
    }
    InitProcessing();
}

void ZyAudioPlugin::SetHostChannelCounts(int inputs, int outputs)
{
    const int before = std::max(m_hostInputs, m_hostOutputs);
    m_hostInputs = inputs;
    m_hostOutputs = outputs;
    if (std::max(inputs, outputs) != before)
        InitProcessing();
}

void ZyAudioPlugin::SetHostSampleRate(double rate) { m_sampleRate = rate; }

void ZyAudioPlugin::InitProcessing()
{
    {
        const std::lock_guard guard(m_lock);
        PrepareRoad();
    }
    UpdateLatency();
}

void ZyAudioPlugin::PrepareRoad()
{
    const int wanted = std::max(m_hostInputs, m_hostOutputs);
    const ZyAudioLayout layout{
        .mode = m_channelMode,
        .surroundChannels = m_surroundChannels,
        .channelsPerGroup = m_channelsPerGroup,
        .inputGroups = GetInputGroupCount(),
        .outputGroups = GetOutputGroupCount(),
        .hostChannels = wanted < 0 ? m_channelsPerGroup : std::clamp(wanted, 1, m_channelsPerGroup),
    };
    auto road = std::make_unique<ZyAudioRoad>(
        layout, CreateProcessor(ZyAudioRoad::GetEffectChannelCount(layout), m_sampleRate));
    m_latency = road->GetLatency();
    m_road.Publish(std::move(road));
}

void ZyAudioPlugin::UpdateLatency()
{
    const int latency = m_latency;
    ZyAudioPluginAdapter* const adapter = m_hostAdapter;
    if (m_reportedLatency.exchange(latency) != latency && adapter)
        adapter->ReportLatency();
}

std::unique_ptr<ZyAudioEffectProcessor> ZyAudioPlugin::CreateProcessor(int, double) { return nullptr; }

void ZyAudioPlugin::ProcessAudio(const float* const* inputs, float* const* outputs, int samples, bool replacing)
{
    if (samples <= 0 || !outputs || !outputs[0])
        return;
    const FlushToZero flushToZero;
    ZyAudioRoad& road = *m_road.Get([](ZyAudioRoad& next, const ZyAudioRoad* previous) {
        if (previous)
            next.TakeOver(*previous);
    });
    const ZyAudioBlock block{inputs, outputs, samples, replacing, m_hostInputs, m_hostOutputs};
    const bool bypass = m_bypass;
    for (int start = 0; start < samples; start += ZyAudioRoad::longestRun)
        road.Process(block, start, std::min(ZyAudioRoad::longestRun, samples - start), bypass, GetProcessInfo(start));
}

ZyProcessInfo ZyAudioPlugin::GetProcessInfo(int offset) const
{
    const ZyTransport& transport = GetTransport();
    if (!transport.IsPlaying())
        return {.tempo = transport.tempo};
    return {transport.tempo, GetTime(offset).position, transport.barStart, transport.numerator, transport.denominator};
}

int ZyAudioPlugin::GetParameterCount() const { return 0; }
void ZyAudioPlugin::SetParameter(int, double) {}
double ZyAudioPlugin::GetParameter(int) const { return 0; }
double ZyAudioPlugin::GetParameterDefaultValue(int) const { return 0; }
ZyParameterType ZyAudioPlugin::GetParameterType(int) const { return ZyParameterType::Float; }
ZyString ZyAudioPlugin::GetParameterName(int) const { return {}; }
ZyString ZyAudioPlugin::GetParameterID(int) const { return {}; }
ZyString ZyAudioPlugin::GetParameterUnitsName(int) const { return {}; }
ZyString ZyAudioPlugin::GetParameterValueName(int) const { return {}; }
ZyString ZyAudioPlugin::GetParameterValueNameFrom01(int, double) const { return {}; }
double ZyAudioPlugin::ParseParameterValueName(int, const ZyString&) const { return 0; }

std::vector<std::byte> ZyAudioPlugin::StoreState()
{
    static constexpr std::string_view document = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<settings/>";
    const auto bytes = std::as_bytes(std::span(document));
    return {bytes.begin(), bytes.end()};
}

bool ZyAudioPlugin::LoadState(std::span<const std::byte> state) { return std::ranges::equal(state, StoreState()); }
