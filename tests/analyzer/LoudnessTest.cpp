#include "analyzer/ZyIntegratedLoudness.h"
#include "analyzer/ZyMeasuredTrack.h"

#include <ebur128.h>
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <numbers>
#include <random>
#include <vector>

namespace
{
using Channels = std::vector<std::vector<float>>;

struct Part
{
    double seconds;
    double level; ///< dBFS
};

/// A 1 kHz sine of the given levels.
std::vector<float> MakeTone(double sampleRate, const std::vector<Part>& parts)
{
    std::vector<float> samples;
    for (const Part& part : parts)
    {
        const double amplitude = std::pow(10, part.level / 20);
        const auto end = samples.size() + static_cast<std::size_t>(part.seconds * sampleRate);
        while (samples.size() < end)
            samples.push_back(static_cast<float>(
                amplitude * std::sin(2 * std::numbers::pi * 1000 * static_cast<double>(samples.size()) / sampleRate)));
    }
    return samples;
}

Channels MakeStereo(const std::vector<Part>& parts)
{
    const auto tone = MakeTone(48'000, parts);
    return {tone, tone};
}

/// Noise that is not the same in any two channels, with a louder second in the middle.
Channels MakeNoise(std::size_t length, std::size_t channelCount)
{
    std::minstd_rand random(1);
    std::uniform_real_distribution<float> distribution(-0.2f, 0.2f);
    Channels channels(channelCount, std::vector<float>(length));
    for (std::size_t channel = 0; channel < channelCount; ++channel)
        for (std::size_t i = 0; i < length; ++i)
            channels[channel][i] =
                distribution(random) * (i / (length / 8) == 4 ? 3.0f : 0.3f * static_cast<float>(channel + 1));
    return channels;
}

double ToLUFS(double power) { return ZyLoudness::ToLUFS(power); }

struct Readings
{
    double momentary = 0;
    double shortTerm = 0;
    double integrated = 0;
    friend bool operator==(const Readings&, const Readings&) = default;
};

/// A track with readers that follow it as an editor would.
class Measurement
{
public:
    Measurement(double sampleRate, int channelCount) { m_track.Initialize(sampleRate, channelCount); }

    void Play(const Channels& channels, std::size_t blockSize = 512)
    {
        const std::size_t length = channels[0].size();
        for (std::size_t first = 0; first < length; first += blockSize)
        {
            std::array<const float*, 8> block{};
            for (std::size_t i = 0; i < channels.size(); ++i)
                block[i] = &channels[i][first];
            m_track.Process(std::span(block).first(channels.size()), std::min(blockSize, length - first));
            integrated.Update(m_track.GetLoudness());
        }
    }

    /// The largest moving values and the integrated one.
    Readings GetReadings() const
    {
        return {ToLUFS(moving.GetHighest().momentary), ToLUFS(moving.GetHighest().shortTerm),
                ToLUFS(integrated.GetPower())};
    }

private:
    ZyMeasuredTrack m_track;

public:
    const ZyMovingLoudness& moving = m_track.GetLoudness().moving;
    ZyIntegratedLoudness integrated;
};

Readings MeasureIndependently(const Channels& channels, unsigned sampleRate)
{
    const auto channelCount = static_cast<unsigned>(channels.size());
    ebur128_state* meter = ebur128_init(channelCount, sampleRate, EBUR128_MODE_M | EBUR128_MODE_S | EBUR128_MODE_I);
    Readings readings{-100, -100, -100};
    std::vector<float> frames(sampleRate / 100 * channelCount);
    for (std::size_t first = 0; first < channels[0].size(); first += sampleRate / 100)
    {
        for (std::size_t i = 0; i < frames.size(); ++i)
            frames[i] = channels[i % channelCount][first + i / channelCount];
        ebur128_add_frames_float(meter, frames.data(), sampleRate / 100);
        double loudness = 0;
        ebur128_loudness_momentary(meter, &loudness);
        readings.momentary = std::max(readings.momentary, loudness);
        ebur128_loudness_shortterm(meter, &loudness);
        readings.shortTerm = std::max(readings.shortTerm, loudness);
    }
    ebur128_loudness_global(meter, &readings.integrated);
    ebur128_destroy(&meter);
    return readings;
}
} // namespace

TEST(Loudness, TestSignalsOfTheEBUReadAsExpected)
{
    for (const double level : {-23.0, -33.0})
    {
        Measurement steady(48'000, 2);
        steady.Play(MakeStereo({{20, level}}));
        EXPECT_NEAR(ToLUFS(steady.moving.GetPower().momentary), level, 0.1);
        EXPECT_NEAR(ToLUFS(steady.moving.GetPower().shortTerm), level, 0.1);
        EXPECT_NEAR(ToLUFS(steady.integrated.GetPower()), level, 0.1);
    }

    const std::vector<Part> gated[] = {
        {{10, -36}, {60, -23}, {10, -36}},
        {{10, -72}, {10, -36}, {60, -23}, {10, -36}, {10, -72}},
        {{20, -26}, {20.1, -20}, {20, -26}},
    };
    for (const auto& parts : gated)
    {
        Measurement measurement(48'000, 2);
        measurement.Play(MakeStereo(parts));
        EXPECT_NEAR(ToLUFS(measurement.integrated.GetPower()), -23, 0.1);
    }

    Measurement alternating(48'000, 2);
    const auto period = MakeTone(48'000, {{1.34, -20}, {1.66, -30}});
    alternating.Play({period, period});
    for (int repeat = 0; repeat < 4; ++repeat)
        for (std::size_t first = 0; first < period.size(); first += 4800)
        {
            const std::vector<float> part(&period[first], &period[first] + 4800);
            alternating.Play({part, part});
            EXPECT_NEAR(ToLUFS(alternating.moving.GetPower().shortTerm), -23, 0.1);
        }
}

TEST(Loudness, AgreesWithAnIndependentMeterForAnyFormatAndBlockSize)
{
    for (const double sampleRate : {44'100.0, 48'000.0, 96'000.0, 192'000.0})
        for (const unsigned channelCount : {1u, 2u, 6u})
        {
            const auto channels = MakeNoise(static_cast<std::size_t>(4 * sampleRate), channelCount);
            const Readings expected = MeasureIndependently(channels, static_cast<unsigned>(sampleRate));
            Readings first;
            for (const std::size_t blockSize : {8192u, 441u, 1u})
            {
                if (blockSize == 1 && sampleRate * channelCount > 96'000)
                    continue; // It would take long and show nothing new.
                Measurement measurement(sampleRate, static_cast<int>(channelCount));
                measurement.Play(channels, blockSize);
                const Readings found = measurement.GetReadings();
                EXPECT_NEAR(found.momentary, expected.momentary, 0.1) << sampleRate << ' ' << channelCount;
                EXPECT_NEAR(found.shortTerm, expected.shortTerm, 0.1) << sampleRate << ' ' << channelCount;
                EXPECT_NEAR(found.integrated, expected.integrated, 0.1) << sampleRate << ' ' << channelCount;
                if (blockSize == 8192)
                    first = found;
                EXPECT_EQ(found, first) << sampleRate << ' ' << channelCount << ' ' << blockSize;
            }
        }
}

TEST(Loudness, ALoopCountsLikeAnyOtherSound)
{
    constexpr double sampleRate = 48'000;
    constexpr std::size_t blockSize = 480;
    for (const double tempo : {90.0, 126.0, 133.0, 174.0})
        for (const int beats : {1, 2, 4, 8})
        {
            const double beat = 60 * sampleRate / tempo;
            const auto loopLength = static_cast<std::size_t>(beats * beat);
            std::vector<float> kick(15 * static_cast<std::size_t>(sampleRate));
            for (std::size_t i = 0; i < kick.size(); ++i)
            {
                const double time = std::fmod(static_cast<double>(i % loopLength), beat) / sampleRate;
                kick[i] = static_cast<float>(0.5 * std::sin(2 * std::numbers::pi * 55 * time) * std::exp(-time * 20));
            }
            ZyMeasuredTrack track;
            track.Initialize(sampleRate, 1);
            for (std::size_t i = 0; i < kick.size(); i += blockSize)
                track.Process(std::array<const float*, 1>{&kick[i]}, blockSize,
                              {static_cast<std::int64_t>(i % loopLength), true});
            EXPECT_NEAR(ToLUFS(track.GetIntegratedLoudness().GetPower()),
                        MeasureIndependently({kick}, static_cast<unsigned>(sampleRate)).integrated, 0.15)
                << beats << " beats at " << tempo;
        }
}

/// As where a host has two projects open.
TEST(Loudness, TwoSongsThatLoopAtOnceDisturbEachOtherLittle)
{
    constexpr double sampleRate = 48'000;
    constexpr std::size_t blockSize = 512;
    constexpr std::size_t beat = 33'488;
    struct Song
    {
        std::size_t loopStart, loopLength, position;
        std::vector<std::unique_ptr<ZyMeasuredTrack>> tracks; ///< The first one plays alone.
    };
    Song songs[] = {{3 * beat, beat, 3 * beat + 30'645, {}}, {beat, 2 * beat, beat + 23'314, {}}};
    const auto clock = std::make_shared<ZySongClock>();
    for (Song& song : songs)
        for (int i = 0; i < 3; ++i)
        {
            song.tracks.push_back(i == 0 ? std::make_unique<ZyMeasuredTrack>()
                                         : std::make_unique<ZyMeasuredTrack>(i, clock));
            song.tracks.back()->Initialize(sampleRate, 1);
        }
    std::vector<float> block(blockSize);
    for (std::size_t played = 0; played < 30 * static_cast<std::size_t>(sampleRate); played += blockSize)
        for (Song& song : songs)
        {
            const auto start = static_cast<std::int64_t>(song.position);
            for (float& sample : block)
            {
                const double time = static_cast<double>(song.position % beat) / sampleRate;
                sample = static_cast<float>(0.6 * std::sin(2 * std::numbers::pi * 120 * time) *
                                            (std::exp(-time * 20) + 0.13));
                if (++song.position == song.loopStart + song.loopLength)
                    song.position = song.loopStart;
            }
            for (const auto& track : song.tracks)
                track->Process(std::array<const float*, 1>{block.data()}, blockSize, {start, true});
        }
    for (const Song& song : songs)
        for (const auto& track : song.tracks)
            EXPECT_NEAR(ToLUFS(track->GetIntegratedLoudness().GetPower()),
                        ToLUFS(song.tracks[0]->GetIntegratedLoudness().GetPower()), 0.1)
                << song.loopLength;
}

TEST(Loudness, NoPeakIsMissedWhenAHostRendersFasterThanEditorsLook)
{
    const auto tone = MakeTone(48'000, {{1, -10}, {60, -30}});
    ZyMeasuredTrack track;
    track.Initialize(48'000, 1);
    const ZyMovingLoudness& moving = track.GetLoudness().moving;
    const float* const channels[] = {tone.data()};
    track.Process(channels, tone.size());
    EXPECT_NEAR(ToLUFS(moving.GetHighest().momentary), -13, 0.1);
    EXPECT_NEAR(ToLUFS(moving.GetPower().momentary), -33, 0.1);
}

TEST(Loudness, WhatPlayedBeforeABreakIsNoPartOfANewMeasurement)
{
    const auto tone = MakeTone(48'000, {{3, 0}, {3, -40}});
    ZyMeasuredTrack track;
    track.Initialize(48'000, 1);
    track.Process(std::array{tone.data()}, tone.size() / 2);
    track.Interrupt();
    track.ResetLoudness(false);
    track.Process(std::array{tone.data() + tone.size() / 2}, tone.size() / 2);
    const ZyMovingPower highest = track.GetLoudness().moving.GetHighest();
    EXPECT_NEAR(ToLUFS(highest.momentary), -43, 0.1);
    EXPECT_NEAR(ToLUFS(highest.shortTerm), -43, 0.1);
}

TEST(Loudness, SamplesThatAreNoNumbersCountAsSilence)
{
    auto tone = MakeTone(48'000, {{5, -20}});
    tone[10] = std::numeric_limits<float>::quiet_NaN();
    tone[5'000] = std::numeric_limits<float>::infinity();
    tone[9'000] = -std::numeric_limits<float>::max();
    Measurement measurement(48'000, 2);
    measurement.Play({tone, tone});
    EXPECT_NEAR(measurement.GetReadings().integrated, -20, 0.1);
}

TEST(Loudness, IntegratedLoudnessLooksBackAnHourFromItsOwnReset)
{
    const auto append = [](ZyLoudnessHistory& history, double loudness, int hops) {
        for (int i = 0; i < hops; ++i)
            history.hops.Append(static_cast<float>(ZyLoudness::FromLUFS(loudness)));
    };
    const auto history = std::make_unique<ZyLoudnessHistory>();
    ZyIntegratedLoudness regular;
    ZyIntegratedLoudness late;
    ZyIntegratedLoudness whole(ZyIntegratedLoudness::Span::Everything);
    append(*history, -10, 36'000);
    whole.Update(*history);
    regular.Update(*history);
    for (int minute = 0; minute < 61; ++minute)
    {
        append(*history, -30, 600);
        regular.Update(*history);
        whole.Update(*history);
    }
    EXPECT_NEAR(ToLUFS(whole.GetPower()), -10, 1e-3); // The second hour is below its gate.
    late.Update(*history);
    EXPECT_NEAR(ToLUFS(regular.GetPower()), -30, 1e-3);
    EXPECT_NEAR(ToLUFS(late.GetPower()), -30, 1e-3);

    regular.Reset(*history);
    EXPECT_EQ(regular.GetPower(), 0);
    append(*history, -50, 4);
    regular.Update(*history);
    late.Update(*history);
    EXPECT_NEAR(ToLUFS(regular.GetPower()), -50, 1e-3);
    EXPECT_NEAR(ToLUFS(late.GetPower()), -30, 1e-3);
}
