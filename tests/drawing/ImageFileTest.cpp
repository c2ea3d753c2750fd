#include "ImageMagick.h"
#include "core/ZyException.h"
#include "drawing/ZyAlphaMask.h"

#include <gmock/gmock.h>

namespace
{
ZyMemoryStream MakeStream(std::initializer_list<int> bytes)
{
    std::vector<std::byte> data;
    for (const int byte : bytes)
        data.push_back(std::byte(byte));
    return ZyMemoryStream(std::move(data));
}

template <typename Load>
std::string GetError(Load load)
{
    try
    {
        load();
    }
    catch (const ZyException& exception)
    {
        return exception.what();
    }
    return "";
}

int GetDifference(ZyColor a, ZyColor b)
{
    return std::max(
        {std::abs(a.blue - b.blue), std::abs(a.green - b.green), std::abs(a.red - b.red), std::abs(a.alpha - b.alpha)});
}

/// The largest difference of a colour value, or of the sizes.
int GetDifference(const ZyBitmap& a, const ZyBitmap& b)
{
    if (a.GetSize() != b.GetSize())
        return 1000;
    int difference = 0;
    for (int y = 0; y < a.GetHeight(); ++y)
        for (int x = 0; x < a.GetWidth(); ++x)
            difference = std::max(difference, GetDifference(a.GetRow(y)[x], b.GetRow(y)[x]));
    return difference;
}

ZyBitmap MakePicture(ZySize size)
{
    ZyBitmap picture(size);
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x)
            picture.GetRow(y)[x] = {std::uint8_t(x * 9), std::uint8_t(y * 11), std::uint8_t(x * y),
                                    std::uint8_t(x + y)};
    return picture;
}

constexpr ZySize size{37, 23};
const std::string source = "-size 37x23 gradient:red-blue -rotate 180 ";
const std::string transparent = source + "-alpha set -channel A -evaluate multiply 0.6 +channel ";
} // namespace

TEST(PNG, ImageMagickReadsWhatWeWrite)
{
    const ZyBitmap picture = MakePicture(size);
    ZyMemoryStream stream;
    picture.SavePNG(stream);

    const ImageMagick magick;
    magick.WriteFile("ours.png", stream.GetData());
    EXPECT_EQ(GetDifference(magick.ReadPicture("ours.png", size), picture), 0);

    stream.Seek(0);
    ZyBitmap loaded;
    loaded.LoadPNG(stream);
    EXPECT_EQ(GetDifference(loaded, picture), 0);
    EXPECT_TRUE(stream.IsEnd());
}

TEST(PNG, EveryVariantIsRead)
{
    const ImageMagick magick;
    for (const std::string& variant : {
             source + "-define png:color-type=2",
             source + "-define png:color-type=2 -define png:bit-depth=16",
             source + "-define png:color-type=2 -transparent red",
             source + "-interlace PNG",
             transparent + "-define png:color-type=6",
             transparent + "-define png:color-type=6 -define png:bit-depth=16 -interlace PNG",
             transparent + "-colorspace Gray -define png:color-type=4",
             transparent + "-colorspace Gray -define png:color-type=4 -define png:bit-depth=16",
             source + "-colorspace Gray -define png:color-type=0",
             source + "-colorspace Gray -define png:color-type=0 -define png:bit-depth=16",
             source + "-colorspace Gray -colors 4 -depth 2 -define png:color-type=0 -define png:bit-depth=2",
             source + "-monochrome -define png:color-type=0 -define png:bit-depth=1",
             source + "-monochrome -transparent white",
             source + "-colors 2 -define png:color-type=3 -define png:bit-depth=1",
             source + "-colors 16 -define png:color-type=3 -define png:bit-depth=4 -interlace PNG",
             source + "-colors 200 -define png:color-type=3",
             source + "-colors 200 -transparent red -define png:color-type=3",
         })
    {
        ASSERT_TRUE(magick.Convert(variant + " picture.png")) << variant;
        ZyMemoryStream stream(magick.ReadFile("picture.png"));
        ZyBitmap loaded;
        loaded.LoadPNG(stream);
        EXPECT_LE(GetDifference(loaded, magick.ReadPicture("picture.png", size)), 1) << variant;
    }
}

TEST(PNG, DamagedFileLeavesThePictureAsItWas)
{
    ZyMemoryStream stream;
    MakePicture(size).SavePNG(stream);
    const auto whole = stream.TakeData();
    ZyBitmap picture = MakePicture({3, 3});
    for (const std::size_t length : {std::size_t(0), std::size_t(20), whole.size() / 2})
    {
        ZyMemoryStream cut(std::vector(whole.begin(), whole.begin() + std::ptrdiff_t(length)));
        EXPECT_EQ(GetError([&] { picture.LoadPNG(cut); }), "Error loading a PNG file.") << length;
    }
    EXPECT_EQ(GetDifference(picture, MakePicture({3, 3})), 0);
    EXPECT_EQ(GetError([&] { ZyBitmap().SavePNG(stream); }), "Empty image cannot be saved to PNG.");
}

TEST(PNG, ErrorOfTheStreamReachesTheCaller)
{
    struct BrokenStream : ZyStream
    {
        std::size_t Read(std::span<std::byte>) override { throw ZyException("The disk is gone."); }
        void Write(std::span<const std::byte>) override { throw ZyException("The disk is full."); }
    } stream;
    ZyBitmap picture = MakePicture(size);
    EXPECT_EQ(GetError([&] { picture.LoadPNG(stream); }), "The disk is gone.");
    EXPECT_EQ(GetError([&] { picture.SavePNG(stream); }), "The disk is full.");
}

TEST(TGA, EveryVariantIsRead)
{
    const ImageMagick magick;
    for (const std::string& variant : {
             source,
             transparent,
             source + "-compress RLE",
             transparent + "-compress RLE",
             source + "-colorspace Gray",
             source + "-colorspace Gray -compress RLE",
             source + "-colors 200 -type Palette",
             source + "-colors 200 -type Palette -compress RLE",
             source + "-orient TopLeft",
         })
    {
        ASSERT_TRUE(magick.Convert(variant + " picture.tga")) << variant;
        ZyMemoryStream stream(magick.ReadFile("picture.tga"));
        ZyBitmap loaded;
        loaded.LoadTGA(stream);
        EXPECT_EQ(GetDifference(loaded, magick.ReadPicture("picture.tga", size)), 0) << variant;
    }
}

TEST(TGA, SixteenBitsKeepColoursAndHalfTheAlpha)
{
    // An identification of one byte, the top row first, a run of two pixels and one that stands alone.
    auto stream =
        MakeStream({1, 0, 10, 0, 0, 0, 0, 0, 0, 0, 0, 0, 3, 0, 1, 0, 16, 0x20, 99, 0x81, 0xFF, 0xFF, 0, 0x1F, 0});
    ZyBitmap picture;
    picture.LoadTGA(stream);
    const std::vector<ZyColor> pixels(picture.GetRow(0), picture.GetRow(0) + 3);
    EXPECT_EQ(pixels, (std::vector<ZyColor>{{248, 248, 248, 128}, {248, 248, 248, 128}, {248, 0, 0, 0}}));
}

TEST(TGA, DamagedFileLeavesThePictureAsItWas)
{
    const struct
    {
        const char* fault;
        ZyMemoryStream stream;
        const char* error;
    } cases[] = {
        {"no header", MakeStream({0, 0, 2}), "Invalid file contents. No TGA header present."},
        {"unknown depth", MakeStream({0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 1, 0, 12, 0, 1, 2, 3}),
         "Invalid file contents. Invalid TGA header."},
        {"palette of 257", MakeStream({0, 1, 1, 0, 0, 1, 1, 24, 0, 0, 0, 0, 1, 0, 1, 0, 8, 0, 1, 2, 3}),
         "Invalid file contents. Invalid TGA header."},
        {"palette of 16 bits", MakeStream({0, 1, 1, 0, 0, 1, 0, 16, 0, 0, 0, 0, 1, 0, 1, 0, 8, 0, 1, 2, 3}),
         "Invalid file contents. Invalid TGA header."},
        {"missing index", MakeStream({0, 1, 1, 0, 0, 1, 0, 24, 0, 0, 0, 0, 2, 0, 1, 0, 8, 0, 1, 2, 3, 0}),
         "Could not read required data from stream."},
        {"run beyond the end", MakeStream({0, 0, 10, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 1, 0, 8, 0, 0x81, 9}),
         "Invalid file contents. "},
    };
    ZyBitmap picture = MakePicture(size);
    for (auto& [fault, data, error] : cases)
    {
        ZyMemoryStream stream = data;
        EXPECT_EQ(GetError([&] { picture.LoadTGA(stream); }), error) << fault;
    }
    EXPECT_EQ(GetDifference(picture, MakePicture(size)), 0);

    auto negative = MakeStream({0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0x40, 0x9C, 1, 0, 24, 0});
    picture.LoadTGA(negative);
    EXPECT_TRUE(picture.IsEmpty());
}

TEST(AlphaMaskFile, SectorsReachBeyondTheMask)
{
    std::vector<std::byte> data(20);
    data[0] = std::byte(17);
    data[4] = std::byte(2);
    const auto append = [&](std::initializer_list<int> bytes) {
        std::ranges::transform(bytes, std::back_inserter(data), [](int byte) { return std::byte(byte); });
    };
    append({1, 0, 0, 0});
    for (int i = 0; i < 256; ++i)
        append({i});
    append({0, 0, 0, 0, 200, 0, 0, 0, 'M', 'A', 'S', 'K', 77});

    ZyAlphaMask mask;
    mask.LoadFromMemory(data);
    ASSERT_EQ(mask.GetSize(), (ZySize{17, 2}));
    EXPECT_EQ(mask.GetRow(1)[15], 31);
    EXPECT_EQ(mask.GetRow(1)[16], 200);

    const auto getErrorWith = [&](std::size_t position, int byte) {
        auto damaged = data;
        damaged[position] = std::byte(byte);
        return GetError([&] { mask.LoadFromMemory(damaged); });
    };
    EXPECT_EQ(getErrorWith(20, 2), "Invalid file contents. Invalid sector state.");
    EXPECT_EQ(getErrorWith(data.size() - 2, 'm'), "Invalid file contents. No alpha mask terminator found.");
    EXPECT_EQ(getErrorWith(3, 255), "The alpha mask is too large.");
    EXPECT_EQ(GetError([&] { mask.LoadFromMemory(std::span(data).first(data.size() - 2)); }),
              "Could not read required data from stream.");
    EXPECT_EQ(mask.GetSize(), (ZySize{17, 2}));
}
