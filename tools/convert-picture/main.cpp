// Turns a PNG file into what styles are made of, a TGA picture or an alpha mask, as the second name's ending says:
//
//     convert-picture PICTURE.png PICTURE.tga
//     convert-picture PICTURE.png PICTURE.mask

#include "core/ZyException.h"
#include "drawing/ZyAlphaMask.h"
#include "drawing/ZyBitmap.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyStdFileStream.h"

#include <algorithm>
#include <array>
#include <iostream>

namespace
{
void WriteNumber(ZyStream& stream, std::uint32_t number, std::size_t byteCount)
{
    const std::array bytes{std::byte(number), std::byte(number >> 8), std::byte(number >> 16), std::byte(number >> 24)};
    stream.Write(std::span(bytes).first(byteCount));
}

/// As packets of equal or of unlike pixels, at most 128 each.
void WriteRow(ZyStream& stream, std::span<const ZyColor> row)
{
    while (!row.empty())
    {
        const auto packet = row.first(std::min<std::size_t>(row.size(), 128));
        const auto runEnd = std::ranges::find_if(packet, [&](ZyColor pixel) { return pixel != packet.front(); });
        const auto runLength = static_cast<std::size_t>(runEnd - packet.begin());
        const bool isRun = runLength > 1;
        const auto rawLength = static_cast<std::size_t>(std::ranges::adjacent_find(packet) - packet.begin());
        const std::size_t length = isRun ? runLength : rawLength;
        WriteNumber(stream, static_cast<std::uint32_t>(length - 1) | (isRun ? 0x80 : 0), 1);
        stream.Write(std::as_bytes(packet.first(isRun ? 1 : length)));
        row = row.subspan(length);
    }
}

void WriteTGA(ZyStream& stream, const ZyBitmap& picture)
{
    if (std::max(picture.GetWidth(), picture.GetHeight()) > 0x7FFF)
        throw ZyException("The picture is too large for a TGA file.");
    constexpr std::uint32_t runLengthEncodedColors = 10, topRowFirstWithAlpha = 0x28;
    WriteNumber(stream, runLengthEncodedColors << 16, 3);
    stream.WriteFiller(9);
    WriteNumber(stream, static_cast<std::uint32_t>(picture.GetWidth()), 2);
    WriteNumber(stream, static_cast<std::uint32_t>(picture.GetHeight()), 2);
    WriteNumber(stream, 32 | topRowFirstWithAlpha << 8, 2);
    for (int y = 0; y < picture.GetHeight(); ++y)
        WriteRow(stream, {picture.GetRow(y), static_cast<std::size_t>(picture.GetWidth())});
}

constexpr int sectorSize = 16;

void WriteSector(ZyStream& stream, const ZyAlphaMask& mask, int left, int top)
{
    std::array<std::uint8_t, sectorSize * sectorSize> sector{};
    for (int y = top; y < std::min(top + sectorSize, mask.GetHeight()); ++y)
        std::copy_n(mask.GetRow(y) + left, std::min(sectorSize, mask.GetWidth() - left),
                    sector.begin() + (y - top) * sectorSize);
    const bool isUniform = std::ranges::count(sector, sector[0]) == std::ssize(sector);
    WriteNumber(stream, !isUniform, 4);
    if (isUniform)
        WriteNumber(stream, sector[0], 4);
    else
        stream.Write(std::as_bytes(std::span(sector)));
}

void WriteMask(ZyStream& stream, const ZyAlphaMask& mask)
{
    const auto countSectors = [](int length) {
        return static_cast<std::uint32_t>(length + sectorSize - 1) / sectorSize;
    };
    WriteNumber(stream, static_cast<std::uint32_t>(mask.GetWidth()), 4);
    WriteNumber(stream, static_cast<std::uint32_t>(mask.GetHeight()), 4);
    WriteNumber(stream, countSectors(mask.GetWidth()), 2);
    WriteNumber(stream, countSectors(mask.GetHeight()), 2);
    stream.WriteFiller(8);
    for (int y = 0; y < mask.GetHeight(); y += sectorSize)
        for (int x = 0; x < mask.GetWidth(); x += sectorSize)
            WriteSector(stream, mask, x, y);
    stream.WriteString("MASK");
}

bool IsSame(const ZyBitmap& a, const ZyBitmap& b)
{
    return a.GetSize() == b.GetSize() && std::equal(a.GetRow(0), a.GetRow(a.GetHeight()), b.GetRow(0));
}

void Check(bool readsBackAsWritten)
{
    if (!readsBackAsWritten)
        throw ZyException("The file does not read back as it was written.");
}

ZyColor GetMostOpaqueAround(const ZyBitmap& picture, int x, int y)
{
    ZyColor best = picture.GetRow(y)[x];
    for (int row = std::max(y - 1, 0); row <= std::min(y + 1, picture.GetHeight() - 1); ++row)
        for (int column = std::max(x - 1, 0); column <= std::min(x + 1, picture.GetWidth() - 1); ++column)
            if (picture.GetRow(row)[column].alpha > best.alpha)
                best = picture.GetRow(row)[column];
    return best;
}

/// Enlarging a picture mixes in the colours of its invisible pixels. Black ones would darken every edge.
ZyBitmap ColorInvisibleEdges(const ZyBitmap& picture)
{
    ZyBitmap colored = picture;
    for (int y = 0; y < picture.GetHeight(); ++y)
        for (int x = 0; x < picture.GetWidth(); ++x)
            if (ZyColor& pixel = colored.GetRow(y)[x]; pixel.alpha == 0)
            {
                pixel = GetMostOpaqueAround(picture, x, y);
                pixel.alpha = 0;
            }
    return colored;
}

std::vector<std::byte> MakeTGA(const ZyBitmap& picture)
{
    ZyMemoryStream stream;
    WriteTGA(stream, picture);
    stream.Seek(0);
    ZyBitmap copy;
    copy.LoadTGA(stream);
    Check(IsSame(copy, picture));
    return stream.TakeData();
}

std::vector<std::byte> MakeMask(const ZyBitmap& picture)
{
    ZyMemoryStream stream;
    const ZyAlphaMask mask = picture.ExtractAlphaMask();
    WriteMask(stream, mask);
    ZyAlphaMask copy;
    copy.LoadFromMemory(stream.GetData());
    Check(IsSame(copy.ToBitmap({0, 0, 0, 255}), mask.ToBitmap({0, 0, 0, 255})));
    return stream.TakeData();
}
} // namespace

int main(int argumentCount, char** arguments)
{
    const std::string_view target = argumentCount == 3 ? arguments[2] : "";
    if (!target.ends_with(".tga") && !target.ends_with(".mask"))
    {
        std::cerr << "usage: convert-picture PICTURE.png PICTURE.tga|PICTURE.mask\n";
        return 2;
    }
    try
    {
        ZyStdFileStream source(arguments[1], ZyStdFileStream::Mode::Read);
        ZyBitmap picture;
        picture.LoadPNG(source);
        const std::vector<std::byte> converted =
            target.ends_with(".tga") ? MakeTGA(ColorInvisibleEdges(picture)) : MakeMask(picture);
        ZyStdFileStream file(target, ZyStdFileStream::Mode::Create);
        file.Write(converted);
        file.Close();
        return 0;
    }
    catch (const std::exception& exception)
    {
        std::cerr << exception.what() << '\n';
        return 1;
    }
}
