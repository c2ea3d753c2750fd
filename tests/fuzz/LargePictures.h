#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <span>

/// Large pictures only cost time: tells whether the size that a file claims is one. The bytes of width and height are
/// given from the highest to the lowest.
inline bool IsLargePicture(std::span<const std::uint8_t> file, std::initializer_list<std::size_t> width,
                           std::initializer_list<std::size_t> height)
{
    const auto read = [&](std::initializer_list<std::size_t> positions) {
        std::uint64_t length = 0;
        for (const std::size_t position : positions)
            length = length << 8 | (position < file.size() ? file[position] : 0);
        return length;
    };
    return read(width) * read(height) > 100000;
}
