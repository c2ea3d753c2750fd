// The style: what the first editor waits for (it should stay below 25 ms), what later ones do, and a change of colour.

#include "gui/style/ZyStyleConfiguration.h"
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

void StartItForAnotherEditor(benchmark::State& state)
{
    ZyGuiThread::Call([&] {
        ZyStartStyle();
        for (auto _ : state)
            benchmark::DoNotOptimize(&ZyStartStyle());
    });
}

void ChangeAMainColor(benchmark::State& state)
{
    ZyGuiThread::Call([&] {
        ZyTexturedStyle style;
        ZyStyleSettings settings = style.GetSettings();
        for (auto _ : state)
        {
            ++settings.mainColors[0].red;
            style.SetSettings(settings);
        }
    });
}
} // namespace

BENCHMARK(LoadTheEmbeddedStyle)->Unit(benchmark::kMillisecond);
BENCHMARK(StartItForAnotherEditor);
BENCHMARK(ChangeAMainColor)->Unit(benchmark::kMillisecond);
