#include "analyzer/ZyShownCurve.h"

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
    ZyShownCurve shown;
    shown.Update(curve, {}, nullptr, start);
    const ZyCurve plain = shown.GetHeights({.floor = -80});
    EXPECT_NEAR(plain[0], 0.75, 1e-5);
    EXPECT_NEAR(plain[9], 1 - 200.0 / 80, 1e-5);
    const ZyCurve normalized = shown.GetHeights({.normalize = true, .floor = -80});
    EXPECT_NEAR(normalized[7], 1, 1e-6);

    constexpr double between = 6.5 / 1023;
    EXPECT_NEAR(ZyGetHeight(plain, between, 0.5), (plain[6] + plain[7]) / 2, 1e-5);
    EXPECT_EQ(ZyGetHeight(plain, between, 2), plain[7]);
    EXPECT_EQ(ZyGetHeight(plain, 0, 14), plain[7]);
    EXPECT_EQ(ZyGetHeight(plain, 1, 14), plain[1023]);
}
