#pragma once

#include "core/text/ZyString.h"

/// Writes & < > ' " and line feeds as "&amp;", "&lt;", "&gt;", "&apos;", "&quot;" and "&#10;", and U+FEFF, which
/// readers drop, as "&#65279;". Characters that no XML document may hold are left out.
ZyString ZyEscapeText(std::u16string_view text);
/// The same with tabs and carriage returns, which other programs read as blanks.
ZyString ZyEscapeAttribute(std::u16string_view value);
std::size_t ZyGetEscapedLength(std::u16string_view value); ///< How long ZyEscapeAttribute makes it.

/// Replaces the same names and all numeric references by their characters. Anything else behind a "&" stays as it is.
ZyString ZyDecodeEntities(std::u16string_view text);

/// The text as it comes back from a document in UTF-8: without U+FEFF and what is no character, and with U+FFFD for
/// halves of characters.
ZyString ZyCleanXML(ZyString text);

/// Whether our reader takes it for the whole name of an element or an attribute.
bool ZyIsXMLName(std::u16string_view text);
bool ZyEndsXMLName(char16_t character); ///< For our reader.
/// Writes "_x0020_" for a blank, and other characters that no such name can hold alike. A name stays as it is.
ZyString ZyMakeXMLName(std::u16string_view text);

/// Blanks and all signs of markup, also those that our reader lets pass in a name. For names that people choose for
/// controls and values, whose state is stored under them.
bool ZyBreaksXMLName(char16_t character);
