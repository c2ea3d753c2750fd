// The style, for which the first editor waits. It should stay below 25 ms.

#include "gui/style/ZyTexturedStyle.h"
#include "platform/ZyGuiThread.h"

#include <benchmark/benchmark.h>

namespace
{
void LoadTheEmbeddedStyle(benchmark::State& state)
{
    ZyGuiThread::Call([&] {
        for (auto _ : state)
            benchmark::DoNotOptimize(ZyTexturedStyle());
    });
}
} // namespace

BENCHMARK(LoadTheEmbeddedStyle)->Unit(benchmark::kMillisecond);
