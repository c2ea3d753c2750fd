#include "io/crypto/ZyRIPEMDStream.h"

#include <algorithm>
#include <bit>

namespace
{
constexpr std::size_t rounds = 5;

std::uint32_t Mix(std::size_t function, std::uint32_t x, std::uint32_t y, std::uint32_t z)
{
    switch (function)
    {
    case 0:
        return x ^ y ^ z;
    case 1:
        return (x & y) | (~x & z);
    case 2:
        return (x | ~y) ^ z;
    case 3:
        return (x & z) | (y & ~z);
    default:
        return x ^ (y | ~z);
    }
}

/// How far each of the 16 words rotates its sum, round by round.
constexpr int shifts[rounds][16]{{11, 14, 15, 12, 5, 8, 7, 9, 11, 13, 14, 15, 6, 7, 9, 8},
                                 {12, 13, 11, 15, 6, 9, 9, 7, 12, 15, 11, 13, 7, 8, 7, 7},
                                 {13, 15, 14, 11, 7, 7, 6, 8, 13, 14, 13, 12, 5, 5, 6, 9},
                                 {14, 11, 12, 14, 8, 6, 5, 5, 15, 12, 15, 14, 9, 9, 8, 6},
                                 {15, 12, 13, 13, 9, 5, 8, 6, 14, 11, 12, 11, 8, 6, 5, 5}};

/// Each round takes, in place of a word that the round before took, this one.
constexpr std::size_t permutation[16]{7, 4, 13, 1, 10, 6, 15, 3, 12, 0, 9, 5, 2, 14, 11, 8};

/// Two such lines work side by side: they begin with other words, add other constants and take the functions in
/// opposite order.
struct Line
{
    std::size_t factor, start; ///< The first round takes word factor * i + start.
    std::uint32_t constants[rounds];
    bool isReversed;

    auto Run(std::array<std::uint32_t, 5> state, const std::array<std::uint32_t, 16>& words) const
    {
        auto& [a, b, c, d, e] = state;
        for (std::size_t round = 0; round < rounds; ++round)
            for (std::size_t i = 0; i < words.size(); ++i)
            {
                std::size_t word = (factor * i + start) % words.size();
                for (std::size_t j = 0; j < round; ++j)
                    word = permutation[word];
                const std::uint32_t mixed = Mix(isReversed ? rounds - 1 - round : round, b, c, d);
                const std::uint32_t sum = a + mixed + words[word] + constants[round];
                a = e;
                e = d;
                d = std::rotl(c, 10);
                c = b;
                b = std::rotl(sum, shifts[round][word]) + a;
            }
        return state;
    }
};
constexpr Line left{1, 0, {0, 0x5A827999, 0x6ED9EBA1, 0x8F1BBCDC, 0xA953FD4E}, false};
constexpr Line right{9, 5, {0x50A28BE6, 0x5C4DD124, 0x6D703EF3, 0x7A6D76E9, 0}, true};
} // namespace

void ZyRIPEMDStream::Compress(State& state, const Words& words) const
{
    const State a = left.Run(state, words);
    const State b = right.Run(state, words);
    State sum;
    for (std::size_t i = 0; i < sum.size(); ++i)
        sum[i] = state[(i + 1) % 5] + a[(i + 2) % 5] + b[(i + 3) % 5];
    state = sum;
}

void ZyWriteRIPEMD160(const ZyString& text, ZyStream& destination)
{
    const std::string utf8 = text.ToUTF8();
    const std::size_t count = std::min<std::size_t>(utf8.size(), 0xFFFF);
    ZyRIPEMDStream hash;
    hash.Write(std::array{static_cast<std::byte>(count), static_cast<std::byte>(count >> 8)});
    hash.Write(std::as_bytes(std::span(utf8)).first(count));
    hash.WriteDigest(destination);
}
