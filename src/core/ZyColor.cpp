#include "core/ZyColor.h"

#include "core/text/ZyFormatter.h"

ZyColor ZyColor::ParseHex(const ZyString& text)
{
    const auto value = text.ParseInteger(16);
    return text.GetLength() == 8 ? FromRGB(static_cast<std::uint32_t>(value >> 8), static_cast<std::uint8_t>(value))
                                 : FromRGB(static_cast<std::uint32_t>(value));
}

ZyString ZyColor::ToHexString() const { return ZyFormat("{0x;02}{1x;02}{2x;02}{3x;02}", red, green, blue, alpha); }
