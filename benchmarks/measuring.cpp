#include "analyzer/ZyMeasuredTrack.h"

#include <benchmark/benchmark.h>
#include <ebur128.h>

#include <cmath>
#include <random>
#include <vector>

namespace
{
constexpr std::size_t blockSize = 256;
constexpr std::size_t sampleRate = 48'000;

struct Stereo
{
    std::vector<float> left, right, interleaved;
};

Stereo MakeMusic()
{
    Stereo music;
    std::mt19937 random(1);
    std::normal_distribution<float> noise(0, 0.05f);
    for (std::size_t i = 0; i < sampleRate * 10; ++i)
    {
        const float tone = 0.2f * std::sin(static_cast<float>(i) * 0.02f);
        music.left.push_back(tone + noise(random));
        music.right.push_back(tone + noise(random));
        music.interleaved.insert(music.interleaved.end(), {music.left.back(), music.right.back()});
    }
    return music;
}
const Stereo music = MakeMusic();

void MeasuredTrack(benchmark::State& state)
{
    ZyMeasuredTrack track;
    track.Initialize(sampleRate, 2);
    for (auto _ : state)
        for (std::size_t i = 0; i + blockSize <= music.left.size(); i += blockSize)
        {
            const float* channels[] = {&music.left[i], &music.right[i]};
            track.Process(channels, blockSize);
        }
}
BENCHMARK(MeasuredTrack)->Unit(benchmark::kMillisecond);

void Reference(benchmark::State& state)
{
    ebur128_state* reference =
        ebur128_init(2, sampleRate, EBUR128_MODE_M | EBUR128_MODE_S | EBUR128_MODE_I | EBUR128_MODE_HISTOGRAM);
    for (auto _ : state)
    {
        int count = 0;
        double loudness;
        for (std::size_t i = 0; i + blockSize <= music.left.size(); i += blockSize)
        {
            ebur128_add_frames_float(reference, &music.interleaved[2 * i], blockSize);
            if (++count % 10 == 0)
                ebur128_loudness_momentary(reference, &loudness);
        }
        ebur128_loudness_global(reference, &loudness);
    }
    ebur128_destroy(&reference);
}
BENCHMARK(Reference)->Unit(benchmark::kMillisecond);
} // namespace

BENCHMARK_MAIN();
