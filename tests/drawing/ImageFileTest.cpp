#include "ImageMagick.h"
#include "core/ZyException.h"
#include "drawing/ZyAlphaMask.h"
#include "support/Failure.h"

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

void ClearAlpha(ZyBitmap& picture)
{
    for (int y = 0; y < picture.GetHeight(); ++y)
        for (int x = 0; x < picture.GetWidth(); ++x)
            picture.GetRow(y)[x].alpha = 0;
}

ZyBitmap MakePicture(ZySize size)
{
    ZyBitmap picture(size);
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x)
            picture.GetRow(y)[x] = {static_cast<std::uint8_t>(x * 9), static_cast<std::uint8_t>(y * 11),
                                    static_cast<std::uint8_t>(x * y), static_cast<std::uint8_t>(x + y)};
    return picture;
}

constexpr ZySize size{37, 23};
const std::string gray = "-size 37x23 gradient: ";
const std::string colors = "-seed 1 -size 37x23 plasma:red-blue ";
const std::string transparent = colors + "-alpha set -channel A -evaluate multiply 0.6 +channel ";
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
    EXPECT_EQ(stream.GetPosition(), stream.GetSize());
}

TEST(PNG, EveryVariantIsRead)
{
    const ImageMagick magick;
    enum
    {
        Gray = 0,
        RGB = 2,
        Palette = 3,
        GrayAlpha = 4,
        RGBAlpha = 6
    };
    const struct
    {
        std::string options;
        int depth, type;
        bool isInterlaced;
    } variants[] = {
        {gray + "-monochrome", 1, Gray, false},
        {gray + "-posterize 4 -depth 2 -interlace PNG", 2, Gray, true},
        {gray + "-posterize 16 -depth 4", 4, Gray, false},
        {gray + "-depth 8 -transparent white -define png:color-type=0", 8, Gray, false},
        {gray + "-depth 16", 16, Gray, false},
        {transparent + "-colorspace Gray -depth 8", 8, GrayAlpha, false},
        {transparent + "-colorspace Gray -depth 16", 16, GrayAlpha, false},
        {colors + "-depth 8", 8, RGB, false},
        {colors + "-depth 16", 16, RGB, false},
        {gray + "+level-colors red,blue -depth 8 -transparent red -define png:color-type=2", 8, RGB, false},
        {transparent + "-depth 8", 8, RGBAlpha, false},
        {transparent + "-depth 16 -interlace PNG", 16, RGBAlpha, true},
        {gray + "-monochrome -define png:color-type=3 -define png:bit-depth=1", 1, Palette, false},
        {gray + "+level-colors red,blue -colors 4 -type Palette", 2, Palette, false},
        {gray + "+level-colors red,blue -colors 16 -type Palette -interlace PNG", 4, Palette, true},
        {gray + "+level-colors red,blue -colors 200 -type Palette -transparent red", 8, Palette, false},
    };
    for (const auto& [options, depth, type, isInterlaced] : variants)
    {
        ASSERT_TRUE(magick.Convert(options + " picture.png")) << options;
        ZyMemoryStream stream(magick.ReadFile("picture.png"));
        EXPECT_EQ(static_cast<int>(stream.GetData()[24]), depth) << options;
        EXPECT_EQ(static_cast<int>(stream.GetData()[25]), type) << options;
        EXPECT_EQ(static_cast<int>(stream.GetData()[28]), isInterlaced) << options;
        ZyBitmap loaded;
        loaded.LoadPNG(stream);
        EXPECT_LE(GetDifference(loaded, magick.ReadPicture("picture.png", size)), 1) << options;
    }
}

TEST(PNG, DamagedFileLeavesThePictureAsItWas)
{
    ZyMemoryStream stream;
    MakePicture(size).SavePNG(stream);
    const auto whole = stream.TakeData();
    ZyBitmap picture = MakePicture({3, 3});
    for (const std::size_t length : {static_cast<std::size_t>(0), static_cast<std::size_t>(20), whole.size() / 2})
    {
        ZyMemoryStream cut(std::vector(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(length)));
        EXPECT_EQ(GetFailure([&] { picture.LoadPNG(cut); }), "Error loading a PNG file.") << length;
    }
    EXPECT_EQ(GetDifference(picture, MakePicture({3, 3})), 0);
    EXPECT_EQ(GetFailure([&] { ZyBitmap().SavePNG(stream); }), "Empty image cannot be saved to PNG.");
}

TEST(PNG, ErrorOfTheStreamReachesTheCaller)
{
    struct BrokenStream : ZyStream
    {
        std::size_t Read(std::span<std::byte>) override { throw ZyException("The disk is gone."); }
        void Write(std::span<const std::byte>) override { throw ZyException("The disk is full."); }
    } stream;
    ZyBitmap picture = MakePicture(size);
    EXPECT_EQ(GetFailure([&] { picture.LoadPNG(stream); }), "The disk is gone.");
    EXPECT_EQ(GetFailure([&] { picture.SavePNG(stream); }), "The disk is full.");
}

TEST(TGA, EveryVariantIsRead)
{
    const ImageMagick magick;
    enum
    {
        Palette = 1,
        RGB = 2,
        Gray = 3,
        Packed = 8
    };
    const struct
    {
        std::string options;
        int type, depth;
    } variants[] = {
        {colors, RGB, 24},
        {colors + "-orient TopLeft", RGB, 24},
        {colors + "-compress RLE", RGB | Packed, 24},
        {transparent, RGB, 32},
        {transparent + "-compress RLE", RGB | Packed, 32},
        {colors + "-depth 5", RGB, 16},
        {gray, Gray, 8},
        {gray + "-compress RLE", Gray | Packed, 8},
        {colors + "-colors 200 -type Palette", Palette, 8},
        {colors + "-colors 200 -type Palette -compress RLE", Palette | Packed, 8},
    };
    for (const auto& [options, type, depth] : variants)
    {
        ASSERT_TRUE(magick.Convert(options + " picture.tga")) << options;
        ZyMemoryStream stream(magick.ReadFile("picture.tga"));
        EXPECT_EQ(static_cast<int>(stream.GetData()[2]), type) << options;
        EXPECT_EQ(static_cast<int>(stream.GetData()[16]), depth) << options;
        ZyBitmap loaded;
        loaded.LoadTGA(stream);
        ZyBitmap expected = magick.ReadPicture("picture.tga -auto-orient", size);
        if (depth == 16)
            ClearAlpha(expected), ClearAlpha(loaded);
        EXPECT_LE(GetDifference(loaded, expected), depth == 16 ? 7 : 0) << options;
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
    struct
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
    for (auto& [fault, stream, error] : cases)
        EXPECT_EQ(GetFailure([&] { picture.LoadTGA(stream); }), error) << fault;
    EXPECT_EQ(GetDifference(picture, MakePicture(size)), 0);
}

TEST(TGA, WithoutPixelsGivesAnEmptyPicture)
{
    ZyMemoryStream files[] = {MakeStream({0, 0, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0x40, 0x9C, 1, 0, 24, 0}),
                              MakeStream({0, 1, 1, 0, 0, 9, 0, 24, 0, 0, 0, 0, 0, 0, 1, 0, 8, 0})};
    for (ZyMemoryStream& stream : files)
    {
        ZyBitmap picture = MakePicture(size);
        picture.LoadTGA(stream);
        EXPECT_TRUE(picture.IsEmpty());
    }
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
        return GetFailure([&] { mask.LoadFromMemory(damaged); });
    };
    EXPECT_EQ(getErrorWith(20, 2), "Invalid file contents. Invalid sector state.");
    EXPECT_EQ(getErrorWith(data.size() - 2, 'm'), "Invalid file contents. No alpha mask terminator found.");
    EXPECT_EQ(getErrorWith(3, 255), "The alpha mask is too large.");
    EXPECT_EQ(GetFailure([&] { mask.LoadFromMemory(std::span(data).first(data.size() - 2)); }),
              "Could not read required data from stream.");
    EXPECT_EQ(mask.GetSize(), (ZySize{17, 2}));
}
