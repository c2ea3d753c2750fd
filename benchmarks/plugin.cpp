// Ten moved parameters of a generator cost the audio thread at most as much as four blocks without them.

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
} // namespace
