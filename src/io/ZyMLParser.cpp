/*
 * Parses XML-like markup that arrives in pieces, and reports it through OnText, OnStartTag and
 * OnEndTag. Parse takes a run of text and a piece of markup in turn, and ReadMarkup picks the
 * method for the latter by its first sign. They share one Reader, whose buffer holds the unread
 * input and gets more from the source whenever a search runs past its end. A callback that returns
 * Stop ends the parse without another call.
 */
#include "io/ZyMLParser.h"

#include "core/files/ZyInvalidFile.h"
#include "core/text/ZyCharacters.h"
#include "core/text/ZyNameComparison.h"
#include "io/ZyXMLEntities.h"

#include <algorithm>
#include <utility>

namespace
{
constexpr const char *noEnd = "No ending delimiter found.", *tooManyParts = "It has too many elements.";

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

/// Takes the markup apart from the front. A view that it returns holds until the next call.
class ZyMLParser::Reader
{
public:
    Reader(ZyMLParser& parser, const Source& source, const Limits& limits)
        : m_parser(parser), m_source(source), m_limits(limits)
    {}

    // Asks the source only when nothing is left, so it may replace the buffer and end the life of
    // earlier views.
    bool IsEnd() { return m_rest.empty() && ReadMore(0) == 0; }

    /// The next character that is not blank, which stays unread, or 0 at the end.
    char16_t Peek()
    {
        // A piece may consist of blanks alone, so the search goes on into the next one.
        while (!IsEnd())
        {
            m_rest = {std::ranges::find_if_not(m_rest, ZyIsBlank), m_rest.end()};
            if (!m_rest.empty())
                return m_rest.front();
        }
        return u'\0';
    }

    // Blanks in front are skipped even when another character follows them. That is why blanks may
    // stand between the signs of a tag.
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
        // Skips blanks in front, without which the word would end before it began. It is still
        // empty when a sign that ends names comes first.
        Peek();
        const auto findEnd = [](auto rest) {
            return static_cast<std::size_t>(std::ranges::find_if(rest, ZyEndsXMLName) - rest.begin());
        };
        return ReadTo(findEnd, m_limits.text);
    }

    /// Of an element or attribute.
    ZyString ReadName()
    {
        // Counts over the whole document, elements and attributes together. End tags use ReadWord
        // and don't count.
        if (++m_parts > m_limits.parts)
            ThrowInvalidContents(tooManyParts);
        return ReadWord();
    }

    std::u16string_view ReadText() { return ReadToAny(u"<", m_limits.text); }

    /// The delimiter is skipped.
    std::u16string_view ReadUntil(std::u16string_view delimiter) { return ReadUntil(delimiter, m_limits.text); }
    // The limit of 0 lets ReadMore drop what has been searched, so a long comment neither fills
    // the memory nor counts as too long.
    void SkipUntil(std::u16string_view delimiter) { ReadUntil(delimiter, 0); }

    ZyString ReadValue()
    {
        const std::u16string_view quote = Take(u'"') ? u"\"" : Take(u'\'') ? u"'" : u"";
        if (quote.empty())
        {
            // An unquoted value may begin with one special sign, which is dropped. ReadWord would
            // otherwise stop at it and return nothing.
            TakeSpecial();
            return ZyDecodeEntities(ReadWord());
        }
        // Line breaks and other control characters vanish without a blank in their place, so "a",
        // a line break and "b" give "ab". Tabs stay. This happens before entities are decoded, so
        // it doesn't touch what those stand for.
        const auto isLeftOut = [](char16_t character) { return character < u' ' && character != u'\t'; };
        const std::u16string_view value = ReadUntil(quote);
        if (std::ranges::none_of(value, isLeftOut))
            return ZyDecodeEntities(value);
        std::u16string joined(value);
        std::erase_if(joined, isLeftOut);
        return ZyDecodeEntities(joined);
    }

    void ReadAttribute()
    {
        // This limit is for a single tag, because the list is cleared for each one; ReadName
        // checks the total.
        if (attributes.size() >= m_limits.attributes)
            ThrowInvalidContents(tooManyParts);
        ZyString name = ReadName();
        Require(u'=', "Invalid character found where attribute expected.");
        attributes.push_back({std::move(name), ReadValue()});
    }

    /// The rest of a document type. It may hold declarations of its own, and any sign where that means nothing.
    void SkipDocumentType()
    {
        // Brackets inside these don't count. The first two begin with a bracket themselves, so
        // they must be tried before a plain one is taken.
        constexpr std::pair<std::u16string_view, std::u16string_view> opaque[] = {
            {u"<!--", u"-->"}, {u"<?", u"?>"}, {u"\"", u"\""}, {u"'", u"'"}};
        // Counts open brackets, beginning with the one of the document type. An entity declaration
        // inside raises it to 2, a closing bracket within its quoted value is skipped, its own end
        // brings it back to 1, and the end of the document type to 0.
        for (int open = 1; open > 0;)
        {
            ReadToAny(u"<>\"'", 0);
            // The longest opening sign has four characters and may be split between two pieces.
            Hold(4);
            const auto isNext = [this](const auto& delimiters) { return m_rest.starts_with(delimiters.first); };
            if (const auto next = std::ranges::find_if(opaque, isNext); next != std::end(opaque))
            {
                m_rest.remove_prefix(next->first.size());
                SkipUntil(next->second);
            }
            else if (Take(u'<'))
                ++open;
            else
            {
                // Also throws when the input ends while a bracket is still open.
                Require(u'>', noEnd);
                --open;
            }
        }
    }

    /// The rest of a processing instruction, which may be anything. A lone bracket, too, ends the XML declaration.
    void SkipInstruction()
    {
        // The character after "xml" is needed as well: a blank there makes it the declaration,
        // while "xml-stylesheet" is an ordinary instruction.
        Hold(4);
        const bool isDeclaration = m_rest.starts_with(u"xml") && m_rest.size() > 3 && ZyIsBlank(m_rest[3]);
        SkipUntil(isDeclaration ? u">" : u"?>");
    }

    // Of the present tag. Their memory serves all tags.
    ZyString tagName;
    std::vector<ZyAttribute> attributes;

private:
    // As in "]]>". A longer delimiter would need a higher number here, or it could be missed where
    // two pieces meet.
    static constexpr std::size_t longestDelimiter = 3;

    /// All up to the first place that the function finds, or to the end.
    std::u16string_view ReadTo(auto find, std::size_t longest)
    {
        // When nothing is found, this is the size of the rest or npos, and the loop condition
        // covers both.
        std::size_t length = find(m_rest);
        while (length >= m_rest.size())
        {
            const std::size_t added = ReadMore(longest);
            if (added == 0)
                break;
            // A delimiter may have begun in what was searched before.
            const std::size_t before = m_rest.size() - added, start = before - std::min(before, longestDelimiter - 1);
            // If "ab]]" was searched before and ">c" arrives, the search starts again at 4 - 2 =
            // 2, finds "]]>" there and gives a length of 2, so the text is "ab". The inner minimum
            // keeps npos from overflowing when the start is added.
            length = start + std::min(std::size_t{find(m_rest.substr(start))}, m_rest.size());
        }
        const auto text = m_rest.substr(0, length);
        m_rest.remove_prefix(text.size());
        return text;
    }

    std::u16string_view ReadToAny(std::u16string_view characters, std::size_t longest)
    {
        return ReadTo([=](auto rest) { return rest.find_first_of(characters); }, longest);
    }

    std::u16string_view ReadUntil(std::u16string_view delimiter, std::size_t longest)
    {
        const auto text = ReadTo([=](auto rest) { return rest.find(delimiter); }, longest);
        // A delimiter that was found still stands at the front of the rest, so an empty rest means
        // that there was none.
        if (m_rest.empty())
            ThrowInvalidContents(noEnd);
        m_rest.remove_prefix(delimiter.size());
        return text;
    }

    /// Lets the rest have so many characters, if there are as many.
    void Hold(std::size_t count)
    {
        while (m_rest.size() < count && ReadMore(m_limits.text) > 0)
            continue;
    }

    /// Adds a piece to the rest, which may be the beginning of a text: of that, only so much is kept. Returns how many
    /// characters came, and 0 at the end.
    std::size_t ReadMore(std::size_t longest)
    {
        // Drops what has been read already, which is why views from earlier calls end here.
        m_buffer.erase(0, m_buffer.size() - m_rest.size());
        // The last three characters are held back, as a delimiter may have begun in them. With a
        // limit of 10 and 20 unread characters, 17 exceeds 10, so 7 are erased, and the first 10
        // and the last 3 remain.
        if (const std::size_t end = m_buffer.size() - std::min(m_buffer.size(), longestDelimiter); end > longest)
        {
            m_buffer.erase(longest, end - longest);
            if (longest > 0) // Else it is skipped anyway.
                m_parser.OnTooLong();
        }
        const ZyString piece = m_source();
        m_buffer += piece;
        // The buffer may have moved or shrunk, so the view must be set anew before anything reads
        // it.
        m_rest = m_buffer;
        // An empty piece means the end, so a source must not return one while more is to come.
        return piece.GetLength();
    }

    ZyMLParser& m_parser;
    const Source& m_source;
    const Limits m_limits;
    std::u16string m_buffer;
    std::u16string_view m_rest; ///< The end of the buffer, which is still to be read.
    std::size_t m_parts = 0;
};

void ZyMLParser::ThrowInvalidContents(const char* reason) { throw ZyInvalidFile(reason); }

void ZyMLParser::OnTooLong() { ThrowInvalidContents("One of its texts is too long."); }

std::u16string_view ZyMLParser::TrimBlanks(std::u16string_view text)
{
    while (!text.empty() && ZyIsBlank(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && ZyIsBlank(text.back()))
        text.remove_suffix(1);
    return text;
}

void ZyMLParser::Parse(std::u16string_view text)
{
    // The first call hands over the whole text and leaves an empty one, which the second call
    // returns as the end.
    Parse([&text] { return ZyString(std::exchange(text, {})); }, {});
}

void ZyMLParser::Parse(const Source& source, const Limits& limits)
{
    Reader reader(*this, source, limits);
    while (!reader.IsEnd())
    {
        // Copied before IsEnd is asked, which may read on and invalidate the view.
        std::u16string run = JoinBlanks(reader.ReadText());
        // Blanks at the very end of the document are dropped. Between two tags they still reach
        // OnText, as one blank.
        if (reader.IsEnd() && run.ends_with(u' '))
            run.pop_back();
        // Entities are decoded after blanks are joined, so blanks that they stand for are kept as
        // they are.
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
    // A special sign right after the opening bracket makes no tag: both are dropped, and what
    // follows is read as text.
    return reader.TakeSpecial() ? Next::Continue : ReadTag(reader);
}

ZyMLParser::Next ZyMLParser::ReadEndTag(Reader& reader)
{
    // The name isn't compared with the open element here; that is left to OnEndTag.
    const ZyString name = reader.ReadWord();
    reader.Require(u'>', "Invalid closing element syntax.");
    return OnEndTag(name);
}

ZyMLParser::Next ZyMLParser::ReadDeclaration(Reader& reader)
{
    if (reader.Take(u'['))
    {
        // Sections of another kind are read to their end as well, but not reported.
        const bool isText = ZyAreNamesEqual(TrimBlanks(reader.ReadUntil(u"[")), u"CDATA");
        // Entities are not decoded here, since an ampersand in such a section is plain text.
        // Blanks are trimmed and joined all the same.
        const ZyString text = JoinBlanks(TrimBlanks(reader.ReadUntil(u"]]>")));
        return isText && !text.IsEmpty() ? OnText(text) : Next::Continue;
    }
    if (reader.Take(u'-'))
        reader.SkipUntil(u"-->");
    else if (ZyAreNamesEqual(reader.ReadWord(), u"DOCTYPE"))
        reader.SkipDocumentType();
    else
        reader.SkipUntil(u">");
    return Next::Continue;
}

ZyMLParser::Next ZyMLParser::ReadTag(Reader& reader)
{
    ZyXMLItem tag(reader.ReadName());
    // Kept apart from the tag, so the name for OnEndTag doesn't depend on what OnStartTag does
    // with the tag.
    const ZyString& name = reader.tagName = tag.GetName();
    if (name.IsEmpty())
        ThrowInvalidContents("No element name found.");
    const TagEnd end = ReadAttributes(reader, tag);
    const Next next = OnStartTag(tag);
    // An element that closes itself gets its end reported at once, so the receiver sees the same
    // pair of calls as for one with a separate end tag. After Stop, that second call is left out.
    return end == TagEnd::Element && next == Next::Continue ? OnEndTag(name) : next;
}

ZyMLParser::TagEnd ZyMLParser::ReadAttributes(Reader& reader, ZyXMLItem& tag) const
{
    std::vector<ZyAttribute>& attributes = reader.attributes;
    attributes.clear();
    auto end = ReadTagEnd(reader);
    for (; end == TagEnd::None; end = ReadTagEnd(reader))
        reader.ReadAttribute();
    // Turns the order round, so that of two attributes with the same name the one written first is
    // handed over last.
    if (m_repeated == RepeatedAttribute::FirstCounts)
        std::ranges::reverse(attributes);
    // Moves the names and values out; the emptied entries are cleared at the next tag.
    tag.SetAttributes({std::move_iterator(attributes.begin()), std::move_iterator(attributes.end())});
    return end;
}

// Returns None when an attribute should follow, having consumed nothing but blanks. A slash or
// question mark must be followed by the closing bracket, and either one ends the element itself,
// not just its tag.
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
