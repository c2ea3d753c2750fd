// What it costs to measure a stereo track at 48 kHz in blocks of 256, everything switched on and read as an editor
// does. Each row compares two jobs that take turns, by the best of their times: other programs disturb both alike.

#include "ThreadTime.h"
#include "analyzer/ZyIntegratedLoudness.h"
#include "analyzer/ZyMeasuredTrack.h"
#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"

#include <benchmark/benchmark.h>
#include <ebur128.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <functional>
#include <limits>
#include <malloc.h>
#include <numeric>
#include <random>
#include <vector>

namespace
{
constexpr std::size_t blockSize = 256;
constexpr unsigned sampleRate = 48'000;
constexpr std::size_t blockCount = 2 * sampleRate / blockSize;
constexpr int blocksPerReading = 10; // About as often as an editor's timer.

struct Stereo
{
    std::vector<float> left, right, interleaved;
};

Stereo MakeMusic(float level)
{
    Stereo music;
    std::mt19937 random(1);
    std::normal_distribution<float> noise(0, 0.2f);
    for (std::size_t i = 0; i < blockCount * blockSize; ++i)
    {
        const float tone = std::sin(static_cast<float>(i) * 0.02f);
        music.left.push_back(level * (tone + noise(random)));
        music.right.push_back(level * (tone + noise(random)));
        music.interleaved.insert(music.interleaved.end(), {music.left.back(), music.right.back()});
    }
    return music;
}

const Stereo music = MakeMusic(0.2f);
const Stereo silence = MakeMusic(0);

/// A pause on an offset, with rumble below all that is heard.
const Stereo rumble = [] {
    Stereo pause = silence;
    for (std::size_t i = 0; i < pause.left.size(); ++i)
        pause.left[i] = pause.right[i] = 0.01f + 0.001f * std::sin(static_cast<float>(i) * 8e-4f);
    return pause;
}();

/// One editor's view of one track.
struct Viewer
{
    void Read() const
    {
        benchmark::DoNotOptimize(track.GetLoudness().moving.GetPower());
        benchmark::DoNotOptimize(track.GetIntegratedLoudness().GetPower());
        benchmark::DoNotOptimize(track.GetSpectrum().GetCurve(0)[0]);
    }

    ZyMeasuredTrack& track;
};

/// Tracks of one mix, with editors that show all of them.
class Mix
{
public:
    explicit Mix(std::size_t trackCount) : Mix(trackCount, trackCount) {}
    Mix(std::size_t trackCount, std::size_t editorCount) : m_tracks(trackCount)
    {
        for (ZyMeasuredTrack& track : m_tracks)
            track.Initialize(sampleRate, 2);
        for (std::size_t editor = 0; editor < editorCount; ++editor)
            for (ZyMeasuredTrack& track : m_tracks)
                m_viewers.push_back({track});
    }

    void Play(const Stereo& signal)
    {
        for (std::size_t block = 0; block < blockCount; ++block)
        {
            const std::array channels = {&signal.left[block * blockSize], &signal.right[block * blockSize]};
            for (ZyMeasuredTrack& track : m_tracks)
                track.Process(channels, blockSize);
            if (block % blocksPerReading == 0)
                for (const Viewer& viewer : m_viewers)
                    viewer.Read();
        }
    }

private:
    std::deque<ZyMeasuredTrack> m_tracks;
    std::deque<Viewer> m_viewers;
};

/// An independent loudness meter, which measures no spectrum.
class Reference
{
public:
    ~Reference() { ebur128_destroy(&m_state); }

    void Play(const Stereo& signal)
    {
        double loudness = 0;
        for (std::size_t block = 0; block < blockCount; ++block)
        {
            ebur128_add_frames_float(m_state, &signal.interleaved[2 * block * blockSize], blockSize);
            if (block % blocksPerReading == 0)
                ebur128_loudness_momentary(m_state, &loudness);
        }
        ebur128_loudness_global(m_state, &loudness);
        benchmark::DoNotOptimize(loudness);
    }

private:
    ebur128_state* m_state =
        ebur128_init(2, sampleRate, EBUR128_MODE_M | EBUR128_MODE_S | EBUR128_MODE_I | EBUR128_MODE_HISTOGRAM);
};

double MeasureMilliseconds(const std::function<void()>& job)
{
    const double start = GetThreadSeconds();
    job();
    return (GetThreadSeconds() - start) * 1e3;
}

void Compare(benchmark::State& state, const std::function<void()>& job, const std::function<void()>& other)
{
    double best = std::numeric_limits<double>::max();
    double bestOther = best;
    for (auto _ : state)
    {
        best = std::min(best, MeasureMilliseconds(job));
        bestOther = std::min(bestOther, MeasureMilliseconds(other));
    }
    state.counters["ms"] = best;
    state.counters["other_ms"] = bestOther;
    state.counters["ratio"] = best / bestOther;
}

void TrackToReference(benchmark::State& state)
{
    Mix mix(1);
    Reference reference;
    Compare(
        state, [&] { mix.Play(music); }, [&] { reference.Play(music); });
    constexpr double milliseconds = 1e3 * blockCount * blockSize / sampleRate;
    state.counters["% of a core"] = 100 * state.counters["ms"] / milliseconds;
}
BENCHMARK(TrackToReference)->MinTime(2);

void ClosedToOpenEditor(benchmark::State& state)
{
    Mix closed(1, 0);
    Mix open(1);
    for (int i = 0; i < 60 / 2 + 5; ++i)
        closed.Play(music); // The spectra rest after a minute.
    Compare(
        state, [&] { closed.Play(music); }, [&] { open.Play(music); });
}
BENCHMARK(ClosedToOpenEditor)->MinTime(2);

void CompareToMusic(benchmark::State& state, const Stereo& pause)
{
    Mix quiet(1);
    Mix loud(1);
    quiet.Play(music);
    Compare(
        state, [&] { quiet.Play(pause); }, [&] { loud.Play(music); });
}
void SilenceToMusic(benchmark::State& state) { CompareToMusic(state, silence); }
BENCHMARK(SilenceToMusic)->MinTime(2);
void RumbleToMusic(benchmark::State& state) { CompareToMusic(state, rumble); }
BENCHMARK(RumbleToMusic)->MinTime(2);

void SecondHourToFirst(benchmark::State& state)
{
    Mix old(1);
    Mix young(1);
    for (int i = 0; i < 4'000 / 2; ++i)
        old.Play(music);
    Compare(
        state, [&] { old.Play(music); }, [&] { young.Play(music); });
}
BENCHMARK(SecondHourToFirst)->MinTime(2);

/// The first time is that of each track.
void FortyTracksToOne(benchmark::State& state)
{
    Mix forty(40);
    Mix one(1);
    Compare(
        state, [&] { forty.Play(music); }, [&] { one.Play(music); });
    state.counters["ratio"] = state.counters["ratio"] / 40;
}
BENCHMARK(FortyTracksToOne)->MinTime(4);

/// Forty tracks that were made together play blocks of 64 samples: how much longer than the mean do the slowest rounds
/// take? Every pass does the same work in the same round, so a round's best time is free of other programs' noise.
void SlowRoundsToMean(benchmark::State& state)
{
    constexpr std::size_t roundSize = 64;
    const std::size_t roundsPerPlay = music.left.size() / roundSize;
    std::vector<double> best(3 * roundsPerPlay, std::numeric_limits<double>::max());
    for (auto _ : state)
    {
        ZyTrackList list;
        for (int i = 0; i < 40; ++i)
            list.Add()->measured.Initialize(sampleRate, 2);
        if (state.range(0))
        {
            list.GetAveraging()->SetValue(5);
            list.SetSuperResolution(true);
        }
        const ZyTrackList::Tracks tracks = list.GetTracks();
        for (std::size_t round = 0; round < best.size(); ++round)
        {
            const std::size_t first = round % roundsPerPlay * roundSize;
            const std::array channels = {&music.left[first], &music.right[first]};
            best[round] = std::min(best[round], MeasureMilliseconds([&] {
                                       for (const auto& track : tracks)
                                           track->measured.Process(channels, roundSize);
                                   }));
        }
    }
    std::ranges::sort(best);
    const double mean = std::accumulate(best.begin(), best.end(), 0.0) / static_cast<double>(best.size());
    const double slow = best[best.size() * 999 / 1000];
    state.counters["mean_ms"] = mean;
    state.counters["slow_ms"] = slow;
    state.counters["ratio"] = slow / mean;
}
BENCHMARK(SlowRoundsToMean)->ArgName("LongestAveragingAndSuperResolution")->Arg(0)->Arg(1)->Iterations(5);

/// What a host waits for when it saves its project, for one of so many instances.
void Save(benchmark::State& state)
{
    std::deque<ZyQuorlithAudioEffectPlugin> others(static_cast<std::size_t>(state.range(0) - 1));
    const ZyTarvelonAudioEffectPlugin plugin("Test", std::make_unique<ZyQuorlithAudioEffectPlugin>(), {});
    for (auto _ : state)
        benchmark::DoNotOptimize(plugin.StoreState());
}
BENCHMARK(Save)->Arg(10)->Arg(300);

void Memory(benchmark::State& state)
{
    const auto getUsed = [] {
        const struct mallinfo2 info = mallinfo2();
        return static_cast<double>(info.uordblks + info.hblkhd);
    };
    Mix(1).Play(music); // What all tracks share is there before.
    for (auto _ : state)
    {
        const double before = getUsed();
        Mix mix(1);
        mix.Play(music);
        state.counters["MB"] = (getUsed() - before) / 1e6;
    }
}
BENCHMARK(Memory)->Iterations(1);
} // namespace
