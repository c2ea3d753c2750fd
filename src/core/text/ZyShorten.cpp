/*
 * Cuts long text between whole characters; the dots that ZyShorten adds come on top of the length.
 */
#include "core/text/ZyShorten.h"

#include "core/text/ZyCharacters.h"

ZyString ZyCut(const ZyString& text, std::size_t length)
{
    return text.Mid(0, ZyIsInsideCharacter(text, length) ? length - 1 : length);
}

ZyString ZyShorten(const ZyString& text, std::size_t length)
{
    return text.GetLength() <= length ? text : ZyCut(text, length) + "...";
}
