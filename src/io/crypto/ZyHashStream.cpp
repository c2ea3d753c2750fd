#include "io/crypto/ZyHashStream.h"

#include "io/ZyLittleEndian.h"
#include "io/ZyMemoryStream.h"

#include <algorithm>

void ZyHashStream::Write(std::span<const std::byte> data)
{
    while (!data.empty())
    {
        const std::size_t filled = m_size % m_block.size();
        const std::size_t count = std::min(data.size(), m_block.size() - filled);
        std::ranges::copy(data.first(count), m_block.begin() + static_cast<std::ptrdiff_t>(filled));
        m_size += count;
        data = data.subspan(count);
        if (filled + count == m_block.size())
            CompressBlock(m_state, m_block);
    }
}

void ZyHashStream::Reset()
{
    m_state = initialState;
    m_size = 0;
}

void ZyHashStream::CompressBlock(State& state, const Block& block) const
{
    Words words;
    ZyReadLittleEndian(block, words);
    Compress(state, words);
}

void ZyHashStream::WriteDigest(ZyStream& destination) const
{
    constexpr std::size_t lengthPlace = 56;
    State state = m_state;
    Block block = m_block;
    std::size_t filled = m_size % block.size();
    block[filled++] = std::byte{0x80};
    std::fill(block.begin() + static_cast<std::ptrdiff_t>(filled), block.end(), std::byte{0});
    if (filled > lengthPlace)
    {
        CompressBlock(state, block);
        block.fill(std::byte{0});
    }
    const std::uint64_t bits = m_size * 8;
    ZyWriteLittleEndian(std::array{static_cast<std::uint32_t>(bits), static_cast<std::uint32_t>(bits >> 32)},
                        std::span(block).subspan(lengthPlace));
    CompressBlock(state, block);

    std::array<std::byte, sizeof(State)> digest;
    ZyWriteLittleEndian(state, digest);
    destination.Write(std::span(digest).first(GetDigestSize()));
}

ZyString ZyHashStream::GetDigestText() const
{
    ZyMemoryStream digest;
    WriteDigest(digest);
    digest.Seek(0);
    return digest.ReadAllHex();
}
