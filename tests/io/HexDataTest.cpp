#include "core/ZyException.h"
#include "io/ZyHexData.h"
#include "io/ZyHexaStream.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXMLItem.h"
#include "io/ZyZLibStream.h"

#include <gtest/gtest.h>

#include <array>
#include <random>

namespace
{
std::vector<std::byte> MakeBytes(std::initializer_list<int> values)
{
    std::vector<std::byte> bytes;
    for (const int value : values)
        bytes.push_back(static_cast<std::byte>(value));
    return bytes;
}

ZyXMLItem MakeItem(const char* text)
{
    ZyXMLItem item;
    item.SetText(text);
    return item;
}

std::vector<std::byte> Decode(const ZyXMLItem& item, bool compressed)
{
    ZyMemoryStream data;
    ZyDecodeHexCompressed(item, data, compressed);
    EXPECT_EQ(data.GetPosition(), 0);
    return data.TakeData();
}
} // namespace

TEST(HexData, WritesUpperCaseAndReadsBoth)
{
    ZyXMLItem item;
    ZyEncodeCompressedHexBlock(item, MakeBytes({0x0F, 0xA0}), false);
    EXPECT_EQ(item.GetText(), ZyString("0FA0"));
    EXPECT_EQ(Decode(MakeItem("abCd4"), false), MakeBytes({0xAB, 0xCD}));
    EXPECT_THROW(Decode(MakeItem("4g"), false), ZyException);
    EXPECT_THROW(Decode(MakeItem("€€"), false), ZyException);
}

TEST(HexData, SeeksByBytesInBothDirections)
{
    ZyMemoryStream digits;
    ZyHexaStream bytes(digits);
    bytes.WriteString("abcd");
    bytes.Seek(1);
    bytes.WriteString("X");
    bytes.Seek(-3, ZySeekOrigin::End);
    EXPECT_EQ(bytes.ReadAllText(), ZyString("Xcd"));
}

TEST(HexData, RoundTripsAnySize)
{
    std::mt19937 random(1);
    for (const std::size_t size : {0, 1, 1023, 1024, 5000, 100000})
    {
        std::vector<std::byte> data(size);
        for (std::byte& byte : data)
            byte = static_cast<std::byte>(random() % 64);
        for (const bool compressed : {false, true})
        {
            ZyXMLItem item;
            ZyEncodeCompressedHexBlock(item, data, compressed);
            EXPECT_EQ(Decode(item, compressed), data);
        }
    }
}

TEST(HexData, FillsBlocksOfFixedSize)
{
    std::array<std::byte, 3> block{};
    ZyDecodeHexCompressedBlock(MakeItem("0102"), block, false);
    EXPECT_EQ(std::vector(block.begin(), block.end()), MakeBytes({1, 2, 0}));
    ZyDecodeHexCompressedBlock(MakeItem("090807060504"), block, false);
    EXPECT_EQ(std::vector(block.begin(), block.end()), MakeBytes({9, 8, 7}));

    ZyXMLItem item;
    ZyEncodeCompressedHexBlock(item, MakeBytes({1, 2}), true);
    EXPECT_THROW(ZyDecodeHexCompressedBlock(item, block, true), ZyException);
    ZyEncodeCompressedHexBlock(item, MakeBytes({1, 2, 3}), true);
    ZyDecodeHexCompressedBlock(item, block, true);
    EXPECT_EQ(std::vector(block.begin(), block.end()), MakeBytes({1, 2, 3}));
}

TEST(HexaStream, FiltersLeadToTheStreamBelowThem)
{
    ZyMemoryStream text;
    ZyHexaStream digits(text);
    ZyZLibStream compressor(digits, ZyZLibStream::Mode::Compress);
    EXPECT_EQ(&compressor.GetSubstream().GetSubstream(), &text);
    EXPECT_THROW(text.GetSubstream(), ZyException);
}
