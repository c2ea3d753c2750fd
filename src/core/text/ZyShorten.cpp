#include "core/text/ZyShorten.h"

ZyString ZyCut(const ZyString& text, std::size_t length)
{
    if (text.GetLength() <= length)
        return text;
    const bool cutsPair = length > 0 && (text[length - 1] & 0xFC00) == 0xD800;
    return text.Mid(0, length - cutsPair);
}

ZyString ZyShorten(const ZyString& text, std::size_t length)
{
    return text.GetLength() <= length ? text : ZyCut(text, length) + "...";
}
