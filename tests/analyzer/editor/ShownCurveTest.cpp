/*
 * Checks the path from a curve of magnitudes to the columns of a graph. ZyShownCurve::Update
 * applies slope, gain, bands, smoothing and falling peaks, ZyGetHeights puts the result on a
 * decibel scale, and ZyCurveColumns reads the heights for a given width and zoom. Time is an
 * argument of Update, so decay is tested without waiting. Successive updates of one ZyShownCurve
 * share its peaks, which is why Show starts with a new one.
 */
#include "analyzer/ZyMeasuredTrack.h"
#include "analyzer/editor/ZyCurveColumns.h"
#include "analyzer/editor/ZyShownCurve.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>

using namespace std::chrono_literals;

namespace
{
constexpr double pi = std::numbers::pi;
const ZyShownCurve::Time start{};
// No test gives it a radius, so it keeps its default, which leaves points as they are: the bands
// test finds exactly 0.7 again. It can't be const, as Show takes a non-const reference.
ZySmoothingKernel unsmoothed;

ZyCurve MakeLevel(float level)
{
    ZyCurve curve;
    curve.fill(level);
    return curve;
}

ZyCurve Show(const ZyCurve& curve, const ZyCurveSettings& settings, ZySmoothingKernel& smoothing = unsmoothed)
{
    ZyShownCurve shown;
    shown.Update(curve, false, settings, smoothing, start);
    return shown.GetMagnitudes();
}
} // namespace

TEST(ShownCurve, SlopeAndGainAreInDecibels)
{
    const ZyCurve tilted = Show(MakeLevel(0.1f), {.slope = 3});
    EXPECT_FLOAT_EQ(tilted.front(), 0.1f);
    // The slope counts per octave from the first point. From 20 Hz to 20 kHz there are log2(1000)
    // = 9.97 octaves, and 3 dB for each lift the last point by 29.9 dB.
    EXPECT_NEAR(20 * std::log10(tilted.back() / 0.1f), 29.9, 0.05);
    EXPECT_NEAR(Show(MakeLevel(0.1f), {.gain = 6})[500], 0.1995, 1e-4);
}

TEST(ShownCurve, BandsAreAsHighAsTheirHighestPoint)
{
    ZyCurve curve = MakeLevel(0.1f);
    curve[150] = 0.7f;
    const ZyCurve octaves = Show(curve, {.bands = ZyCurveBands::Octaves});
    // An octave is about 1024 / 9.97 = 102.7 points wide, so this band holds 102 whole points, and
    // a third of an octave about 34. The maximum is passed on unchanged, which allows an exact
    // comparison.
    EXPECT_EQ(std::count(octaves.begin(), octaves.end(), 0.7f), 102);
    EXPECT_EQ(octaves[102], 0.7f);
    const ZyCurve thirds = Show(curve, {.bands = ZyCurveBands::ThirdOctaves});
    EXPECT_EQ(std::count(thirds.begin(), thirds.end(), 0.7f), 34);
}

TEST(ShownCurve, SmoothnessIsAShareOfTheWidth)
{
    // 0.04 * 1024 = 40.96 rounds to 41, while shares above 1 stop at 1024.
    EXPECT_EQ(ZyShownCurve::GetSmoothingRadius(0.04), 41);
    EXPECT_EQ(ZyShownCurve::GetSmoothingRadius(0.002), 1);
    EXPECT_EQ(ZyShownCurve::GetSmoothingRadius(1.5), 1024);

    ZySmoothingKernel kernel;
    kernel.SetRadius(ZyShownCurve::GetSmoothingRadius(0.04));
    ZyCurve curve{};
    curve[500] = 1;
    const ZyCurve smooth = Show(curve, {}, kernel);
    // A single 1 among zeros turns into the kernel itself. With radius 41 the middle tap has index
    // 41, and point 520, 20 away from the 1, gets tap 41 - 20 = 21.
    EXPECT_NEAR(smooth[500], kernel.GetTaps()[41], 1e-6);
    EXPECT_NEAR(smooth[520], kernel.GetTaps()[21], 1e-6);
}

TEST(ShownCurve, PeaksFallWithTimeAndNotWithTheNumberOfUpdates)
{
    for (const int updatesPerSecond : {20, 25, 400})
    {
        ZyShownCurve shown;
        const ZyCurveSettings settings{.decay = 0.25}; // half in 50 ms
        shown.Update(MakeLevel(1), false, settings, unsmoothed, start);
        // The rates are multiples of 5, so the last update falls on exactly 200 ms. That is four
        // halvings, 1/16, still above the new level of 0.01, which therefore can't hide a wrong
        // decay.
        for (int i = 1; i <= updatesPerSecond / 5; ++i)
            shown.Update(MakeLevel(0.01f), false, settings, unsmoothed, start + i * 1'000'000us / updatesPerSecond);
        EXPECT_NEAR(shown.GetMagnitudes()[0], 1.0 / 16, 1e-4) << updatesPerSecond;
    }

    ZyShownCurve shown;
    shown.Update(MakeLevel(1), false, {.decay = 1}, unsmoothed, start);
    shown.Update(MakeLevel(0), false, {.decay = 1}, unsmoothed, start + 1h);
    EXPECT_EQ(shown.GetMagnitudes()[0], 1);
    // No time has passed since the last update, and a factor computed as pow(0, 0) would be 1 and
    // hold the old peak. Decay 0 has to show the new curve even then.
    shown.Update(MakeLevel(0.5f), false, {.decay = 0}, unsmoothed, start + 1h);
    EXPECT_EQ(shown.GetMagnitudes()[0], 0.5f);
}

TEST(ShownCurve, HeightsReachFromTheFloorToFullScale)
{
    ZyCurve curve = MakeLevel(0.1f);
    curve[7] = 0.5f;
    curve[9] = 0;
    const ZyCurve plain = ZyGetHeights(curve, {.floor = -80});
    // 0.1 is -20 dB, and 1 - 20 / 80 = 0.75. Zero has no logarithm and counts as -200 dB, so
    // heights may lie below 0 here.
    EXPECT_NEAR(plain[0], 0.75, 1e-5);
    EXPECT_NEAR(plain[9], 1 - 200.0 / 80, 1e-5);
    const ZyCurve normalized = ZyGetHeights(curve, {.normalize = true, .floor = -80});
    EXPECT_NEAR(normalized[7], 1, 1e-6);
}

TEST(ShownCurve, OnlyWhatSoundsIsNormalized)
{
    const ZyCurveSettings settings{
        .slope = 6, .gain = 48, .decay = 0.25, .normalize = true, .floor = -60}; // -120 dB a second
    ZyShownCurve shown;
    const auto getHighest = [&](float level, bool isSilent, std::chrono::milliseconds time) {
        shown.Update(MakeLevel(level), isSilent, settings, unsmoothed, start + time);
        return std::ranges::max(ZyGetHeights(shown.GetMagnitudes(), settings, shown.IsSilent()));
    };
    constexpr float dither = 1e-5f;
    // Half the height is -30 dB. The slope lifts the last point from -100 to about -40 dB, a
    // height of 0.33. With the gain of 48 dB it would be 1.13, so the limit also shows that the
    // gain stays out.
    EXPECT_LT(getHighest(dither, true, 0ms), 0.5);
    EXPECT_NEAR(getHighest(dither, false, 100ms), 1, 1e-5) << "a mean may be low though its blocks sound";
    EXPECT_NEAR(getHighest(0.1f, false, 200ms), 1, 1e-5);
    // The peak of 200 ms stands 80 dB above the dither and needs about 665 ms to fall that far. At
    // 600 ms it is still higher, at 900 ms it has gone and silence counts again.
    EXPECT_NEAR(getHighest(dither, true, 600ms), 1, 1e-5) << "the peak is still falling";
    EXPECT_LT(getHighest(dither, true, 900ms), 0.5);
}

TEST(ShownCurve, RumbleInAPauseIsNoPeakThatFalls)
{
    ZyCurve rumble = MakeLevel(1e-6f);
    rumble.front() = 0.01f; // The window spreads it to where the picture begins.
    ZyShownCurve shown;
    const ZyCurveSettings settings{.decay = 0.25, .normalize = true};
    for (int i = 0; i < 10; ++i)
        shown.Update(rumble, true, settings, unsmoothed, start + i * 50ms);
    // The same curve comes each time, so the held value never exceeds the present one. Being equal
    // must not count as a peak that is still falling, or the pause would be normalized.
    EXPECT_TRUE(shown.IsSilent());
}

TEST(ShownCurve, LogarithmsGiveTheHeightsThatMagnitudesGive)
{
    const ZyCurveSettings settings{.slope = 3, .gain = -7, .bands = ZyCurveBands::ThirdOctaves, .floor = -70};
    ZyCurve magnitudes = MakeLevel(0.001f), heights;
    magnitudes[500] = 0.2f;
    std::ranges::transform(magnitudes, heights.begin(), [](float magnitude) { return std::log(magnitude); });
    // Works in place on natural logarithms. Slope, gain, bands and floor are all set, so a step
    // that differs between the two ways shows up.
    ZyTurnIntoHeights(heights, settings);
    ZyShownCurve shown;
    shown.Update(magnitudes, false, settings, unsmoothed, start);
    const ZyCurve expected = ZyGetHeights(shown.GetMagnitudes(), settings);
    for (std::size_t i = 0; i < heights.size(); ++i)
        ASSERT_NEAR(heights[i], expected[i], 1e-4) << i;
}

TEST(CurveColumns, TonesKeepTheirLevelAndFrequencyAtEveryWidthAndZoom)
{
    constexpr double sampleRate = 44'100;
    for (double frequency = 1'810; frequency < 19'000; frequency *= 1.183)
    {
        ZyMeasuredTrack track;
        track.Initialize(sampleRate, 1);
        std::vector<float> signal(ZySpectrum::blockSize + ZySpectrum::step);
        for (std::size_t i = 0; i < signal.size(); ++i)
            signal[i] = static_cast<float>(std::sin(2 * pi * frequency * static_cast<double>(i) / sampleRate));
        const float* const channels[] = {signal.data()};
        track.Process(channels, signal.size());
        const ZyCurve heights = ZyGetHeights(track.GetSpectrum().GetCurve(0), {.floor = -100});

        // What the nearest bin has of it, by the transform of the window.
        const double bin = frequency * ZySpectrum::blockSize / sampleRate, distance = pi * (bin - std::round(bin));
        // This is the transform of a Hann window: 0.5 for a tone on a bin, 0.424 for one halfway
        // between two. A tone exactly on a bin would give 0 / 0 here, so the frequencies must
        // avoid that.
        const double magnitude = std::sin(distance) / distance / (1 - std::pow(distance / pi, 2)) / 2;

        const double place = std::log10(frequency / 20) / 3;
        for (const double span : {1.0, 0.3, 0.01})
            for (const int width : {300, 617, 1023, 1024, 1025, 1100, 1706, 4000})
            {
                // Keeps the tone in view at each zoom, at the same fraction of the width: place -
                // first = span * place, and the end, first + span, stays at or below 1.
                const double first = (1 - span) * place;
                std::vector<float> columns;
                ZyCurveColumns(width, first, first + span).Read(heights, columns);
                const auto highest = std::ranges::max_element(columns);
                EXPECT_NEAR(100 * (*highest - 1), 20 * std::log10(magnitude), 0.05) << frequency << ' ' << width;
                const double column = span / (width - 1),
                             found = first + column * static_cast<double>(highest - columns.begin());
                EXPECT_NEAR(found, place, column / 2 + 0.8 / 1024)
                    << frequency << ' ' << width; // The point's and bin's.
            }
    }
}

TEST(CurveColumns, SmoothSlopesGetNoSteps)
{
    ZyCurve heights;
    for (std::size_t i = 0; i < heights.size(); ++i)
        heights[i] = static_cast<float>(0.5 + 0.4 * std::sin(static_cast<double>(i) / 100));
    for (const double last : {1.0, 0.4})
        for (const int width : {300, 700, 1000, 1025, 1500, 4000})
        {
            std::vector<float> columns;
            ZyCurveColumns(width, 0, last).Read(heights, columns);
            // The sine rises by at most 0.4 / 100 = 0.004 a point, and a column covers 1024 * last
            // / width points. At width 300 that is 3.4; taking whole points would alternate
            // between 3 and 4 and break the limit of an eighth.
            const double steepest = 0.004 * 1024 * last / width;
            for (std::size_t i = 10; i + 10 < columns.size(); ++i)
                ASSERT_NEAR(columns[i] - columns[i - 1], columns[i - 1] - columns[i - 2], steepest / 8)
                    << width << ' ' << i;
        }
}

TEST(CurveColumns, EndWithTheCurveAndTheGraph)
{
    ZyCurve heights = MakeLevel(0.25f);
    heights.front() = -1;
    heights.back() = 3;
    std::vector<float> columns;
    ZyCurveColumns(5000, 0, 1).Read(heights, columns);
    EXPECT_EQ(columns.size(), 5000u);
    // Heights outside 0 to 1 are cut off when they are read into columns, and the outermost
    // columns show the outermost points even where columns outnumber points.
    EXPECT_EQ(columns.front(), 0);
    EXPECT_EQ(columns.back(), 1);
}
