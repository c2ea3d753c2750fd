/*
 * Encrypts and decrypts blocks of eight bytes with Blowfish, chaining each to the coded block
 * before it. The tables start as digits of pi, which are calculated rather than stored, and MixKey
 * derives them anew whenever the key changes. Both directions share Run and keep the last plain
 * and coded block for the next call. Setting a key leaves these two blocks alone, so it belongs
 * before the first data.
 */
#include "io/crypto/ZyBlowfishStream.h"

#include "io/ZyLittleEndian.h"
#include "io/crypto/ZyBigInteger.h"
#include "platform/ZyFillSecureRandom.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace
{
/// The arc tangent of 1 / n, times `one`.
ZyBigInteger GetArcTangent(std::uint32_t n, const ZyBigInteger& one)
{
    // With one = 1000000 and n = 5 the sum goes 200000, 197334, 197398, 197397, until the power is
    // rounded down to 0. Each division cuts off a fraction, hence the spare bits of the caller.
    ZyBigInteger power = one / n, sum = power;
    for (std::uint32_t divisor = 3; power != 0; divisor += 2)
    {
        power = power / (n * n);
        const ZyBigInteger term = power / divisor;
        sum = divisor % 4 == 3 ? sum - term : sum + term;
    }
    return sum;
}

/// The first bits of pi behind its point: 16 atan(1/5) - 4 atan(1/239) (Machin).
ZyBigInteger GetFractionOfPi(std::size_t bits)
{
    constexpr std::size_t spare = 64; // For the errors of rounding.
    const ZyBigInteger one = ZyBigInteger(1) << (bits + spare);
    const ZyBigInteger pi = (GetArcTangent(5, one) << 4) - (GetArcTangent(239, one) << 2);
    // Takes off the 3 before the point, then the spare bits with the errors. For 8 bits, 36 (0x24)
    // remains.
    return (pi - (one + one + one)) >> spare;
}

void XOR(std::span<std::uint32_t> words, std::span<const std::uint32_t> others)
{
    for (std::size_t i = 0; i < words.size(); ++i)
        words[i] ^= others[i];
}
} // namespace

ZyBlowfishStream::ZyBlowfishStream(ZyStream& substream) : ZyBufferingStream(substream, sizeof(Block), sizeof(Block))
{
    MixKey();
}

ZyBlowfishStream::Tables ZyBlowfishStream::MakeTables()
{
    // 18 + 4 * 256 = 1042 words, so 33344 bits of pi are needed.
    constexpr std::size_t count = sizeof(Tables) / sizeof(std::uint32_t);
    std::array<std::byte, sizeof(Tables)> bytes;
    GetFractionOfPi(count * 32).ToBytes(bytes);
    std::array<std::uint32_t, count> words;
    ZyReadLittleEndian(bytes, words);

    Tables tables;
    auto word = words.rbegin(); // Pi's first digits are the highest.
    for (std::uint32_t& key : tables.keys)
        key = *word++;
    for (auto& box : tables.boxes)
        for (std::uint32_t& entry : box)
            entry = *word++;
    return tables;
}

void ZyBlowfishStream::SetKeyText(const ZyString& text)
{
    // Clears what a longer key before may have left. Characters behind the 56th don't count.
    m_key.fill(std::byte{0});
    for (std::size_t i = 0; i < std::min(text.GetLength(), m_key.size()); ++i)
        m_key[i] = static_cast<std::byte>(text[i]);
    MixKey();
}

void ZyBlowfishStream::ReadKey(ZyStream& source)
{
    source.Read(m_key);
    MixKey();
}

void ZyBlowfishStream::GenerateKeys()
{
    ZyFillSecureRandom(m_key);
    MixKey();
}

void ZyBlowfishStream::MixKey()
{
    // Calculated at the first use and then shared by all streams, since so many digits take time.
    static const Tables initial = MakeTables();
    // Starting over keeps the former key out of the new tables.
    m_tables = initial;
    // The 72 bytes of the keys use the 56 of m_key in turn, so keys[14] begins with m_key[0]
    // again. The first byte of four goes to the highest bits.
    for (std::size_t i = 0; i < m_tables.keys.size() * 4; ++i)
        m_tables.keys[i / 4] ^= std::to_integer<std::uint32_t>(m_key[i % m_key.size()]) << (24 - i % 4 * 8);

    Block block{};
    const auto replace = [&](std::span<std::uint32_t> entries) {
        for (std::size_t i = 0; i < entries.size(); i += block.size())
        {
            // Each result replaces two entries and is also the next input, so block must survive
            // from the keys to the boxes. Run already uses the replaced entries, which makes the
            // order essential.
            Run(m_tables.keys.begin(), block);
            std::ranges::copy(block, entries.subspan(i).begin());
        }
    };
    replace(m_tables.keys);
    std::ranges::for_each(m_tables.boxes, replace);
}

std::uint32_t ZyBlowfishStream::Mix(std::uint32_t half) const
{
    const auto& boxes = m_tables.boxes;
    // Each byte of the half selects from its own box; the sums wrap at 2^32.
    return ((boxes[0][half >> 24] + boxes[1][half >> 16 & 255]) ^ boxes[2][half >> 8 & 255]) + boxes[3][half & 255];
}

template <typename Iterator>
void ZyBlowfishStream::Run(Iterator key, Block& block) const
{
    auto& [left, right] = block;
    for (int round = 0; round < 16; ++round)
    {
        left ^= *key++;
        right ^= Mix(left);
        std::swap(left, right);
    }
    // Undoes the last swap of the loop. Together with the two final keys this lets the same steps
    // decrypt when the keys come in reverse.
    std::swap(left, right);
    right ^= *key++;
    left ^= *key;
}

void ZyBlowfishStream::EncodeBlock(std::span<const std::byte> plain, std::span<std::byte> coded)
{
    ZyReadLittleEndian(plain, m_previousPlain);
    // Encrypted in place, the sum becomes both the output and the link for the next block.
    XOR(m_previousCoded, m_previousPlain);
    Run(m_tables.keys.begin(), m_previousCoded);
    ZyWriteLittleEndian(m_previousCoded, coded);
}

void ZyBlowfishStream::DecodeBlock(std::span<const std::byte> coded, std::span<std::byte> plain)
{
    Block block;
    ZyReadLittleEndian(coded, block);
    m_previousPlain = block;
    Run(m_tables.keys.rbegin(), m_previousPlain);
    XOR(m_previousPlain, m_previousCoded);
    // Only now, because the line above still needs the coded block before this one.
    m_previousCoded = block;
    ZyWriteLittleEndian(m_previousPlain, plain);
}

bool ZyBlowfishStream::ConvertShortBlock(std::span<std::byte> block)
{
    // Both directions leave the same plain block behind, so one XOR both codes and restores. Three
    // leftover bytes use its first three.
    std::array<std::byte, sizeof(Block)> previous;
    ZyWriteLittleEndian(m_previousPlain, previous);
    std::ranges::transform(block, previous, block.begin(), std::bit_xor());
    return true;
}
