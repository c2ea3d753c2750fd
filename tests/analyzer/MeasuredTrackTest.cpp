#include "analyzer/ZyMeasuredTrack.h"
#include "analyzer/ZyTrackList.h"

#include "support/AllocationCounter.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <functional>
#include <numbers>
#include <utility>
#include <vector>

TEST(MeasuredTrack, NeverAllocatesOnTheAudioThread)
{
    const std::vector<float> samples(100'000, 0.1f);
    const std::array<const float*, 2> channels{samples.data(), samples.data()};
    for (const double sampleRate : {48'000.0, 192'000.0})
    {
        ZyMeasuredTrack track;
        track.Initialize(sampleRate, 2);
        const auto follower = track.GetRecorder().Follow([](const ZySpectrumLevels&) {});
        for (const bool superResolution : {false, true, false})
        {
            track.Configure({.averageTime = superResolution ? 1.0 : 0.1, .superResolution = superResolution});
            const int before = allocationCount;
            for (const std::size_t blockSize : {64u, 100'000u, 1u})
                track.Process(channels, blockSize);
            EXPECT_EQ(allocationCount, before);
        }
    }
}

TEST(TrackList, FollowsAveragingOnceForAllItsMoves)
{
    ZyTrackList list;
    list.Add()->measured.Initialize(48'000, 2);
    const int before = allocationCount;
    for (int i = 0; i < 100; ++i)
        list.GetAveraging()->SetValue(0.05 * i);
    EXPECT_EQ(allocationCount, before) << "the audio thread may move it";
    list.FollowAveraging();
    const int after = allocationCount;
    EXPECT_GT(after, before);
    list.FollowAveraging();
    EXPECT_EQ(allocationCount, after);
}

TEST(MeasuredTrack, WhilePausedOnlyLoudnessGoesOn)
{
    std::vector<float> samples(48'000);
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = i / 24 % 2 == 0 ? 0.1f : -0.1f;
    const std::array<const float*, 1> channels{samples.data()};
    ZyMeasuredTrack track;
    track.Initialize(48'000, 1);
    track.SetPaused(true);
    track.Process(channels, samples.size());
    const ZyCurve& curve = track.GetSpectrum().GetCurve(0);
    EXPECT_LT(*std::max_element(curve.begin(), curve.end()), 1e-9f);
    EXPECT_EQ(track.GetLoudness().hops.GetCount(), 10u);

    track.SetPaused(false);
    track.Process(channels, samples.size());
    track.GetSpectrum().GetCurve(0);
    EXPECT_GT(*std::max_element(curve.begin(), curve.end()), 1e-3f);
}

TEST(MeasuredTrack, APausedPictureOutlastsAllChangesOfWhatMeasuresIt)
{
    std::vector<float> tone(48'000);
    for (std::size_t i = 0; i < tone.size(); ++i)
        tone[i] = static_cast<float>(0.1 * std::sin(2 * std::numbers::pi * 1000 * static_cast<double>(i) / 48'000));
    const std::array<const float*, 2> channels{tone.data(), tone.data()};
    ZyMeasuredTrack track;
    track.Configure({.superResolution = true});
    track.Initialize(48'000, 1);
    track.Process(channels, tone.size());
    track.SetPaused(true);
    const ZyCurve shown = track.GetSpectrum().GetCurve(0);

    const std::pair<const char*, std::function<void()>> changes[]{
        {"super-resolution off", [&] { track.Configure({}); }},
        {"super-resolution on", [&] { track.Configure({.superResolution = true}); }},
        {"averaging", [&] { track.Configure({.averageTime = 1, .superResolution = true}); }},
        {"channels", [&] { track.Initialize(48'000, 2); }},
        {"sample rate", [&] { track.Initialize(96'000, 2); }},
    };
    for (const auto& [name, change] : changes)
    {
        change();
        track.Process(channels, 1000);
        EXPECT_EQ(track.GetSpectrum().GetCurve(0), shown) << name;
    }

    track.SetPaused(false);
    track.Process(channels, tone.size());
    const ZyCurve& curve = track.GetSpectrum().GetCurve(0);
    const auto highest = std::max_element(curve.begin(), curve.end()) - curve.begin();
    EXPECT_NEAR(ZyGetCurveFrequency(static_cast<std::size_t>(highest)), 2000, 25) << "the tone at twice the rate";
}

TEST(MeasuredTrack, FollowsItsFormatWhenThatChanges)
{
    ZyMeasuredTrack track;
    for (const double sampleRate : {44'100.0, 192'000.0, 48'000.0})
    {
        std::vector<float> tone(static_cast<std::size_t>(sampleRate));
        for (std::size_t i = 0; i < tone.size(); ++i)
            tone[i] =
                static_cast<float>(0.1 * std::sin(2 * std::numbers::pi * 1000 * static_cast<double>(i) / sampleRate));
        track.Initialize(sampleRate, 2);
        track.Process(std::array<const float*, 2>{tone.data(), tone.data()}, tone.size());

        EXPECT_NEAR(ZyLoudness::ToLUFS(track.GetLoudness().moving.GetPower().momentary), -20, 0.1) << sampleRate;
        const ZyCurve& curve = track.GetSpectrum().GetCurve(0);
        const auto highest = std::max_element(curve.begin(), curve.end()) - curve.begin();
        EXPECT_NEAR(ZyGetCurveFrequency(static_cast<std::size_t>(highest)), 1000, 25) << sampleRate;
    }
}

TEST(SpectralAnalyzer, TracksTakeTurnsWithTheirTransforms)
{
    struct Track
    {
        Track(int turn, const ZySpectrumSettings& settings) : analyzer(48'000, settings, spectra, turn)
        {
            spectra.Record(queue);
            analyzer.Start(nullptr);
        }

        std::shared_ptr<ZyPublishedSpectra::Queue> queue = std::make_shared<ZyPublishedSpectra::Queue>(8);
        ZyPublishedSpectra spectra;
        ZySpectralAnalyzer analyzer;
    };
    const std::vector<float> block(64, 0.1f);
    // 16 rounds make a step: a round has 2.5 transforms on average, and 4.8 with all levels.
    for (const auto& [superResolution, limit] : {std::pair{false, 4}, {true, 6}})
    {
        std::deque<Track> tracks;
        for (int turn = 0; turn < 40; ++turn)
            tracks.emplace_back(turn, ZySpectrumSettings{.superResolution = superResolution});
        int most = 0;
        std::int64_t time = 0;
        for (int round = 0; round < 3000; ++round, time += std::ssize(block))
        {
            int transforms = 0;
            for (Track& track : tracks)
            {
                track.analyzer.Process(block, time);
                for (; track.queue->GetFirst(); track.queue->Pop())
                    ++transforms;
            }
            if (round > 0) // Levels begin with a spectrum of silence.
                most = std::max(most, transforms);
            if (round % 700 == 699) // The clock leaps, as when the song starts.
                time -= 20'000;
        }
        EXPECT_THAT(most, testing::AllOf(testing::Gt(0), testing::Le(limit))) << superResolution;
    }
}
