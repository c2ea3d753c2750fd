/*
 * Calculates with whole numbers kept as lists of 32-bit words, lowest first. Results are built as
 * word lists and pass through the constructor that strips leading zeros, which comparison, bit
 * counting and division rely on. Sums and products run in 64 bits, whose upper half carries over
 * to the next word. Divide does the work behind / and %, and on these rest the modular power, the
 * inverse and the search for primes.
 */
#include "io/crypto/ZyBigInteger.h"

#include "core/ZyException.h"
#include "io/ZyLittleEndian.h"
#include "platform/ZyFillSecureRandom.h"

#include <algorithm>
#include <array>
#include <bit>
#include <tuple>

namespace
{
constexpr std::size_t wordBits = 32;

std::uint32_t GetLow(std::uint64_t value) { return static_cast<std::uint32_t>(value); }
} // namespace

ZyBigInteger::ZyBigInteger(std::uint64_t value) : ZyBigInteger(Words{GetLow(value), GetLow(value >> wordBits)}) {}

// The words 7, 0, 0 become just 7, and zero becomes an empty list. Each number thus has one form,
// so that equality can compare the lists directly.
ZyBigInteger::ZyBigInteger(Words words) : m_words(std::move(words))
{
    while (!m_words.empty() && m_words.back() == 0)
        m_words.pop_back();
}

ZyBigInteger ZyBigInteger::FromBytes(std::span<const std::byte> bytes)
{
    Words words(bytes.size() / 4);
    ZyReadLittleEndian(bytes, words);
    return ZyBigInteger(std::move(words));
}

void ZyBigInteger::ToBytes(std::span<std::byte> bytes) const
{
    Words words = m_words;
    // Fills up with zeros or cuts off the highest words.
    words.resize(bytes.size() / 4);
    ZyWriteLittleEndian(words, bytes);
}

std::size_t ZyBigInteger::CountBits() const
{
    // The words 5, 1 (2^32 + 5) give 64 - 31 = 33 bits. The highest word is never 0, so no lower
    // word needs a look.
    return m_words.empty() ? 0 : m_words.size() * wordBits - static_cast<std::size_t>(std::countl_zero(m_words.back()));
}

bool ZyBigInteger::HasBit(std::size_t index) const
{
    return index / wordBits < m_words.size() && (m_words[index / wordBits] >> index % wordBits & 1) != 0;
}

std::strong_ordering operator<=>(const ZyBigInteger& a, const ZyBigInteger& b)
{
    const auto& [x, y] = std::tie(a.m_words, b.m_words);
    // Without leading zeros, more words mean a larger number. At equal length the highest words
    // that differ decide.
    return x.size() != y.size() ? x.size() <=> y.size()
                                : std::lexicographical_compare_three_way(x.rbegin(), x.rend(), y.rbegin(), y.rend());
}

ZyBigInteger operator+(const ZyBigInteger& a, const ZyBigInteger& b)
{
    const auto& [small, large] = std::minmax(a, b);
    ZyBigInteger::Words sum = large.m_words;
    // Room for the last carry: 0xFFFFFFFF + 1 gives the words 0 and 1. If it stays 0, the
    // constructor drops it.
    sum.push_back(0);
    std::uint64_t carry = 0;
    for (std::size_t i = 0; i < sum.size(); ++i)
    {
        carry += std::uint64_t{sum[i]} + (i < small.m_words.size() ? small.m_words[i] : 0);
        sum[i] = GetLow(carry);
        carry >>= wordBits;
    }
    return ZyBigInteger(std::move(sum));
}

ZyBigInteger operator-(const ZyBigInteger& a, const ZyBigInteger& b)
{
    ZyBigInteger::Words difference = a.m_words;
    std::uint64_t borrow = 0;
    for (std::size_t i = 0; i < difference.size(); ++i)
    {
        const std::uint64_t word = std::uint64_t{difference[i]} - (i < b.m_words.size() ? b.m_words[i] : 0) - borrow;
        difference[i] = GetLow(word);
        // A negative difference wraps around and sets bit 63, while others stay below 2^32. For
        // 2^32 - 1 the low word becomes 0xFFFFFFFF and borrows the 1 above it.
        borrow = word >> 63;
    }
    return ZyBigInteger(std::move(difference));
}

ZyBigInteger operator*(const ZyBigInteger& a, const ZyBigInteger& b)
{
    ZyBigInteger::Words product(a.m_words.size() + b.m_words.size());
    for (std::size_t i = 0; i < a.m_words.size(); ++i)
    {
        std::uint64_t carry = 0;
        for (std::size_t j = 0; j < b.m_words.size(); ++j)
        {
            // This can't overflow: (2^32 - 1)^2 plus twice 2^32 - 1 is exactly 2^64 - 1.
            carry += std::uint64_t{a.m_words[i]} * b.m_words[j] + product[i + j];
            product[i + j] = GetLow(carry);
            carry >>= wordBits;
        }
        // Earlier rows haven't reached this word, so it is set, not added to.
        product[i + b.m_words.size()] = GetLow(carry);
    }
    return ZyBigInteger(std::move(product));
}

ZyBigInteger operator<<(const ZyBigInteger& a, std::size_t bits)
{
    ZyBigInteger::Words words(bits / wordBits);
    std::uint64_t carry = 0;
    for (const std::uint32_t word : a.m_words)
    {
        // The shifted word has zeros where the carry has its bits, so they don't collide. Shifting
        // 0x80000001 by 4 gives the words 0x10 and 8.
        carry |= std::uint64_t{word} << bits % wordBits;
        words.push_back(GetLow(carry));
        carry >>= wordBits;
    }
    words.push_back(GetLow(carry));
    return ZyBigInteger(std::move(words));
}

ZyBigInteger operator>>(const ZyBigInteger& a, std::size_t bits)
{
    ZyBigInteger::Words words;
    for (std::size_t i = bits / wordBits; i < a.m_words.size(); ++i)
    {
        const std::uint64_t next = i + 1 < a.m_words.size() ? a.m_words[i + 1] : 0;
        // Taking two neighbours as one 64-bit value also works when the shift within a word is 0,
        // where shifting the upper one alone by 32 bits would be undefined.
        words.push_back(GetLow((next << wordBits | a.m_words[i]) >> bits % wordBits));
    }
    return ZyBigInteger(std::move(words));
}

std::pair<ZyBigInteger, ZyBigInteger> ZyBigInteger::DivideByWord(std::uint32_t divisor) const
{
    Words quotient = m_words;
    std::uint64_t rest = 0;
    for (auto word = quotient.rbegin(); word != quotient.rend(); ++word)
    {
        // The rest is below the divisor, so each quotient fits in a word. For (2^32 + 5) / 3 the
        // high word leaves 1, then 4294967301 / 3 gives 1431655767, rest 0. The divisor must not
        // be 0.
        rest = rest << wordBits | *word;
        *word = GetLow(rest / divisor);
        rest %= divisor;
    }
    return {ZyBigInteger(std::move(quotient)), rest};
}

/// Long division in base 2^32 (Knuth, The Art of Computer Programming, 4.3.1, algorithm D).
std::pair<ZyBigInteger, ZyBigInteger> ZyBigInteger::Divide(const ZyBigInteger& divisor) const
{
    const std::size_t size = divisor.m_words.size();
    if (size == 0)
        throw ZyException("Division by zero.", ZyErrorCode::InvalidArgument);
    if (*this < divisor)
        return {0, *this};
    if (size == 1)
        return DivideByWord(divisor.m_words[0]);

    // With the divisor's highest bit set, a digit estimated from the highest words is at most 2 too large.
    const auto shift = static_cast<std::size_t>(std::countl_zero(divisor.m_words.back()));
    // From here on the divisor has at least two words, so v[size - 2] exists. Shifting both
    // numbers alike keeps the quotient and only scales the remainder, which is shifted back at the
    // end.
    const Words v = (divisor << shift).m_words;
    Words u = (*this << shift).m_words;
    // The shift may or may not have filled another word; the first digit needs it either way.
    u.resize(m_words.size() + 1);
    Words quotient(u.size() - size);
    for (std::size_t j = quotient.size(); j-- > 0;)
    {
        const std::uint64_t top = std::uint64_t{u[j + size]} << wordBits | u[j + size - 1];
        std::uint64_t digit = top / v[size - 1];
        std::uint64_t rest = top % v[size - 1];
        // The second word of the divisor corrects the estimate. In base 10, 412 / 59 starts with
        // 41 / 5 = 8, rest 1. As 8 * 9 > 12, it becomes 7, rest 6; as 7 * 9 > 62, it becomes 6,
        // rest 11. A rest that needs more than one digit ends the test, which could not succeed
        // again and would overflow here.
        while (digit >> wordBits != 0 || digit * v[size - 2] > (rest << wordBits | u[j + size - 2]))
        {
            --digit;
            rest += v[size - 1];
            if (rest >> wordBits != 0)
                break;
        }

        // Takes digit * v away from u in a single pass: carry belongs to the product, borrow to
        // the subtraction. The extra turn at i == size handles what is left of both.
        std::uint64_t carry = 0, borrow = 0;
        for (std::size_t i = 0; i <= size; ++i)
        {
            carry += i < size ? digit * v[i] : 0;
            const std::uint64_t word = std::uint64_t{u[i + j]} - GetLow(carry) - borrow;
            u[i + j] = GetLow(word);
            borrow = word >> 63;
            carry >>= wordBits;
        }
        if (borrow != 0) // Still one too large.
        {
            --digit;
            // Adds the divisor back once. The carry out of the highest word is dropped, as it
            // cancels the borrow.
            carry = 0;
            for (std::size_t i = 0; i <= size; ++i)
            {
                carry += std::uint64_t{u[i + j]} + (i < size ? v[i] : 0);
                u[i + j] = GetLow(carry);
                carry >>= wordBits;
            }
        }
        quotient[j] = GetLow(digit);
    }
    return {ZyBigInteger(std::move(quotient)), ZyBigInteger(std::move(u)) >> shift};
}

ZyBigInteger ZyBigInteger::PowerModulo(const ZyBigInteger& exponent, const ZyBigInteger& modulus) const
{
    // The remainder makes the result 0 for a modulus of 1, even when the exponent is 0.
    ZyBigInteger power = ZyBigInteger(1) % modulus;
    for (std::size_t bit = exponent.CountBits(); bit-- > 0;)
    {
        // Goes through the exponent from its highest bit, squaring each time. For 13, binary 1101,
        // the powers are 1, 3, 6 and 13. Reducing after each product keeps the numbers short.
        power = power * power % modulus;
        if (exponent.HasBit(bit))
            power = power * *this % modulus;
    }
    return power;
}

ZyBigInteger ZyBigInteger::InvertModulo(const ZyBigInteger& modulus) const
{
    // Euclid's algorithm. Each factor times this number, modulo the modulus, is the remainder beside it.
    ZyBigInteger remainder = modulus, nextRemainder = *this % modulus;
    ZyBigInteger factor = 0, nextFactor = 1;
    while (nextRemainder != 0)
    {
        auto [quotient, rest] = remainder.Divide(nextRemainder);
        remainder = std::exchange(nextRemainder, std::move(rest));
        // Adding the modulus first keeps the difference from going below zero, which this class
        // can't hold. For 3 modulo 11 the factors run 0, 1, 8, 4, and 3 * 4 = 12 leaves 1.
        ZyBigInteger reduced = (factor + modulus - quotient * nextFactor % modulus) % modulus;
        factor = std::exchange(nextFactor, std::move(reduced));
    }
    return factor;
}

bool ZyBigInteger::IsProbablePrime(int rounds) const
{
    if (!HasBit(0) || *this == 1)
        return false;
    // Rejects most candidates cheaply. It also leaves only numbers from 109 on, so that last - 2
    // below is never 0.
    for (const std::uint32_t prime :
         {3, 5, 7, 11, 13, 17, 19, 23, 29, 31, 37, 41, 43, 47, 53, 59, 61, 67, 71, 73, 79, 83, 89, 97, 101, 103, 107})
        if (DivideByWord(prime).second == 0)
            return false;

    // Miller and Rabin: a prime's power of 1 has no square roots but 1 and -1.
    const ZyBigInteger last = *this - 1;
    std::size_t twos = 0;
    // Ends because last is even and not 0. For 113, last is 112 = 2^4 * 7, so twos becomes 4.
    while (!last.HasBit(twos))
        ++twos;
    const auto passes = [&] {
        std::array<std::byte, 4> random;
        ZyFillSecureRandom(random);
        // The base lies between 2 and last - 1, since 1 and last would pass for any odd number.
        // For 113 that is 2 to 111.
        const ZyBigInteger base = FromBytes(random) % (last - 2) + 2;
        ZyBigInteger power = base.PowerModulo(last >> twos, *this);
        for (std::size_t i = 1; i < twos && power != 1 && power != last; ++i)
        {
            power = power * power % *this;
            // The value before squaring was neither 1 nor last, so 1 has another square root here
            // and the number is composite.
            if (power == 1)
                return false;
        }
        return power == 1 || power == last;
    };
    for (int round = 0; round < rounds; ++round)
        if (!passes())
            return false;
    return true;
}

ZyBigInteger ZyBigInteger::MakeRandomPrime(std::size_t words, int rounds)
{
    if (words == 0)
        throw ZyException("Big integer object has not been initialized.");
    std::vector<std::byte> bytes(words * 4);
    ZyBigInteger candidate;
    do
    {
        ZyFillSecureRandom(bytes);
        // Larger primes are odd, so even candidates would be wasted.
        bytes.front() |= std::byte{1};
        // Each prime is at least 3/4 of 2^n, so a product of two is at least 9/16 of 2^(2n) and
        // has its full 2n bits.
        bytes.back() |= std::byte{0xC0};
        candidate = FromBytes(bytes);
    } while (!candidate.IsProbablePrime(rounds));
    return candidate;
}
