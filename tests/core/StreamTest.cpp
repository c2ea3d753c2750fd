#include "core/ZyException.h"
#include "support/Failure.h"
#include "support/TestStream.h"

#include <gtest/gtest.h>

#include <array>

TEST(Stream, MissingServicesAreReported)
{
    ZyStream stream;
    EXPECT_TRUE(stream.IsOpen());
    EXPECT_EQ(GetFailure([&] { stream.WriteLine("x"); }, ZyErrorCode::NotImplemented),
              "Service \"write to stream\" is not implemented.");
    EXPECT_EQ(GetFailure([&] { stream.Truncate(); }, ZyErrorCode::NotImplemented),
              "Service \"truncate stream\" is not implemented.");
}

TEST(Stream, LinesEndAtLineFeedsAndLoseCarriageReturns)
{
    TestStream stream("Größe\r\n\n" + std::string(300, 'x') + "\r\nend");
    EXPECT_EQ(stream.ReadTextLine(), ZyString("Größe"));
    EXPECT_EQ(stream.ReadTextLine(), ZyString());
    EXPECT_EQ(stream.ReadTextLine()->GetLength(), 300u);
    EXPECT_EQ(stream.ReadRequiredLine(), ZyString("end"));
    EXPECT_EQ(stream.ReadTextLine(), std::nullopt);
    EXPECT_EQ(GetFailure([&] { stream.ReadRequiredLine(); }, ZyErrorCode::Data), "Could not load a line from stream.");
    EXPECT_EQ(TestStream("\r").ReadTextLine(), std::nullopt);
}

TEST(Stream, RestIsReadAsTextAndAsHexadecimalDigits)
{
    EXPECT_EQ(TestStream(std::string("\xEF\xBB\xBF"
                                     "é\r\n\tb\0c\x01",
                                     12))
                  .ReadAllText(),
              ZyString("é\n\tb\nc"));
    EXPECT_EQ(TestStream(std::string("\0\xAB\x7F", 3)).ReadAllHex(), ZyString("00AB7F"));
}

TEST(Stream, CopiesWritesAndFillsWholePieces)
{
    for (const std::size_t size : {0, 1, 4096, 10000})
    {
        const std::string data(size, 'd');
        TestStream target;
        TestStream(data).CopyTo(target);
        EXPECT_EQ(target.written, data);
    }
    TestStream target;
    target.WriteFiller(2500);
    EXPECT_EQ(target.written, std::string(2500, '\0'));
    target.written.clear();
    target.WriteLine("€");
    EXPECT_EQ(target.written, "€\n");
}

TEST(Stream, SeeksForwardOnly)
{
    TestStream stream(std::string(3000, 'x') + "1234");
    stream.Seek(2999);
    stream.Seek(1, ZySeekOrigin::Current);
    EXPECT_EQ(stream.GetPosition(), 3000);
    stream.Seek(-2, ZySeekOrigin::End);
    EXPECT_EQ(stream.ReadTextLine(), ZyString("34"));
    EXPECT_EQ(GetFailure([&] { stream.Seek(0); }, ZyErrorCode::NotImplemented),
              "Service \"backward seek in a stream\" is not implemented.");
}

TEST(Stream, ShortDataIsAnErrorWhereItIsRequired)
{
    TestStream stream("abc");
    std::array<std::byte, 4> buffer;
    EXPECT_EQ(GetFailure([&] { stream.ReadRequired(buffer); }, ZyErrorCode::Data),
              "Could not read required data from stream.");
}
