// A plug-in that plays what its side-chain hears.

#include "module/ZyCreatePluginShell.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"

#include <algorithm>

namespace
{
class SideChainEffect final : public ZyAudioEffectPlugin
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
            constexpr int sideChain = 8;
            for (int channel = 0; channel < m_channelCount; ++channel)
                std::copy_n(inputs[sideChain + channel], samples, outputs[channel]);
        }

    private:
        const int m_channelCount;
    };
};
} // namespace

constinit const ZyProductIdentity zyProductIdentity{"ZySideChainEffect", "ZySc"};

std::shared_ptr<ZyAudioPlugin> ZyCreatePluginShell()
{
    return ZyTarvelonAudioEffectPlugin::Create(zyProductIdentity, std::make_unique<SideChainEffect>(), nullptr);
}
