/*
 * Converts 32-bit numbers to and from bytes by shifting, so the result doesn't depend on the byte
 * order of the machine. The word functions do the same for a single number in a stream.
 */
#pragma once

#include "core/files/ZyStream.h"

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>

// Numbers as bytes, the lowest byte first. Both sides have the same length.

inline void ZyReadLittleEndian(std::span<const std::byte> bytes, std::span<std::uint32_t> words)
{
    // The number of words sets the length, so there must be four bytes for each. The bytes 78 56
    // 34 12 (hexadecimal) become 0x12345678.
    for (std::size_t i = 0; i < words.size(); ++i)
    {
        words[i] = 0;
        for (std::size_t j = 0; j < 4; ++j)
            words[i] |= std::to_integer<std::uint32_t>(bytes[4 * i + j]) << 8 * j;
    }
}

inline void ZyWriteLittleEndian(std::span<const std::uint32_t> words, std::span<std::byte> bytes)
{
    // Byte 5, for example, comes from word 5 / 4 = 1, shifted down by 8 * (5 % 4) = 8 bits.
    for (std::size_t i = 0; i < 4 * words.size(); ++i)
        bytes[i] = static_cast<std::byte>(words[i / 4] >> 8 * (i % 4));
}

/// Throws when the stream ends first.
inline std::uint32_t ZyReadWord(ZyStream& stream)
{
    std::array<std::byte, 4> bytes;
    stream.ReadRequired(bytes);
    std::uint32_t word;
    ZyReadLittleEndian(bytes, {&word, 1});
    return word;
}

inline void ZyWriteWord(ZyStream& stream, std::uint32_t word)
{
    std::array<std::byte, 4> bytes;
    ZyWriteLittleEndian({&word, 1}, bytes);
    stream.Write(bytes);
}
