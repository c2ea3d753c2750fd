#pragma once

#include "io/crypto/ZyBigInteger.h"
#include "io/crypto/ZyBufferingStream.h"

/// RSA on blocks of half the key's length, which become blocks of its full length.
///
/// Whoever reads gets the zeros that filled the last block. Equal blocks are coded alike, since nothing random joins
/// them: keep no secret with it.
class ZyRSAStream final : public ZyBufferingStream
{
public:
    /// The length is rounded up to a multiple of 64 bits.
    ZyRSAStream(ZyStream& substream, std::size_t keyBits);

    /// Writing takes the public key, reading the private one.
    enum class Key
    {
        Public,
        Private
    };

    /// Makes both keys. The public one is short unless it should be random.
    void GenerateKeys(bool isPublicRandom = false);
    void ReadKey(ZyStream& source, Key key); ///< Of a stream with the same length.
    void WriteKey(ZyStream& destination, Key key) const;

private:
    void EncodeBlock(std::span<const std::byte> plain, std::span<std::byte> coded) override;
    void DecodeBlock(std::span<const std::byte> coded, std::span<std::byte> plain) override;

    const std::size_t m_keySize; ///< In bytes.
    ZyBigInteger m_modulus, m_publicExponent, m_privateExponent;
};
