/*
 * An effect with two input groups that ignores the first and copies the second to its outputs,
 * unchanged and without delay. The effect passes the channel count to its processor, which uses it
 * both as the number of channels to copy and as the latency it reports: 2 for stereo.
 */
#pragma once

#include "plugin/ZyAudioEffectPlugin.h"
#include "plugin/ZyAudioRoad.h"

#include <algorithm>

/// Plays what its side-chain hears. Its latency tells how many channels it treats, since hosts show that.
template <typename Effect = ZyAudioEffectPlugin>
class SideChainEffect final : public Effect
{
public:
    int GetInputGroupCount() const override { return 2; }
    std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels& channels, double) override
    {
        return std::make_unique<Processor>(channels.GetCount());
    }

private:
    class Processor final : public ZyAudioEffectProcessor
    {
    public:
        explicit Processor(int channelCount) : m_channelCount(channelCount) {}

        void Process(const ZyProcessInfo&, const float* const* inputs, float* const* outputs, int samples) override
        {
            // The inputs of all groups lie in one array, and the second group starts at
            // channelStride.
            for (int channel = 0; channel < m_channelCount; ++channel)
                std::copy_n(inputs[ZyAudioRoad::channelStride + channel], samples, outputs[channel]);
        }
        int GetLatency() const override { return m_channelCount; }

    private:
        const int m_channelCount;
    };
};
