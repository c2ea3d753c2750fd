#pragma once

// Single UTF-16 units. Unlike <cctype>, these know only ASCII and never ask the host's locale.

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
