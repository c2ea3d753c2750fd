#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyScanner.h"

#include <gtest/gtest.h>

#include <clocale>
#include <cmath>
#include <cstdio>
#include <limits>

TEST(Formatter, PlaceholdersTakeTheirArgumentsInAnyOrder)
{
    const struct
    {
        ZyString pattern, text;
    } cases[] = {
        {"{0} and {1}", "A and B"}, {"{1}{0}", "BA"}, {"{0}{1}", "AB"}, {"{0}, {0}, {1}", "A, A, B"},
        {"{{0}}", "{0}"},           {"a}b", "ab"},    {"end}", "end"},  {"{}", "A"},
        {"{2}-{99}-{-3}", "--"},    {"", ""},         {"€ {0}", "€ A"},
    };
    for (const auto& [pattern, text] : cases)
        EXPECT_EQ(ZyFormat(pattern, "A", ZyString("B")), text) << pattern.ToUTF8();
    for (const char* pattern : {"abc{0", "{0;.2", "{"})
        EXPECT_THROW(ZyFormat(pattern, "A"), ZyException) << pattern;
}

TEST(Formatter, OptionsShapeNumbers)
{
    EXPECT_EQ(ZyFormat("{0:04}", 7), "0007");
    EXPECT_EQ(ZyFormat("{0:04}", -7), "-0007");
    EXPECT_EQ(ZyFormat("{0:04}", 12345), "12345");
    EXPECT_EQ(ZyFormat("{0 5}", 42u), "   42");
    EXPECT_EQ(ZyFormat("{0 99}", 42).GetLength(), 99u);
    EXPECT_EQ(ZyFormat("{0x;02} {1x;02} {2x;02}", 10, 4096, -255), "0A 1000 -FF");
    EXPECT_EQ(ZyFormat("{0+} {1+} {2+}", 5, 0, -5), "+5 0 -5");
    EXPECT_EQ(ZyFormat("{+0.2}", 1.5), "+1.50");
    EXPECT_EQ(ZyFormat("{+0.2}", 0.0), "0.00");
    EXPECT_EQ(ZyFormat("{0;+.2} {1;+.2} {2;.0}", -0.004, 1e-15, -0.0), "0.00 0.00 0");
    EXPECT_EQ(ZyFormat("{0;+.2} {1;+.2}", -0.006, 0.006), "-0.01 +0.01");
    EXPECT_EQ(ZyFormat("{0;+.02}", -1.5f), "-1.50");
    EXPECT_EQ(ZyFormat("{0}", 3.5), "3.5000");
    EXPECT_EQ(ZyFormat("{0.12}", 1.0 / 3), "0.333333333333");
    EXPECT_EQ(ZyFormat("{0}", std::numeric_limits<std::int64_t>::min()), "-9223372036854775808");
    EXPECT_EQ(ZyFormat("{0}", std::numeric_limits<std::uint64_t>::max()), "18446744073709551615");
}

TEST(NumberText, DoublesRoundAndSwitchToSignificantDigitsAsPrintedByC)
{
    std::setlocale(LC_ALL, "C");
    for (const double value : {0.0, -0.0, 0.5, 1.005, 2.5, 1e-7, 123456.789, 1e15, 1e300, -1.0 / 3})
        for (const int decimals : {0, 1, 3, 9, 10, 12, 17})
        {
            char expected[512];
            std::snprintf(expected, sizeof expected, decimals < 10 ? "%.*f" : "%.*g", decimals, value);
            EXPECT_EQ(ZyString::FromDouble(value, decimals).ToUTF8(), expected);
        }
}

TEST(NumberText, IsReadUpToTheFirstOtherCharacter)
{
    const struct
    {
        ZyString text;
        int radix;
        std::int64_t value;
        std::size_t length;
    } integers[] = {{"-12", 10, -12, 3}, {"12abc", 10, 12, 2}, {"7f", 8, 7, 1},  {"7fG", 16, 127, 2}, {"-", 10, 0, 1},
                    {"", 10, 0, 0},      {" 1", 10, 0, 0},     {"１", 10, 0, 0}, {"@`", 16, 0, 0}};
    for (const auto& [text, radix, value, length] : integers)
    {
        std::size_t taken = 99;
        EXPECT_EQ(text.ParseInteger(radix, &taken), value) << text.ToUTF8();
        EXPECT_EQ(taken, length) << text.ToUTF8();
    }
    const struct
    {
        ZyString text;
        double value;
    } doubles[] = {
        {"440Hz", 440},  {" \t+1.50 dB", 1.5},
        {"-.5e1", -5},   {"1,5", 1},
        {"abc", 0},      {"", 0},
        {"+", 0},        {"nan", 0},
        {"-inf", 0},     {"+-1", 0},
        {"1ı", 1},       {"-1e999", -HUGE_VAL},
        {"1e-999", 0.0}, {ZyString::FromDouble(1e300, 9), 1e300},
    };
    for (const auto& [text, value] : doubles)
        EXPECT_EQ(text.ToDouble(), value) << text.ToUTF8();
}

TEST(NumberText, IsTheSameInALocaleWithADecimalComma)
{
    ASSERT_NE(std::setlocale(LC_ALL, "de_DE.UTF-8"), nullptr) << "install locales-all";
    EXPECT_EQ(ZyFormat("{0.2} {1.12} {2}", 1234.5, 1234.5, 1234567), "1234.50 1234.5 1234567");
    EXPECT_EQ(ZyString("1234.5").ToDouble(), 1234.5);
    EXPECT_EQ(ZyString("1e-320").ToDouble(), 1e-320);
    std::setlocale(LC_ALL, "C");
}

TEST(Scanner, CapturesWhatStandsInThePlaceholders)
{
    const struct
    {
        ZyString pattern, text;
        std::size_t count;
        double first, second;
    } cases[] = {
        {"{0} Hz", "440 Hz", 1, 440, -1}, {"{0} Hz", "440Hz", 1, 440, -1}, {"{0},{1}", "3,4", 2, 3, 4},
        {"{1};{0}", "3;4", 2, 4, 3},      {"a{0}", "b5", 0, -1, -1},       {"{0}  -  {1}", "1 -\t2", 2, 1, 2},
        {"{{{0}}}", "{7}", 1, 7, -1},     {"{0}", "", 0, -1, -1},          {"{0}%", "-2.5%", 1, -2.5, -1},
    };
    for (const auto& [pattern, text, count, first, second] : cases)
    {
        double a = -1;
        double b = -1;
        ZyScanner scanner(pattern, text);
        scanner.ReadDouble(a).ReadDouble(b);
        EXPECT_EQ(scanner.GetCount(), count) << pattern.ToUTF8();
        EXPECT_EQ(a, first) << pattern.ToUTF8();
        EXPECT_EQ(b, second) << pattern.ToUTF8();
    }
    EXPECT_THROW(ZyScanner("{0", "1"), ZyException);
}

TEST(Scanner, CaptureWithoutDigitsEndsTheNarrowReads)
{
    std::int32_t integer = 5;
    std::uint8_t byte = 5;
    ZyScanner scanner("{0x} {1} {2}", "1F 300 x");
    scanner.ReadInt32(integer).ReadUInt8(byte);
    EXPECT_EQ(integer, 31);
    EXPECT_EQ(byte, 44);
    scanner.ReadInt32(integer);
    EXPECT_EQ(scanner.GetCount(), 2u);

    std::int64_t wide = 5;
    EXPECT_EQ(ZyScanner("{0}", "x").ReadInt64(wide).GetCount(), 1u);
    EXPECT_EQ(wide, 0);
}
