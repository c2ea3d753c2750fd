#include "analyzer/ZyMeasuredTrack.h"
#include "dsp/ZyVector.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <numbers>
#include <random>
#include <thread>
#include <vector>

namespace
{
constexpr double pi = std::numbers::pi;
using Signal = std::vector<float>;

Signal MakeSine(double frequency, double sampleRate, double seconds, double amplitude = 1)
{
    Signal signal(static_cast<std::size_t>(seconds * sampleRate));
    for (std::size_t i = 0; i < signal.size(); ++i)
        signal[i] = static_cast<float>(amplitude * std::sin(2 * pi * frequency * static_cast<double>(i) / sampleRate));
    return signal;
}

/// `partials` has the amplitudes of the harmonics, beginning with the fundamental.
Signal MakeTone(double frequency, double seconds, std::span<const double> partials)
{
    Signal signal;
    for (std::size_t i = 0; i < partials.size(); ++i)
    {
        const Signal partial = MakeSine(frequency * static_cast<double>(i + 1), 48'000, seconds, partials[i]);
        signal.resize(partial.size());
        std::ranges::transform(signal, partial, signal.begin(), std::plus<>());
    }
    return signal;
}

void Play(ZyMeasuredTrack& track, const Signal& signal, std::size_t blockSize = 256)
{
    for (std::size_t first = 0; first < signal.size(); first += blockSize)
    {
        const float* const channels[] = {&signal[first]};
        track.Process(channels, std::min(blockSize, signal.size() - first));
    }
}

double ToDecibels(double magnitude) { return 20 * std::log10(std::max(magnitude, 1e-30)); }

std::size_t GetHighestPoint(const ZyCurve& curve)
{
    return static_cast<std::size_t>(std::max_element(curve.begin(), curve.end()) - curve.begin());
}

/// The magnitudes of one windowed block, straight from the definition.
std::vector<double> TransformSlowly(std::span<const float> block)
{
    const auto size = static_cast<double>(block.size());
    std::vector<std::complex<double>> turns(block.size());
    for (std::size_t i = 0; i < turns.size(); ++i)
        turns[i] = std::polar(1.0, -2 * pi * static_cast<double>(i) / size);
    std::vector<double> magnitudes(block.size() / 2);
    for (std::size_t bin = 0; bin < magnitudes.size(); ++bin)
    {
        std::complex<double> sum = 0;
        for (std::size_t i = 0; i < block.size(); ++i)
            sum += (0.5 - 0.5 * std::cos(2 * pi * static_cast<double>(i) / (size - 1))) *
                   static_cast<double>(block[i]) * turns[i * bin % block.size()];
        magnitudes[bin] = std::abs(sum) / (0.5 * (size - 1));
    }
    return magnitudes;
}
} // namespace

TEST(Spectrum, BinsAgreeWithADoublePrecisionTransformDownTo100DecibelsBelowThePeak)
{
    Signal signal = MakeSine(1000.3, 48'000, 0.0854);
    std::minstd_rand random(1);
    std::normal_distribution<float> noise(0, 1e-3f);
    for (std::size_t i = 0; i < signal.size(); ++i)
        signal[i] += noise(random) * std::sin(static_cast<float>(i) * 0.3f);
    signal.resize(ZySpectrum::blockSize);

    ZyMeasuredTrack track;
    track.Initialize(48'000, 1);
    const ZySpectrum* found = nullptr;
    ZySpectrum copy;
    const auto follower = track.GetRecorder().Follow([&](const ZySpectrumLevels& levels) {
        copy = *levels[0];
        found = &copy;
    });
    Play(track, signal);
    Play(track, Signal(ZySpectrum::step)); // All tracks publish at the end of the next step.
    track.GetRecorder().Deliver();
    ASSERT_TRUE(found);

    const auto expected = TransformSlowly(signal);
    const double peak = *std::max_element(expected.begin(), expected.end());
    std::size_t compared = 0;
    for (std::size_t i = 0; i < expected.size(); ++i)
        if (expected[i] > peak * 1e-5)
        {
            ++compared;
            EXPECT_NEAR(ToDecibels(std::exp(found->bins[i])), ToDecibels(expected[i]), 0.1) << i;
        }
    EXPECT_GT(compared, expected.size() / 2);
}

TEST(Spectrum, FullScaleSineReadsMinusSixDecibelsAtItsFrequency)
{
    for (const double sampleRate : {8'000.0, 11'025.0, 16'000.0, 22'050.0, 32'000.0, 44'100.0, 96'000.0, 192'000.0})
        for (const bool superResolution : {false, true})
            for (const double frequency : {50.0, 200.0, 500.0, 1000.0, 2200.0, 3800.0, 5000.0, 10'000.0, 12'000.0})
            {
                if (frequency > sampleRate * 0.48)
                    continue;
                ZyMeasuredTrack track;
                track.Configure({.superResolution = superResolution});
                track.Initialize(sampleRate, 1);
                const double longestBlock = 16 * ZySpectrum::blockSize / sampleRate;
                Play(track, MakeSine(frequency, sampleRate, 3 + longestBlock));
                const ZyCurve& curve = track.GetSpectrum().GetCurve(0);
                const std::size_t highest = GetHighestPoint(curve);
                const double binWidth = std::min(sampleRate, 96'000.0) / 4096 / (superResolution ? 8 : 1);
                const double found = ZyGetCurveFrequency(highest);
                EXPECT_NEAR(found, frequency, std::max(binWidth, frequency * 0.015)) << sampleRate;
                // Between two bins the curve is the line that joins them.
                EXPECT_NEAR(ToDecibels(curve[highest]), -6.02, 3) << sampleRate << ' ' << frequency;
            }
}

TEST(Spectrum, AnyBlockSizeGivesTheSameSpectra)
{
    for (const double sampleRate : {48'000.0, 192'000.0})
    {
        const Signal signal = MakeSine(777, sampleRate, 0.5);
        std::vector<ZyCurve> curves;
        for (const std::size_t blockSize : {1u, 511u, 8192u})
        {
            ZyMeasuredTrack track;
            track.Initialize(sampleRate, 1);
            Play(track, signal, blockSize);
            curves.push_back(track.GetSpectrum().GetCurve(0));
        }
        EXPECT_EQ(curves[0], curves[1]) << sampleRate;
        EXPECT_EQ(curves[0], curves[2]) << sampleRate;
    }
}

TEST(Spectrum, ChannelsAreMixedAndWrongSamplesCountAsSilence)
{
    Signal left = MakeSine(1000, 48'000, 1);
    Signal right = left;
    for (float& sample : right)
        sample = -sample;
    left[1000] = std::numeric_limits<float>::quiet_NaN();
    right[1000] = std::numeric_limits<float>::infinity();
    ZyMeasuredTrack track;
    track.Initialize(48'000, 2);
    const float* const channels[] = {left.data(), right.data()};
    track.Process(channels, left.size());
    const ZyCurve& curve = track.GetSpectrum().GetCurve(0);
    EXPECT_LT(curve[GetHighestPoint(curve)], 1e-6f);
}

TEST(Spectrum, FollowersGetEveryBlockOnceForAsLongAsTheyStay)
{
    ZyMeasuredTrack track;
    track.Configure({.superResolution = true});
    track.Initialize(48'000, 1);
    int first = 0;
    int second = 0;
    auto one = track.GetRecorder().Follow([&](const ZySpectrumLevels&) { ++first; });
    auto other = track.GetRecorder().Follow([&](const ZySpectrumLevels&) { ++second; });
    const Signal fourBlocks(ZySpectrum::blockSize + 3 * ZySpectrum::step);
    Play(track, fourBlocks);
    track.GetRecorder().Deliver();
    const int start = first; // Levels begin with a spectrum of silence.
    EXPECT_GE(start, 4);
    EXPECT_EQ(second, first);

    one.reset();
    Play(track, fourBlocks);
    track.GetRecorder().Deliver();
    EXPECT_EQ(first, start);
    EXPECT_EQ(second, start + 7);

    other.reset();
    Play(track, Signal(400 * ZySpectrum::step));
    track.GetRecorder().Deliver();
    EXPECT_EQ(second, start + 7);
    other = track.GetRecorder().Follow([&](const ZySpectrumLevels&) { ++second; });
    Play(track, Signal(400 * ZySpectrum::step));
    track.GetRecorder().Deliver();
    EXPECT_GT(second, start + 7 + 90);
    EXPECT_LE(second, start + 7 + 192) << "the rest had no room";
}

TEST(Spectrum, ASecondOfBlocksWaitsForTheFollowers)
{
    for (const double sampleRate : {44'100.0, 96'000.0, 192'000.0})
        for (const bool superResolution : {false, true})
        {
            ZyMeasuredTrack track;
            track.Configure({.superResolution = superResolution});
            track.Initialize(sampleRate, 1);
            int blocks = 0;
            const auto follower = track.GetRecorder().Follow([&](const ZySpectrumLevels&) { ++blocks; });
            Play(track, Signal(static_cast<std::size_t>(sampleRate * 1.2)));
            track.GetRecorder().Deliver();
            EXPECT_GE(blocks, std::min(sampleRate, 96'000.0) / ZySpectrum::step) << sampleRate << superResolution;
        }
}

TEST(Spectrum, ComesBackAtOnceWhenNobodyHasReadItForLong)
{
    const Signal minutes = MakeSine(1000, 48'000, 120), moment = MakeSine(1000, 48'000, 0.1);
    ZyMeasuredTrack track;
    track.Initialize(48'000, 1);
    Play(track, moment);
    Play(track, moment);
    const ZyCurve before = track.GetSpectrum().GetCurve(0);
    Play(track, minutes);
    EXPECT_TRUE(track.GetSpectrum().IsSilent());
    Play(track, moment);
    const ZyCurve& after = track.GetSpectrum().GetCurve(0);
    EXPECT_NEAR(after[GetHighestPoint(before)], before[GetHighestPoint(before)], 0.01);
}

TEST(Spectrum, ComesBackWithAWholeMean)
{
    Signal clicks(48'000); // One alone is louder than the mean.
    for (std::size_t i = 0; i < clicks.size(); i += 3000)
        clicks[i] = 1;
    ZyMeasuredTrack watched, forgotten;
    for (ZyMeasuredTrack* track : {&watched, &forgotten})
        track->Initialize(48'000, 1);
    for (int second = 0; second < 70; ++second)
    {
        Play(watched, clicks);
        Play(forgotten, clicks);
        watched.GetSpectrum();
    }
    int heard = 0;
    for (int step = 0; step < 20; ++step)
    {
        const Signal part(clicks.begin() + step * ZySpectrum::step, clicks.begin() + (step + 1) * ZySpectrum::step);
        Play(watched, part);
        Play(forgotten, part);
        if (forgotten.GetSpectrum().IsSilent())
            continue;
        ++heard;
        EXPECT_EQ(forgotten.GetSpectrum().GetCurve(0), watched.GetSpectrum().GetCurve(0)) << step;
    }
    EXPECT_GT(heard, 12);
}

TEST(Spectrum, ChangedSettingsKeepTheCurve)
{
    ZyMeasuredTrack track;
    track.Initialize(48'000, 1);
    const Signal sine = MakeSine(2000, 48'000, 0.3);
    Play(track, sine);
    const auto getPeak = [&] {
        const ZyCurve& curve = track.GetSpectrum().GetCurve(0);
        return curve[GetHighestPoint(curve)];
    };
    const float before = getPeak();
    ASSERT_GT(before, 0.2f);
    for (const ZySpectrumSettings& settings :
         {ZySpectrumSettings{.averageTime = 2}, ZySpectrumSettings{.averageTime = 2, .superResolution = true},
          ZySpectrumSettings{.averageTime = 0}})
    {
        track.Configure(settings);
        Play(track, {sine.begin(), sine.begin() + 64});
        EXPECT_NEAR(getPeak(), before, before * 0.01f);
    }
}

TEST(Spectrum, MeasuresWhileOthersReadAndConfigure)
{
    ZyMeasuredTrack track;
    track.Initialize(48'000, 1);
    std::atomic<bool> isDone = false;
    std::thread audio([&] {
        const Signal sine = MakeSine(1000, 48'000, 2);
        for (int i = 0; i < 3; ++i)
            Play(track, sine, 64);
        isDone = true;
    });
    std::thread host([&] {
        for (int i = 0; !isDone; ++i)
            track.Configure({.averageTime = 0.1 * (i % 5), .superResolution = i % 2 == 1});
    });
    for (int i = 0; !isDone; ++i)
    {
        const auto follower = track.GetRecorder().Follow([](const ZySpectrumLevels&) {});
        track.GetRecorder().Deliver();
        track.ResetLoudness(false);
        const ZyCurve& curve = track.GetSpectrum().GetCurve(0.1 * (i % 2));
        ASSERT_LT(curve[GetHighestPoint(curve)], 0.51f);
    }
    audio.join();
    host.join();
    EXPECT_GT(track.GetLoudness().moving.GetPower().momentary, 0.4);
}

TEST(Spectrum, DeharmonizeWeakensHarmonicsAndKeepsTheHighestPeak)
{
    constexpr double fundamental = 40 * 48'000 / 4096.0; // In the middle of a bin.
    ZyMeasuredTrack track;
    track.Initialize(48'000, 1);
    Play(track, MakeTone(fundamental, 1, std::array{0.5, 0.2, 0.13, 0.1, 0.08}));
    const auto getPeak = [&](double deharmonize, double frequency) {
        const ZyCurve& curve = track.GetSpectrum().GetCurve(deharmonize);
        const auto point = static_cast<std::ptrdiff_t>(1024 * std::log10(frequency / 20) / 3);
        return ToDecibels(*std::max_element(curve.begin() + point - 4, curve.begin() + point + 5));
    };
    for (const auto& [amount, weakening] : {std::pair{0.02, 0.7}, {0.05, 2.2}, {0.1, 7.0}, {0.2, 30.0}})
    {
        EXPECT_NEAR(getPeak(amount, fundamental), getPeak(0, fundamental), 0.1) << amount;
        EXPECT_NEAR(getPeak(amount, 5 * fundamental), getPeak(0, 5 * fundamental) - weakening, 0.5) << amount;
    }
}

TEST(Spectrum, DeharmonizeLeavesTheFundamentalOfAnyToneHighest)
{
    const std::vector<double> sine{1}, voice{0.4, 1, 0.7, 0.5, 0.4}, clarinet{0.5, 0, 0.8, 0, 1};
    for (const double fundamental : {41.2, 55.0, 110.0, 440.0, 3000.0})
        for (const auto& partials : {sine, voice, clarinet})
            for (const bool superResolution : {false, true})
                for (const float gain : {0.2f, 0.002f})
                {
                    Signal signal = MakeTone(fundamental, 2, partials);
                    for (float& sample : signal)
                        sample = gain * (sample + 1); // With an offset, as a cheap converter adds it.
                    ZyMeasuredTrack track;
                    track.Configure({.superResolution = superResolution});
                    track.Initialize(48'000, 1);
                    Play(track, signal);
                    const std::span plain = track.GetSpectrum().GetCurve(0);
                    const double plainPeak = ZyVectorMax(plain.subspan(100)); // Beside the offset.
                    for (const double amount : {0.5, 1.0})
                    {
                        const ZyCurve& curve = track.GetSpectrum().GetCurve(amount);
                        EXPECT_NEAR(ZyGetCurveFrequency(static_cast<double>(GetHighestPoint(curve))), fundamental, 12);
                        EXPECT_NEAR(ToDecibels(ZyVectorMax(curve)), ToDecibels(plainPeak), 3);
                    }
                }
}
