#include "io/ZyXMLEntities.h"

#include "core/text/ZyCharacters.h"
#include "core/text/ZyNameComparison.h"

#include <algorithm>
#include <span>

namespace
{
struct Entity
{
    char16_t character;
    std::u16string_view name;
};

constexpr char16_t byteOrderMark = 0xFEFF;

constexpr Entity entities[] = {{u'&', u"amp"},   {u'<', u"lt"},   {u'>', u"gt"},
                               {u'\'', u"apos"}, {u'"', u"quot"}, {byteOrderMark, u"#65279"},
                               {u'\n', u"#10"},  {u'\t', u"#9"},  {u'\r', u"#13"}};
constexpr auto ofTexts = std::span(entities).first(7); ///< The others are only needed in attributes.

/// No document may hold these, and one zero character would end it for its reader.
bool IsForbidden(char16_t character)
{
    return (character < u' ' && character != u'\t' && character != u'\n' && character != u'\r') || character >= 0xFFFE;
}

/// No other characters are lost on the way to a reader, or changed.
bool MayBeLost(char16_t character) { return character >= 0xD800; }

ZyString Escape(std::u16string_view text, std::span<const Entity> escaped)
{
    std::u16string result;
    result.reserve(text.size());
    for (const char16_t character : text)
        if (const auto entity = std::ranges::find(escaped, character, &Entity::character); entity != escaped.end())
            result.append(u"&").append(entity->name).append(u";");
        else if (!IsForbidden(character))
            result += character;
    return result;
}

std::u16string GetNumericCharacter(std::u16string_view digits)
{
    const bool isHexadecimal = digits.starts_with(u'x') || digits.starts_with(u'X');
    const ZyString number(digits.substr(isHexadecimal ? 1 : 0));
    std::size_t length = 0;
    const std::int64_t value = number.ParseInteger(isHexadecimal ? 16 : 10, &length);
    if (length == 0 || length < number.GetLength() || value <= 0 || value > 0x10FFFF || (value >> 11) == 0x1B ||
        (value <= 0xFFFF && IsForbidden(static_cast<char16_t>(value))))
        return {};
    return std::u16string(ZyString(static_cast<char32_t>(value)));
}

/// Empty for an unknown name.
std::u16string GetCharacter(std::u16string_view name)
{
    if (name.starts_with(u'#'))
        return GetNumericCharacter(name.substr(1));
    const auto entity = std::ranges::find_if(entities, [&](const Entity& e) { return ZyAreNamesEqual(e.name, name); });
    return entity == std::end(entities) ? std::u16string() : std::u16string(1, entity->character);
}
} // namespace

ZyString ZyEscapeText(std::u16string_view text) { return Escape(text, ofTexts); }
ZyString ZyEscapeAttribute(std::u16string_view value) { return Escape(value, entities); }

std::size_t ZyGetEscapedLength(std::u16string_view text)
{
    std::size_t length = text.size();
    for (const auto& [character, name] : entities)
        length += static_cast<std::size_t>(std::ranges::count(text, character)) * (name.size() + 1);
    return length;
}

ZyString ZyDecodeEntities(std::u16string_view text)
{
    constexpr std::size_t maximalLength = 12;
    std::u16string decoded;
    std::size_t start = 0;
    while ((start = text.find(u'&')) != text.npos)
    {
        decoded += text.substr(0, start);
        text.remove_prefix(start + 1);
        const std::size_t end = text.substr(0, maximalLength).find(u';');
        const std::u16string character = end == text.npos ? u"" : GetCharacter(text.substr(0, end));
        decoded += character.empty() ? u"&" : character;
        text.remove_prefix(character.empty() ? 0 : end + 1);
    }
    decoded += text;
    return decoded;
}

ZyString ZyCleanXML(ZyString text)
{
    if (std::ranges::none_of(text, MayBeLost))
        return text;
    std::u16string cleaned(ZyString(text.ToUTF8()));
    std::erase_if(cleaned, [](char16_t character) { return character == byteOrderMark || character >= 0xFFFE; });
    return cleaned;
}

bool ZyIsXMLName(std::u16string_view text)
{
    return !text.empty() && text.front() != u'?' && std::ranges::none_of(text, ZyEndsXMLName) &&
           (std::ranges::none_of(text, MayBeLost) || ZyCleanXML(text) == ZyString(text));
}

ZyString ZyMakeXMLName(std::u16string_view text)
{
    constexpr std::u16string_view digits = u"0123456789ABCDEF";
    std::u16string name;
    for (const char16_t character : ZyCleanXML(text))
        if (ZyEndsXMLName(character) || (character == u'?' && name.empty()))
            name.append(u"_x00").append({digits[character >> 4], digits[character & 15], u'_'});
        else
            name += character;
    return name;
}

bool ZyEndsXMLName(char16_t character)
{
    return ZyIsBlank(character) || std::u16string_view(u"<>\"/!=").find(character) != std::u16string_view::npos;
}

bool ZyBreaksXMLName(char16_t character)
{
    return character <= u' ' || std::u16string_view(u"<>/=\"'&!?").find(character) != std::u16string_view::npos;
}
