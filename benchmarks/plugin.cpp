#include "plugin/ZyTarvelonAudioEffectPlugin.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdlib>
#include <dlfcn.h>
#include <new>
#include <pthread.h>
#include <string>

namespace
{
/// Memory taken or given back and locks taken, by all threads; there is one.
long forbiddenCalls = 0;
} // namespace

[[gnu::noinline]] void* operator new(std::size_t size)
{
    forbiddenCalls++;
    if (void* const memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    forbiddenCalls++;
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept { operator delete(memory); }

extern "C" int pthread_mutex_lock(pthread_mutex_t* mutex)
{
    static const auto lock = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_NEXT, "pthread_mutex_lock"));
    forbiddenCalls++;
    return lock(mutex);
}

namespace
{
class PassingEffect final : public ZyAudioEffectPlugin
{
public:
    std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(int, double) override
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
    const long before = forbiddenCalls;
    for (int block = 0; block < 100; block++)
        plugin.ProcessAudio(buffers, buffers, samples);
    if (forbiddenCalls != before)
        state.SkipWithError("the audio thread allocated or locked");
    for (auto _ : state)
    {
        plugin.ProcessAudio(buffers, buffers, samples);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(StereoBlock)->Arg(64)->Arg(1024);
} // namespace

BENCHMARK_MAIN();
