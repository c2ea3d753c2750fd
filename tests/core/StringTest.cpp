#include "core/ZyString.h"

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
