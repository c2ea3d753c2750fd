#include "core/ZyColor.h"
#include "core/ZyVector2D.h"
#include "core/text/ZyString.h"

#include <gtest/gtest.h>

TEST(Color, IsWrittenAndReadAsHexadecimalDigits)
{
    EXPECT_EQ((ZyColor{0x56, 0x34, 0x12, 0xFF}).ToHexString(), "123456FF");
    EXPECT_EQ(ZyColor::ParseHex("ff8000"), ZyColor::FromRGB(0xFF8000));
    EXPECT_EQ(ZyColor::ParseHex("FF800080"), ZyColor::FromRGB(0xFF8000, 0x80));
    EXPECT_EQ(ZyColor::ParseHex(""), ZyColor::FromRGB(0));
}

TEST(Point, IsReadWithCommaOrSemicolon)
{
    EXPECT_EQ(ZyFormatPoint({800, -450}), "800,-450");
    EXPECT_EQ(ZyParsePoint("800,-450"), (ZyPoint{800, -450}));
    EXPECT_EQ(ZyParsePoint("800;450"), (ZyPoint{800, 450}));
    EXPECT_EQ(ZyParsePoint("640"), (ZyPoint{640, 0}));
    EXPECT_EQ(ZyParsePointF("1.5;2"), (ZyPointF{1.5, 2}));
    EXPECT_EQ(ZyParsePointF("1,5;2"), (ZyPointF{1, 5}));
}

TEST(FailedTests, NameValuesNotBytes)
{
    EXPECT_EQ(testing::PrintToString(ZyPoint{3, -4}), "3, -4");
    EXPECT_EQ(testing::PrintToString(ZyPointF{0.5, 2}), "0.5, 2");
    EXPECT_EQ(testing::PrintToString(ZyRect{1, 2, 3, 4}), "1, 2 to 3, 4");
    EXPECT_EQ(testing::PrintToString(std::vector{ZyHostSize{800, 450}}), "{ 800 x 450 }");
}
