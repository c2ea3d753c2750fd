// The example of docs/plugin.md: an effect, its processor, its view and its shell, each whole and as small as can be.

#include "gui/controls/ZyBarMeter.h"
#include "module/ZyCreatePluginShell.h"
#include "parameters/ZyParameterBool.h"
#include "parameters/ZyParameterFloat.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/editor/ZyEffectView.h"
#include "plugin/editor/ZyPluginEditor.h"

#include <algorithm>
#include <cmath>

namespace
{
/// Amplifies the sound, and cuts off what is beyond full scale.
class Clipper final : public ZyAudioEffectPlugin
{
public:
    std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels& channels, double) override
    {
        return std::make_unique<Processor>(*this, channels.GetCount());
    }

    ZyParameterFloat& gain = AddParameter<ZyParameterFloat>(
        ZyParameterInfo{
            .name = "Gain", .help = "<name>Gain</name> sets the level.", .format = "{+0.1} dB", .isInterpolated = true},
        ZyFloatRange{-24, 24, 0});
    ZyParameterBool& clips = AddParameter<ZyParameterBool>(
        ZyParameterInfo{.name = "Clip", .help = "<name>Clip</name> cuts off what is beyond full scale."}, true);

    std::atomic<float> level = 0; ///< The highest sample of the last run.

private:
    class Processor final : public ZyAudioEffectProcessor
    {
    public:
        Processor(Clipper& effect, int channelCount) : m_effect(effect), m_channelCount(channelCount) {}

        void Process(const ZyProcessInfo&, const float* const* inputs, float* const* outputs, int samples) override
        {
            const float factor = ToFactor(m_effect.gain.GetProcessedValue());
            const float step = (factor - m_factor) / static_cast<float>(samples); // Without a ramp it would click.
            const float limit = m_effect.clips.GetProcessedValue() ? 1 : INFINITY;
            float level = 0;
            for (int channel = 0; channel < m_channelCount; ++channel)
                for (int i = 0; i < samples; ++i)
                {
                    const float gain = m_factor + static_cast<float>(i + 1) * step;
                    const float sample = std::clamp(inputs[channel][i] * gain, -limit, limit);
                    outputs[channel][i] = sample;
                    level = std::max(level, std::abs(sample));
                }
            m_factor = factor;
            m_effect.level = level;
        }

    private:
        static float ToFactor(double decibels) { return static_cast<float>(std::pow(10, decibels / 20)); }

        Clipper& m_effect;
        const int m_channelCount;
        float m_factor = ToFactor(m_effect.gain.GetValue()); ///< At the end of the last run.
    };
};

/// How loud the output is.
class ClipperView final : public ZyEffectView
{
public:
    explicit ClipperView(const Clipper& effect) : ZyEffectView("Clipper"), m_effect(effect)
    {
        m_meter.SetSegmentPitch(6);
        m_meter.AddRange().to = &m_level;
        SetOverlayControl(&m_meter);
    }

    void ProcessUpdate() override
    {
        const double before = std::exchange(m_level, m_effect.level);
        m_meter.InvalidateBetween(before, m_level);
    }

private:
    const Clipper& m_effect;
    double m_level = 0;
    ZyBarMeter& m_meter = AddChild<ZyBarMeter>("Level");
};

std::unique_ptr<ZyEditor> CreateEditor(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin)
{
    const auto fill = [](ZyControl& root, ZyTarvelonAudioEffectPlugin& shell) {
        auto& view = root.AddChild<ClipperView>(static_cast<Clipper&>(shell.GetEffect()));
        root.SetOverlayControl(&view);
        return &view;
    };
    return std::make_unique<ZyPluginEditor>(std::move(plugin), ZySize{800, 300}, fill);
}
} // namespace

constinit const ZyProductIdentity zyProductIdentity{"ZyExamplePlugin", "ZyEx"};

std::shared_ptr<ZyAudioPlugin> ZyCreatePluginShell()
{
    return ZyTarvelonAudioEffectPlugin::Create(zyProductIdentity, std::make_unique<Clipper>(), CreateEditor);
}
