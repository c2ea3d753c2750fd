#include "core/ZyColor.h"

#include "core/text/ZyCharFilter.h"
#include "core/text/ZyFormatter.h"

#include <algorithm>

ZyColor ZyColor::ParseHex(const ZyString& text)
{
    const auto value = text.ParseInteger(16);
    return text.GetLength() == 8 ? FromRGB(static_cast<std::uint32_t>(value >> 8), static_cast<std::uint8_t>(value))
                                 : FromRGB(static_cast<std::uint32_t>(value));
}

std::optional<ZyColor> ZyColor::ParseTyped(ZyString text)
{
    text.Trim();
    if (text.FindNoCase(u"0x") == 0u)
        text.RemoveRange(0, 2);
    else if (text.Find(u"#") == 0u)
        text.RemoveRange(0, 1);
    const auto isDigit = [](char16_t character) { return ZyAccepts(ZyCharFilter::IntegerHexaFilter, character); };
    const bool isColor = (text.GetLength() == 6 || text.GetLength() == 8) && std::ranges::all_of(text, isDigit);
    return isColor ? std::optional(ParseHex(text)) : std::nullopt;
}

ZyString ZyColor::ToHexString() const { return ZyFormat("{0x;02}{1x;02}{2x;02}{3x;02}", red, green, blue, alpha); }
