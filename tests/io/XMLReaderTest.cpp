#include "core/text/ZyEncoding.h"
#include "io/ZyZLibStream.h"
#include "support/ChildProcess.h"
#include "support/Failure.h"
#include "support/XmlItems.h"

#include <gtest/gtest.h>

namespace
{
/// The tree on one line: name[attribute=value,...](text){sub-items}
std::string GetOutline(const ZyXMLItem& item)
{
    std::string outline = item.GetName().ToUTF8();
    for (const ZyAttribute& attribute : item.GetAttributes())
        outline += "[" + attribute.name.ToUTF8() + "=" + attribute.value.ToUTF8() + "]";
    if (!item.GetText().IsEmpty())
        outline += "(" + item.GetText().ToUTF8() + ")";
    for (const auto& subItem : item.GetSubItems())
        outline += "{" + GetOutline(*subItem) + "}";
    return outline;
}

std::string ReadOutline(std::string_view document) { return GetOutline(ParseXml(document)); }

std::string GetReadFailure(std::string_view document)
{
    const std::string message = GetFailure([document] { ParseXml(document); });
    constexpr std::string_view common = "Invalid file contents. ";
    return message.starts_with(common) ? message.substr(common.size()) : message;
}
} // namespace

TEST(XMLReader, ReadsTolerantDocuments)
{
    const std::pair<const char*, const char*> cases[] = {
        {"<?xml version=\"1.0\"?>\n<root>one<!-- - > --> two\n <a/><b></b>\tthree </root>",
         "root(one two three){a}{b}"},
        {"<ROOT b=2 a=\"1\" A=\"3\"></root>trailing < rubbish", "ROOT[A=3][b=2]"},
        {"<a b=\" x\n\ty \"/>", "a[b= x\ty ]"},
        {"<a b='x \"y\">' c=\"it's\" d='&apos;'/>", "a[b=x \"y\">][c=it's][d=']"},
        {"<!DOCTYPE a SYSTEM \"a.dtd\"><?style a=\"b\"?><a\n/>", "a"},
        {"<!DOCTYPE a [<!ELEMENT a (b)>\n<!ENTITY c ']>'><!-- don't > --><?d \"?>]>\n<a>x</a>", "a(x)"},
        {"<?php if (1 > 0) echo '<b>'; ?><a>x<?y?>z</a><?end", "a(x z)"},
        {"<a><![CDATA[ 1 &lt;\n 2 ]]><![OTHER[x]]></a>", "a(1 &lt; 2)"},
        {"<größe>µ</größe>", "größe(µ)"},
        {"\xEF\xBB\xBF<a/>", "a"},
    };
    for (const auto& [document, outline] : cases)
        EXPECT_EQ(ReadOutline(document), outline) << document;
}

TEST(XMLReader, DecodesEntities)
{
    const std::pair<const char*, const char*> cases[] = {
        {"&amp;&LT;&gt;&apos;&quot;", "&<>'\""},
        {"a&#10;b", "a\nb"},
        {"&#100;&#xE9;&#x1F600;", "dé😀"},
        {"&amp;lt;", "&lt;"},
        {"&ampx; &lt", "&ampx; &lt"},
        {"&#xD800;&#0;&#1;&#1114112;&#;&#x;&;", "&#xD800;&#0;&#1;&#1114112;&#;&#x;&;"},
    };
    for (const auto& [text, expected] : cases)
    {
        const std::string document = "<a b=\"" + std::string(text) + "\">" + text + "</a>";
        EXPECT_EQ(ReadOutline(document), "a[b=" + std::string(expected) + "](" + expected + ")");
    }
}

TEST(XMLReader, FollowsTheDeclaredEncodingFromTheFirstLineOn)
{
    const std::pair<const char*, const char*> cases[] = {
        {"encoding=\"windows-1251\"?><a>\xDF</a>", "a(Я)"},
        {"encoding='iso-8859-1'?>\n<a>\xE9</a>", "a(é)"},
        {"encoding='latin-1'?><a>\xE9</a>", "a(é)"},
        {"encoding='latin1'?><a>\xE9</a>", "a(é)"},
        {"encoding='us-ascii'?><a>&#233;</a>", "a(é)"},
        {"encoding='ASCII'?><a>&#233;</a>", "a(é)"},
        {"encoding='utf-16'?><a>é</a>", "a(é)"},
        {"encoding='Apple Roman'?><a>\x8E</a>", "a(é)"},
    };
    for (const auto& [document, outline] : cases)
        EXPECT_EQ(ReadOutline("<?xml version='1.0' " + std::string(document)), outline) << document;
    EXPECT_EQ(ReadOutline("\xEF\xBB\xBF<?xml version='1.0' encoding='utf-8-sig'?><a>é</a>"), "a(é)");
    EXPECT_EQ(GetReadFailure("<?xml encoding=\"nonsense\"?><a/>"), "No codec found for encoding nonsense.");
}

TEST(XMLReader, ReadsWideCharactersInEitherOrder)
{
    for (const bool hasMark : {true, false})
        for (const bool isBigEndian : {true, false})
        {
            std::string document;
            for (const char16_t unit :
                 std::u16string(hasMark ? u"\uFEFF" : u"") + u"<?xml encoding='UTF-16'?><a>ščř</a>")
                for (const int shift : {isBigEndian ? 8 : 0, isBigEndian ? 0 : 8})
                    document += static_cast<char>(unit >> shift);
            EXPECT_EQ(ReadOutline(document), "a(ščř)") << hasMark << isBigEndian;
        }
}

TEST(XMLReader, FindsTheEncodingHoweverItsAttributeIsWritten)
{
    for (const std::string_view document :
         {"<?xml ENCODING=\"cp1251\"?><a>\xDF</a>", "<?xml encoding\n=\t\"cp1251\"?><a>\xDF</a>",
          "<?style href=\"encoding.css\"?><a>Я</a>"})
    {
        auto stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(document)));
        EXPECT_EQ(ZyXML::Read(stream).GetText(), ZyString("Я")) << document;
    }
}

TEST(XMLReader, FailuresAreNamed)
{
    const std::pair<std::string, const char*> cases[] = {
        {"", "The XML does not contain any elements."},
        {"<?xml version=\"1.0\"?>\n<!-- none -->", "The XML does not contain any elements."},
        {"text <a/>", "Text outside of any element."},
        {"<a>x</a", "Invalid closing element syntax."},
        {"<a><b></b>", "The end of an element is missing."},
        {"<a><b></a></b>", "Invalid closing element name."},
        {"</a>", "Invalid closing element name."},
        {"<a><", "No element name found."},
        {"<a b", "Invalid character found where attribute expected."},
        {"<a <", "Special character found where attribute expected."},
        {"<a / >", "no failure"},
        {"<a /b>", "Invalid element finishing sequence."},
        {"<a ?b>", "Invalid special element sequence."},
        {"<a b=\"c>", "No ending delimiter found."},
        {"<a><!-- </a>", "No ending delimiter found."},
        {"<a><![CDATA[ </a>", "No ending delimiter found."},
    };
    for (const auto& [document, message] : cases)
        EXPECT_EQ(GetReadFailure(document), message) << document;
}

TEST(XMLReader, RefusesEndlessNesting)
{
    const auto nest = [](int depth) {
        std::string document;
        for (int i = 0; i < depth; ++i)
            document += "<a>";
        for (int i = 0; i < depth; ++i)
            document += "</a>";
        return document;
    };
    EXPECT_EQ(GetReadFailure(nest(ZyXML::maximalDepth)), "no failure");
    EXPECT_EQ(GetReadFailure(nest(1000000)), "Its elements are nested too deeply.");
}

TEST(XMLReader, ReadsCompressedDocumentsWithTheirChecksum)
{
    ZyMemoryStream compressed;
    compressed.WriteString("ab");
    ZyZLibStream compressor(compressed, ZyZLibStream::Mode::Compress);
    compressor.WriteString("<root>x</root>\n" + std::string(10000, ' '));
    compressor.FinishCompression();

    compressed.Seek(2);
    EXPECT_EQ(GetOutline(ZyXML::ReadCompressed(compressed)), "root(x)");

    auto bytes = compressed.TakeData();
    bytes.back() ^= std::byte{1};
    const std::string damaged(reinterpret_cast<const char*>(bytes.data()) + 2, bytes.size() - 2);
    EXPECT_EQ(GetReadFailure(damaged), "Source compressed stream has invalid content.");
}

TEST(XMLReader, TakesAsManyElementsCompressedOrNot)
{
    const std::string document = "<a>" + Repeat("<b c='d'/>", 9) + "</a>";
    const std::vector<std::byte> compressed = Compress(document);
    for (const std::span<const std::byte> bytes : {std::as_bytes(std::span(document)), std::span(compressed)})
        for (const std::size_t parts : {18, 19})
        {
            auto stream = ZyMemoryStream::ReadFrom(bytes);
            const std::string failure = GetFailure([&] { ZyXML::ReadCompressed(stream, {.parts = parts}); });
            EXPECT_EQ(failure == "no failure", parts == 19) << bytes.size();
        }
}

TEST(XMLReader, PiecesOfADocumentFitTogetherWhereverTheyEnd)
{
    constexpr std::size_t pieceSize = 1 << 14;
    const ZyString markup = u"<a><!-- ö --><ž é='ß >'>Ω&amp;😀</ž><![CDATA[ř]]><?x ?><b c=\"ů\"/></a>";
    const std::string outline = ReadOutline(markup.ToUTF8());
    for (const ZyEncoding* const encoding : {&ZyEncoding::GetUTF8(), &ZyEncoding::GetCodec("utf-16")})
        for (std::size_t bytes = 0; bytes < 2 * markup.GetLength(); ++bytes)
        {
            const std::u16string blanks((pieceSize - bytes) / encoding->GetUnitSize(), u' ');
            const std::string document = encoding->Encode(blanks + std::u16string(markup));
            EXPECT_EQ(ReadOutline(std::string(encoding->GetHeader()) + document), outline) << bytes;
        }
}

TEST(XMLReader, WhatIsMadeToHarmIsRefusedInLittleMemory)
{
    const std::pair<const char*, std::string> documents[] = {
        {"elements", "<a>" + Repeat("<a/>", 4'000'000) + "</a>"},
        {"attributes", "<a" + Repeat(" a=1", 4'000'000) + "/>"},
        {"quotes, each of which takes six letters when it is written", "<a b='" + Repeat("\"", 16'000'000) + "'/>"},
    };
    for (const auto& [what, document] : documents)
    {
        const std::vector<std::byte> compressed = Compress(document);
        for (const std::span<const std::byte> bytes : {std::as_bytes(std::span(document)), std::span(compressed)})
        {
            auto stream = ZyMemoryStream::ReadFrom(bytes);
            const auto isRefused = [&stream] {
                return GetFailure([&] { ZyXML::ReadCompressed(stream, ZyXML::settingsLimits); }) != "no failure";
            };
            EXPECT_TRUE(SucceedsWithin(100 << 20, isRefused)) << what << ", " << bytes.size();
        }
    }
}

TEST(XMLReader, ListsOfOthersLeaveOutWhatIsTooLarge)
{
    const std::string letters(60'000'000, 'a');
    const std::string document =
        "<list><item name='1' b='x'/><item name='2' b='" + letters + "'/><folder><item name='3'><b>" + letters +
        "</b></item><item name='4'><b>y</b></item></folder><item name='5'><b><c>" +
        Repeat("<d e='1'/>", ZyXML::settingsLimits.parts) + "</c></b></item><item name='6'>z</item></list>";
    EXPECT_TRUE(SucceedsWithin(100 << 20, [&] {
        auto stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(document)));
        std::string tooLarge;
        const ZyXMLItem list = ZyXML::ReadList(stream, "item", [&](ZyXMLItem& item, const ZyXML::Limits& size) {
            const bool fits = size.bytes < ZyXML::settingsLimits.bytes && size.parts < ZyXML::settingsLimits.parts;
            tooLarge += fits ? "" : item.GetAttribute("name").ToUTF8();
            return fits;
        });
        return tooLarge == "235" &&
               GetOutline(list) == "list{item[b=x][name=1]}{folder{item[name=4]{b(y)}}}{item[name=6](z)}";
    }));
}
