#include "core/ZyRandom.h"
#include "io/ZyMemoryStream.h"
#include "io/crypto/ZyMD5Stream.h"
#include "io/crypto/ZyRIPEMDStream.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <fstream>

namespace
{
template <typename Hash>
ZyString GetDigestOfPieces(std::span<const std::byte> data)
{
    Hash hash;
    while (!data.empty())
    {
        const std::size_t count = std::min<std::size_t>(ZyRandomSeed::Draw() % 150, data.size());
        hash.Write(data.first(count));
        data = data.subspan(count);
    }
    return hash.GetDigestText();
}

/// What OpenSSL makes of a file, in its own small digits.
ZyString AskOpenSSL(const std::string& arguments)
{
    std::string digest(40, 0);
    std::FILE* pipe = popen(("openssl dgst -r " + arguments).c_str(), "r");
    digest.resize(std::fread(digest.data(), 1, digest.size(), pipe));
    EXPECT_EQ(pclose(pipe), 0);
    return digest.substr(0, digest.find(' '));
}
} // namespace

TEST(Hash, AgreesWithOpenSSL)
{
    TemporaryFolder folder;
    const std::string path = folder.GetPath() / "data";
    for (const std::size_t size : {0, 1, 55, 56, 63, 64, 65, 119, 120, 128, 100'000})
    {
        SCOPED_TRACE(size);
        std::string data(size, 0);
        std::ranges::generate(data, [] { return static_cast<char>(ZyRandomSeed::Draw()); });
        std::ofstream(path, std::ios::binary) << data;
        const auto bytes = std::as_bytes(std::span(data));
        EXPECT_EQ(GetDigestOfPieces<ZyMD5Stream>(bytes), AskOpenSSL("-md5 " + path).ToUpper());
        EXPECT_EQ(GetDigestOfPieces<ZyRIPEMDStream>(bytes), AskOpenSSL("-ripemd160 " + path).ToUpper());
    }
}

TEST(Hash, GoesOnAfterItsDigestWasRead)
{
    const std::string text = "ab";
    const auto bytes = std::as_bytes(std::span(text));
    ZyMD5Stream hash;
    hash.Write(bytes.first(1));
    EXPECT_EQ(hash.GetDigestText(), ZyComputeMD5Text("a"));
    hash.Write(bytes.last(1));
    EXPECT_EQ(hash.GetDigestText(), ZyComputeMD5Text("ab"));
}

TEST(Hash, BeginsAgainAfterAReset)
{
    ZyMD5Stream hash;
    hash.WriteFiller(100);
    hash.Reset();
    hash.WriteString("a");
    EXPECT_EQ(hash.GetDigestText(), ZyComputeMD5Text("a"));
}

TEST(Hash, TextsCountWithOneByteForEachCharacter)
{
    // The web service computes the same.
    EXPECT_EQ(ZyComputeMD5Text("Zoë"), ZyComputeMD5Text("Zoe"));
    ZyMD5Stream hash;
    hash.Write(std::array{std::byte{'5'}, std::byte{0xAC}, std::byte{0x3F}});
    EXPECT_EQ(ZyComputeMD5Text("5€п"), hash.GetDigestText());
}

TEST(Hash, ShortDigestsCoverTheLengthOfTheText)
{
    const auto getDigest = [](const std::string& text) {
        ZyMemoryStream digest;
        ZyWriteRIPEMD160(text, digest);
        digest.Seek(0);
        return digest.ReadAllHex();
    };
    const std::string prefixed = std::string("\xFF\xFF") + std::string(65535, 'x');
    ZyRIPEMDStream expected;
    expected.Write(std::as_bytes(std::span(prefixed)));
    EXPECT_EQ(getDigest(std::string(70'000, 'x')), expected.GetDigestText());
    EXPECT_NE(getDigest("a"), getDigest(std::string("a\0", 2)));
}
