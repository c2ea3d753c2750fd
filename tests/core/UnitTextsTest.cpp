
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
        {FormatFrequency, ParseFrequency, 0, "0 Hz", 0},
        {FormatFrequency, ParseFrequency, 0.5, "0.5000 Hz", 0.5},
        {FormatFrequency, ParseFrequency, 9.876, "9.88 Hz", 9.88},
        {FormatFrequency, ParseFrequency, -27.46, "-27.5 Hz", -27.5},
        {FormatFrequency, ParseFrequency, 440.5, "441 Hz", 441},
        {FormatFrequency, ParseFrequency, 9999.6, "10000 Hz", 10000},
        {FormatFrequency, ParseFrequency, 12345, "12.3 kHz", 12300},
        {FormatLogFrequency, ParseLogFrequency, 2, "100 Hz", 2},
        {FormatLevel, ParseLevel, 0, "silence", 0},
        {FormatLevel, ParseLevel, 1, "0.00 dB", 1},
        {FormatLevel, ParseLevel, 0.5, "-6.02 dB", 0.500035},
        {FormatLevel, ParseLevel, 0.01, "-40.0 dB", 0.01},
        {FormatPan, ParsePan, 0, "center", 0},
        {FormatPan, ParsePan, -0.5, "50% left", -0.5},
        {FormatPan, ParsePan, 0.339, "33% right", 0.33},
        {FormatPan, ParsePan, 0.57f, "57% right", 0.57},
        {FormatDegrees, ParseDegrees, 0, "0° (0%)", 0},
        {FormatDegrees, ParseDegrees, 0.25, "90° (25.0%)", 0.25},
        {FormatMIDINote, ParseMIDINote, 0, "C0", 0},
        {FormatMIDINote, ParseMIDINote, 61, "C#5", 61},
        {FormatMIDINote, ParseMIDINote, 127, "G10", 127},
        {FormatTime, ParseTime, 0.0005, "0.50 ms", 0.0005},
        {FormatPercent, ParsePercent, 0.505, "50.5%", 0.505},
        {FormatShape, ParseShape, 5, "Sine", 5},
        {FormatShape, ParseShape, 14.4, "60% Noise, 40% Mess", 14.4},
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
        {ParseNumber, " - .5 ", -0.5},
        {ParseNumber, "-,5", -0.5},
        {ParseNumber, ".5x", 0.5},
        {ParseNumber, "1/2", std::nullopt},
        {ParseTime, "1:30", std::nullopt},
        {ParseTime, "0.1 sec", 0.1},
        {ParseTime, "20 msecs", 0.02},
        {ParseTime, "2 seconds", 2},
        {ParseTime, "500 µs", 0.0005},
        {ParseFrequency, "5 k", 5000},
        {ParseFrequency, "12'500 Hz", std::nullopt},
        {ParsePercent, "50 percent", 0.5},
        {ParseNumber, "0", 0},
        {ParseNumber, "nan", std::nullopt},
        {ParseNumber, "1e400", std::nullopt},
        {ParseFrequency, "1e307 kHz", std::nullopt},
        {ParseNumber, "-", std::nullopt},
        {ParseNumber, "", std::nullopt},
        {ParseFrequency, "1.5K", 1500},
        {ParseFrequency, "Hz", std::nullopt},
        {ParseLogFrequency, "0", std::nullopt},
        {ParseLogFrequency, "-5", std::nullopt},
        {ParseLevel, "SILENCE", 0},
        {ParseLevel, "-20", 0.1},
        {ParseLevel, "loud", std::nullopt},
        {ParsePan, "-30", -0.3},
        {ParsePan, "left", std::nullopt},
        {ParsePan, "30 L", -0.3},
        {ParsePan, "30% r", 0.3},
        {ParseMIDINote, "c5", 60},
        {ParseMIDINote, "60", 60},
        {ParseMIDINote, "C", std::nullopt},
        {ParseMIDINote, "H2", std::nullopt},
        {ParseShape, "5.25", 5.25},
        {ParseShape, "75% sine", 5.25},
        {ParseShape, "75% Cosine, 25% Mess", std::nullopt},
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
        EXPECT_EQ(FormatTimeSpan(seconds), text);
}

TEST(UnitTexts, DecimalsFollowTheSizeOfTheValue)
{
    const struct
    {
        ZyString text, expected;
    } cases[] = {
        {FormatTime(0), "0 ms"},         {FormatTime(0.00005), "0.050 ms"}, {FormatTime(0.0005), "0.50 ms"},
        {FormatTime(0.005), "5.0 ms"},   {FormatTime(0.0125), "13 ms"},     {FormatTime(-0.25), "-250 ms"},
        {FormatPercent(0.005), "0.50%"}, {FormatPercent(0.01), "1.0%"},     {FormatPercent(-0.5), "-50.0%"},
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
        EXPECT_EQ(FormatShape(position), text);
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
            EXPECT_TRUE(Accepts(filter, character)) << groups << " " << static_cast<int>(character);
        for (const char16_t character : refused)
            EXPECT_FALSE(Accepts(filter, character)) << groups << " " << static_cast<int>(character);
        EXPECT_EQ(GetKeyGroups(filter), groups);
    }
}
