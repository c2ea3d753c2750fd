// The analyzer's editor with forty playing tracks: the share of a core that its twenty frames a second take (limit 5 %
// for each tab at 1280 by 720 with default settings), and the memory that it holds.

#include "ThreadTime.h"
#include "analyzer/editor/Channel.h"
#include "audio/ZyTrackSource.h"
#include "platform/ZyClock.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyMemoryDesktop.h"

#include <benchmark/benchmark.h>

#include <deque>
#include <malloc.h>

using namespace std::chrono_literals;

namespace
{
constexpr int trackCount = 40;
constexpr auto frame = 50ms;

double GetMegabytes() { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd) / 1e6; }

/// The example song five times over, each time from another place on.
class Mix
{
public:
    Mix()
    {
        ZyWindowSystem::Get().SetDesktop(std::make_unique<ZyMemoryDesktop>());
        for (const auto& source : MakeExampleTracks())
        {
            std::vector<float> left(*source->GetLength()), right(left.size());
            float* const buffers[] = {left.data(), right.data()};
            source->Read(buffers, static_cast<int>(left.size()));
            m_song.push_back(std::move(left));
        }
        for (std::size_t i = 0; i < trackCount; ++i)
            channels.emplace_back().signal = [&samples = m_song[i % m_song.size()], next = i / m_song.size() * 61'000](
                                                 double) mutable { return samples[next++ % samples.size()]; };
    }

    /// Returns the seconds that the editor took.
    double PlayFrame()
    {
        for (Channel& channel : channels)
            channel.Play(frame);
        const double start = GetThreadSeconds();
        m_clock.Advance(frame);
        ZyGuiThread::ProcessPendingMessages();
        return GetThreadSeconds() - start;
    }

    std::deque<Channel> channels;

private:
    std::vector<std::vector<float>> m_song;
    ZyStoppedClock m_clock;
};

constexpr ZySize usual{1280, 720}, largest{3840, 2160};

void Editor(benchmark::State& state, ZyAnalyzerMode mode, void (*prepare)(Mix&), ZySize size = usual)
{
    ZyGuiThread::Call([&] {
        Mix mix;
        mix.channels[0].analyzer.mode = mode;
        mix.PlayFrame();
        prepare(mix);
        const double megabytes = GetMegabytes();
        const auto opening = std::chrono::steady_clock::now();
        mix.channels[0].OpenEditor(size).PaintNow();
        state.counters["ms to open"] = (std::chrono::steady_clock::now() - opening) / 1.0ms;
        for (int i = 0; i < (mode == ZyAnalyzerMode::Sonogram ? 260 : 20); ++i) // Until the plot is full.
            mix.PlayFrame();

        double seconds = 0;
        for (auto _ : state)
        {
            const double taken = mix.PlayFrame();
            state.SetIterationTime(taken);
            seconds += taken;
        }
        state.counters["% of a core"] = 100 * seconds / (static_cast<double>(state.iterations()) * (frame / 1.0s));
        state.counters["MB"] = GetMegabytes() - megabytes;
    });
}

void KeepDefaults(Mix&) {}
void Roughen(Mix& mix) { mix.channels[0].analyzer.smoothness.SetValue(0); }

void FillAll(Mix& mix)
{
    for (Channel& channel : mix.channels)
    {
        ZyTrackLook look = channel.analyzer.GetTrack().GetLook();
        look.showArea = true;
        channel.analyzer.SetLook(look);
    }
}

void StopAudio(Mix& mix)
{
    for (Channel& channel : mix.channels)
        channel.signal = nullptr;
}

void Configure(benchmark::internal::Benchmark* run)
{
    run->UseManualTime()->Iterations(160)->Unit(benchmark::kMillisecond);
}

BENCHMARK_CAPTURE(Editor, Spectrum, ZyAnalyzerMode::Spectrum, KeepDefaults)->Apply(Configure);
BENCHMARK_CAPTURE(Editor, Sonogram, ZyAnalyzerMode::Sonogram, KeepDefaults)->Apply(Configure);
BENCHMARK_CAPTURE(Editor, Collisions, ZyAnalyzerMode::Collisions, KeepDefaults)->Apply(Configure);
BENCHMARK_CAPTURE(Editor, Loudness, ZyAnalyzerMode::Meters, KeepDefaults)->Apply(Configure);
BENCHMARK_CAPTURE(Editor, SpectrumAllFilled, ZyAnalyzerMode::Spectrum, FillAll)->Apply(Configure);
BENCHMARK_CAPTURE(Editor, SpectrumNotSmoothed, ZyAnalyzerMode::Spectrum, Roughen)->Apply(Configure);
BENCHMARK_CAPTURE(Editor, LargestSpectrum, ZyAnalyzerMode::Spectrum, KeepDefaults, largest)->Apply(Configure);
BENCHMARK_CAPTURE(Editor, LargestSpectrumAllFilled, ZyAnalyzerMode::Spectrum, FillAll, largest)->Apply(Configure);
BENCHMARK_CAPTURE(Editor, SpectrumStandingStill, ZyAnalyzerMode::Spectrum, StopAudio)->Apply(Configure);
} // namespace
