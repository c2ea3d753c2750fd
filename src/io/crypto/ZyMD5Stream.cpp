#include "io/crypto/ZyMD5Stream.h"

#include "core/text/ZyEncoding.h"

#include <bit>
#include <cmath>

namespace
{
/// The whole part of 2^32 |sin(i)|, for i from 1 to 64.
std::array<std::uint32_t, 64> MakeSines()
{
    std::array<std::uint32_t, 64> sines;
    for (std::size_t i = 0; i < sines.size(); ++i)
        sines[i] = static_cast<std::uint32_t>(std::abs(std::sin(static_cast<double>(i + 1))) * 0x1p32);
    return sines;
}

std::uint32_t Mix(std::size_t round, std::uint32_t x, std::uint32_t y, std::uint32_t z)
{
    switch (round)
    {
    case 0:
        return (x & y) | (~x & z);
    case 1:
        return (x & z) | (y & ~z);
    case 2:
        return x ^ y ^ z;
    default:
        return y ^ (x | ~z);
    }
}
} // namespace

void ZyMD5Stream::Compress(State& state, const Words& words) const
{
    static const auto sines = MakeSines();
    constexpr int shifts[4][4]{{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    constexpr std::size_t steps[4][2]{{1, 0}, {5, 1}, {3, 5}, {7, 0}}; // Which word comes next, and which first.

    auto [a, b, c, d, unused] = state;
    for (std::size_t i = 0; i < sines.size(); ++i)
    {
        const std::size_t round = i / 16;
        const std::uint32_t word = words[(steps[round][0] * i + steps[round][1]) % 16];
        const std::uint32_t sum = a + Mix(round, b, c, d) + word + sines[i];
        a = d;
        d = c;
        c = b;
        b += std::rotl(sum, shifts[round][i % 4]);
    }
    state = {state[0] + a, state[1] + b, state[2] + c, state[3] + d, unused};
}

ZyString ZyComputeMD5Text(const ZyString& text)
{
    const std::string bytes = ZyEncoding::GetCodec("").Encode(text);
    ZyMD5Stream hash;
    hash.Write(std::as_bytes(std::span(bytes)));
    return hash.GetDigestText();
}
