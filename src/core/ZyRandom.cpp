#include "core/ZyRandom.h"

#include <chrono>

namespace
{
std::uint64_t GetMicroseconds()
{
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return static_cast<std::uint64_t>(std::chrono::duration_cast<std::chrono::microseconds>(now).count());
}

std::uint64_t GetSeed()
{
    const std::uint64_t time = GetMicroseconds();
    return (time + 1) * (time * 0xABCDEF12);
}

ZyRandomGenerator<std::uint32_t> shortGenerator(static_cast<std::uint32_t>(GetMicroseconds() / 1000));
ZyRandomGenerator<std::uint64_t> longGenerator(GetSeed());
} // namespace

ZyRandomGenerator<std::uint32_t>& ZyRandomSeed::GetGenerator() noexcept { return shortGenerator; }

ZyRandomGenerator<std::uint64_t>& ZyRandomState::GetGenerator() noexcept { return longGenerator; }
