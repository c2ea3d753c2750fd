#include "plugin/ZyAudioRoad.h"

#include "core/ZyGuardAndReport.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>
#include <functional>
#include <numeric>

namespace
{
constexpr int stride = ZyAudioRoad::channelStride;

/// Null stands for silence.
const float* FindInput(const ZyAudioBlock& block, int group, int channel, int channelsPerGroup)
{
    const int connected = group == 0 ? block.inputChannels : -1;
    if (!block.inputs || connected == 0 || !block.inputs[group * stride])
        return nullptr;
    const bool partly = connected > 0 && connected < channelsPerGroup;
    if (partly && channel >= connected) // A mono input feeds both channels of the first pair.
        return channel == 1 ? block.inputs[group * stride] : nullptr;
    while (!block.inputs[group * stride + channel])
        --channel;
    return block.inputs[group * stride + channel];
}

int CountSideChannels(const ZyAudioBlock& block, int group, int channelsPerGroup)
{
    int count = block.inputs ? channelsPerGroup : 0;
    while (count > 0 && !block.inputs[group * stride + count - 1])
        --count;
    return count;
}

float* FindOutput(const ZyAudioBlock& block, int group, int channel)
{
    const bool connected = block.outputChannels < 1 || channel < block.outputChannels;
    return connected ? block.outputs[group * stride + channel] : nullptr;
}

/// Whether the host has one buffer for both channels of the first pair. A mono input that feeds both makes a pair.
bool IsMono(const ZyAudioBlock& block, int channelsPerGroup)
{
    if (channelsPerGroup < 2)
        return false;
    const bool hasOneInput = block.inputChannels != 1 &&
                             FindInput(block, 0, 0, channelsPerGroup) == FindInput(block, 0, 1, channelsPerGroup);
    return hasOneInput || FindOutput(block, 0, 0) == FindOutput(block, 0, 1);
}

struct MidSide
{
    float mid, side;
};
MidSide Encode(float left, float right) { return {(left + right) * 0.5f, (left - right) * 0.5f}; }

void EncodeMidSide(float* left, float* right, int samples)
{
    for (int i = 0; i < samples; ++i)
    {
        const auto [mid, side] = Encode(left[i], right[i]);
        left[i] = mid;
        right[i] = side;
    }
}

/// Also for what is no number.
bool HaveSameBits(float a, float b) { return std::bit_cast<std::uint32_t>(a) == std::bit_cast<std::uint32_t>(b); }

void Add(const float* samples, float* sum, int count)
{
    for (int i = 0; i < count; ++i)
        sum[i] += samples[i];
}
} // namespace

bool ZyAudioRoad::Routing::Treats(int channel) const { return std::ranges::find(channels, channel) != channels.end(); }

ZyAudioRoad::Routing ZyAudioRoad::GetPlainRouting(int channels)
{
    Routing routing;
    routing.channels.resize(static_cast<std::size_t>(channels));
    std::iota(routing.channels.begin(), routing.channels.end(), 0);
    routing.isMono = channels == 1;
    return routing;
}

ZyAudioRoad::Routing ZyAudioRoad::GetRouting(const ZyAudioLayout& layout)
{
    if (layout.mode == ZyChannelMode::Surround)
    {
        Routing routing;
        routing.isMono = layout.hostChannels == 1;
        for (int channel = 0; channel < layout.hostChannels; ++channel)
        {
            if (layout.surroundChannels[channel])
                routing.channels.push_back(channel);
        }
        return routing;
    }
    if (layout.hostChannels < 2)
        return GetPlainRouting(1);
    switch (layout.mode)
    {
    case ZyChannelMode::Left:
        return {{0}};
    case ZyChannelMode::Right:
        return {{1}};
    case ZyChannelMode::Mid:
        return {{0}, PairCoding::MidSide};
    case ZyChannelMode::Side:
        return {{1}, PairCoding::MidSide};
    case ZyChannelMode::MidSide:
        return {{0, 1}, PairCoding::MidSide};
    case ZyChannelMode::LeftRightNegative:
        return {{0, 1}, PairCoding::RightInverted};
    default:
        return GetPlainRouting(2);
    }
}

ZyEffectChannels ZyAudioRoad::GetEffectChannels(const ZyAudioLayout& layout)
{
    const std::vector<int> channels = GetRouting(layout).channels;
    return {channels.empty() ? std::vector{0} : channels, layout.hostChannels};
}

ZyAudioRoad::ZyAudioRoad(const ZyAudioLayout& layout, std::unique_ptr<ZyAudioEffectProcessor> processor)
    : m_latency(processor ? std::max(0, processor->GetLatency()) : 0),
      m_longestRun(processor ? std::clamp(processor->GetMaximumBlockSize(), 1, longestRun) : longestRun),
      m_channelsPerGroup(layout.channelsPerGroup),
      m_trackChannels(layout.hostChannels),
      m_inputGroups(layout.inputGroups),
      m_outputGroups(layout.outputGroups),
      m_sampleRate(layout.sampleRate),
      m_routing(GetRouting(layout)),
      m_monoRouting(layout.mode == ZyChannelMode::Surround
                        ? m_routing
                        : GetPlainRouting(static_cast<int>(m_routing.channels.size()))),
      m_groups(static_cast<std::size_t>(std::max(m_inputGroups, m_outputGroups))),
      m_processor(std::move(processor))
{
    for (Group& group : m_groups)
    {
        group.resize(static_cast<std::size_t>(m_channelsPerGroup));
        for (Channel& channel : group)
            channel.delay = ZyDelayLine(m_latency);
    }
}

void ZyAudioRoad::TakeOver(const ZyAudioRoad& previous)
{
    for (std::size_t group = 0; group < std::min(m_groups.size(), previous.m_groups.size()); ++group)
    {
        const Group& before = previous.m_groups[group];
        for (std::size_t channel = 0; channel < std::min(m_groups[group].size(), before.size()); ++channel)
            m_groups[group][channel].delay.TakeOver(before[channel].delay);
    }
    if (m_routing != previous.m_routing)
        Interrupt();
}

void ZyAudioRoad::Interrupt()
{
    if (m_processor)
        m_processor->Interrupt();
}

void ZyAudioRoad::Silence()
{
    Interrupt();
    m_warmUp = m_latency;
    for (Group& group : m_groups)
        for (Channel& channel : group)
            channel.delay.Clear();
}

void ZyAudioRoad::Play(const ZyAudioBlock& block, int start, int samples, bool bypass, const ZyProcessInfo& info)
{
    Fetch(block, start, samples);
    Delay(samples);
    if (bypass || !m_processor)
    {
        Interrupt();
        m_warmUp = m_latency;
        PassAll(samples);
        return;
    }
    const Routing& routing = IsMono(block, m_channelsPerGroup) ? m_monoRouting : m_routing;
    MixWideSideChains(block, routing.isMono ? 1 : m_trackChannels, samples);
    RunEffect(routing, samples, info);
    const int lateSamples = std::min(m_warmUp, samples);
    m_warmUp -= lateSamples;
    PassAll(lateSamples);
}

void ZyAudioRoad::PassAll(int samples)
{
    for (Group& group : m_groups)
        for (Channel& channel : group)
            std::copy_n(channel.late.data(), samples, channel.output.data());
}

void ZyAudioRoad::FadeIn(const ZyAudioRoad& former, int samples, float share, float step)
{
    for (std::size_t group = 0; group < m_groups.size(); ++group)
    {
        for (std::size_t channel = 0; channel < m_groups[group].size(); ++channel)
        {
            float* const output = m_groups[group][channel].output.data();
            const float* const before = former.m_groups[group][channel].output.data();
            for (int i = 0; i < samples; ++i)
                output[i] =
                    std::lerp(output[i], before[i], std::clamp(share - static_cast<float>(i) * step, 0.0f, 1.0f));
        }
    }
}

bool ZyAudioRoad::HasShapeOf(const ZyAudioRoad& other) const
{
    return m_channelsPerGroup == other.m_channelsPerGroup && m_inputGroups == other.m_inputGroups &&
           m_outputGroups == other.m_outputGroups && m_sampleRate == other.m_sampleRate;
}

void ZyAudioRoad::Fetch(const ZyAudioBlock& block, int start, int samples)
{
    for (int group = 0; group < m_inputGroups; ++group)
    {
        for (int channel = 0; channel < m_channelsPerGroup; ++channel)
        {
            const float* const input = FindInput(block, group, channel, m_channelsPerGroup);
            float* const own = m_groups[group][channel].input.data();
            if (input)
                std::copy_n(input + start, samples, own);
            else
                std::fill_n(own, samples, 0.0f);
        }
    }
}

void ZyAudioRoad::Delay(int samples)
{
    for (Group& group : m_groups)
    {
        for (Channel& channel : group)
        {
            std::copy_n(channel.input.data(), samples, channel.late.data());
            channel.delay.Process({channel.late.data(), static_cast<std::size_t>(samples)});
        }
    }
}

/// Of a side-chain with more channels than the track, the effect hears the mean: else it would miss some.
void ZyAudioRoad::MixWideSideChains(const ZyAudioBlock& block, int trackChannels, int samples)
{
    for (int number = 1; number < m_inputGroups; ++number)
    {
        const int count = CountSideChannels(block, number, m_channelsPerGroup);
        if (count <= trackChannels)
            continue;
        Group& group = m_groups[number];
        float* const mean = group[0].input.data();
        for (int channel = 1; channel < count; ++channel)
            Add(group[channel].input.data(), mean, samples);
        for (int i = 0; i < samples; ++i)
            mean[i] /= static_cast<float>(count);
        for (int channel = 1; channel < m_channelsPerGroup; ++channel)
            std::copy_n(mean, samples, group[channel].input.data());
    }
}

void ZyAudioRoad::RunEffect(const Routing& routing, int samples, const ZyProcessInfo& info)
{
    ChannelTable<const float> inputs;
    ChannelTable<float> outputs;
    for (std::size_t group = 0; group < m_groups.size(); ++group)
    {
        Group& channels = m_groups[group];
        inputs[group * stride] = m_silence.input.data();
        outputs[group * stride] = m_silence.output.data();
        for (std::size_t i = 0; i < routing.channels.size(); ++i)
        {
            inputs[group * stride + i] = channels[routing.channels[i]].input.data();
            outputs[group * stride + i] = channels[routing.channels[i]].output.data();
        }
        if (routing.pair == PairCoding::MidSide)
            EncodeMidSide(channels[0].input.data(), channels[1].input.data(), samples);
        if (routing.pair == PairCoding::RightInverted)
            std::transform(channels[1].input.begin(), channels[1].input.begin() + samples, channels[1].input.begin(),
                           std::negate());
    }
    const auto play = [&] { m_processor->Process(info, inputs.data(), outputs.data(), samples); };
    if (!ZyGuardAndReport("ZyAudioEffectProcessor::Process", play)) // Else the host would repeat an old block.
        for (Group& group : m_groups)
            for (const int channel : routing.channels)
                group[channel].output.fill(0);
    for (Group& group : m_groups)
        PassBy(routing, group, samples);
}

void ZyAudioRoad::PassBy(const Routing& routing, Group& group, int samples)
{
    for (int channel = 0; channel < m_channelsPerGroup; ++channel)
    {
        if (!routing.Treats(channel))
            std::copy_n(group[channel].late.data(), samples, group[channel].output.data());
    }
    if (routing.isMono && m_channelsPerGroup > 1)
        PassSecond(group[0], group[1], samples);
    if (routing.pair == PairCoding::MidSide)
        DecodeMidSide(routing, group[0], group[1], samples);
}

/// A mono track is heard on both sides. When it has just become stereo, the second channel passes the effect by.
void ZyAudioRoad::PassSecond(const Channel& first, Channel& second, int samples)
{
    for (int i = 0; i < samples; ++i)
        if (HaveSameBits(first.late[i], second.late[i]))
            second.output[i] = first.output[i];
}

/// Samples that the effect has left alone come back as they were, not rounded on the way there and back.
void ZyAudioRoad::DecodeMidSide(const Routing& routing, Channel& left, Channel& right, int samples)
{
    const bool treatsMid = routing.Treats(0), treatsSide = routing.Treats(1);
    for (int i = 0; i < samples; ++i)
    {
        const auto [lateMid, lateSide] = Encode(left.late[i], right.late[i]);
        const float mid = treatsMid ? left.output[i] : lateMid;
        const float side = treatsSide ? right.output[i] : lateSide;
        const bool isUntouched = HaveSameBits(mid, lateMid) && HaveSameBits(side, lateSide);
        left.output[i] = isUntouched ? left.late[i] : mid + side;
        right.output[i] = isUntouched ? right.late[i] : mid - side;
    }
}

void ZyAudioRoad::Deliver(const ZyAudioBlock& block, int start, int samples)
{
    for (int group = 0; group < m_outputGroups; ++group)
    {
        for (int channel = 0; channel < m_channelsPerGroup; ++channel)
        {
            float* const output = FindOutput(block, group, channel);
            if (!output)
                continue;
            const float* const own = m_groups[group][channel].output.data();
            if (block.replacing)
                std::copy_n(own, samples, output + start);
            else
                Add(own, output + start, samples);
        }
    }
}
