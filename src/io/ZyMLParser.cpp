#include "io/ZyMLParser.h"

#include "core/files/ZyInvalidFile.h"
#include "core/text/ZyCharacters.h"
#include "core/text/ZyNameComparison.h"
#include "io/ZyXMLEntities.h"

#include <algorithm>
#include <optional>

namespace
{
constexpr const char* noEnd = "No ending delimiter found.";

bool IsSpecial(char16_t character) { return ZyEndsXMLName(character) && !ZyIsBlank(character); }

/// Every run of blanks becomes one blank.
std::u16string JoinBlanks(std::u16string_view text)
{
    std::u16string joined;
    joined.reserve(text.size());
    for (const char16_t character : text)
        if (!ZyIsBlank(character))
            joined += character;
        else if (!joined.ends_with(u' '))
            joined += u' ';
    return joined;
}
} // namespace

/// Takes the markup apart from the front.
class ZyMLParser::Reader
{
public:
    Reader(std::u16string_view text, std::size_t maximalParts) : m_rest(text), m_maximalParts(maximalParts) {}

    bool IsEnd() const { return m_rest.empty(); }

    /// The next character that is not blank, which stays unread, or 0 at the end.
    char16_t Peek()
    {
        ReadTo(std::ranges::find_if_not(m_rest, ZyIsBlank));
        return IsEnd() ? u'\0' : m_rest.front();
    }

    bool Take(char16_t character)
    {
        const bool isNext = Peek() == character;
        m_rest.remove_prefix(isNext ? 1 : 0);
        return isNext;
    }

    bool TakeSpecial() { return IsSpecial(Peek()) && Take(m_rest.front()); }

    void Require(char16_t character, const char* failure)
    {
        if (!Take(character))
            ThrowInvalidContents(failure);
    }

    ZyString ReadWord()
    {
        Peek();
        return ReadTo(std::ranges::find_if(m_rest, ZyEndsXMLName));
    }

    /// Of an element or attribute.
    ZyString ReadName()
    {
        if (++m_parts > m_maximalParts)
            ThrowInvalidContents("It has too many elements.");
        return ReadWord();
    }

    std::u16string_view ReadText() { return ReadTo(std::ranges::find(m_rest, u'<')); }

    /// The delimiter is skipped.
    std::u16string_view ReadUntil(std::u16string_view delimiter)
    {
        const auto found = std::ranges::search(m_rest, delimiter);
        if (found.empty())
            ThrowInvalidContents(noEnd);
        const auto text = ReadTo(found.begin());
        m_rest.remove_prefix(delimiter.size());
        return text;
    }

    ZyString ReadValue()
    {
        const std::u16string_view quote = Take(u'"') ? u"\"" : Take(u'\'') ? u"'" : u"";
        if (quote.empty())
        {
            TakeSpecial();
            return ZyDecodeEntities(ReadWord());
        }
        const auto breaksLine = [](char16_t character) { return character == u'\n' || character == u'\r'; };
        const std::u16string_view value = ReadUntil(quote);
        if (std::ranges::none_of(value, breaksLine))
            return ZyDecodeEntities(value);
        std::u16string joined(value);
        std::erase_if(joined, breaksLine);
        return ZyDecodeEntities(joined);
    }

    /// The rest of a document type. It may hold declarations of its own, and any sign where that means nothing.
    void SkipDocumentType()
    {
        constexpr std::pair<std::u16string_view, std::u16string_view> opaque[] = {
            {u"<!--", u"-->"}, {u"<?", u"?>"}, {u"\"", u"\""}, {u"'", u"'"}};
        for (int open = 1; open > 0;)
        {
            ReadTo(std::ranges::find_first_of(m_rest, std::u16string_view(u"<>\"'")));
            const auto isNext = [this](const auto& delimiters) { return m_rest.starts_with(delimiters.first); };
            if (const auto next = std::ranges::find_if(opaque, isNext); next != std::end(opaque))
            {
                m_rest.remove_prefix(next->first.size());
                ReadUntil(next->second);
            }
            else if (Take(u'<'))
                ++open;
            else
            {
                Require(u'>', noEnd);
                --open;
            }
        }
    }

    /// The rest of a processing instruction, which may be anything. A lone bracket, too, ends the XML declaration.
    void SkipInstruction()
    {
        const bool isDeclaration = m_rest.starts_with(u"xml") && m_rest.size() > 3 && ZyIsBlank(m_rest[3]);
        ReadUntil(isDeclaration ? u">" : u"?>");
    }

    // Of the present tag. Their memory serves all tags.
    ZyString tagName;
    std::vector<ZyAttribute> attributes;

private:
    std::u16string_view ReadTo(std::u16string_view::iterator end)
    {
        const auto text = m_rest.substr(0, static_cast<std::size_t>(end - m_rest.begin()));
        m_rest.remove_prefix(text.size());
        return text;
    }

    std::u16string_view m_rest;
    const std::size_t m_maximalParts;
    std::size_t m_parts = 0;
};

void ZyMLParser::ThrowInvalidContents(const char* reason) { throw ZyInvalidFile(reason); }

std::u16string_view ZyMLParser::TrimBlanks(std::u16string_view text)
{
    while (!text.empty() && ZyIsBlank(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && ZyIsBlank(text.back()))
        text.remove_suffix(1);
    return text;
}

void ZyMLParser::Parse(std::u16string_view text, std::size_t maximalParts)
{
    Reader reader(text, maximalParts);
    while (!reader.IsEnd())
    {
        std::u16string run = JoinBlanks(reader.ReadText());
        if (reader.IsEnd() && run.ends_with(u' '))
            run.pop_back();
        if (!run.empty() && OnText(ZyDecodeEntities(run)) == Next::Stop)
            return;
        if (reader.Take(u'<') && ReadMarkup(reader) == Next::Stop)
            return;
    }
}

ZyMLParser::Next ZyMLParser::ReadMarkup(Reader& reader)
{
    if (reader.Take(u'/'))
        return ReadEndTag(reader);
    if (reader.Take(u'!'))
        return ReadDeclaration(reader);
    if (reader.Take(u'?'))
    {
        reader.SkipInstruction();
        return Next::Continue;
    }
    return reader.TakeSpecial() ? Next::Continue : ReadTag(reader);
}

ZyMLParser::Next ZyMLParser::ReadEndTag(Reader& reader)
{
    const ZyString name = reader.ReadWord();
    reader.Require(u'>', "Invalid closing element syntax.");
    return OnEndTag(name);
}

ZyMLParser::Next ZyMLParser::ReadDeclaration(Reader& reader)
{
    if (reader.Take(u'['))
    {
        const bool isText = AreNamesEqual(TrimBlanks(reader.ReadUntil(u"[")), u"CDATA");
        const ZyString text = JoinBlanks(TrimBlanks(reader.ReadUntil(u"]]>")));
        return isText && !text.IsEmpty() ? OnText(text) : Next::Continue;
    }
    if (reader.Take(u'-'))
        reader.ReadUntil(u"-->");
    else if (AreNamesEqual(reader.ReadWord(), u"DOCTYPE"))
        reader.SkipDocumentType();
    else
        reader.ReadUntil(u">");
    return Next::Continue;
}

ZyMLParser::Next ZyMLParser::ReadTag(Reader& reader)
{
    ZyXMLItem tag(reader.ReadName());
    const ZyString& name = reader.tagName = tag.GetName();
    if (name.IsEmpty())
        ThrowInvalidContents("No element name found.");
    const TagEnd end = ReadAttributes(reader, tag);
    const Next next = OnStartTag(tag);
    return end == TagEnd::Element && next == Next::Continue ? OnEndTag(name) : next;
}

ZyMLParser::TagEnd ZyMLParser::ReadAttributes(Reader& reader, ZyXMLItem& tag) const
{
    std::vector<ZyAttribute>& attributes = reader.attributes;
    attributes.clear();
    auto end = ReadTagEnd(reader);
    for (; end == TagEnd::None; end = ReadTagEnd(reader))
    {
        ZyString name = reader.ReadName();
        reader.Require(u'=', "Invalid character found where attribute expected.");
        attributes.push_back({std::move(name), reader.ReadValue()});
    }
    if (m_repeated == RepeatedAttribute::FirstCounts)
        std::ranges::reverse(attributes);
    tag.SetAttributes({std::move_iterator(attributes.begin()), std::move_iterator(attributes.end())});
    return end;
}

ZyMLParser::TagEnd ZyMLParser::ReadTagEnd(Reader& reader)
{
    if (reader.Take(u'>'))
        return TagEnd::Tag;
    if (reader.Take(u'/'))
        reader.Require(u'>', "Invalid element finishing sequence.");
    else if (reader.Take(u'?'))
        reader.Require(u'>', "Invalid special element sequence.");
    else if (IsSpecial(reader.Peek()))
        ThrowInvalidContents("Special character found where attribute expected.");
    else
        return TagEnd::None;
    return TagEnd::Element;
}
