#include "core/ZyException.h"
#include "io/ZyLittleEndian.h"
#include "io/ZyMemoryStream.h"
#include "io/crypto/ZyBlowfishStream.h"
#include "io/crypto/ZyRSAStream.h"
#include "support/TestStream.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>

namespace
{
std::array<std::byte, 8> GetBytes(std::uint64_t value)
{
    std::array<std::byte, 8> bytes;
    for (std::size_t i = 0; i < bytes.size(); ++i)
        bytes[i] = static_cast<std::byte>(value >> (56 - 8 * i));
    return bytes;
}

/// Writes and reads in pieces that fit no block.
void Write(ZyBufferingStream& stream, const std::string& text)
{
    for (std::size_t i = 0; i < text.size(); i += 5)
        stream.WriteString(text.substr(i, 5));
    stream.FlushBlock();
}

std::string Read(ZyStream& stream)
{
    std::string text;
    std::array<char, 5> piece;
    for (std::size_t count = piece.size(); count == piece.size();)
    {
        count = stream.Read(std::as_writable_bytes(std::span(piece)));
        text.append(piece.data(), count);
    }
    return text;
}
} // namespace

TEST(Blowfish, AgreesWithPublishedVectors)
{
    constexpr std::uint64_t vectors[][3]{
        {0x0000000000000000, 0x0000000000000000, 0x4EF997456198DD78},
        {0xFFFFFFFFFFFFFFFF, 0xFFFFFFFFFFFFFFFF, 0x51866FD5B85ECB8A},
        {0x3000000000000000, 0x1000000000000001, 0x7D856F9A613063F2},
        {0x1111111111111111, 0x1111111111111111, 0x2466DD878B963C9D},
        {0x0123456789ABCDEF, 0x1111111111111111, 0x61F9C3802281B096},
        {0x1111111111111111, 0x0123456789ABCDEF, 0x7D0CC630AFDA1EC7},
        {0xFEDCBA9876543210, 0x0123456789ABCDEF, 0x0ACEAB0FC6A0A28D},
        {0x7CA110454A1A6E57, 0x01A1D6D039776742, 0x59C68245EB05282B},
    };
    const auto reverseHalves = [](std::array<std::byte, 8> block) {
        std::reverse(block.begin(), block.begin() + 4);
        std::reverse(block.begin() + 4, block.end());
        return block;
    };
    for (const auto& [key, plain, coded] : vectors)
    {
        ZyMemoryStream repeatedKey, result;
        for (int i = 0; i < 7; ++i)
            repeatedKey.Write(GetBytes(key));
        repeatedKey.Seek(0);
        ZyBlowfishStream stream(result);
        stream.ReadKey(repeatedKey);
        stream.Write(reverseHalves(GetBytes(plain)));
        EXPECT_TRUE(std::ranges::equal(result.GetData(), reverseHalves(GetBytes(coded)))) << std::hex << key;
    }
}

TEST(Blowfish, KeepsTheLengthOfTheData)
{
    const std::string text = "a text of 3 blocks and more";
    for (const std::size_t length : {0, 3, 8, 20, 27})
    {
        SCOPED_TRACE(length);
        TestStream coded;
        ZyBlowfishStream writer(coded);
        writer.SetKeyText("key");
        Write(writer, text.substr(0, length));
        EXPECT_EQ(coded.written.size(), length);
        EXPECT_EQ(coded.written == text.substr(0, length), length < 8); // No block, nothing to chain with.
        if (length % 8 != 0 && length > 8)
        {
            EXPECT_EQ(coded.written.back() ^ text[length - 9], text[length - 1]); // Joined with the block before it.
        }

        TestStream source(coded.written);
        ZyBlowfishStream reader(source);
        reader.SetKeyText(std::string("key\0", 4));
        EXPECT_EQ(Read(reader), text.substr(0, length));
    }
}

TEST(Blowfish, AShortSourceReplacesOnlyTheStartOfTheKey)
{
    TestStream source("K"), key;
    ZyBlowfishStream cipher(key);
    cipher.SetKeyText("key");
    cipher.ReadKey(source);
    cipher.WriteKey(key);
    EXPECT_EQ(key.written, "Key" + std::string(53, '\0'));
}

TEST(Blowfish, GeneratedKeysCanBeKept)
{
    ZyMemoryStream key, coded;
    ZyBlowfishStream writer(coded);
    writer.GenerateKeys();
    writer.WriteKey(key);
    EXPECT_EQ(key.GetSize(), 56);
    Write(writer, "secret text");
    key.Seek(0);
    coded.Seek(0);
    ZyBlowfishStream reader(coded);
    reader.ReadKey(key);
    EXPECT_EQ(Read(reader), "secret text");
}

TEST(RSA, PrivateKeyReadsWhatThePublicOneWrote)
{
    for (const bool isPublicRandom : {false, true})
    {
        ZyMemoryStream publicKey, privateKey, coded;
        ZyRSAStream owner(coded, 500);
        owner.GenerateKeys(isPublicRandom);
        owner.WriteKey(publicKey, ZyRSAStream::Key::Public);
        owner.WriteKey(privateKey, ZyRSAStream::Key::Private);
        EXPECT_EQ(publicKey.GetSize(), 128);
        publicKey.Seek(0);

        const std::string text(50, 'x');
        ZyRSAStream writer(coded, 512);
        writer.ReadKey(publicKey, ZyRSAStream::Key::Public);
        Write(writer, text);
        EXPECT_EQ(coded.GetSize(), 128);
        coded.Seek(0);
        EXPECT_EQ(Read(owner), text + std::string(14, '\0'));

        coded.Seek(100);
        EXPECT_THROW(Read(owner), ZyException); // Not a whole block.
        EXPECT_THROW(writer.ReadKey(publicKey, ZyRSAStream::Key::Public), ZyException);
    }
}

TEST(RSA, NeedsAKeyLength)
{
    TestStream coded;
    EXPECT_THROW(ZyRSAStream(coded, 0), ZyException);
}
