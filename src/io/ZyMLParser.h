#pragma once

#include "core/ZyObject.h"
#include "io/ZyXML.h"

#include <functional>
#include <limits>

/// Finds texts, tags and CDATA sections in markup and hands them to its operations; each of them can end the parse.
///
/// Runs of blanks in texts arrive as one blank. Attribute values stand in quotes of either kind or without any; line
/// ends and other control characters in quoted ones are left out, but not tabs. Comments, declarations and processing
/// instructions are skipped. Tags need not match each other.
class ZyMLParser : public ZyObject
{
public:
    /// Throws "Invalid file contents. ..." where it cannot make out the markup, or finds too much of it.
    void Parse(std::u16string_view text);

protected:
    /// Gives the next piece of a long text, of which no more than a part is in memory at a time. Empty at the end.
    using Source = std::function<ZyString()>;
    struct Limits
    {
        std::size_t parts = ZyXML::maximalParts;                    ///< More elements and attributes throw.
        std::size_t attributes = ZyXML::settingsLimits.parts;       ///< Of one element.
        std::size_t text = std::numeric_limits<std::size_t>::max(); ///< Of a longer one, OnTooLong hears.
    };
    void Parse(const Source& source, const Limits& limits);

    /// Which of a tag's attributes of one name is handed on.
    enum class RepeatedAttribute
    {
        FirstCounts,
        LastCounts
    };
    explicit ZyMLParser(RepeatedAttribute repeated = RepeatedAttribute::LastCounts) : m_repeated(repeated) {}

    enum class Next
    {
        Continue,
        Stop
    };

    /// The tag carries a name and attributes, and may be moved from.
    virtual Next OnStartTag(ZyXMLItem& tag) = 0;
    virtual Next OnEndTag(const ZyString& name) = 0; ///< Also called for a tag that ends itself: <item/>
    virtual Next OnText(const ZyString& text) = 0;   ///< Never empty.
    /// Throws. Otherwise the text, name or value comes next, but only its beginning and its end.
    virtual void OnTooLong();

    [[noreturn]] static void ThrowInvalidContents(const char* reason);
    static std::u16string_view TrimBlanks(std::u16string_view text);

private:
    class Reader;
    enum class TagEnd
    {
        None, ///< An attribute follows.
        Tag,
        Element ///< The tag ends its element too.
    };

    Next ReadMarkup(Reader& reader);
    Next ReadTag(Reader& reader);
    Next ReadEndTag(Reader& reader);
    Next ReadDeclaration(Reader& reader);
    TagEnd ReadAttributes(Reader& reader, ZyXMLItem& tag) const;
    static TagEnd ReadTagEnd(Reader& reader);

    RepeatedAttribute m_repeated;
};
