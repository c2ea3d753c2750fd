#include "core/text/ZyPatternPiece.h"

#include "core/ZyException.h"

namespace
{
char16_t TakeCharacter(std::u16string_view& pattern)
{
    if (pattern.empty())
        throw ZyException("Formatting string ends in an argument specification.");
    const char16_t character = pattern.front();
    pattern.remove_prefix(1);
    return character;
}

/// A field has a fixed width, so that "{0.12}" and "{0:04}" need no separator behind their numbers.
int TakeNumber(std::u16string_view& pattern, std::size_t maximalLength)
{
    std::size_t length = 0;
    const auto value = ZyString(pattern.substr(0, maximalLength)).ParseInteger(10, &length);
    pattern.remove_prefix(length);
    return static_cast<int>(value);
}

ZyPlaceholder TakePlaceholder(std::u16string_view& pattern)
{
    ZyPlaceholder placeholder{.index = TakeNumber(pattern, 3)};
    while (true)
        switch (const char16_t option = TakeCharacter(pattern))
        {
        case u'}':
            return placeholder;
        case u'x':
            placeholder.isHexadecimal = true;
            break;
        case u'+':
            placeholder.showsPlus = true;
            break;
        case u' ':
        case u'0':
            placeholder.fill = option;
            placeholder.width = TakeNumber(pattern, 2);
            break;
        case u'.':
            placeholder.decimals = TakeNumber(pattern, 2);
            break;
        }
}
} // namespace

std::optional<ZyPatternPiece> ZyTakePatternPiece(std::u16string_view& pattern)
{
    if (pattern.empty() || pattern == u"}")
        return std::nullopt;
    const char16_t character = TakeCharacter(pattern);
    if (character == u'{' && !pattern.starts_with(u'{'))
        return ZyPatternPiece{.placeholder = TakePlaceholder(pattern)};
    return ZyPatternPiece{.literal = character == u'{' || character == u'}' ? TakeCharacter(pattern) : character};
}
