
#include "core/text/ZyCharFilter.h"
#include "core/text/ZyUnitTexts.h"

#include <gtest/gtest.h>

namespace
{
using Format = ZyString (*)(double);
using Parse = std::optional<double> (*)(const ZyString&);
} // namespace

TEST(UnitTexts, AreShownAndReadBack)
{
    const struct
    {
        Format format;
        Parse parse;
        double value;
        const char* text;
        double readBack;
    } cases[] = {
        {ZyFormatFrequency, ZyParseFrequency, 0, "0 Hz", 0},
        {ZyFormatFrequency, ZyParseFrequency, 0.5, "0.5000 Hz", 0.5},
        {ZyFormatFrequency, ZyParseFrequency, 9.876, "9.88 Hz", 9.88},
        {ZyFormatFrequency, ZyParseFrequency, -27.46, "-27.5 Hz", -27.5},
        {ZyFormatFrequency, ZyParseFrequency, 440.5, "441 Hz", 441},
        {ZyFormatFrequency, ZyParseFrequency, 9999.6, "10000 Hz", 10000},
        {ZyFormatFrequency, ZyParseFrequency, 12345, "12.3 kHz", 12300},
        {ZyFormatLogFrequency, ZyParseLogFrequency, 2, "100 Hz", 2},
        {ZyFormatLevel, ZyParseLevel, 0, "silence", 0},
        {ZyFormatLevel, ZyParseLevel, 1, "0.00 dB", 1},
        {ZyFormatLevel, ZyParseLevel, 0.5, "-6.02 dB", 0.500035},
        {ZyFormatLevel, ZyParseLevel, 0.01, "-40.0 dB", 0.01},
        {ZyFormatPan, ZyParsePan, 0, "center", 0},
        {ZyFormatPan, ZyParsePan, -0.5, "50% left", -0.5},
        {ZyFormatPan, ZyParsePan, 0.339, "33% right", 0.33},
        {ZyFormatPan, ZyParsePan, 0.57f, "57% right", 0.57},
        {ZyFormatDegrees, ZyParseDegrees, 0, "0° (0%)", 0},
        {ZyFormatDegrees, ZyParseDegrees, 0.25, "90° (25.0%)", 0.25},
        {ZyFormatMIDINote, ZyParseMIDINote, 0, "C0", 0},
        {ZyFormatMIDINote, ZyParseMIDINote, 61, "C#5", 61},
        {ZyFormatMIDINote, ZyParseMIDINote, 127, "G10", 127},
        {ZyFormatTime, ZyParseTime, 0.0005, "0.50 ms", 0.0005},
        {ZyFormatPercent, ZyParsePercent, 0.505, "50.5%", 0.505},
        {ZyFormatShape, ZyParseShape, 5, "Sine", 5},
        {ZyFormatShape, ZyParseShape, 14.4, "60% Noise, 40% Mess", 14.4},
    };
    for (const auto& [format, parse, value, text, readBack] : cases)
    {
        EXPECT_EQ(format(value), text);
        ASSERT_TRUE(parse(text)) << text;
        EXPECT_NEAR(*parse(text), readBack, 1e-6) << text;
    }
}

TEST(UnitTexts, AreReadAsPeopleTypeThem)
{
    const struct
    {
        Parse parse;
        const char* text;
        std::optional<double> value;
    } cases[] = {
        {ZyParseNumber, " - .5 ", -0.5},
        {ZyParseNumber, "-,5", -0.5},
        {ZyParseNumber, ".5x", 0.5},
        {ZyParseNumber, "1/2", std::nullopt},
        {ZyParseTime, "1:30", std::nullopt},
        {ZyParseTime, "0.1 sec", 0.1},
        {ZyParseTime, "20 msecs", 0.02},
        {ZyParseTime, "2 seconds", 2},
        {ZyParseTime, "500 µs", 0.0005},
        {ZyParseFrequency, "5 k", 5000},
        {ZyParseFrequency, "12'500 Hz", std::nullopt},
        {ZyParsePercent, "50 percent", 0.5},
        {ZyParseNumber, "0", 0},
        {ZyParseNumber, "nan", std::nullopt},
        {ZyParseNumber, "1e400", std::nullopt},
        {ZyParseFrequency, "1e307 kHz", std::nullopt},
        {ZyParseNumber, "-", std::nullopt},
        {ZyParseNumber, "", std::nullopt},
        {ZyParseFrequency, "1.5K", 1500},
        {ZyParseFrequency, "Hz", std::nullopt},
        {ZyParseLogFrequency, "0", std::nullopt},
        {ZyParseLogFrequency, "-5", std::nullopt},
        {ZyParseLevel, "SILENCE", 0},
        {ZyParseLevel, "-20", 0.1},
        {ZyParseLevel, "loud", std::nullopt},
        {ZyParsePan, "-30", -0.3},
        {ZyParsePan, "left", std::nullopt},
        {ZyParsePan, "30 L", -0.3},
        {ZyParsePan, "30% r", 0.3},
        {ZyParseMIDINote, "c5", 60},
        {ZyParseMIDINote, "60", 60},
        {ZyParseMIDINote, "C", std::nullopt},
        {ZyParseMIDINote, "H2", std::nullopt},
        {ZyParseShape, "5.25", 5.25},
        {ZyParseShape, "75% sine", 5.25},
        {ZyParseShape, "75% Cosine, 25% Mess", std::nullopt},
    };
    for (const auto& [parse, text, value] : cases)
    {
        EXPECT_EQ(parse(text).has_value(), value.has_value()) << text;
        EXPECT_DOUBLE_EQ(parse(text).value_or(0), value.value_or(0)) << text;
    }
}

TEST(UnitTexts, TimeSpansNameTheirTwoLargestUnits)
{
    const struct
    {
        std::int64_t seconds;
        const char* text;
    } cases[] = {{59, "0 min, 59 sec"},       {3599, "59 min, 59 sec"},   {3600, "1 hours, 0 min"},
                 {86399, "23 hours, 59 min"}, {90061, "1 days, 1 hours"}, {-90, "-1 min, -30 sec"}};
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(ZyFormatTimeSpan(seconds), text);
}

TEST(UnitTexts, DecimalsFollowTheSizeOfTheValue)
{
    const struct
    {
        ZyString text, expected;
    } cases[] = {
        {ZyFormatTime(0), "0 ms"},         {ZyFormatTime(0.00005), "0.050 ms"}, {ZyFormatTime(0.0005), "0.50 ms"},
        {ZyFormatTime(0.005), "5.0 ms"},   {ZyFormatTime(0.0125), "13 ms"},     {ZyFormatTime(-0.25), "-250 ms"},
        {ZyFormatPercent(0.005), "0.50%"}, {ZyFormatPercent(0.01), "1.0%"},     {ZyFormatPercent(-0.5), "-50.0%"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(text, expected);
}

TEST(UnitTexts, ShapesMixTheirNeighbours)
{
    const struct
    {
        double position;
        const char* text;
    } cases[] = {
        {5.25, "75% Sine, 25% Harmonics"},
        {2, "Sine power 8"},
        {14.999, "Mess"},
        {20, "Mess"},
        {-3, "Exponencial"},
        {0.004, "Exponencial"},
        {0.995, "Triangle"},
        {0.994, "1% Exponencial, 99% Triangle"},
    };
    for (const auto& [position, text] : cases)
        EXPECT_EQ(ZyFormatShape(position), text);
}

TEST(CharFilter, AcceptsOnlyItsCharacters)
{
    const struct
    {
        ZyCharFilter filter;
        std::u16string_view accepted, refused;
        int groups;
    } cases[] = {
        {ZyCharFilter::AllFilter, u"a- \nŁ", u"", 23},
        {ZyCharFilter::LettersFilter, u"azAZ", u"0@[`{-Łš", 1},
        {ZyCharFilter::AlphaStrictFilter, u"azAZ09", u"/:- .Ł", 3},
        {ZyCharFilter::AlphaFilter, u"aZ09-. ", u",+\tŁ", 7},
        {ZyCharFilter::IntegerFilter, u"09-", u".+ a", 2},
        {ZyCharFilter::FloatFilter, u"09-.,", u"+ e", 6},
        {ZyCharFilter::IntegerHexaFilter, u"09afAF", u"gG-.@", 10},
    };
    for (const auto& [filter, accepted, refused, groups] : cases)
    {
        for (const char16_t character : accepted)
            EXPECT_TRUE(ZyAccepts(filter, character)) << groups << " " << static_cast<int>(character);
        for (const char16_t character : refused)
            EXPECT_FALSE(ZyAccepts(filter, character)) << groups << " " << static_cast<int>(character);
        EXPECT_EQ(ZyGetKeyGroups(filter), groups);
    }
}
