#include "core/ZyException.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXML.h"
#include "io/ZyXMLEntities.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace
{
using Layout = ZyXML::Layout;

std::string Write(const ZyXMLItem& item, Layout layout)
{
    ZyMemoryStream stream;
    ZyXML::Write(item, stream, layout);
    const auto data = stream.GetData();
    const std::string document(reinterpret_cast<const char*>(data.data()), data.size());
    const std::string declaration = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n";
    EXPECT_TRUE(document.starts_with(declaration));
    return document.substr(declaration.size());
}

/// Texts lose their outer blanks and keep one of several in a row, so there are none of these.
ZyString MakeText(std::mt19937& random)
{
    constexpr std::u16string_view characters = u"aB3&<>'\"=/!?;#[]-\néЯ\u4E2D";
    std::u16string text = u"x";
    for (auto length = random() % 200; length > 0; --length)
        text += random() % 6 || text.ends_with(u' ') ? characters[random() % characters.size()] : u' ';
    return text + u"x";
}

void Fill(ZyXMLItem& item, std::mt19937& random, int depth)
{
    for (const char* name : {"name", "Value", "größe"})
        if (random() % 2)
            item.SetAttribute(name, MakeText(random));
    if (random() % 2)
        item.SetText(MakeText(random));
    for (auto count = depth > 0 ? random() % 4 : 0; count > 0; --count)
        Fill(item.AddSubItem("item"), random, depth - 1);
}
} // namespace

TEST(XMLWriter, HasTwoLayouts)
{
    ZyXMLItem root("root");
    EXPECT_EQ(Write(root, Layout::Indented), "<root/>\n");
    EXPECT_EQ(Write(root, Layout::Compact), "<root/>\n");
    root.SetAttribute("b", "2");
    root.SetAttribute("a", "&<>'\"\n\t");
    root.SetText("x");
    root.AddSubItem("item").AddSubItem("inner");
    EXPECT_EQ(Write(root, Layout::Indented), "<root a=\"&amp;&lt;&gt;&apos;&quot;&#10;&#9;\" b=\"2\">\n"
                                             "\tx\n\t<item>\n\t\t<inner/>\n\t</item>\n</root>\n");
    EXPECT_EQ(Write(root, Layout::Compact),
              "<root a=\"&amp;&lt;&gt;&apos;&quot;&#10;&#9;\" b=\"2\">x<item><inner/></item>\n</root>\n");
}

TEST(XMLWriter, WritesInTheEncodingThatItDeclares)
{
    ZyXMLItem root("a");
    root.SetAttribute("b", "Я");
    const std::pair<const char*, std::string_view> cases[] = {
        {"Windows-1251", "<?xml version=\"1.0\" encoding=\"Windows-1251\"?>\n<a b=\"\xDF\"/>\n"},
        {"utf-16", "\xFF\xFE<"},
    };
    for (const auto& [encoding, start] : cases)
    {
        ZyMemoryStream stream;
        ZyXML::Write(root, stream, Layout::Indented, encoding);
        EXPECT_TRUE(std::ranges::equal(stream.GetData().first(start.size()), std::as_bytes(std::span(start))));
        stream.Seek(0);
        EXPECT_TRUE(ZyXML::ReadCompressed(stream) == root) << encoding;
    }
    ZyMemoryStream stream;
    EXPECT_THROW(ZyXML::Write(root, stream, Layout::Indented, "unknown"), ZyException);
    EXPECT_EQ(stream.GetSize(), 0);
    root.SetAttribute("Я", "");
    EXPECT_THROW(ZyXML::Write(root, stream, Layout::Indented, "latin2"), ZyException) << "It has no such letter.";
}

TEST(XMLWriter, CompressesOnlyWhatTheReaderTakesCompressed)
{
    ZyXMLItem root("root");
    for (int i = 0; i < 50; ++i)
        root.AddSubItem("item").SetAttribute("a", "1");
    ZyMemoryStream plain;
    ZyXML::Write(root, plain, Layout::Compact);
    const std::int64_t plainSize = plain.GetSize();
    constexpr std::size_t parts = 1 + 2 * 50;
    const std::pair<ZyXML::Limits, bool> cases[] = {
        {{}, true},
        {{plainSize, parts}, true},
        {{plainSize - 1, parts}, false},
        {{plainSize, parts - 1}, false},
    };
    for (const auto& [limits, isCompressed] : cases)
    {
        ZyMemoryStream stream;
        ZyXML::WriteCompressed(root, stream, limits);
        EXPECT_EQ(stream.GetSize() < plainSize, isCompressed) << limits.bytes << ", " << limits.parts;
        stream.Seek(0);
        EXPECT_TRUE(ZyXML::ReadCompressed(stream, limits) == root) << limits.bytes << ", " << limits.parts;
    }
}

TEST(XMLWriter, BreaksLongTextsAtBlanks)
{
    const std::string word(59, 'w');
    ZyXMLItem root("a");
    root.SetText(word + " x yyy " + word + word + " end");
    EXPECT_EQ(Write(root, Layout::Indented), "<a>\n\t" + word + " x\n\tyyy " + word + word + "\n\tend\n</a>\n");
}

TEST(XMLWriter, WhatCannotBeReadBackIsNotWritten)
{
    ZyXMLItem root("root");
    root.SetText(std::u16string_view(u"a\0b\x01\xFFFF"
                                     u"c",
                                     6));
    EXPECT_EQ(Write(root, Layout::Compact), "<root>abc</root>\n");
    root.AddSubItem("");
    EXPECT_THROW(Write(root, Layout::Compact), ZyException);

    ZyXMLItem deep("deep");
    ZyXMLItem* item = &deep;
    for (int depth = 1; depth < ZyXML::maximalDepth; ++depth)
        item = &item->AddSubItem("deep");
    EXPECT_NO_THROW(Write(deep, Layout::Indented));
    item->AddSubItem("deep");
    EXPECT_THROW(Write(deep, Layout::Indented), ZyException);
}

TEST(XMLWriter, EveryCharacterIsRefusedOrReadsBack)
{
    const auto rewrite = [](const ZyXMLItem& item) {
        ZyMemoryStream stream;
        ZyXML::Write(item, stream);
        stream.Seek(0);
        return ZyXML::Read(stream);
    };
    for (unsigned unit = 0; unit <= 0xFFFF; ++unit)
    {
        const ZyString name = std::u16string{u'a', static_cast<char16_t>(unit), u'b'};
        ZyXMLItem asName(name), asValue("item");
        asName.SetAttribute(name, "");
        asValue.SetAttribute("value", name);
        if (ZyIsXMLName(name))
        {
            EXPECT_TRUE(rewrite(asName) == asName) << unit;
        }
        else
        {
            EXPECT_THROW(rewrite(asName), ZyException) << unit;
        }
        EXPECT_TRUE(ZyIsXMLName(ZyMakeXMLName(name))) << unit;
        const ZyXMLItem once = rewrite(asValue);
        EXPECT_TRUE(rewrite(once) == once) << unit;
        const bool isCharacter = unit >= u' ' && (unit < 0xD800 || unit >= 0xE000) && unit < 0xFFFE;
        EXPECT_TRUE(once == asValue || !isCharacter) << unit;
    }
}

TEST(XMLWriter, WhatIsWrittenIsNeverTooMuchToRead)
{
    ZyXMLItem row("row");
    for (int number = 1000; number < 1999; ++number)
        row.SetAttribute("a" + ZyString::FromInteger(number), "");
    ZyXMLItem root("root");
    for (std::size_t parts = 1; parts < ZyXML::maximalParts; parts += 1000)
        root.AddSubItem("row").CopyFrom(row);
    ZyMemoryStream stream;
    EXPECT_THROW(ZyXML::Write(root, stream, Layout::Compact), ZyException);

    for (const char* name : {"a1000", "a1001", "a1002", "a1003"})
        root.GetSubItems().back()->RemoveAttribute(name);
    stream.Clear();
    ZyXML::Write(root, stream, Layout::Compact);
    stream.Seek(0);
    EXPECT_NO_THROW(ZyXML::Read(stream));
}

TEST(XMLWriter, EveryTreeReadsBack)
{
    std::mt19937 random(1);
    for (int round = 0; round < 200; ++round)
    {
        ZyXMLItem root("root");
        Fill(root, random, 3);
        for (const Layout layout : {Layout::Indented, Layout::Compact})
        {
            ZyMemoryStream stream;
            ZyXML::Write(root, stream, layout);
            stream.Seek(0);
            ASSERT_TRUE(ZyXML::Read(stream) == root) << round;
        }
        ZyXMLItem holder("holder");
        ZyXML::StoreAsHexText(holder, root);
        ASSERT_TRUE(ZyXML::ReadHexText(holder) == root);
    }
}
