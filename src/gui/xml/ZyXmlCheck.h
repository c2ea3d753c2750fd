#pragma once

#include "gui/base/ZyAttributeTable.h"
#include "io/ZyXMLItem.h"

/// Says what one element of a description may hold, and throws, with the element's place, where it holds otherwise.
///
/// The controls' own readers take what they can make of any text. This is what turns a slip into a message. Attributes
/// may be missing unless they are required.
class ZyXmlCheck
{
public:
    using Function = void(ZyXmlCheck& check);

    /// The element must outlive the check. Throws when it is nested too deeply.
    explicit ZyXmlCheck(const ZyXMLItem& element);

    const ZyXMLItem& GetElement() const { return m_element; }

    /// The element may have the attribute, if its value fits.
    void Allow(const ZyAttributeTable::Attribute& attribute);
    template <std::derived_from<ZyAttributeTable> Table>
    void Allow(const Table& table)
    {
        for (const ZyAttributeTable::Attribute& attribute : ZyGetAttributes(table))
            Allow(attribute);
    }
    /// The element must have it; any text will do.
    void Require(const ZyString& attribute);
    /// For the end: throws for an attribute that none of these has asked for, and for text, which nothing reads.
    void RefuseTheRest() const;

    /// Elements of that name may stand inside, and may hold nothing but what the function asks for.
    void Each(const char* name, Function* check);
    void AtMostOne(const char* name, Function* check);
    /// Those inside that neither of the two has asked for.
    std::vector<const ZyXMLItem*> GetOtherElements() const;

    [[noreturn]] void Fail(const ZyString& message) const;
    [[noreturn]] void FailAsUnknown() const;
    [[noreturn]] void FailAt(const ZyString& attribute, const ZyString& expected) const;

private:
    const ZyXMLItem& m_element;
    std::vector<ZyString> m_knownElements, m_knownAttributes;
};
