#include "core/ZyException.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyZLibStream.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <array>

namespace
{
using Mode = ZyZLibStream::Mode;
using testing::Property;
using testing::Throws;

std::vector<std::byte> Compress(const std::string& text, int quality = 100)
{
    ZyMemoryStream target;
    ZyZLibStream compressor(target, Mode::Compress, ZyZLibStream::defaultLimit, quality);
    compressor.WriteString(text);
    EXPECT_EQ(compressor.GetPosition(), static_cast<std::int64_t>(text.size()));
    compressor.FinishCompression();
    return target.TakeData();
}
} // namespace

TEST(ZLibStream, StopsAtTheEndOfTheCompressedData)
{
    for (const char* trailer : {"", "more"})
    {
        ZyMemoryStream source(Compress("0123456789"));
        source.Seek(0, ZySeekOrigin::End);
        source.WriteString(trailer);
        source.Seek(0);

        ZyZLibStream reader(source, Mode::Decompress);
        std::array<std::byte, 8> buffer;
        EXPECT_FALSE(reader.IsEnd());
        EXPECT_EQ(reader.Read(buffer), 8u);
        EXPECT_EQ(reader.Read(buffer), 2u);
        EXPECT_EQ(reader.Read(buffer), 0u);
        EXPECT_EQ(reader.GetPosition(), 10);
        EXPECT_TRUE(reader.IsEnd());
    }
}

TEST(ZLibStream, DamagedDataIsReported)
{
    const std::string text(100000, 'x');
    const auto read = [](std::vector<std::byte> data) {
        ZyMemoryStream source(std::move(data));
        return ZyZLibStream(source, Mode::Decompress).ReadAllText();
    };
    const auto compressed = Compress(text);
    EXPECT_EQ(read(compressed), ZyString(text));

    auto damaged = compressed;
    damaged.back() ^= std::byte{1}; // in the checksum
    EXPECT_THAT([&] { read(damaged); }, Throws<ZyException>(Property(&ZyException::GetCode, ZyErrorCode::Data)));
    damaged.pop_back();
    EXPECT_THAT([&] { read(damaged); }, Throws<ZyException>(Property(&ZyException::GetCode, ZyErrorCode::General)));
    EXPECT_THROW(read({}), ZyException);
}

TEST(ZLibStream, RefusesMoreThanItsLimit)
{
    for (const auto& [limit, isAccepted] : {std::pair(1000, true), std::pair(999, false)})
    {
        ZyMemoryStream source(Compress(std::string(1000, 'x')));
        ZyZLibStream reader(source, Mode::Decompress, limit);
        ZyMemoryStream target;
        ZyZLibStream writer(target, Mode::Compress, limit);
        if (isAccepted)
            EXPECT_NO_THROW(reader.CopyTo(writer));
        else
        {
            EXPECT_THROW(reader.ReadAllText(), ZyException);
            EXPECT_THROW(writer.WriteFiller(1000), ZyException);
        }
    }
}

TEST(ZLibStream, TheLowestQualitiesOnlyWrapTheData)
{
    const std::string text(1000, 'x');
    for (const auto& [quality, isSmaller] : {std::pair(-50, false), {10, false}, {11, true}, {500, true}})
        EXPECT_EQ(Compress(text, quality).size() < text.size(), isSmaller) << quality;
}

TEST(ZLibStream, KeepsItsDirection)
{
    ZyMemoryStream memory;
    ZyZLibStream compressor(memory, Mode::Compress);
    std::array<std::byte, 1> byte{};
    EXPECT_THROW(compressor.Read(byte), ZyException);
    compressor.FinishCompression();
    EXPECT_THROW(compressor.Write(byte), ZyException);
    EXPECT_THROW(ZyZLibStream(memory, Mode::Decompress).Write(byte), ZyException);
}
