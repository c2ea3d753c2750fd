#pragma once

#include "core/text/ZyEnumNames.h"
#include "io/ZyXMLItem.h"

/// Says what one element of a description may hold, and throws, with the element's place, where it holds otherwise.
///
/// The controls' own readers take what they can make of any text. This is what turns a slip into a message. Attributes
/// may be missing unless they are required.
class ZyXmlCheck
{
public:
    using Names = std::initializer_list<const char*>;
    using Function = void(ZyXmlCheck& check);

    /// The element must outlive the check. Throws when it is nested too deeply.
    explicit ZyXmlCheck(const ZyXMLItem& element);

    const ZyXMLItem& GetElement() const { return m_element; }

    void Required(const char* attribute);
    void Texts(Names attributes); ///< Any will do.
    void Integers(Names attributes, std::int64_t least, std::int64_t most);
    void Integers(Names attributes); ///< Whatever an int holds.
    void Flags(Names attributes) { Integers(attributes, 0, 1); }
    void Lengths(Names attributes) { Integers(attributes, 0, longest); }
    void Offsets(Names attributes) { Integers(attributes, -longest, longest); }
    void Numbers(Names attributes);
    void Choice(const char* attribute, const ZyEnumNames& choices);
    void Color(const char* attribute);
    void Vector(const char* attribute);
    /// For the end: throws for an attribute that none of these has asked for.
    void RefuseOtherAttributes() const;

    /// Elements of that name may stand inside, and may hold nothing but what the function asks for.
    void Each(const char* name, Function* check);
    void AtMostOne(const char* name, Function* check);
    /// Those inside that neither of the two has asked for.
    std::vector<const ZyXMLItem*> GetOtherElements() const;

    [[noreturn]] void Fail(const ZyString& message) const;
    [[noreturn]] void FailAsUnknown() const;
    [[noreturn]] void FailAt(const char* attribute, const ZyString& expected) const;

private:
    static constexpr int longest = 10'000;

    const ZyXMLItem& m_element;
    std::vector<ZyString> m_knownElements, m_knownAttributes;
};
