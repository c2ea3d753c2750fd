#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

// Numbers as bytes, the lowest byte first. Both sides have the same length.

inline void ZyReadLittleEndian(std::span<const std::byte> bytes, std::span<std::uint32_t> words)
{
    for (std::size_t i = 0; i < words.size(); ++i)
    {
        words[i] = 0;
        for (std::size_t j = 0; j < 4; ++j)
            words[i] |= std::to_integer<std::uint32_t>(bytes[4 * i + j]) << 8 * j;
    }
}

inline void ZyWriteLittleEndian(std::span<const std::uint32_t> words, std::span<std::byte> bytes)
{
    for (std::size_t i = 0; i < 4 * words.size(); ++i)
        bytes[i] = static_cast<std::byte>(words[i / 4] >> 8 * (i % 4));
}
