#include "core/ZyException.h"
#include "core/text/ZyEncoding.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyTranslate.h"
#include "io/ZyHexData.h"
#include "io/ZyMLParser.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyStdFileStream.h"
#include "io/ZyXML.h"
#include "io/ZyZLibStream.h"

#include <algorithm>

namespace
{
/// Builds the tree of the first element that it meets and stops at its end.
class ZyXMLParser final : public ZyMLParser
{
public:
    ZyXMLItem Read(std::u16string_view document, std::size_t maximalParts = ZyXML::maximalParts)
    {
        Parse(document, maximalParts);
        if (m_current)
            ThrowInvalidContents("The end of an element is missing.");
        if (m_root.GetName().IsEmpty())
            throw ZyException(ZyTranslate("The XML does not contain any elements."));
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

private:
    ZyXMLItem m_root;
    ZyXMLItem* m_current = nullptr; ///< Null outside of the root.
    int m_depth = 0;
};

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
    value.remove_prefix(std::min(value.find_first_not_of(u" \t\r\n=\"'"), value.size()));
    return value.substr(0, value.find_first_of(u" \t\r\n\"'?"));
}

/// Other programs' names for encodings that ZyEncoding knows. A text in ASCII is one in UTF-8, too.
ZyString GetKnownName(const ZyString& encoding)
{
    constexpr std::pair<std::u16string_view, std::u16string_view> names[] = {
        {u"us-ascii", u"utf-8"}, {u"ascii", u"utf-8"}, {u"latin1", u"iso-8859-1"}, {u"latin-1", u"iso-8859-1"}};
    const auto other = std::ranges::find_if(names, [&](auto& name) { return AreNamesEqual(name.first, encoding); });
    return other == std::end(names) ? encoding : ZyString(other->second);
}

/// Nothing unless the document begins with the byte-order mark of UTF-16, or with a bracket in it.
std::optional<ZyString> DecodeUTF16(std::string_view document)
{
    using namespace std::string_view_literals;
    const auto begins = [document](auto... starts) { return (document.starts_with(starts) || ...); };
    const bool isBigEndian = begins("\xFE\xFF"sv, "\0<"sv);
    if (!isBigEndian && !begins("\xFF\xFE"sv, "<\0"sv))
        return std::nullopt;
    std::string units(document);
    for (std::size_t place = 1; isBigEndian && place < units.size(); place += 2)
        std::swap(units[place - 1], units[place]);
    const ZyString text = ZyEncoding::GetCodec("utf-16").Decode(units);
    return text.Mid(text.Find(u"\uFEFF") == 0 ? 1 : 0);
}

ZyString Decode(std::string_view document)
{
    if (std::optional<ZyString> text = DecodeUTF16(document))
        return std::move(*text);
    const bool hasUTF8Mark = document.starts_with("\xEF\xBB\xBF"); // It says more than the declaration.
    return ZyEncoding::GetCodec(hasUTF8Mark ? "utf-8" : GetKnownName(GetDeclaredEncoding(document))).Decode(document);
}

/// The bytes are gone when it returns, so that the tree can take their memory.
ZyString ReadAndDecode(ZyStream& stream)
{
    ZyMemoryStream document;
    stream.CopyTo(document);
    const auto bytes = document.GetData();
    return Decode({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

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

ZyXMLItem ZyXML::Read(ZyStream& stream) { return ZyXMLParser().Read(ReadAndDecode(stream)); }

ZyXMLItem ZyXML::ReadCompressed(ZyStream& stream, const Limits& limits)
{
    if (!IsCompressed(stream))
        return Read(stream);
    ZyZLibStream document(stream, ZyZLibStream::Mode::Decompress, limits.bytes);
    return ZyXMLParser().Read(ReadAndDecode(document), limits.parts);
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
