#pragma once

#include "core/text/ZyEnumNames.h"
#include "core/text/ZyString.h"

/// How a colour, or the pixel of a picture, is combined with the pixel below it. The numbers are stored in files.
///
/// The weight is the colour's alpha times the coverage or the opacity. Where it is zero the pixel stays as it is,
/// except in Copy, which writes it as the new alpha, and AddAndOverflow, which has none.
enum class ZyColorOp : std::uint32_t
{
    None = 0,               ///< Draws nothing, as does every value that has no name here.
    Alphablend = 1,         ///< Blends the colour over the pixel, whose alpha stays.
    Modulate = 2,           ///< Multiplies by the colour.
    Copy = 3,               ///< Replaces the pixel; its alpha becomes the weight.
    Overlay = 4,            ///< Blends and adds up alpha; a transparent pixel is replaced.
    Color = 5,              ///< Takes the colour's hue, keeps saturation and brightness.
    Invert = 6,             ///< Inverts the pixel; only the colour's alpha counts.
    Add = 7,                ///< Adds, up to white.
    Subtract = 8,           ///< Subtracts, down to black.
    Lighten = 9,            ///< Raises the brightness, keeps the hue.
    Darken = 10,            ///< Lowers the brightness, keeps the hue; black darkens most.
    Difference = 11,        ///< The colour minus the pixel, where that is positive.
    IncContrast = 12,       ///< Stretches away from the middle grey; black stretches most.
    DecContrast = 13,       ///< Pulls towards the middle grey; black pulls most.
    LightenByContrast = 14, ///< Stretches the dark levels over the whole range.
    DarkenByContrast = 15,  ///< Stretches the bright levels over the whole range.
    AddAndOverflow = 16,    ///< Adds modulo 256, whatever the weight.
};
inline constexpr auto zyColorOpNames = ZyEnumNames::UpTo<ZyColorOp::AddAndOverflow>(
    u"None|Alphablend|Modulate|Copy|Overlay|Color|Invert|Add|Subtract|Lighten|Darken|Difference|IncContrast|"
    u"DecContrast|LightenByContrast|DarkenByContrast|AddAndOverflow");

/// Reads a name as zyColorOpNames has it; an empty text gives Alphablend. Throws on a text that is no name.
ZyColorOp ZyParseColorOp(const ZyString& text);
