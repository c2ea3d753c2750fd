#include "core/ZyException.h"
#include "core/files/ZyTextReader.h"
#include "core/files/ZyTextWriter.h"
#include "core/text/ZyEncoding.h"
#include "support/Failure.h"
#include "support/TestStream.h"

#include <gtest/gtest.h>

#include <iconv.h>

#include <numeric>
#include <set>

namespace
{
struct Encoding
{
    const char* name;
    const char* iconvName;
};

constexpr Encoding encodings[] = {
    {"utf8", "UTF-8"},
    {"utf16", "UTF-16LE"},
    {"KOI8-R", "KOI8-R"},
    {"KOI8-U", "KOI8-U"},
    {"latin2", "ISO-8859-2"},
    {"latin3", "ISO-8859-3"},
    {"latin4", "ISO-8859-4"},
    {"cyrillic", "ISO-8859-5"},
    {"arabic", "ISO-8859-6"},
    {"greek", "ISO-8859-7"},
    {"hebrew", "ISO-8859-8"},
    {"latin5", "ISO-8859-9"},
    {"latin6", "ISO-8859-10"},
    {"ISO-8859-13", "ISO-8859-13"},
    {"latin8", "ISO-8859-14"},
    {"latin10", "ISO-8859-16"},
    {"CP850", "CP850"},
    {"CP874", "CP874"},
    {"CP866", "CP866"},
    {"CP1250", "CP1250"},
    {"CP1251", "CP1251"},
    {"CP1252", "CP1252"},
    {"CP1253", "CP1253"},
    {"CP1254", "CP1254"},
    {"CP1255", "CP1255"},
    {"CP1256", "CP1256"},
    {"CP1257", "CP1257"},
    {"CP1258", "CP1258"},
    {"Apple Roman", "MACINTOSH"},
    {"roman8", "HP-ROMAN8"},
};

/// Bytes to which the pages give another character than iconv, or none.
bool DiffersFromIconv(std::string_view name, std::string_view bytes)
{
    if (name == "roman8")
        return bytes >= "\x80" && bytes < "\xA0";
    const std::string_view different = name == "greek"         ? "\xA4\xA5\xAA"
                                       : name == "hebrew"      ? "\xAF\xFD\xFE"
                                       : name == "Apple Roman" ? "\xC6\xF0"
                                                               : "";
    return different.find(bytes) != different.npos;
}

class Iconv
{
public:
    Iconv(const char* from, const char* to) : m_converter(iconv_open(to, from))
    {
        EXPECT_NE(m_converter, iconv_t(-1)) << from << " " << to;
    }
    ~Iconv() { iconv_close(m_converter); }

    /// Nothing when a character cannot be converted.
    std::optional<std::string> Convert(std::string text) const
    {
        char result[64];
        char* input = text.data();
        char* output = result;
        std::size_t inputSize = text.size();
        std::size_t outputSize = sizeof result;
        const bool isConverted = iconv(m_converter, &input, &inputSize, &output, &outputSize) == 0;
        iconv(m_converter, nullptr, nullptr, &output, &outputSize);
        return isConverted ? std::optional(std::string(result, output)) : std::nullopt;
    }

private:
    iconv_t m_converter;
};

/// Every character of every page, and some that none has.
ZyString GetCharacters()
{
    std::set<ZyString> characters{u"\U0001D11E", u"中"};
    for (const auto& [name, iconvName] : encodings)
        for (char byte = -128; byte < 0; ++byte)
            characters.insert(ZyEncoding::GetCodec(name).Decode({&byte, 1}));
    return std::accumulate(characters.begin(), characters.end(), ZyString());
}

std::string Convert(const std::string& bytes, const ZyEncoding& from, const ZyEncoding& to)
{
    TestStream source(std::string(from.GetHeader()) + bytes);
    TestStream target;
    ZyTextReader reader(source, from);
    ZyTextWriter writer(target, to);
    while (const auto line = reader.ReadLine())
        writer.WriteLine(*line);
    writer.Flush();
    return target.written;
}
} // namespace

TEST(Encoding, PagesHoldTheCharactersThatIconvKnows)
{
    for (const auto& [name, iconvName] : std::span(encodings).subspan(2))
    {
        const ZyEncoding& encoding = ZyEncoding::GetCodec(name);
        const Iconv iconv(iconvName, "UTF-8");
        for (int byte = 1; byte < 256; ++byte)
        {
            const std::string bytes(1, static_cast<char>(byte));
            if (DiffersFromIconv(name, bytes))
                continue;
            const auto expected = iconv.Convert(bytes).value_or("\uFFFD");
            EXPECT_EQ(encoding.Decode(bytes).ToUTF8(), expected) << name << " " << byte;
            EXPECT_EQ(encoding.Encode(encoding.Decode(bytes)), expected == "\uFFFD" ? "" : bytes)
                << name << " " << byte;
        }
    }
}

TEST(Encoding, TextIsConvertedFromEachEncodingToEachOtherAsIconvDoes)
{
    const ZyString characters = GetCharacters();
    for (const auto& [fromName, fromIconvName] : encodings)
        for (const auto& [toName, toIconvName] : encodings)
        {
            const ZyEncoding& from = ZyEncoding::GetCodec(fromName);
            const ZyEncoding& to = ZyEncoding::GetCodec(toName);
            const Iconv iconv(fromIconvName, toIconvName);
            std::string source;
            std::string expected(to.GetHeader());
            for (const char16_t character : characters)
            {
                const std::string bytes = from.Encode({&character, 1});
                const auto converted = iconv.Convert(bytes + from.Encode(u"\n"));
                if (bytes.empty() || DiffersFromIconv(fromName, bytes) || to.Encode({&character, 1}).empty() ||
                    !converted)
                    continue;
                source += bytes + from.Encode(u"\n");
                expected += *converted;
            }
            EXPECT_EQ(Convert(source, from, to), expected) << fromName << " " << toName;
        }
}

TEST(Encoding, PagesKeepTheirOwnCharactersWhereOthersMovedOn)
{
    const struct
    {
        const char* name;
        const char* byte;
        char16_t character;
    } cases[] = {
        {"ISO-8859-1", "\x80", u'€'},   {"ISO-8859-7", "\xA4", u'\uFFFD'}, {"ISO-8859-8", "\xAF", u'\u203E'},
        {"KOI8-RU", "\xAE", u'\u255D'}, {"Apple Roman", "\xDB", u'€'},     {"hp-roman8", "\x9F", u'\uFFFD'},
    };
    for (const auto& [name, byte, character] : cases)
        EXPECT_EQ(ZyEncoding::GetCodec(name).Decode(byte), ZyString(character)) << name;
}

TEST(Encoding, IsFoundByAnyOfItsNames)
{
    EXPECT_EQ(&ZyEncoding::GetCodec("UTF-8"), &ZyEncoding::GetUTF8());
    EXPECT_EQ(ZyEncoding::GetCodec("Utf16").GetName(), "utf16");
    EXPECT_EQ(ZyEncoding::GetCodec("").GetName(), "ascii");
    EXPECT_EQ(ZyEncoding::GetCodec("ISO-IR-101").GetName(), "ISO-8859-2");
    EXPECT_EQ(ZyEncoding::GetCodec("ISO-8859-10:1992").GetName(), "ISO-8859-10");
    EXPECT_EQ(GetFailure([] { ZyEncoding::GetCodec("ascii"); }), "No codec found for encoding ascii.");
}

TEST(Encoding, WhatDoesNotFitIsLeftOutOrSurvives)
{
    EXPECT_EQ(ZyEncoding::GetCodec("latin2").Encode(u"a中b\uFFFD"), "ab");
    EXPECT_EQ(ZyEncoding::GetCodec("").Encode(u"Ça€п"), "Ca\xAC?");
    EXPECT_EQ(ZyEncoding::GetCodec("").Encode(ZyEncoding::GetCodec("").Decode("a\xE9\x80")), "a\xE9\x80");
    EXPECT_EQ(ZyEncoding::GetCodec("windows-1252").Decode({"A\0\xE9", 3}), "A");
    EXPECT_EQ(ZyEncoding::GetUTF8().Decode({"\xEF\xBB\xBF"
                                            "A\xC3"
                                            "A\0B",
                                            8}),
              u"A\uFFFDA");
}

TEST(TextReader, DeliversWholeLinesFromPiecesOfAnySize)
{
    const ZyString longLine(std::u16string(1500, u'я'));
    for (const char* name : {"utf-8", "utf-16", "KOI8-R"})
        for (const std::size_t pieceSize : {1, 3, 1024})
        {
            const ZyEncoding& encoding = ZyEncoding::GetCodec(name);
            TestStream stream(std::string(encoding.GetHeader()) + encoding.Encode(u"ab\r\n\n" + longLine + u"\nЊ\r"));
            ZyTextReader reader(stream, encoding, pieceSize);
            EXPECT_EQ(reader.ReadLine(), ZyString("ab"));
            EXPECT_EQ(reader.ReadLine(), ZyString());
            EXPECT_EQ(reader.ReadLine(), longLine);
            EXPECT_EQ(reader.ReadLine().has_value(), name != std::string_view("KOI8-R"));
            EXPECT_EQ(reader.ReadLine(), std::nullopt);
        }
}

TEST(TextReader, PassesFailuresOnAndChecksTheHeader)
{
    const ZyEncoding& utf16 = ZyEncoding::GetCodec("utf-16");
    TestStream bigEndian("\xFE\xFF");
    EXPECT_THROW(ZyTextReader(bigEndian, utf16), ZyException);
    TestStream tooShort("\xFF");
    EXPECT_THROW(ZyTextReader(tooShort, utf16), ZyException);
    ZyStream unreadable;
    EXPECT_THROW(ZyTextReader(unreadable).ReadLine(), ZyException);
}
