/*
 * Checks the vector helpers, ramps and decibel scales with small inputs whose results can be
 * worked out by hand. Besides plain values it covers empty input, lengths that are no multiple of
 * four, limits in the wrong order and values that are not numbers.
 */
#include "dsp/ZyMath.h"
#include "dsp/ZyRamp.h"
#include "dsp/ZyVector.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>
#include <vector>

using testing::ElementsAre;
using testing::FloatEq;
using testing::Pointwise;
using Values = std::vector<float>;

TEST(Vector, SumsInFourLanesAndFindsPeaksOfAnyLength)
{
    EXPECT_EQ(ZyVectorSum({}), 0);
    // Added one by one, the first 1 would be lost beside 1e8 and the sum would be 1. In lanes the
    // large values meet each other first, which leaves 1 + 1 = 2.
    EXPECT_EQ(ZyVectorSum(Values{1e8f, 1, -1e8f, 1}), 2);
    EXPECT_EQ(ZyVectorSum(Values{1, 2, 3, 4, 5, 6, 7}), 28);
    EXPECT_EQ(ZyVectorMaxAbs({}), 0);
    EXPECT_EQ(ZyVectorMaxAbs(Values{2, -7, 1, 3, 4}), 7);
}

TEST(Vector, AddsAScaledSignalToWhatIsThere)
{
    Values sum{1, 2, 3};
    ZyVectorAddScaled(sum, Values{2, -4, 0}, 0.5f);
    EXPECT_THAT(sum, ElementsAre(2, 0, 3));
}

TEST(Vector, ClampReplacesWhatIsNoNumber)
{
    Values values{-0.5f, 0.5f, 1.5f, std::numeric_limits<float>::quiet_NaN()};
    ZyVectorClamp(values, 0, 1);
    EXPECT_THAT(values, ElementsAre(0, 0.5f, 1, 0));
    // With the limits in the wrong order the upper one wins, so everything becomes 0.
    ZyVectorClamp(values, 1, 0);
    EXPECT_THAT(values, ElementsAre(0, 0, 0, 0));
}

TEST(Vector, ResamplingKeepsTheEndsAndTheLineBetween)
{
    const struct
    {
        // From three values to five the step is 2 / 4 = 0.5. A single source value is repeated,
        // and a single result is the first value.
        Values source, expected;
    } cases[] = {
        {{0, 2, 4}, {0, 1, 2, 3, 4}},
        {{0, 1, 2, 3, 4}, {0, 2, 4}},
        {{3}, {3, 3, 3, 3}},
        {{5, 6, 9}, {5, 6, 9}},
        {{5, 6, 9}, {5}},
    };
    for (const auto& each : cases)
    {
        Values result(each.expected.size());
        ZyResampleLinear(each.source, result);
        EXPECT_THAT(result, Pointwise(FloatEq(), each.expected));
    }
}

TEST(Vector, RampsFollowTheirCurve)
{
    Values cubic(4);
    // The highest power comes first: x³ - 2x + 3 at -1, 0, 1 and 2 gives 4, 3, 2 and 7.
    ZyPolynomialRamp(std::array{1.0, 0.0, -2.0, 3.0}, -1.0, 1.0, std::span(cubic));
    EXPECT_THAT(cubic, ElementsAre(4, 3, 2, 7));

    std::vector<double> bezier(3);
    ZyBezierRamp({0, 1, 0}, {0, 0, 1, 2}, -1, 5, std::span(bezier)); // 2 · √x, and 0 where that has no value
    EXPECT_THAT(bezier, ElementsAre(0, 4, 6));
}

TEST(Vector, DecibelScalesReachFromTheirFloorToFullScale)
{
    EXPECT_EQ(ZyMath::Abs(-0.5), 0.5);
    EXPECT_DOUBLE_EQ(ZyMath::DecibelScale90(1), 1);
    // The sign is ignored: 0.1 is 20 dB below full scale. 3e-5 is at about -90.5 dB, under the
    // floor, and gives exactly 0.
    EXPECT_DOUBLE_EQ(ZyMath::DecibelScale90(-0.1), 1 - 20.0 / 90);
    EXPECT_EQ(ZyMath::DecibelScale90(3e-5), 0);
    EXPECT_EQ(ZyMath::DecibelScale90(0), 0);
    EXPECT_DOUBLE_EQ(ZyMath::DecibelScale120(1e-3), 0.5);
}
