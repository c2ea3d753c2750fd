#pragma once

#include "core/ZyObject.h"
#include "io/ZyXML.h"

/// Finds texts, tags and CDATA sections in markup and hands them to its operations; each of them can end the parse.
///
/// Runs of blanks in texts arrive as one blank. Attribute values stand in quotes of either kind or without any; line
/// ends in quoted ones are left out. Comments, declarations and processing instructions are skipped. Tags need not
/// match each other.
class ZyMLParser : public ZyObject
{
public:
    /// Throws "Invalid file contents. ..." where it cannot make out the markup, or finds more elements and attributes.
    void Parse(std::u16string_view text, std::size_t maximalParts = ZyXML::maximalParts);

protected:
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
