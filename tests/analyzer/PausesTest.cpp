#include "analyzer/ZyMeasuredTrack.h"
#include "support/Noise.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>
#include <span>

namespace
{
using Signal = std::function<double(std::size_t sample, double sampleRate)>;

double Zeros(std::size_t, double) { return 0; }

Signal MakeTone(double frequency, double decibels)
{
    return [=](std::size_t sample, double sampleRate) {
        const double time = static_cast<double>(sample) / sampleRate;
        return std::pow(10, decibels / 20) * std::sin(2 * std::numbers::pi * frequency * time);
    };
}

/// White noise, whose mean power is that of a square wave of the level.
Signal MakeHiss(double decibels)
{
    return [noise = MakeNoise(100'003), amplitude = std::pow(10, decibels / 20) * std::sqrt(3)](
               std::size_t sample, double) { return amplitude * static_cast<double>(noise[sample % noise.size()]); };
}

/// What 16-bit files hold while nothing plays. Shaping pushes the noise up into the treble, where it is much stronger.
Signal MakeDither(bool isShaped)
{
    std::vector<double> samples(100'003), errors(4);
    const std::vector<float> noise = MakeNoise(2 * samples.size());
    for (std::size_t i = 0; i < samples.size(); ++i)
    {
        const double wanted = isShaped ? 4 * errors[0] - 6 * errors[1] + 4 * errors[2] - errors[3] : 0;
        const double rounded =
            std::round(wanted + (static_cast<double>(noise[2 * i]) + static_cast<double>(noise[2 * i + 1])) / 2);
        errors.insert(errors.begin(), wanted - rounded);
        errors.pop_back();
        samples[i] = rounded / 32'768;
    }
    return [samples](std::size_t sample, double) { return samples[sample % samples.size()]; };
}

Signal operator+(const Signal& a, const Signal& b)
{
    return [=](std::size_t sample, double sampleRate) { return a(sample, sampleRate) + b(sample, sampleRate); };
}

Signal MakeOffset(double decibels)
{
    return [value = std::pow(10, decibels / 20)](std::size_t, double) { return value; };
}

/// A track with one channel, and the time that it has played.
class Track
{
public:
    Track(double sampleRate, const ZySpectrumSettings& settings) : m_sampleRate(sampleRate)
    {
        m_track.Configure(settings);
        m_track.Initialize(sampleRate, 1);
    }

    void Play(const Signal& signal, double seconds, std::size_t blockSize = 480)
    {
        std::vector<float> block(blockSize);
        for (m_end += seconds * m_sampleRate; static_cast<double>(m_sample) < m_end;)
        {
            const auto position = static_cast<std::int64_t>(m_sample % loopLength);
            std::ranges::generate(block, [&] { return static_cast<float>(signal(m_sample++, m_sampleRate)); });
            m_track.Process(std::array{static_cast<const float*>(block.data())}, block.size(), {position, true});
        }
    }

    bool IsSilent() { return m_track.GetSpectrum().IsSilent(); }
    /// In dB, from 50 Hz on: the window spreads what lies below 20 Hz.
    double GetHighest()
    {
        const auto audible = std::span(m_track.GetSpectrum().GetCurve(0)).subspan(136);
        return 20 * std::log10(std::ranges::max(audible) + 1e-30);
    }

    std::size_t loopLength = 1'000'000'000; ///< Of the song, whatever the signal does.

private:
    double m_sampleRate;
    double m_end = 0;
    std::size_t m_sample = 0;
    ZyMeasuredTrack m_track;
};
} // namespace

TEST(Pauses, DitherIsSilentAndTheEndOfAFadeIsNot)
{
    const struct
    {
        const char* name;
        Signal signal;
        bool isSilent;
    } cases[] = {
        {"digital silence", Zeros, true},
        {"dither", MakeDither(false), true},
        {"shaped dither", MakeDither(true), true},
        {"an offset", MakeOffset(-6), true},
        {"dither on an offset", MakeDither(false) + MakeOffset(-20), true},
        {"dither on faint rumble", MakeDither(true) + MakeTone(6, -76), true},
        {"dither on strong rumble", MakeDither(true) + MakeTone(6, -32) + MakeTone(9, -50), true},
        {"the lowest tone", MakeTone(20, -72), false},
        {"the lowest tone on an offset", MakeTone(20, -72) + MakeOffset(-20), false},
        {"the highest tone on an offset", MakeTone(19'000, -60) + MakeOffset(-20), false},
        {"faded bass", MakeTone(50, -60), false},
        {"faded voice", MakeTone(500, -60), false},
        {"faded cymbal", MakeHiss(-60), false},
        {"a quarter of 48 kHz", MakeTone(12'000, -60), false},
        {"a quarter of 44.1 kHz", MakeTone(11'025, -60), false},
    };
    for (const auto& each : cases)
        for (const double sampleRate : {44'100.0, 48'000.0, 96'000.0, 192'000.0})
            for (const bool superResolution : {false, true})
            {
                Track track(sampleRate, {.superResolution = superResolution});
                track.Play(each.signal, 3, superResolution ? 64 : 8192);
                EXPECT_EQ(track.IsSilent(), each.isSilent) << each.name << ' ' << sampleRate << ' ' << superResolution;
            }
}

TEST(Pauses, RumbleStaysSilentWhileTheSongLoops)
{
    const Signal rumble = MakeDither(true) + MakeTone(6, -32);
    for (const bool superResolution : {false, true})
    {
        Track track(48'000, {.superResolution = superResolution});
        track.loopLength = 96'000;
        track.Play(rumble, 3);
        for (int picture = 0; picture < 100; ++picture)
        {
            track.Play(rumble, 0.05);
            ASSERT_TRUE(track.IsSilent()) << superResolution << ' ' << picture;
        }
    }
}

TEST(Pauses, DrumsStayInThePictureHoweverLongTheAveraging)
{
    const auto drum = MakeTone(60, 0);
    const Signal pauses[] = {Zeros, MakeDither(false), MakeDither(false) + MakeOffset(-30),
                             MakeDither(false) + MakeTone(6, -60)};
    for (const Signal& pause : pauses)
        for (const double averageTime : {0.5, 1.0, 2.0, 5.0})
            for (const bool superResolution : {false, true})
            {
                Track track(48'000, {.averageTime = averageTime, .superResolution = superResolution});
                const Signal drums = [&](std::size_t sample, double rate) {
                    return sample % 24'000 < 2880 ? drum(sample, rate) : pause(sample, rate);
                };
                track.Play(drums, 6);
                for (int picture = 0; picture < 40; ++picture)
                {
                    track.Play(drums, 0.05);
                    ASSERT_GT(track.GetHighest(), -30) << averageTime << ' ' << superResolution << ' ' << picture;
                }
                track.Play(pause, averageTime + (superResolution ? 1.5 : 0.1));
                EXPECT_TRUE(track.IsSilent()) << averageTime << ' ' << superResolution;
                EXPECT_LT(track.GetHighest(), -100) << averageTime << ' ' << superResolution;
            }
}
