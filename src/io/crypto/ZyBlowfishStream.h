#pragma once

#include "io/crypto/ZyBufferingStream.h"

#include <array>

/// Blowfish in cipher-block-chaining mode. The coded data is as long as the plain data. Each four bytes are taken in
/// reverse: other programs read it only if they do so, too.
///
/// Data that begins alike is coded alike (the chain always begins with zeros), and nobody notices changes: keep no
/// secret with it.
class ZyBlowfishStream final : public ZyBufferingStream
{
public:
    explicit ZyBlowfishStream(ZyStream& substream); ///< With a key of zeros.

    // Before the first data.
    void SetKeyText(const ZyString& text); ///< Of each character the low 8 bits count; zeros follow.
    void ReadKey(ZyStream& source);        ///< A short source leaves the rest of the key as it was.
    void GenerateKeys();
    void WriteKey(ZyStream& destination) const { destination.Write(m_key); }

private:
    using Block = std::array<std::uint32_t, 2>;
    struct Tables
    {
        std::array<std::uint32_t, 18> keys;
        std::array<std::array<std::uint32_t, 256>, 4> boxes;
    };

    static Tables MakeTables();
    void MixKey();
    std::uint32_t Mix(std::uint32_t half) const;
    /// Encrypts with the first of the mixed keys, decrypts with the last.
    template <typename Iterator>
    void Run(Iterator key, Block& block) const;

    void EncodeBlock(std::span<const std::byte> plain, std::span<std::byte> coded) override;
    void DecodeBlock(std::span<const std::byte> coded, std::span<std::byte> plain) override;
    bool ConvertShortBlock(std::span<std::byte> block) override;

    std::array<std::byte, 56> m_key{};
    Tables m_tables;
    Block m_previousPlain{};
    Block m_previousCoded{};
};
