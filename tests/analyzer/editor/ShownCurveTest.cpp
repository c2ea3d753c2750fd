#include "analyzer/editor/ZyCurveColumns.h"
#include "analyzer/editor/ZyShownCurve.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using namespace std::chrono_literals;

namespace
{
const ZyShownCurve::Time start{};

ZyCurve MakeLevel(float level)
{
    ZyCurve curve;
    curve.fill(level);
    return curve;
}

ZyCurve Show(const ZyCurve& curve, const ZyCurveSettings& settings, ZySmoothingKernel* smoothing = nullptr)
{
    ZyShownCurve shown;
    shown.Update(curve, settings, smoothing, start);
    return shown.GetMagnitudes();
}
} // namespace

TEST(ShownCurve, SlopeAndGainAreInDecibels)
{
    const ZyCurve tilted = Show(MakeLevel(0.1f), {.slope = 3});
    EXPECT_FLOAT_EQ(tilted.front(), 0.1f);
    EXPECT_NEAR(20 * std::log10(tilted.back() / 0.1f), 29.9, 0.05);
    EXPECT_NEAR(Show(MakeLevel(0.1f), {.gain = 6})[500], 0.1995, 1e-4);
}

TEST(ShownCurve, BandsAreAsHighAsTheirHighestPoint)
{
    ZyCurve curve = MakeLevel(0.1f);
    curve[150] = 0.7f;
    const ZyCurve octaves = Show(curve, {.bands = ZyCurveSettings::Bands::Octaves});
    EXPECT_EQ(std::count(octaves.begin(), octaves.end(), 0.7f), 102);
    EXPECT_EQ(octaves[102], 0.7f);
    const ZyCurve thirds = Show(curve, {.bands = ZyCurveSettings::Bands::ThirdOctaves});
    EXPECT_EQ(std::count(thirds.begin(), thirds.end(), 0.7f), 34);
}

TEST(ShownCurve, SmoothnessIsAShareOfTheWidth)
{
    EXPECT_EQ(ZyShownCurve::GetSmoothingRadius(0.04), 41);
    EXPECT_EQ(ZyShownCurve::GetSmoothingRadius(0.002), 1);
    EXPECT_EQ(ZyShownCurve::GetSmoothingRadius(1.5), 1024);

    ZySmoothingKernel kernel;
    kernel.SetRadius(ZyShownCurve::GetSmoothingRadius(0.04));
    ZyCurve curve{};
    curve[500] = 1;
    const ZyCurve smooth = Show(curve, {}, &kernel);
    EXPECT_NEAR(smooth[500], kernel.GetTaps()[41], 1e-6);
    EXPECT_NEAR(smooth[520], kernel.GetTaps()[21], 1e-6);
}

TEST(ShownCurve, PeaksFallWithTimeAndNotWithTheNumberOfUpdates)
{
    for (const int updatesPerSecond : {20, 25, 400})
    {
        ZyShownCurve shown;
        const ZyCurveSettings settings{.decay = 0.25}; // half in 50 ms
        shown.Update(MakeLevel(1), settings, nullptr, start);
        for (int i = 1; i <= updatesPerSecond / 5; ++i)
            shown.Update(MakeLevel(0.01f), settings, nullptr, start + i * 1'000'000us / updatesPerSecond);
        EXPECT_NEAR(shown.GetMagnitudes()[0], 1.0 / 16, 1e-4) << updatesPerSecond;
    }

    ZyShownCurve shown;
    shown.Update(MakeLevel(1), {.decay = 1}, nullptr, start);
    shown.Update(MakeLevel(0), {.decay = 1}, nullptr, start + 1h);
    EXPECT_EQ(shown.GetMagnitudes()[0], 1);
    shown.Update(MakeLevel(0.5f), {.decay = 0}, nullptr, start + 1h);
    EXPECT_EQ(shown.GetMagnitudes()[0], 0.5f);
}

TEST(ShownCurve, HeightsReachFromTheFloorToFullScale)
{
    ZyCurve curve = MakeLevel(0.1f);
    curve[7] = 0.5f;
    curve[9] = 0;
    const ZyCurve plain = ZyGetHeights(curve, {.floor = -80});
    EXPECT_NEAR(plain[0], 0.75, 1e-5);
    EXPECT_NEAR(plain[9], 1 - 200.0 / 80, 1e-5);
    const ZyCurve normalized = ZyGetHeights(curve, {.normalize = true, .floor = -80});
    EXPECT_NEAR(normalized[7], 1, 1e-6);
}

TEST(ShownCurve, LogarithmsGiveTheHeightsThatMagnitudesGive)
{
    const ZyCurveSettings settings{.slope = 3, .gain = -7, .bands = ZyCurveSettings::Bands::ThirdOctaves, .floor = -70};
    ZyCurve magnitudes = MakeLevel(0.001f), heights;
    magnitudes[500] = 0.2f;
    std::ranges::transform(magnitudes, heights.begin(), [](float magnitude) { return std::log(magnitude); });
    ZyTurnIntoHeights(heights, settings);
    ZyShownCurve shown;
    shown.Update(magnitudes, settings, nullptr, start);
    const ZyCurve expected = ZyGetHeights(shown.GetMagnitudes(), settings);
    for (std::size_t i = 0; i < heights.size(); ++i)
        ASSERT_NEAR(heights[i], expected[i], 1e-4) << i;
}

TEST(CurveColumns, InterpolateBetweenPointsOrKeepTheHighestOfTheirs)
{
    ZyCurve heights = MakeLevel(0.25f);
    heights[7] = 0.75f;
    heights[1023] = 3;
    const auto read = [&](int count, double firstPlace) {
        std::vector<float> columns;
        ZyCurveColumns(count, firstPlace, 1).Read(heights, columns);
        return columns;
    };
    constexpr double between = 6.5 / 1023;
    EXPECT_NEAR(read(2000, between).front(), 0.5, 1e-5);
    EXPECT_EQ(read(500, between).front(), 0.75f);
    EXPECT_EQ(read(70, 0).front(), 0.75f);
    EXPECT_EQ(read(70, 0)[2], 0.25f);
    EXPECT_EQ(read(70, 0).back(), 1);
}
