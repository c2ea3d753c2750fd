#include "io/ZyMemoryStream.h"

#include <gtest/gtest.h>

#include <limits>

namespace
{
std::string GetText(const ZyMemoryStream& stream)
{
    const auto data = stream.GetData();
    return {reinterpret_cast<const char*>(data.data()), data.size()};
}
} // namespace

TEST(MemoryStream, OverwritesAndAppends)
{
    ZyMemoryStream stream;
    EXPECT_TRUE(stream.IsEnd());
    stream.WriteString("abcd");
    stream.Seek(2);
    stream.WriteString("xyz");
    EXPECT_EQ(GetText(stream), "abxyz");
    EXPECT_EQ(stream.GetPosition(), 5);
    stream.Seek(1);
    EXPECT_EQ(stream.ReadTextLine(), ZyString("bxyz"));
    EXPECT_EQ(stream.TakeData().size(), 5u);
    EXPECT_EQ(stream.GetSize(), 0);
}

TEST(MemoryStream, SeekingStopsAtBothEnds)
{
    constexpr auto far = std::numeric_limits<std::int64_t>::max();
    ZyMemoryStream stream;
    stream.WriteString("abcd");
    for (const auto& [offset, origin, expected] :
         {std::tuple(-far, ZySeekOrigin::Current, 0), std::tuple(far, ZySeekOrigin::Current, 4),
          std::tuple(far, ZySeekOrigin::End, 4), std::tuple(std::int64_t{-1}, ZySeekOrigin::End, 3),
          std::tuple(std::int64_t{-1}, ZySeekOrigin::Start, 0), std::tuple(std::int64_t{2}, ZySeekOrigin::Start, 2)})
    {
        stream.Seek(offset, origin);
        EXPECT_EQ(stream.GetPosition(), expected);
    }
}

TEST(MemoryStream, AttachedBytesAreNeverChanged)
{
    const std::string bytes = "abcd";
    auto stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(bytes)));
    EXPECT_EQ(stream.GetData().data(), static_cast<const void*>(bytes.data()));
    stream.WriteString("XY");
    EXPECT_EQ(bytes, "abcd");
    EXPECT_EQ(stream.ReadAllText(), ZyString("cd"));
    EXPECT_EQ(GetText(stream), "XYcd");
}
