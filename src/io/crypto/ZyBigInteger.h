#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <span>
#include <utility>
#include <vector>

/// A whole number from 0 on, of any size. Dividing by zero throws.
class ZyBigInteger
{
public:
    ZyBigInteger(std::uint64_t value = 0);

    // The lowest byte comes first. What doesn't fit is lost.
    static ZyBigInteger FromBytes(std::span<const std::byte> bytes);
    void ToBytes(std::span<std::byte> bytes) const;

    std::size_t CountBits() const; ///< Without leading zeros.
    bool HasBit(std::size_t index) const;

    friend ZyBigInteger operator+(const ZyBigInteger& a, const ZyBigInteger& b);
    friend ZyBigInteger operator-(const ZyBigInteger& a, const ZyBigInteger& b); ///< b must not be larger.
    friend ZyBigInteger operator*(const ZyBigInteger& a, const ZyBigInteger& b);
    friend ZyBigInteger operator/(const ZyBigInteger& a, const ZyBigInteger& b) { return a.Divide(b).first; }
    friend ZyBigInteger operator%(const ZyBigInteger& a, const ZyBigInteger& b) { return a.Divide(b).second; }
    friend ZyBigInteger operator<<(const ZyBigInteger& a, std::size_t bits);
    friend ZyBigInteger operator>>(const ZyBigInteger& a, std::size_t bits);
    friend bool operator==(const ZyBigInteger&, const ZyBigInteger&) = default;
    friend std::strong_ordering operator<=>(const ZyBigInteger& a, const ZyBigInteger& b);

    /// The quotient and the remainder.
    std::pair<ZyBigInteger, ZyBigInteger> Divide(const ZyBigInteger& divisor) const;

    ZyBigInteger PowerModulo(const ZyBigInteger& exponent, const ZyBigInteger& modulus) const;
    /// What gives 1 when it is multiplied by this number; meaningless when they have a common factor.
    ZyBigInteger InvertModulo(const ZyBigInteger& modulus) const;

    /// Each round lets at most one of four other numbers pass. The primes up to 107 fail.
    bool IsProbablePrime(int rounds) const;
    /// With both highest bits set, for keys. Throws when it should have no bits.
    static ZyBigInteger MakeRandomPrime(std::size_t words, int rounds);

private:
    using Words = std::vector<std::uint32_t>;

    explicit ZyBigInteger(Words words);
    std::pair<ZyBigInteger, ZyBigInteger> DivideByWord(std::uint32_t divisor) const;

    Words m_words; ///< The lowest first, the highest not zero.
};
