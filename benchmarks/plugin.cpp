// What the audio thread pays for an instance besides its effect: a generator, or parameters that glide.

#include "parameters/ZyParameterSignalGenerator.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"

#include <benchmark/benchmark.h>

#include "../tests/support/AllocationCounter.h"
#include "../tests/support/LockCounter.h"

#include <algorithm>

namespace
{
class PassingEffect final : public ZyAudioEffectPlugin
{
public:
    PassingEffect()
    {
        AddSpecialParameter<ZyParameterSignalGenerator>(ZyParameterSpecialBase::Info{.name = "Generator"},
                                                        ZyParameterSignalGenerator::Harmonics::Hidden);
    }

    std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels&, double) override
    {
        return std::make_unique<Processor>();
    }

private:
    class Processor final : public ZyAudioEffectProcessor
    {
        void Process(const ZyProcessInfo&, const float* const* inputs, float* const* outputs, int samples) override
        {
            for (int channel = 0; channel < 2; ++channel)
                std::copy_n(inputs[channel], samples, outputs[channel]);
        }
    };
};

/// What an instance costs besides its effect, for each block of the host, which first moves so many parameters.
void StereoBlock(benchmark::State& state)
{
    ZyTarvelonAudioEffectPlugin plugin("Test", std::make_unique<PassingEffect>(), {});
    const int samples = static_cast<int>(state.range(0));
    std::vector<float> channels[] = {std::vector<float>(static_cast<std::size_t>(samples), 0.5f),
                                     std::vector<float>(static_cast<std::size_t>(samples), -0.5f)};
    float* const buffers[] = {channels[0].data(), channels[1].data()};
    int block = 0;
    const auto play = [&] {
        ++block;
        for (int index = 0; index < state.range(1); ++index)
            plugin.SetParameter(index, block % 100 / 100.0);
        plugin.ProcessAudio(buffers, buffers, samples);
    };
    const int before = allocationCount + lockCount;
    while (block < 100)
        play();
    if (allocationCount + lockCount != before)
        state.SkipWithError("the audio thread allocated or locked");
    for (auto _ : state)
    {
        play();
        benchmark::ClobberMemory();
    }
}
BENCHMARK(StereoBlock)->Args({64, 0})->Args({64, 10})->Args({1024, 0});

class GlidingEffect final : public ZyAudioEffectPlugin
{
public:
    static constexpr int count = 60;
    GlidingEffect()
    {
        for (int i = 0; i < count; ++i)
            AddParameter<ZyParameterFloat>(ZyParameterInfo{.name = ZyString::FromInteger(i), .isInterpolated = true},
                                           ZyFloatRange{});
    }
    std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels&, double) override { return {}; }
};

/// So many MIDI events in a block of 512 samples. Every other one is a note; all move parameters that glide.
void MIDIEvents(benchmark::State& state)
{
    ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::make_unique<GlidingEffect>(), {});
    plugin.SetGlideStep(32);
    ZyMIDIControllers& controllers = plugin.GetMIDIControllers();
    controllers.controllersEnabled = controllers.noteControllersEnabled = true;
    for (int i = 0; i < ZyMIDIControllers::count; ++i)
    {
        controllers.GetController(i).enabled.SetValue(true);
        controllers.GetController(i).parameter.Bind(plugin.GetParameterList(), i);
        controllers.GetNoteController(i).enabled.SetValue(true);
        controllers.GetNoteController(i).parameter.Bind(plugin.GetParameterList(), GlidingEffect::count - 1 - i);
    }
    std::array<float, 512> sound{};
    float* const outputs[] = {sound.data(), nullptr};
    const int events = static_cast<int>(state.range(0));
    for (auto _ : state)
    {
        for (int i = 0; i < events; ++i)
        {
            const ZyMIDITime time{.offset = i * static_cast<int>(sound.size()) / events};
            if (i % 2 == 0)
                plugin.ProcessNotePerform({.time = time, .note = i % 100, .velocity = 1, .on = true});
            else
                plugin.ProcessMIDIController(time, 0, 1, i % 100 / 100.0);
        }
        plugin.ProcessAudio(nullptr, outputs, static_cast<int>(sound.size()));
        benchmark::ClobberMemory();
    }
}
BENCHMARK(MIDIEvents)->Arg(100)->Arg(400);
} // namespace
