#include "core/ZyException.h"
#include "io/ZyResourcePack.h"
#include "io/ZyZLibStream.h"

#include <gtest/gtest.h>

namespace
{
/// A pack as another program would write it, with a plain index.
std::string MakePack(const std::string& index, const std::string& data, std::size_t declaredSize)
{
    std::string pack(4, '\0');
    for (const std::size_t word : {index.size(), declaredSize})
        for (int shift = 0; shift < 32; shift += 8)
            pack += static_cast<char>(word >> shift);
    return pack + index + data;
}

std::string MakePack(const std::string& index, const std::string& data) { return MakePack(index, data, data.size()); }

std::string Compress(const std::string& text)
{
    ZyMemoryStream compressed;
    ZyZLibStream compressor(compressed, ZyZLibStream::Mode::Compress);
    compressor.Write(std::as_bytes(std::span(text)));
    compressor.FinishCompression();
    const auto data = compressed.GetData();
    return {reinterpret_cast<const char*>(data.data()), data.size()};
}

void Load(ZyResourcePack& pack, const std::string& bytes)
{
    auto stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(bytes)));
    pack.Load(stream);
}

ZyString Read(const ZyResourcePack& pack, const char* name) { return pack.OpenResource(name).ReadAllText(); }
} // namespace

TEST(ResourcePack, FindsWhatItsIndexNames)
{
    ZyResourcePack pack;
    Load(pack, MakePack("<solution><resources><resourceEq id=\"Logo\" offset=\"2\" size=\"3\" hotx=\"7\"/>"
                        "<xresource id=\"no\"/><res id=\"no\"/><RESOURCE id=\"logo\" offset=\"0\" size=\"1\"/>"
                        "<resource id=\"end\" offset=\"6\" size=\"0\"/></resources></solution>",
                        "abcdef"));
    EXPECT_EQ(Read(pack, "LOGO"), ZyString("cde"));
    EXPECT_EQ(pack.FindResource("logo")->GetAttribute("hotx"), ZyString("7"));
    EXPECT_EQ(Read(pack, "end"), ZyString());
    EXPECT_EQ(pack.FindResource("no"), nullptr);
    EXPECT_THROW(pack.OpenResource("no"), ZyException);
    Load(pack, MakePack("", ""));
    EXPECT_EQ(pack.FindResource("logo"), nullptr);
}

TEST(ResourcePack, EntriesBeyondTheDataAreLeftOut)
{
    for (const auto& [offset, size] :
         {std::pair("0", "7"), std::pair("7", "0"), std::pair("-1", "1"), std::pair("1", "-1"),
          std::pair("9223372036854775807", "1"), std::pair("3", "9223372036854775807")})
    {
        ZyResourcePack pack;
        Load(pack, MakePack("<a><resources><resource id=\"x\" offset=\"" + std::string(offset) + "\" size=\"" + size +
                                "\"/></resources></a>",
                            "abcdef"));
        EXPECT_EQ(pack.FindResource("x"), nullptr) << offset << " " << size;
    }
}

TEST(ResourcePack, FailuresLeaveItAsItWas)
{
    ZyResourcePack pack;
    const std::string bytes = "old";
    pack.Add("old", std::as_bytes(std::span(bytes)));
    const std::string broken[] = {"", MakePack("<a/>", "abc", 4000000000u), MakePack("<a", ""),
                                  MakePack("<a><resources><resource id=\"x\"/></resources></a>", ""),
                                  MakePack(Compress("<a>" + std::string(5 << 20, ' ') + "</a>"), "")};
    for (const std::string& data : broken)
        EXPECT_THROW(Load(pack, data), ZyException);
    EXPECT_EQ(Read(pack, "old"), ZyString("old"));
}

TEST(ResourcePack, WritesWhatItReads)
{
    ZyResourcePack pack;
    const std::string plain = "plain", compressed = Compress("compressed");
    pack.Add("plain", std::as_bytes(std::span(plain)));
    pack.Add("other", std::as_bytes(std::span(compressed))).SetAttribute("compressed", "1");
    ZyMemoryStream stream;
    pack.Write(stream);
    stream.Seek(0);

    ZyResourcePack copy;
    copy.Load(stream);
    EXPECT_EQ(Read(copy, "plain"), ZyString("plain"));
    EXPECT_EQ(Read(copy, "other"), ZyString("compressed"));
}
