#include "core/text/ZyString.h"

#include "core/text/ZyShorten.h"

#include <gtest/gtest.h>

TEST(String, BrokenUTF8BecomesReplacementCharacters)
{
    const struct
    {
        const char* utf8;
        std::u16string_view text;
    } cases[] = {
        {"", u""},
        {"Grün €", u"Grün €"},
        {"\xF0\x9D\x84\x9E", u"\U0001D11E"},
        {"\xC3", u"\uFFFD"},
        {"\xC3(", u"\uFFFD("},
        {"\xC0\xAF", u"\uFFFD\uFFFD"},
        {"\xE2\x82", u"\uFFFD"},
        {"\xED\xA0\x80x", u"\uFFFD\uFFFD\uFFFDx"},
        {"\xF4\x90\x80\x80", u"\uFFFD\uFFFD\uFFFD\uFFFD"},
    };
    for (const auto& [utf8, text] : cases)
        EXPECT_EQ(ZyString(utf8), ZyString(text)) << utf8;
    EXPECT_EQ(ZyString(u"\U0001D11E €\xD800").ToUTF8(), "\xF0\x9D\x84\x9E €\xEF\xBF\xBD");
}

TEST(String, PositionsOutsideTheTextAreHarmless)
{
    const ZyString text("abcdef");
    EXPECT_EQ(text.Mid(2, 100), "cdef");
    EXPECT_EQ(text.Mid(7), "");
    EXPECT_EQ(ZyString(text).RemoveRange(4, 10), "abcd");
    EXPECT_EQ(ZyString(text).RemoveRange(9), "abcdef");
    EXPECT_EQ(ZyString(text).Insert(99, u"!").Insert(0, u"¡"), "¡abcdef!");
    EXPECT_EQ(ZyString("a.b.c").FindLast(u'.', 100), 3u);
    EXPECT_EQ(ZyString(static_cast<const char*>(nullptr)), "");
}

TEST(String, ReplacesWithoutSearchingWhatItInserted)
{
    const struct
    {
        ZyString text, what, replacement, result;
        std::size_t count;
    } cases[] = {
        {"ABcab", "ab", "x", "xcx", 2}, {"aaa", "A", "aa", "aaaaaa", 3}, {"aaa", "", "x", "aaa", 0},
        {"a", "a", "", "", 1},          {"éa", "É", "x", "éa", 0},       {"ab", "abc", "x", "ab", 0},
    };
    for (const auto& [text, what, replacement, result, count] : cases)
    {
        ZyString changed = text;
        EXPECT_EQ(changed.Replace(what, replacement), count) << text.ToUTF8();
        EXPECT_EQ(changed, result);
    }
    ZyString path("a/B/b");
    EXPECT_EQ(path.ReplaceCharacter(u'B', u"BB"), 1u);
    EXPECT_EQ(path, "a/BB/b");
}

TEST(String, SplitsIntoFields)
{
    using Fields = std::vector<ZyString>;
    EXPECT_EQ(ZyString(",,a,b,,c,").SplitByChar(u','), (Fields{"a", "b", "", "c"}));
    EXPECT_EQ(ZyString(",").SplitByChar(u','), Fields());
    EXPECT_EQ(ZyString("::a").SplitByString(u"::"), (Fields{"", "a"}));
    EXPECT_EQ(ZyString("aXbx").SplitByString(u"x"), (Fields{"a", "b"}));
    EXPECT_EQ(ZyString("ab").SplitByString(u""), Fields{"ab"});
}

TEST(String, ShortensBetweenCharacters)
{
    EXPECT_EQ(ZyShorten("abc", 3), "abc");
    EXPECT_EQ(ZyShorten("abcd", 3), "abc...");
    EXPECT_EQ(ZyShorten("ab🎹d", 3), "ab...");
    EXPECT_EQ(ZyShorten("ab🎹d", 4), "ab🎹...");
}

TEST(String, ChangesOnlyASCIILettersAndTrimsControlCharacters)
{
    EXPECT_EQ(ZyString("aZ[é").ToUpper(), "AZ[é");
    EXPECT_EQ(ZyString("aZ[É").ToLower(), "az[É");
    EXPECT_EQ(ZyString("\t a b \n").Trim(), "a b");
    EXPECT_EQ(ZyString(" \n").Trim(), "");
    EXPECT_EQ(ZyString("content-type").FindNoCase(u"Content"), 0u);
    EXPECT_EQ(ZyString("content-type").FindNoCase(u"Content", 1), std::nullopt);
    EXPECT_EQ(ZyString::JoinWithDash("x", "y"), "x - y");
    EXPECT_EQ(ZyString::JoinWithDash("", "y"), "y");
}
