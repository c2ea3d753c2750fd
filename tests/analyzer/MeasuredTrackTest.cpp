#include "analyzer/ZyMeasuredTrack.h"

#include "support/AllocationCounter.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <vector>

TEST(MeasuredTrack, NeverAllocatesOnTheAudioThread)
{
    const std::vector<float> samples(100'000, 0.1f);
    const std::array<const float*, 2> channels{samples.data(), samples.data()};
    for (const double sampleRate : {48'000.0, 192'000.0})
    {
        ZyMeasuredTrack track;
        track.Initialize(sampleRate, 2);
        const auto follower = track.GetSpectrum().Follow([](const ZySpectrumLevels&) {});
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
    const ZyCurve& curve = track.GetSpectrum().Read(ZySpectrumKind::Average, 0);
    EXPECT_LT(*std::max_element(curve.begin(), curve.end()), 1e-9f);
    EXPECT_EQ(track.GetLoudness().hops.GetCount(), 10u);

    track.SetPaused(false);
    track.Process(channels, samples.size());
    track.GetSpectrum().Read(ZySpectrumKind::Average, 0);
    EXPECT_GT(*std::max_element(curve.begin(), curve.end()), 1e-3f);
}
