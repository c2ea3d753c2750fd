#include "core/text/ZyCharFilter.h"
#include "core/text/ZyValueTexts.h"

#include <gtest/gtest.h>

TEST(ValueTexts, DecimalsFollowTheSizeOfTheValue)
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

TEST(ValueTexts, ShapesMixTheirNeighbours)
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
        {ZyCharFilter::FloatFilter, u"09-.", u",+ e", 6},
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
