#pragma once

#include "core/text/ZyString.h"

/// Writes & < > ' " and line feeds as "&amp;", "&lt;", "&gt;", "&apos;", "&quot;" and "&#10;". Characters that
/// no XML document may hold are left out.
ZyString ZyEscapeText(std::u16string_view text);

/// Replaces the same names and all numeric references by their characters. Anything else behind a "&" stays as it is.
ZyString ZyDecodeEntities(std::u16string_view text);

/// Whether the reader takes it for the whole name of an element or an attribute.
bool ZyIsXMLName(std::u16string_view text);
bool ZyEndsXMLName(char16_t character);
/// Writes "_x0020_" for a blank, and other characters that no such name can hold alike. A name stays as it is.
ZyString ZyMakeXMLName(std::u16string_view text);

/// Blanks and the signs of markup: what the name of an element or an attribute cannot hold.
bool ZyBreaksXMLName(char16_t character);
