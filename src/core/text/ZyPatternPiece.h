#pragma once

#include <optional>
#include <string_view>

/// One "{0;.2}" of a pattern: the number of its argument and how that is shown.
struct ZyPlaceholder
{
    int index = 0;
    bool isHexadecimal = false;
    bool showsPlus = false;
    int width = 0; ///< Of integers, without the sign.
    char16_t fill = u' ';
    int decimals = 4;
};

/// A literal character, or a placeholder.
struct ZyPatternPiece
{
    char16_t literal = 0;
    std::optional<ZyPlaceholder> placeholder{};
};

/// Takes the next piece off a pattern, nothing at its end. This is the grammar that ZyFormatter and ZyScanner share:
///
/// "{" number options "}" is a placeholder; without a number it is number 0. "x" shows integers as hexadecimal, "+" a
/// plus sign, " 5" and "05" fill them with blanks or zeros up to a width, ".2" sets the decimals; other characters only
/// separate. "{{" stands for "{", and the character after any other "}" for itself.
///
/// Throws "Formatting string ends in an argument specification.".
std::optional<ZyPatternPiece> ZyTakePatternPiece(std::u16string_view& pattern);
