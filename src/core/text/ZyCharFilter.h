#pragma once

#include <cstdint>

/// Which characters may enter a text. A filter looks at single UTF-16 units, not at where they stand.
enum class ZyCharFilter : std::uint8_t
{
    AllFilter,
    LettersFilter,     ///< ASCII letters only, as in the filters below.
    AlphaStrictFilter, ///< Letters and digits.
    AlphaFilter,       ///< Letters, digits, "-", "." and blanks.
    IntegerFilter,     ///< Digits and "-".
    FloatFilter,       ///< Digits, "-", ".", and "," for those who write their decimals so.
    IntegerHexaFilter,
};

bool ZyAccepts(ZyCharFilter filter, char16_t character);

/// The groups of keys that an input aid offers for a filter.
enum ZyKeyGroups : std::uint8_t
{
    ZyLetterKeys = 1,
    ZyDigitKeys = 2,
    ZyPunctuationKeys = 4,
    ZyHexaLetterKeys = 8,
    ZyOtherKeys = 16,
};

std::uint8_t ZyGetKeyGroups(ZyCharFilter filter);
