/*
 * Checks the pitch detector with synthetic voices, and the names that frequencies get as notes.
 * Samples go in through Feed in pieces of any size, and GetPitch then tells the latest result,
 * which is 0 until a pitch has been accepted. The detector remembers earlier frames, so the order
 * of the Feed calls within a test matters.
 */
#include "dsp/ZyNoteName.h"
#include "dsp/ZyPitchDetectorFFT.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace
{
/// Each partial has the amplitude that the list gives, the fundamental first.
std::vector<float> MakeVoice(double frequency, std::initializer_list<double> partials, double sampleRate = 44'100)
{
    // Half a second at either sample rate, which fills several frames of the detector.
    std::vector<float> samples(static_cast<std::size_t>(sampleRate / 2));
    for (std::size_t i = 0; i < samples.size(); ++i)
    {
        double sum = 0;
        double harmonic = 1;
        for (const double amplitude : partials)
            sum += amplitude *
                   std::sin(2 * std::numbers::pi * frequency * harmonic++ * static_cast<double>(i) / sampleRate);
        samples[i] = static_cast<float>(sum);
    }
    return samples;
}
} // namespace

TEST(PitchDetector, FindsTheFundamentalToAFractionOfABin)
{
    const struct
    {
        double frequency;
        std::initializer_list<double> partials;
    } cases[] = {
        {440, {0.5}},
        {73.4, {0.3, 0.2, 0.1, 0.1}},
        {220, {0.1, 0.5, 0.1, 0.1}}, // The second harmonic is the strongest.
        {1500, {0.5, 0.1}},
    };
    for (const auto& each : cases)
        for (const double sampleRate : {44'100.0, 96'000.0})
        {
            ZyPitchDetectorFFT detector(sampleRate);
            detector.Feed(MakeVoice(each.frequency, each.partials, sampleRate));
            // The tolerance is 0.2 percent, which is 0.88 Hz at 440 Hz.
            EXPECT_NEAR(detector.GetPitch(), each.frequency, each.frequency * 0.002) << sampleRate;
        }
}

TEST(PitchDetector, IgnoresSilenceAndWhatLiesOutsideItsLimits)
{
    ZyPitchDetectorFFT detector(44'100, {.minimumFrequency = 300, .silenceThreshold = 0.01});
    detector.Feed(MakeVoice(200, {0.5}));
    // 200 Hz lies below the limit of 300, so there is no pitch yet.
    EXPECT_EQ(detector.GetPitch(), 0);
    detector.Feed(MakeVoice(400, {0.5}));
    EXPECT_NEAR(detector.GetPitch(), 400, 1);
    detector.Feed(std::vector<float>(8192));
    // Silence and a tone of 0.001, below the threshold of 0.01, leave the last pitch standing. If
    // the tone were heard, the result would move towards 900.
    detector.Feed(MakeVoice(900, {0.001}));
    EXPECT_NEAR(detector.GetPitch(), 400, 2);
}

TEST(PitchDetector, ReportsAStablePitchWithItsThirdFrameAndGlides)
{
    ZyPitchDetectorFFT stable(44'100, {.stabilityTime = 0.1});
    const auto voice = MakeVoice(440, {0.5});
    const std::span samples(voice);
    // The first frame is complete after 4096 samples and each further 2048 complete another. These
    // 6144 make two frames, and the next 2048 bring the third, with which the pitch is reported.
    stable.Feed(samples.first(4096 + 2048));
    EXPECT_EQ(stable.GetPitch(), 0);
    stable.Feed(samples.subspan(4096 + 2048, 2048));
    EXPECT_NEAR(stable.GetPitch(), 440, 1);

    ZyPitchDetectorFFT gliding(44'100, {.glide = 0.5});
    gliding.Feed(voice);
    gliding.Feed(MakeVoice(880, {0.5}));
    // The glide is still on its way from 440 to 880, so the test only asks that it has clearly
    // left the one and not reached the other.
    EXPECT_GT(gliding.GetPitch(), 500);
    EXPECT_LT(gliding.GetPitch(), 880);
}

TEST(NoteName, TellsTheNearestNoteAndItsDistance)
{
    // The distance is 1200 * log2 of the ratio to the nearest note: 441.783 / 440 gives +7 and 439
    // / 440 gives -4. Zero and frequencies far below any note give an empty text.
    const struct
    {
        double frequency;
        const char* text;
    } cases[] = {
        {440, "A4 (0 cents)"},
        {261.6256, "C4 (0 cents)"},
        {27.5, "A0 (0 cents)"},
        {466.16, "A#4 (0 cents)"},
        {441.783, "A4 (+7 cents)"},
        {439, "A4 (-4 cents)"},
        {0, ""},
        {1e-30, ""},
    };
    for (const auto& each : cases)
        EXPECT_EQ(ZyFormatNoteName(each.frequency).ToUTF8(), each.text) << each.frequency;
    EXPECT_EQ(ZyGetNoteName(523.25), ZyString("C5"));
}
