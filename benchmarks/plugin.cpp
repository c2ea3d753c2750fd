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
    std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels&, double) override
    {
        return std::make_unique<Processor>();
    }

private:
    class Processor final : public ZyAudioEffectProcessor
    {
        void Process(const ZyProcessInfo&, const float* const* inputs, float* const* outputs, int samples) override
        {
            for (int channel = 0; channel < 2; channel++)
                std::copy_n(inputs[channel], samples, outputs[channel]);
        }
    };
};

/// What an instance costs besides its effect, for each block of the host.
void StereoBlock(benchmark::State& state)
{
    ZyTarvelonAudioEffectPlugin plugin("Test", std::make_unique<PassingEffect>(), {});
    const int samples = static_cast<int>(state.range(0));
    std::vector<float> channels[] = {std::vector<float>(static_cast<std::size_t>(samples), 0.5f),
                                     std::vector<float>(static_cast<std::size_t>(samples), -0.5f)};
    float* const buffers[] = {channels[0].data(), channels[1].data()};
    const int before = allocationCount + lockCount;
    for (int block = 0; block < 100; block++)
        plugin.ProcessAudio(buffers, buffers, samples);
    if (allocationCount + lockCount != before)
        state.SkipWithError("the audio thread allocated or locked");
    for (auto _ : state)
    {
        plugin.ProcessAudio(buffers, buffers, samples);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(StereoBlock)->Arg(64)->Arg(1024);
} // namespace
