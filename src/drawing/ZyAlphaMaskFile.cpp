#include "core/files/ZyInvalidFile.h"
#include "drawing/ZyAlphaMask.h"
#include "io/ZyLittleEndian.h"
#include "io/ZyMemoryStream.h"

#include <algorithm>
#include <array>
#include <climits>

// Little-endian: width, height, 12 bytes that the size already tells, then the mask in sectors of 16 x 16 pixels, row
// by row, and the word "MASK". A sector is the word 0 and a word with its one value, or the word 1 and 256 values. The
// sectors at the right and at the bottom may reach beyond the mask.

namespace
{
constexpr int sectorSize = 16;
constexpr std::uint32_t terminator = 0x4B53414D;

/// Masks refuse lengths that int can't hold, and smaller ones.
int ReadLength(ZyStream& stream) { return static_cast<int>(std::min<std::uint32_t>(ZyReadWord(stream), INT_MAX)); }

using Sector = std::array<std::uint8_t, sectorSize * sectorSize>;

Sector ReadSector(ZyStream& stream)
{
    Sector sector;
    switch (ZyReadWord(stream))
    {
    case 0:
        sector.fill(static_cast<std::uint8_t>(ZyReadWord(stream)));
        return sector;
    case 1:
        stream.ReadRequired(std::as_writable_bytes(std::span(sector)));
        return sector;
    default:
        throw ZyInvalidFile("Invalid sector state.");
    }
}
} // namespace

void ZyAlphaMask::Load(ZyStream& stream)
{
    const int width = ReadLength(stream);
    const int height = ReadLength(stream);
    std::array<std::byte, 12> derived;
    stream.ReadRequired(derived);

    ZyAlphaMask loaded(ZySize{width, height});
    for (int y = 0; y < loaded.GetHeight(); y += sectorSize)
        for (int x = 0; x < loaded.GetWidth(); x += sectorSize)
        {
            const Sector sector = ReadSector(stream);
            const int columns = std::min(sectorSize, loaded.GetWidth() - x);
            const int rows = std::min(sectorSize, loaded.GetHeight() - y);
            for (int row = 0; row < rows; ++row)
                std::copy_n(sector.data() + row * sectorSize, columns, loaded.GetRow(y + row) + x);
        }
    if (ZyReadWord(stream) != terminator)
        throw ZyInvalidFile("No alpha mask terminator found.");
    *this = std::move(loaded);
}

void ZyAlphaMask::LoadFromMemory(std::span<const std::byte> data)
{
    ZyMemoryStream stream = ZyMemoryStream::ReadFrom(data);
    Load(stream);
}
