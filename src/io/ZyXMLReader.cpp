#include "core/ZyException.h"
#include "core/text/ZyEncoding.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyTranslate.h"
#include "io/ZyHexData.h"
#include "io/ZyMLParser.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyStdFileStream.h"
#include "io/ZyXML.h"
#include "io/ZyXMLEntities.h"
#include "io/ZyZLibStream.h"

#include <algorithm>
#include <array>
#include <utility>

namespace
{
/// What the XML declaration says.
ZyString GetDeclaredEncoding(std::string_view document)
{
    constexpr std::u16string_view attribute = u"encoding";
    const ZyString declaration = document.substr(0, document.find('>'));
    const auto place = declaration.FindNoCase(attribute);
    const ZyString behind = place ? declaration.Mid(*place + attribute.size()).TrimLeft() : ZyString();
    if (!declaration.Find(u"<?") || behind.Mid(0, 1) != "=")
        return "utf-8";
    std::u16string_view value = behind;
    const std::size_t start = std::min(value.find_first_not_of(u" \t\r\n=\"'"), value.size());
    const bool isQuoted = value.substr(0, start).find_first_of(u"\"'") != value.npos;
    value.remove_prefix(start);
    // A quoted name may hold blanks, such as "Apple Roman".
    return ZyString(value.substr(0, value.find_first_of(isQuoted ? u"\"'?" : u" \t\r\n\"'?"))).Trim();
}

/// Other programs' names for encodings that ZyEncoding knows. A text in ASCII is one in UTF-8, too. So is one that
/// calls itself UTF-16 in single bytes: it was written to a string first.
ZyString GetKnownName(const ZyString& encoding)
{
    constexpr std::pair<std::u16string_view, std::u16string_view> names[] = {{u"us-ascii", u"utf-8"},
                                                                             {u"ascii", u"utf-8"},
                                                                             {u"utf-16", u"utf-8"},
                                                                             {u"latin1", u"iso-8859-1"},
                                                                             {u"latin-1", u"iso-8859-1"}};
    const auto other = std::ranges::find_if(names, [&](auto& name) { return ZyAreNamesEqual(name.first, encoding); });
    return other == std::end(names) ? encoding : ZyString(other->second);
}

/// Decodes a document piece by piece, so that nobody needs the memory for all of it.
class Decoder
{
public:
    explicit Decoder(ZyStream& stream) : m_stream(stream)
    {
        using namespace std::string_view_literals;
        const auto begins = [this](auto... starts) { return (m_bytes.starts_with(starts) || ...); };
        ReadBytes();
        m_isBigEndian = begins("\xFE\xFF"sv, "\0<"sv);
        const bool isWide = m_isBigEndian || begins("\xFF\xFE"sv, "<\0"sv);
        const bool hasUTF8Mark = begins("\xEF\xBB\xBF"sv); // It says more than the declaration.
        const ZyString name = isWide ? "utf-16" : hasUTF8Mark ? "utf-8" : GetKnownName(GetDeclaredEncoding(m_bytes));
        m_encoding = &ZyEncoding::GetCodec(name);
        if (begins("\xFE\xFF"sv, "\xFF\xFE"sv))
            m_bytes.erase(0, 2);
    }

    /// Empty at the end, or behind a zero character.
    ZyString Read()
    {
        ZyString text;
        while (text.IsEmpty() && !m_bytes.empty())
        {
            std::string piece = m_bytes.substr(0, CountWhole());
            m_bytes.erase(0, piece.size());
            for (std::size_t place = 1; m_isBigEndian && place < piece.size(); place += 2)
                std::swap(piece[place - 1], piece[place]);
            const ZyString decoded = m_encoding->Decode(piece);
            text = ZyCleanXML(decoded); // So that it can be written again, and read in any encoding.
            const bool isWide = m_encoding->GetUnitSize() == 2;
            if (isWide ? decoded.GetLength() < piece.size() / 2 : piece.find('\0') != piece.npos)
                m_bytes.clear();
            else if (!m_isLast)
                ReadBytes();
        }
        return text;
    }

private:
    void ReadBytes()
    {
        constexpr std::size_t pieceSize = 1 << 14;
        const std::size_t rest = m_bytes.size();
        m_bytes.resize(rest + pieceSize);
        const std::size_t count = m_stream.Read(std::as_writable_bytes(std::span(m_bytes)).subspan(rest));
        m_bytes.resize(rest + count);
        m_isLast = count < pieceSize;
    }

    /// Without the beginning of a character that may go on in the next piece.
    std::size_t CountWhole() const
    {
        const std::size_t size = m_bytes.size();
        if (m_isLast)
            return size;
        if (m_encoding->GetUnitSize() == 2)
        {
            const std::size_t units = size / 2;
            const char high = units > 0 ? m_bytes[2 * units - (m_isBigEndian ? 2 : 1)] : '\0';
            return 2 * (units - ((high & 0xFC) == 0xD8 ? 1 : 0));
        }
        const auto isFirst = [](char byte) { return static_cast<unsigned char>(byte) >= 0xC0; };
        const auto end = m_bytes.rbegin() + 3;
        const auto last = std::find_if(m_bytes.rbegin(), end, isFirst);
        return last == end ? size : size - 1 - static_cast<std::size_t>(last - m_bytes.rbegin());
    }

    ZyStream& m_stream;
    const ZyEncoding* m_encoding;
    std::string m_bytes; ///< That are still to be decoded.
    bool m_isBigEndian = false;
    bool m_isLast = false; ///< Whether the stream has no more.
};

/// How many characters an element's tag has in a document that we write, at least.
std::size_t GetWrittenLength(const ZyXMLItem& tag)
{
    std::size_t length = tag.GetName().GetLength() + std::size("</>") - 1;
    for (const auto& [name, value] : tag.GetAttributes())
        length += name.GetLength() + ZyGetEscapedLength(value) + std::size(" =\"\"") - 1;
    return length;
}

/// Builds the tree of the first element that it meets and stops at its end.
class ZyXMLParser : public ZyMLParser
{
public:
    ZyXMLItem Read(ZyStream& stream, const Limits& limits = {})
    {
        Decoder document(stream);
        Parse([&document] { return document.Read(); }, limits);
        if (m_current)
            ThrowInvalidContents("The end of an element is missing.");
        if (m_root.GetName().IsEmpty())
            throw ZyException(ZyTranslate("The XML does not contain any elements."));
        std::array<std::byte, 4096> rest; // Only their end proves that compressed data are whole.
        while (stream.Read(rest) == rest.size())
            continue;
        return std::move(m_root);
    }

protected:
    Next OnStartTag(ZyXMLItem& tag) override
    {
        if (++m_depth > ZyXML::maximalDepth)
            ThrowInvalidContents("Its elements are nested too deeply.");
        ZyXMLItem& item = m_current ? m_current->AddSubItem({}) : m_root;
        item = std::move(tag);
        m_current = &item;
        return Next::Continue;
    }

    Next OnEndTag(const ZyString& name) override
    {
        if (!m_current || !m_current->IsNamed(name))
            ThrowInvalidContents("Invalid closing element name.");
        --m_depth;
        m_current = m_current->GetParent();
        return m_current ? Next::Continue : Next::Stop;
    }

    Next OnText(const ZyString& text) override
    {
        const auto trimmed = TrimBlanks(text);
        if (trimmed.empty())
            return Next::Continue;
        if (!m_current)
            throw ZyException(ZyTranslate("Text outside of any element."));
        m_current->AppendText(trimmed);
        return Next::Continue;
    }

    ZyXMLItem* GetCurrent() const { return m_current; }

    /// Forgets what an open element holds.
    void Empty(ZyXMLItem& open)
    {
        for (; m_current != &open; m_current = m_current->GetParent())
            --m_depth;
        open.ClearChildren();
        open.SetText({});
    }

private:
    ZyXMLItem m_root;
    ZyXMLItem* m_current = nullptr; ///< Null outside of the root.
    int m_depth = 0;
};

/// Also refuses what would grow beyond the limit when it is written, where some characters take six.
class ZySettingsParser final : public ZyXMLParser
{
public:
    ZySettingsParser(ZyStream& stream, std::int64_t limit) : m_stream(stream), m_limit(limit) {}

private:
    Next OnStartTag(ZyXMLItem& tag) override
    {
        Count(GetWrittenLength(tag));
        return ZyXMLParser::OnStartTag(tag);
    }

    Next OnText(const ZyString& text) override
    {
        Count(ZyGetEscapedLength(text));
        return ZyXMLParser::OnText(text);
    }

    /// What is as long already may stay so.
    void Count(std::size_t length)
    {
        m_written += static_cast<std::int64_t>(length);
        if (m_written > std::max(m_limit, m_stream.GetPosition()))
            ThrowInvalidContents("Its texts are too long.");
    }

    ZyStream& m_stream;
    const std::int64_t m_limit;
    std::int64_t m_written = 0;
};

/// Hands over each entry of a list as soon as it is complete.
class ZyListParser final : public ZyXMLParser
{
public:
    /// Of an entry, and of all that is outside of them. Settings may be written as digits, two for each byte.
    static constexpr ZyXML::Limits limits{2 * ZyXML::settingsLimits.bytes, ZyXML::settingsLimits.parts};

    ZyListParser(const ZyString& entryName, const ZyXML::TakeEntry& take) : m_entryName(entryName), m_take(take) {}

private:
    Next OnStartTag(ZyXMLItem& tag) override
    {
        const std::size_t length = GetWrittenLength(tag) + TakeCut(), parts = 1 + tag.GetAttributes().size();
        if (m_entry)
        {
            ++m_innerDepth;
            return AddToEntry(length, parts) ? ZyXMLParser::OnStartTag(tag) : Next::Continue;
        }
        const bool beginsEntry = GetCurrent() && tag.IsNamed(m_entryName);
        if (beginsEntry)
            AddToList(0, 6); // As much memory as this many parts take, it takes also when it is compressed.
        else
            AddToList(length, parts);
        ZyXMLParser::OnStartTag(tag);
        if (beginsEntry)
        {
            m_entry = GetCurrent();
            m_entrySize = {0, 0};
            AddToEntry(length, parts);
        }
        return Next::Continue;
    }

    Next OnEndTag(const ZyString& name) override
    {
        if (m_entry && m_innerDepth > 0)
        {
            --m_innerDepth;
            return GetCurrent() == m_entry ? Next::Continue : ZyXMLParser::OnEndTag(name);
        }
        const Next next = ZyXMLParser::OnEndTag(name);
        if (ZyXMLItem* const entry = std::exchange(m_entry, nullptr); entry && !m_take(*entry, m_entrySize))
            entry->GetParent()->RemoveSubItem(*entry);
        return next;
    }

    Next OnText(const ZyString& text) override
    {
        const std::size_t length = ZyGetEscapedLength(text) + TakeCut();
        if (!m_entry)
            AddToList(length, 0);
        return !m_entry || AddToEntry(length, 0) ? ZyXMLParser::OnText(text) : Next::Continue;
    }

    void OnTooLong() override { m_isCut = true; }

    /// How much longer the text or value was, at least.
    std::size_t TakeCut() { return std::exchange(m_isCut, false) ? limits.bytes : 0; }

    /// Returns whether the size is still within the limits.
    static bool Add(ZyXML::Limits& size, std::size_t length, std::size_t parts)
    {
        size.bytes += static_cast<std::int64_t>(length);
        size.parts += parts;
        return size.bytes <= limits.bytes && size.parts <= limits.parts;
    }

    void AddToList(std::size_t length, std::size_t parts)
    {
        if (!Add(m_listSize, length, parts))
            ThrowInvalidContents("It is too large.");
    }

    /// False when the entry has become too large: then its content is only counted.
    bool AddToEntry(std::size_t length, std::size_t parts)
    {
        const bool isKept = Add(m_entrySize, length, parts);
        if (!isKept)
            Empty(*m_entry);
        return isKept;
    }

    const ZyString& m_entryName;
    const ZyXML::TakeEntry& m_take;
    ZyXML::Limits m_listSize{0, 0}, m_entrySize{0, 0};
    ZyXMLItem* m_entry = nullptr; ///< That is being read.
    int m_innerDepth = 0;         ///< How many elements are open in it.
    bool m_isCut = false;         ///< Whether the next tag or text lacks the middle of something.
};

bool IsCompressed(ZyStream& stream)
{
    const std::int64_t start = stream.GetPosition();
    std::byte first{};
    const bool isEmpty = stream.Read(std::span(&first, 1)) == 0;
    stream.Seek(start);
    return !isEmpty &&
           (first & std::byte{15}) == std::byte{8}; // zlib's mark; no document begins with such a character.
}
} // namespace

ZyXMLItem ZyXML::Read(ZyStream& stream) { return ZyXMLParser().Read(stream); }

ZyXMLItem ZyXML::ReadCompressed(ZyStream& stream, const Limits& limits)
{
    const std::int64_t size = stream.GetSize() - stream.GetPosition();
    const std::size_t room = std::max(static_cast<std::size_t>(size) / bytesPerPart, limits.parts);
    const auto read = [parts = std::min(room, maximalParts)](ZyStream& document, std::int64_t longest) {
        return ZySettingsParser(document, longest).Read(document, {.parts = parts, .attributes = parts});
    };
    if (!IsCompressed(stream))
        return read(stream, limits.bytes);
    const std::int64_t longest = std::max(limits.bytes, honestRatio * size);
    ZyZLibStream document(stream, ZyZLibStream::Mode::Decompress, longest);
    return read(document, longest);
}

ZyXMLItem ZyXML::ReadList(ZyStream& stream, const ZyString& entryName, const TakeEntry& take)
{
    return ZyListParser(entryName, take).Read(stream, {.text = ZyListParser::limits.bytes});
}

ZyXMLItem ZyXML::ReadFile(const ZyString& path)
{
    ZyStdFileStream file(path, ZyStdFileStream::Mode::Read);
    return Read(file);
}

ZyXMLItem ZyXML::ReadHexText(const ZyXMLItem& item, const Limits& limits)
{
    ZyMemoryStream document;
    ZyDecodeHexCompressed(item, document, false);
    return ReadCompressed(document, limits);
}
