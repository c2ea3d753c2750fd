#pragma once

#include "core/files/ZyStream.h"

#include <array>

/// Turns everything that is written to it into a digest, however the data is cut into pieces.
///
/// The digest covers what was written so far; writing can go on.
class ZyHashStream : public ZyStream
{
public:
    void Write(std::span<const std::byte> data) final;
    void Reset(); ///< Forgets what was written.

    std::size_t GetDigestSize() const { return m_digestWords * sizeof(std::uint32_t); }
    void WriteDigest(ZyStream& destination) const;
    ZyString GetDigestText() const; ///< In upper-case hexadecimal digits.

protected:
    using State = std::array<std::uint32_t, 5>;
    using Words = std::array<std::uint32_t, 16>;

    explicit ZyHashStream(std::size_t digestWords) : m_digestWords(digestWords) {}

    /// Mixes 64 bytes of data into the state.
    virtual void Compress(State& state, const Words& words) const = 0;

private:
    using Block = std::array<std::byte, 64>;
    static constexpr State initialState{0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476, 0xC3D2E1F0};

    void CompressBlock(State& state, const Block& block) const;

    const std::size_t m_digestWords;
    State m_state = initialState;
    Block m_block; ///< Its first m_size % 64 bytes wait for the rest.
    std::uint64_t m_size = 0;
};
