#include "core/ZyDateTime.h"
#include "core/ZyException.h"

#include <gtest/gtest.h>

#include <ctime>

TEST(DateTime, CountsDaysAndSeconds)
{
    const struct
    {
        std::int16_t year;
        std::uint8_t month, day;
        int number;
    } cases[] = {
        {1, 1, 1, 0},          {1970, 1, 1, 719162}, {2000, 2, 29, 730178}, {2000, 3, 1, 730179},
        {1900, 2, 28, 693653}, {1900, 3, 1, 693654}, {1970, 0, 1, 719162},  {1970, 13, 1, 719496},
    };
    for (const auto& [year, month, day, number] : cases)
        EXPECT_EQ((ZyDateTime{.year = year, .month = month, .day = day}).GetDayNumber(), number) << year;
    EXPECT_EQ((ZyDateTime{.hour = 1, .minute = 2, .second = 3, .year = 1970}).ToSeconds(), 62135596800 + 3723);
}

TEST(DateTime, TextIsReadAsItWasWritten)
{
    const ZyDateTime time = ZyDateTime::Parse(" 2011-05-17 13:45:09.250000\n");
    EXPECT_EQ(time.microsecond, 250000u);
    EXPECT_EQ(time.ToString(), "2011-05-17 13:45:09");
    EXPECT_EQ(ZyDateTime::Parse("2011 x").ToString(), "2011-01-01 00:00:00");
    EXPECT_EQ(ZyDateTime().ToString(), "1980-01-01 00:00:00");
    EXPECT_THROW(ZyDateTime::Parse("2011-05-17"), ZyException);
}

TEST(DateTime, NowIsTheTimeOfTheSystem)
{
    const auto expected = std::time(nullptr);
    const auto difference = ZyDateTime::NowUTC().ToSeconds() - 62135596800 - expected;
    EXPECT_GE(difference, 0);
    EXPECT_LE(difference, 60);
    EXPECT_LE(std::abs(ZyDateTime::Now().ToSeconds() - ZyDateTime::NowUTC().ToSeconds()), 14 * 3600 + 60);
}
