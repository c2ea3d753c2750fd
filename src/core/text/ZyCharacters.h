#pragma once

#include <string_view>

// Single UTF-16 units. Unlike <cctype>, these never ask the host's locale, and most know only ASCII.

/// The blank itself, and all control characters below it.
constexpr bool ZyIsBlank(char16_t character) { return character <= u' '; }
constexpr bool ZyIsDigit(char16_t character) { return character >= u'0' && character <= u'9'; }

constexpr char16_t ZyToLower(char16_t character)
{
    return character >= u'A' && character <= u'Z' ? static_cast<char16_t>(character + 0x20) : character;
}

constexpr char16_t ZyToUpper(char16_t character)
{
    return character >= u'a' && character <= u'z' ? static_cast<char16_t>(character - 0x20) : character;
}

/// Letters of all alphabets, with their accents, and digits.
constexpr bool ZyIsInWord(char16_t character)
{
    if (character < 0x80)
        return ZyIsDigit(character) || (ZyToLower(character) >= u'a' && ZyToLower(character) <= u'z');
    const bool isSign = character < u'À' || character == u'×' || character == u'÷' ||
                        (character >= 0x2000 && character < 0x2C00) || (character >= 0x2E00 && character < 0x3040);
    return !isSign && character < 0xD800;
}

// A character beyond U+FFFF takes two units.
constexpr bool ZyIsFirstHalf(char16_t unit) { return (unit & 0xFC00) == 0xD800; }
constexpr bool ZyIsSecondHalf(char16_t unit) { return (unit & 0xFC00) == 0xDC00; }

/// Whether both halves of a character meet there.
constexpr bool ZyIsInsideCharacter(std::u16string_view text, std::size_t position)
{
    return position > 0 && position < text.size() && ZyIsFirstHalf(text[position - 1]) &&
           ZyIsSecondHalf(text[position]);
}
