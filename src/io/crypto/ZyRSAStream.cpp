#include "io/crypto/ZyRSAStream.h"

namespace
{
std::size_t GetKeySize(std::size_t bits) { return (bits + 63) / 64 * 8; }
} // namespace

ZyRSAStream::ZyRSAStream(ZyStream& substream, std::size_t keyBits)
    : ZyBufferingStream(substream, GetKeySize(keyBits) / 2, GetKeySize(keyBits)), m_keySize(GetKeySize(keyBits))
{}

void ZyRSAStream::GenerateKeys(bool isPublicRandom)
{
    constexpr int rounds = 50;
    const std::size_t words = m_keySize / 4;
    ZyBigInteger others; // How many numbers below the modulus have no factor in common with it.
    do
    {
        const auto p = ZyBigInteger::MakeRandomPrime(words / 2, rounds);
        const auto q = ZyBigInteger::MakeRandomPrime(words / 2, rounds);
        m_modulus = p * q;
        others = p == q ? 1 : (p - 1) * (q - 1);
        m_publicExponent = isPublicRandom ? ZyBigInteger::MakeRandomPrime(words, rounds) : 65537;
        m_privateExponent = m_publicExponent.InvertModulo(others);
    } while (m_publicExponent * m_privateExponent % others != 1);
}

void ZyRSAStream::ReadKey(ZyStream& source, Key key)
{
    std::vector<std::byte> bytes(2 * m_keySize);
    source.ReadRequired(bytes);
    m_modulus = ZyBigInteger::FromBytes(std::span(bytes).first(m_keySize));
    (key == Key::Private ? m_privateExponent : m_publicExponent) =
        ZyBigInteger::FromBytes(std::span(bytes).last(m_keySize));
}

void ZyRSAStream::WriteKey(ZyStream& destination, Key key) const
{
    std::vector<std::byte> bytes(2 * m_keySize);
    m_modulus.ToBytes(std::span(bytes).first(m_keySize));
    (key == Key::Private ? m_privateExponent : m_publicExponent).ToBytes(std::span(bytes).last(m_keySize));
    destination.Write(bytes);
}

void ZyRSAStream::EncodeBlock(std::span<const std::byte> plain, std::span<std::byte> coded)
{
    ZyBigInteger::FromBytes(plain).PowerModulo(m_publicExponent, m_modulus).ToBytes(coded);
}

void ZyRSAStream::DecodeBlock(std::span<const std::byte> coded, std::span<std::byte> plain)
{
    ZyBigInteger::FromBytes(coded).PowerModulo(m_privateExponent, m_modulus).ToBytes(plain);
}
