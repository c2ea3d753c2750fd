/*
 * Checks how three processors gather spectra block by block: a mean of the latest blocks, a mean
 * of everything so far and a maximum that may fall. Process feeds blocks of one constant value, so
 * a whole spectrum comes back as one number. The processors keep their state between calls, so
 * each expectation builds on all blocks fed since the start or the last Reset.
 */
#include "analyzer/ZyBlockProcessor.h"

#include <gtest/gtest.h>

namespace
{
/// Feeds blocks that hold one value each and returns what the processor makes of them. The lowest are silent.
float Process(ZyBlockProcessor& processor, std::initializer_list<float> values)
{
    std::array<float, ZySpectrum::binCount> bins;
    for (const float value : values)
    {
        bins.fill(value);
        processor.ProcessBlock(bins, value < -20);
    }
    processor.GetResult(bins);
    EXPECT_EQ(bins.front(), bins.back());
    return bins.front();
}
} // namespace

TEST(BlockProcessor, EachKindAccumulatesInItsWay)
{
    ZyBlockProcessorAverage average(3);
    EXPECT_FLOAT_EQ(Process(average, {}), ZySpectrum::silence);
    EXPECT_NEAR(Process(average, {-9}), -9, 1e-4);
    EXPECT_NEAR(Process(average, {-4, -2, -3}), -3, 1e-4);
    average.Reset();
    EXPECT_FLOAT_EQ(Process(average, {}), ZySpectrum::silence);

    ZyBlockProcessorAverageInfinite total;
    EXPECT_FLOAT_EQ(Process(total, {}), ZySpectrum::silence);
    EXPECT_FLOAT_EQ(Process(total, {-1, -2, -3, -4, -5}), -3);

    ZyBlockProcessorMaximum falling(1.0f / 40);
    EXPECT_FLOAT_EQ(Process(falling, {-1}), -1);
    for (int i = 0; i < 40; ++i)
        Process(falling, {-20});
    // Each block lowers the maximum by 1/40, so 40 quiet ones take it from -1 to -2.
    EXPECT_NEAR(Process(falling, {}), -2, 1e-4);

    ZyBlockProcessorMaximum held(0);
    EXPECT_EQ(Process(held, {-1, -20, -20}), -1);
    held.Reset();
    EXPECT_EQ(Process(held, {-20}), -20);
}

TEST(BlockProcessor, MeansLeaveSilentBlocksOutWhileAnotherIsInThem)
{
    ZyBlockProcessorAverage average(3);
    ZyBlockProcessorAverageInfinite total;
    for (ZyBlockProcessor* const mean : std::initializer_list<ZyBlockProcessor*>{&average, &total})
    {
        EXPECT_NEAR(Process(*mean, {-21, -23}), -22, 1e-4);
        EXPECT_NEAR(Process(*mean, {-4, -23, -22}), -4, 1e-4);
    }
    // The -4 has now left the last three blocks. Those are -23, -22 and -21, all silent, so they
    // count again. The endless mean still holds -4 and gets (-4 - 8) / 2 = -6.
    EXPECT_NEAR(Process(average, {-21}), -22, 1e-4);
    EXPECT_NEAR(Process(total, {-8}), -6, 1e-4);
}

TEST(BlockProcessor, AverageIsExactHoweverLongItRuns)
{
    ZyBlockProcessorAverage average(200);
    for (int i = 0; i < 20'000; ++i)
        Process(average, {static_cast<float>(i % 97) - 60});
    // These 200 blocks push out all earlier ones, so a rounding error kept from the 20'000 before
    // would show.
    for (int i = 0; i < 200; ++i)
        Process(average, {-7.5f});
    EXPECT_FLOAT_EQ(Process(average, {}), -7.5f);
}
