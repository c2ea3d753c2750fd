// A block of an envelope with 100 points costs at most twice as much as a block of one with 2. New harmonics of
// a sample cost less than a waveform of a shape.

#include "modulation/ZyEnvelopeComputer.h"
#include "modulation/ZySignalGenerator.h"

#include <benchmark/benchmark.h>

#include <cmath>

namespace
{
/// Blocks follow each other through an envelope that lasts so many samples.
void ComputeBlock(benchmark::State& state)
{
    const auto points = static_cast<int>(state.range(0));
    ZyEnvelope envelope;
    for (int i = 0; i < points; ++i)
        envelope.points.push_back({.x = i / (points - 1.0), .y = static_cast<double>(i % 2), .c = 0.5});
    const ZyEnvelopeComputer computer(envelope);
    std::vector<float> block(static_cast<std::size_t>(state.range(1)));
    const double step = 1.0 / static_cast<double>(state.range(2));
    double x = 0;
    for ([[maybe_unused]] auto round : state)
    {
        computer.ComputeBlock(block, x, step);
        benchmark::DoNotOptimize(block.data());
        x = std::fmod(x + static_cast<double>(block.size()) * step, 1);
    }
}

void ComputeWaveform(benchmark::State& state)
{
    ZySignalGenerator generator;
    generator.mode = static_cast<ZySignalGenerator::Mode>(state.range(0));
    generator.envelopeDepth = generator.stepDepth = generator.smoothness = generator.operations.skew = 0.5;
    for ([[maybe_unused]] auto round : state)
        generator.ComputeWaveform();
}

/// What a step of automation costs where it changes a timbre that comes from a sample.
void GenerateFromSample(benchmark::State& state)
{
    const auto sample = std::make_shared<ZySampleBuffer>(1, 44100, 44100);
    for (std::size_t i = 0; i < sample->GetLength(); ++i)
        sample->GetChannel(0)[i] = static_cast<float>(std::sin(static_cast<double>(i) * 0.03));
    ZySignalGenerator generator;
    generator.mode = ZySignalGenerator::Mode::Harmonics;
    generator.harmonics.loadedSample = sample;
    for ([[maybe_unused]] auto round : state)
    {
        generator.harmonics.Generate();
        generator.ComputeWaveform();
    }
}
} // namespace

BENCHMARK(ComputeBlock)->ArgNames({"points", "block", "length"})->ArgsProduct({{2, 100}, {512}, {49152}});
BENCHMARK(ComputeBlock)->ArgNames({"points", "block", "length"})->ArgsProduct({{2, 100}, {8192}, {8192}});
BENCHMARK(ComputeWaveform)->ArgName("harmonics")->Arg(0)->Arg(1);
BENCHMARK(GenerateFromSample);
