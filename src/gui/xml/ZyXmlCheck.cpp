#include "gui/xml/ZyXmlCheck.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyNameComparison.h"
#include "gui/xml/ZyXmlLoader.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace
{
using Kind = ZyAttributeTable::Kind;

/// Nothing unless the whole text is the number.
template <typename T, typename... Options>
std::optional<T> ParseWhole(std::string_view text, Options... options)
{
    T number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, options...);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

bool IsNumber(std::string_view text)
{
    const std::optional<double> number = ParseWhole<double>(text);
    return number && std::isfinite(*number);
}

bool IsVector(std::string_view text)
{
    const std::size_t comma = text.find_first_of(",;");
    return comma != text.npos && IsNumber(text.substr(0, comma)) && IsNumber(text.substr(comma + 1));
}

bool IsColor(std::string_view text)
{
    return (text.size() == 6 || text.size() == 8) && ParseWhole<std::uint32_t>(text, 16);
}

ZyString Describe(const ZyEnumNames& choices)
{
    constexpr int mostShown = 60;
    ZyString text = "one of";
    for (int index = 0; index < std::min(choices.GetCount(), mostShown); ++index)
        text += " \"" + choices.GetName(index) + "\"";
    return choices.GetCount() > mostShown ? text + " and others" : text;
}

bool Fits(const std::string& text, const ZyAttributeTable::Attribute& attribute)
{
    switch (attribute.kind)
    {
    case Kind::Integer:
    {
        const auto number = ParseWhole<std::int64_t>(text);
        return number && *number >= attribute.least && *number <= attribute.most;
    }
    case Kind::Number:
        return IsNumber(text);
    case Kind::Choice:
        return attribute.choices->Find(ZyString(text)).has_value();
    case Kind::Color:
        return IsColor(text);
    case Kind::Vector:
        return IsVector(text);
    case Kind::Text:
        break;
    }
    return true;
}

/// What a value must be that is no text.
ZyString Describe(const ZyAttributeTable::Attribute& attribute)
{
    switch (attribute.kind)
    {
    case Kind::Integer:
        return ZyFormat(attribute.most == attribute.least + 1 ? "{0} or {1}" : "a whole number from {0} to {1}",
                        attribute.least, attribute.most);
    case Kind::Number:
        return "a number";
    case Kind::Choice:
        return Describe(*attribute.choices);
    case Kind::Color:
        return "a colour in hexadecimal digits, RRGGBB or RRGGBBAA";
    case Kind::Vector:
        return "two numbers with a comma between them";
    case Kind::Text:
        break;
    }
    return {};
}

/// The element's name with its id, or else with its number among those of that name: button[id=Ok], button[2].
ZyString GetPlace(const ZyXMLItem& element)
{
    const ZyXMLItem* parent = element.GetParent();
    if (!parent)
        return element.GetName();
    int number = 1;
    for (const ZyXMLItem& sibling : parent->GetSubItems(element.GetName()))
    {
        if (&sibling == &element)
            break;
        ++number;
    }
    const ZyString* id = element.FindAttribute("id");
    return ZyFormat("{0}/{1}[{2}]", GetPlace(*parent), element.GetName(),
                    id ? "id=" + *id : ZyString::FromInteger(number));
}

int GetDepth(const ZyXMLItem& element) { return element.GetParent() ? GetDepth(*element.GetParent()) + 1 : 1; }
} // namespace

ZyXmlCheck::ZyXmlCheck(const ZyXMLItem& element) : m_element(element)
{
    if (GetDepth(element) > ZyXmlLoader::deepestNesting)
        Fail("The elements are nested too deeply.");
}

void ZyXmlCheck::Allow(const ZyAttributeTable::Attribute& attribute)
{
    m_knownAttributes.emplace_back(attribute.name);
    if (const ZyString* text = m_element.FindAttribute(attribute); text && !Fits(text->ToUTF8(), attribute))
        FailAt(attribute, Describe(attribute));
}

void ZyXmlCheck::Require(const ZyString& attribute)
{
    m_knownAttributes.push_back(attribute);
    if (!m_element.HasAttribute(attribute))
        Fail(ZyFormat("Could not find required attribute ({0}).", attribute));
}

void ZyXmlCheck::RefuseTheRest() const
{
    if (const ZyString& text = m_element.GetText(); !text.IsEmpty())
        Fail(ZyFormat("\"{0}\" belongs into an attribute.", text));
    for (const ZyAttribute& attribute : m_element.GetAttributes())
        if (std::ranges::none_of(m_knownAttributes,
                                 [&](const ZyString& name) { return ZyAreNamesEqual(name, attribute.name); }))
            Fail(ZyFormat("The attribute \"{0}\" is unknown here.", attribute.name));
}

void ZyXmlCheck::Each(const char* name, Function* check)
{
    m_knownElements.emplace_back(name);
    for (const ZyXMLItem& element : m_element.GetSubItems(name))
    {
        ZyXmlCheck inner(element);
        check(inner);
        inner.RefuseTheRest();
        if (const auto others = inner.GetOtherElements(); !others.empty())
            ZyXmlCheck(*others.front()).FailAsUnknown();
    }
}

void ZyXmlCheck::AtMostOne(const char* name, Function* check)
{
    for (const ZyXMLItem& element : m_element.GetSubItems(name))
        if (&element != m_element.FindSubItem(name))
            ZyXmlCheck(element).Fail(ZyFormat("Only one element \"{0}\" may stand here.", name));
    Each(name, check);
}

std::vector<const ZyXMLItem*> ZyXmlCheck::GetOtherElements() const
{
    std::vector<const ZyXMLItem*> others;
    for (const auto& element : m_element.GetSubItems())
        if (std::ranges::none_of(m_knownElements, [&](const ZyString& name) { return element->IsNamed(name); }))
            others.push_back(element);
    return others;
}

void ZyXmlCheck::Fail(const ZyString& message) const
{
    throw ZyException(GetPlace(m_element) + ": " + message, ZyErrorCode::Data);
}

void ZyXmlCheck::FailAsUnknown() const { Fail(ZyFormat("The element \"{0}\" is unknown here.", m_element.GetName())); }

void ZyXmlCheck::FailAt(const ZyString& attribute, const ZyString& expected) const
{
    Fail(ZyFormat("{0}=\"{1}\" is not {2}.", attribute, m_element.GetAttribute(attribute), expected));
}
