/*
 * Converts between bytes and pairs of hexadecimal digits on their way to or from another stream.
 * Both directions work in pieces of at most 1024 bytes, so a fixed buffer of 2048 digits serves
 * data of any length.
 */
#include "io/ZyHexaStream.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"

#include <algorithm>
#include <array>

namespace
{
constexpr std::size_t pieceSize = 1024;

std::byte GetDigitValue(char digit)
{
    if (digit >= '0' && digit <= '9')
        return static_cast<std::byte>(digit - '0');
    // Setting this bit turns 'A' (0x41) into 'a' (0x61) and leaves small letters alone. No other
    // character lands between 'a' and 'f' by it.
    const char letter = static_cast<char>(digit | 0x20);
    if (letter >= 'a' && letter <= 'f')
        return static_cast<std::byte>(letter - 'a' + 10);
    throw ZyException(ZyTranslate("Invalid character to be converted to a number."));
}
} // namespace

void ZyHexaStream::Write(std::span<const std::byte> data)
{
    std::array<char, 2 * pieceSize> digits;
    while (!data.empty())
    {
        const auto piece = data.first(std::min(data.size(), pieceSize));
        auto digit = digits.begin();
        for (const std::byte byte : piece)
        {
            *digit++ = "0123456789ABCDEF"[std::to_integer<unsigned>(byte) >> 4];
            *digit++ = "0123456789ABCDEF"[std::to_integer<unsigned>(byte) & 15];
        }
        m_substream.Write(std::as_bytes(std::span(digits).first(2 * piece.size())));
        data = data.subspan(piece.size());
    }
}

std::size_t ZyHexaStream::Read(std::span<std::byte> buffer)
{
    std::array<char, 2 * pieceSize> digits;
    std::size_t total = 0;
    while (total < buffer.size())
    {
        const std::size_t wanted = std::min(buffer.size() - total, pieceSize);
        // The division drops a digit without a partner: 7 digits give 3 bytes.
        const std::size_t count = m_substream.Read(std::as_writable_bytes(std::span(digits).first(2 * wanted))) / 2;
        // The first digit is the high half: '3' and 'C' give 0x30 | 0x0C = 0x3C.
        for (std::size_t i = 0; i < count; ++i)
            buffer[total + i] = GetDigitValue(digits[2 * i]) << 4 | GetDigitValue(digits[2 * i + 1]);
        total += count;
        // A piece that comes up short counts as the end of the data.
        if (count < wanted)
            break;
    }
    return total;
}
