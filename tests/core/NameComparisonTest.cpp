#include "core/text/ZyNameComparison.h"

#include <gtest/gtest.h>

#include <map>

TEST(NameComparison, CaseOfASCIILettersAndDiacriticsDoNotCount)
{
    const struct
    {
        std::u16string_view a, b;
        int order;
    } cases[] = {
        {u"latin2", u"LATIN2", 0}, {u"Ça", u"ca", 0}, {u"ÉTÉ", u"ete", 0}, {u"Ệ", u"e", 0},   {u"Й", u"И", 0},
        {u"a", u"b", -1},          {u"b", u"A", 1},   {u"ab", u"abc", -1}, {u"", u"a", -1},   {u"Я", u"я", -1},
        {u"é", u"f", -1},          {u"[", u"{", -1},  {u"ß", u"s", 1},     {u"각", u"가", 1},
    };
    for (const auto& [a, b, order] : cases)
    {
        const auto sign = [](std::weak_ordering result) { return result < 0 ? -1 : result > 0 ? 1 : 0; };
        EXPECT_EQ(sign(ZyCompareNames(a, b)), order) << ZyString(a).ToUTF8();
        EXPECT_EQ(sign(ZyCompareNames(b, a)), -order) << ZyString(a).ToUTF8();
        EXPECT_EQ(ZyHashName(a) == ZyHashName(b), order == 0) << ZyString(a).ToUTF8();
    }
}

TEST(NameComparison, MapsFindNamesInAnyCase)
{
    const std::map<ZyString, int, ZyNameLess> sorted{{"Gain", 1}, {"Crête", 2}, {"gain", 3}};
    const ZyNameMap<int> hashed{{"Gain", 1}, {"Crête", 2}, {"gain", 3}};
    EXPECT_EQ(sorted.size(), 2u);
    EXPECT_EQ(hashed.size(), 2u);
    EXPECT_EQ(sorted.at("CRETE"), 2);
    EXPECT_EQ(hashed.find(std::u16string_view(u"CRETE"))->second, 2);
}

TEST(NameComparison, AccentsCanBeIgnoredWhileCaseCounts)
{
    EXPECT_TRUE(ZyCompareIgnoringAccents(u"Éa", u"Ea") == 0);
    EXPECT_TRUE(ZyCompareIgnoringAccents(u"é", u"E") > 0);
    EXPECT_TRUE(ZyCompareIgnoringAccents(u"Été", u"Eta", 2) == 0);
    EXPECT_TRUE(ZyCompareIgnoringAccents(u"Ét", u"Eta", 5) < 0);
}
