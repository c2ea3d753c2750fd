#pragma once

#include <cstdint>

/// The index in a ring of `count` places, which begins again behind its end and before its start.
constexpr int ZyWrap(std::int64_t index, std::int64_t count)
{
    return static_cast<int>((index % count + count) % count);
}
