/*
 * Plays a second of sine through an analyzer in both plug-in formats and compares what it measures
 * and lets through on mono and stereo tracks. An Instance holds the plug-in and reads its
 * measurements, Play produces the sound and cuts it into blocks, and MeasureInVst2 and
 * MeasureInVst3 play the host. Each measurement uses a new Instance, so nothing is carried over
 * from an earlier one. The formats learn the width differently: VST 3 by bus arrangement, VST 2 by
 * asking the host which pins are connected.
 */
#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/vst2/ZyAudioPluginVSTAdapter.h"
#include "plugin/vst3/ZyAudioPluginVST3Adapter.h"
#include "support/TemporarySettings.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <numbers>

namespace
{
constexpr int sampleRate = 48000;

/// An analyzer, and what it measures of a sine of 1 kHz.
class Instance
{
public:
    explicit Instance(ZyChannelMode mode) { plugin->SetChannelMode(mode); }

    struct Measurement
    {
        double loudness, highest;
        float left, right; ///< The loudest samples that leave.
    };
    Measurement Measure(const std::array<std::vector<float>, 2>& outputs)
    {
        ZyMeasuredTrack& track = effect->GetTrack().measured;
        // The small addend keeps the logarithm finite: a curve of zeros gives -120 dB.
        return {ZyLoudness::ToLUFS(track.GetLoudness().moving.GetPower().momentary),
                20 * std::log10(std::ranges::max(track.GetSpectrum().GetCurve(0)) + 1e-6), std::ranges::max(outputs[0]),
                std::ranges::max(outputs[1])};
    }

    // The plug-in owns the effect, and this pointer only looks into it. It must be declared before
    // the plug-in, whose initializer takes it over, as members are initialized in the order of
    // declaration.
    ZyQuorlithAudioEffectPlugin* const effect = new ZyQuorlithAudioEffectPlugin;
    const std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin = std::make_shared<ZyTarvelonAudioEffectPlugin>(
        "Test", std::unique_ptr<ZyAudioEffectPlugin>(effect), ZyTarvelonAudioEffectPlugin::Options{});
};

/// What a second of the track leaves of it. On a mono track, hosts give silence for the second input.
template <typename Process>
std::array<std::vector<float>, 2> Play(bool isStereo, Process&& process)
{
    std::array<std::vector<float>, 2> inputs, outputs;
    for (std::size_t channel = 0; channel < 2; ++channel)
    {
        outputs[channel].resize(sampleRate);
        // A period has 48 samples, so the peaks are hit at sample 12 and the troughs at 36. An
        // inverted channel therefore has the same highest sample, about 0.5.
        for (int i = 0; i < sampleRate; ++i)
            inputs[channel].push_back(
                channel == 0 || isStereo
                    ? static_cast<float>(0.5 * std::sin(2 * std::numbers::pi * 1000 * i / sampleRate))
                    : 0);
    }
    // Divides the second into 100 blocks of ten whole periods, with no rest.
    constexpr int block = 480;
    for (int start = 0; start < sampleRate; start += block)
    {
        float* from[]{inputs[0].data() + start, inputs[1].data() + start};
        float* to[]{outputs[0].data() + start, outputs[1].data() + start};
        process(from, to, block);
    }
    return outputs;
}

Instance::Measurement MeasureInVst3(ZyChannelMode mode, bool isStereo)
{
    using namespace Steinberg::Vst;
    Instance instance(mode);
    const auto component = Steinberg::owned(new ZyAudioPluginVST3Adapter(instance.plugin));
    component->initialize(nullptr);
    // Input and output get the same width. It is arranged before the setup and activation, while
    // the component is still inactive.
    SpeakerArrangement input = isStereo ? SpeakerArr::kStereo : SpeakerArr::kMono, output = input;
    component->setBusArrangements(&input, 1, &output, 1);
    // The third value is the largest block, here a whole second, and the fourth the sample rate.
    // The blocks that follow have only 480 samples.
    ProcessSetup setup{kOffline, kSample32, sampleRate, sampleRate};
    component->setupProcessing(setup);
    component->setActive(true);
    const auto outputs = Play(isStereo, [&](float** from, float** to, int samples) {
        AudioBusBuffers inputBus, outputBus;
        inputBus.numChannels = outputBus.numChannels = 2; // Ardour gives both, whatever it has arranged.
        inputBus.channelBuffers32 = from;
        outputBus.channelBuffers32 = to;
        ProcessData data;
        data.numSamples = samples;
        data.numInputs = data.numOutputs = 1;
        data.inputs = &inputBus;
        data.outputs = &outputBus;
        component->process(data);
    });
    const auto measurement = instance.Measure(outputs);
    component->terminate();
    return measurement;
}

// Global because the host's answer has to be a plain function pointer and can't capture it.
// MeasureInVst2 sets it anew on each call.
int connectedInputs;

Instance::Measurement MeasureInVst2(ZyChannelMode mode, bool isStereo)
{
    using namespace Vst2;
    Instance instance(mode);
    const auto answer = [](AEffect*, std::int32_t opcode, std::int32_t index, std::intptr_t value, void*, float) {
        // For pins, 0 means connected, and a value of 0 asks about an input. With one connected
        // input, pin 0 gets 0 and pin 1 gets 1, while outputs always count as connected.
        return opcode == audioMasterVersion                  ? static_cast<std::intptr_t>(kVstVersion)
               : opcode == audioMasterGetCurrentProcessLevel ? static_cast<std::intptr_t>(kVstProcessLevelOffline)
               : opcode == audioMasterPinConnected ? static_cast<std::intptr_t>(value == 0 && index >= connectedInputs)
                                                   : 0;
    };
    connectedInputs = 0; // While the project loads.
    AEffect* const effect = ZyAudioPluginVSTAdapter::Create(answer, instance.plugin, {"Test", "ZyQr"});
    effect->dispatcher(effect, effSetSampleRate, 0, 0, nullptr, sampleRate);
    effect->dispatcher(effect, effMainsChanged, 0, 1, nullptr, 0);
    // Changed only after the effect has been switched on, so a plug-in that kept the width it
    // learned while loading would measure wrongly.
    connectedInputs = isStereo ? 2 : 1;
    const auto outputs = Play(
        isStereo, [&](float** from, float** to, int samples) { effect->processReplacing(effect, from, to, samples); });
    const auto measurement = instance.Measure(outputs);
    effect->dispatcher(effect, effClose, 0, 0, nullptr, 0);
    return measurement;
}
} // namespace

TEST(TrackWidth, BothFormatsMeasureMonoAndStereoTracksAlikeInEveryMode)
{
    const TemporarySettings home;
    for (const bool isStereo : {false, true})
        for (int mode = 0; mode < 7; ++mode)
        {
            SCOPED_TRACE(testing::Message() << "stereo " << isStereo << ", mode " << mode);
            const auto vst3 = MeasureInVst3(ZyChannelMode{mode}, isStereo);
            const auto vst2 = MeasureInVst2(ZyChannelMode{mode}, isStereo);
            EXPECT_NEAR(vst2.loudness, vst3.loudness, 0.01);
            EXPECT_NEAR(vst2.highest, vst3.highest, 0.5);
            EXPECT_EQ(vst2.left, vst3.left);
            // In VST 3 a mono bus has one channel, the left here, so that is what both VST 2
            // outputs are compared with.
            EXPECT_EQ(vst2.right, isStereo ? vst3.right : vst3.left) << "a mono track is heard on both sides";
        }
}

TEST(TrackWidth, AMonoTrackReads3LUBelowAStereoTrackWithTheSameSoundOnBothSides)
{
    const TemporarySettings home;
    // Equal sound on two channels has twice the power of one, and 10 * log10(2) is 3.01.
    for (const auto measure : {MeasureInVst2, MeasureInVst3})
        EXPECT_NEAR(measure(ZyChannelMode::LeftRight, true).loudness -
                        measure(ZyChannelMode::LeftRight, false).loudness,
                    3.01, 0.01);
}
