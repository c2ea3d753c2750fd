#pragma once

#include <cstdint>
#include <optional>

class ZyString;

/// An alpha at an opacity: 255 keeps it, 0 leaves nothing of it.
constexpr std::uint8_t ZyFade(std::uint8_t alpha, std::uint8_t opacity)
{
    return static_cast<std::uint8_t>((alpha + 1) * opacity >> 8);
}

/// One pixel as it lies in memory. Alpha is not premultiplied; 255 is opaque.
struct ZyColor
{
    std::uint8_t blue = 0;
    std::uint8_t green = 0;
    std::uint8_t red = 0;
    std::uint8_t alpha = 0;

    static constexpr ZyColor FromRGB(std::uint32_t rgb, std::uint8_t alpha = 255)
    {
        return {static_cast<std::uint8_t>(rgb), static_cast<std::uint8_t>(rgb >> 8),
                static_cast<std::uint8_t>(rgb >> 16), alpha};
    }

    constexpr ZyColor Faded(std::uint8_t opacity) const { return {blue, green, red, ZyFade(alpha, opacity)}; }
    /// The opposite red, green and blue.
    constexpr ZyColor Inverted() const
    {
        return {static_cast<std::uint8_t>(255 - blue), static_cast<std::uint8_t>(255 - green),
                static_cast<std::uint8_t>(255 - red), alpha};
    }

    /// Reads RRGGBB, or RRGGBBAA from a text of eight characters, as far as the hexadecimal digits go.
    static ZyColor ParseHex(const ZyString& text);
    /// Reads what a person typed: RRGGBB or RRGGBBAA, perhaps behind "#" or "0x", and nothing else.
    static std::optional<ZyColor> ParseTyped(ZyString text);
    ZyString ToHexString() const; ///< As RRGGBBAA.

    friend constexpr bool operator==(const ZyColor&, const ZyColor&) = default;
};

static_assert(sizeof(ZyColor) == 4);
