#include "core/ZyException.h"
#include "core/ZyRandom.h"
#include "io/ZyLittleEndian.h"
#include "io/crypto/ZyBigInteger.h"

#include <gtest/gtest.h>

#include <array>
#include <cstdio>

namespace
{
/// Of up to 7 words, many of which make carries and wrong estimates likely.
ZyBigInteger MakeNumber()
{
    constexpr std::array<std::uint32_t, 5> special{0, 1, 0x7FFFFFFF, 0x80000000, 0xFFFFFFFF};
    std::vector<std::uint32_t> words(ZyRandomSeed::Draw() % 8);
    for (std::uint32_t& word : words)
    {
        const std::uint32_t choice = ZyRandomSeed::Draw() % 8;
        word = choice < special.size() ? special[choice] : ZyRandomSeed::Draw() << 16 | ZyRandomSeed::Draw();
    }
    std::vector<std::byte> bytes(words.size() * 4);
    ZyWriteLittleEndian(words, bytes);
    return ZyBigInteger::FromBytes(bytes);
}

std::string ToPython(const ZyBigInteger& number)
{
    std::string text = "0x0";
    for (std::size_t digit = (number.CountBits() + 3) / 4; digit-- > 0;)
        text += "0123456789abcdef"[8 * number.HasBit(4 * digit + 3) + 4 * number.HasBit(4 * digit + 2) +
                                   2 * number.HasBit(4 * digit + 1) + number.HasBit(4 * digit)];
    return text;
}
} // namespace

TEST(BigInteger, AgreesWithPython)
{
    std::FILE* python = popen("python3 -", "w");
    std::fputs("import math\n", python);
    const auto expect = [&](const std::string& expression, const ZyBigInteger& result) {
        std::fprintf(python, "assert %s == %s\n", expression.c_str(), ToPython(result).c_str());
    };
    for (int i = 0; i < 1000; ++i)
    {
        const ZyBigInteger a = MakeNumber(), b = MakeNumber(), c = MakeNumber() + 1;
        const std::string x = ToPython(a), y = ToPython(b), z = ToPython(c);
        expect(x + "+" + y, a + b);
        expect("abs(" + x + "-" + y + ")", a < b ? b - a : a - b);
        expect(x + "*" + y, a * b);
        expect(x + "//" + z, a / c);
        expect(x + "%" + z, a % c);
        expect("(" + x + "<<70>>" + std::to_string(i % 100) + ")", a << 70 >> static_cast<std::size_t>(i % 100));
        if (i % 10 == 0)
            expect("pow(" + x + "," + y + "," + z + ")", a.PowerModulo(b, c));
        const ZyBigInteger inverse = a.InvertModulo(c);
        if (a * inverse % c == 1)
            expect("pow(" + x + ",-1," + z + ")", inverse);
        else
            std::fprintf(python, "assert math.gcd(%s,%s) != 1 or %s == 1\n", x.c_str(), z.c_str(), z.c_str());
    }
    EXPECT_EQ(pclose(python), 0);
    EXPECT_THROW(ZyBigInteger(1) / 0, ZyException);
}

TEST(BigInteger, PrimesAreTold)
{
    EXPECT_TRUE(ZyBigInteger((std::uint64_t{1} << 61) - 1).IsProbablePrime(20));
    EXPECT_TRUE(ZyBigInteger(109).IsProbablePrime(20));
    EXPECT_FALSE(ZyBigInteger(91).IsProbablePrime(20));
    EXPECT_FALSE(ZyBigInteger(109 * 113).IsProbablePrime(20));
    EXPECT_FALSE(ZyBigInteger(std::uint64_t{211} * 421 * 631).IsProbablePrime(20)); // Fools simpler tests.
    const ZyBigInteger prime = ZyBigInteger::MakeRandomPrime(4, 20);
    EXPECT_EQ(prime >> 126, 3);
    EXPECT_TRUE(prime.IsProbablePrime(20));
    EXPECT_THROW(ZyBigInteger::MakeRandomPrime(0, 20), ZyException);
}
