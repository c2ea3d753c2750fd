/*
 * Reads a TGA picture from a stream into a bitmap. The header is checked first, and the later
 * steps rely on that: the check limits the byte counts that Decode sees and the length of the
 * palette. The stream is then taken in order: past the id field, through the palette, on to the
 * pixels. They go into a separate bitmap that is swapped in at the end, so an exception on the way
 * leaves the old picture as it was.
 */
#include "core/files/ZyInvalidFile.h"
#include "core/files/ZyStream.h"
#include "core/text/ZyTranslate.h"
#include "drawing/ZyBitmap.h"

#include <algorithm>
#include <array>

namespace
{
struct Header
{
    int idLength;
    bool hasPalette;
    bool isRunLengthEncoded;
    int paletteLength;
    int paletteEntrySize; ///< In bits, like the depth.
    ZySize size;
    int depth;
    bool isTopDown;
};

Header ReadHeader(ZyStream& stream)
{
    std::array<std::uint8_t, 18> bytes{};
    if (stream.Read(std::as_writable_bytes(std::span(bytes))) < bytes.size())
        throw ZyInvalidFile("No TGA header present.");
    const auto readWord = [&](std::size_t offset) { return bytes[offset] | bytes[offset + 1] << 8; };
    return {
        .idLength = bytes[0],
        .hasPalette = bytes[1] != 0,
        .isRunLengthEncoded = (bytes[2] & 8) != 0,
        .paletteLength = readWord(5),
        .paletteEntrySize = bytes[7],
        .size = {static_cast<std::int16_t>(readWord(12)), static_cast<std::int16_t>(readWord(14))},
        .depth = bytes[16],
        .isTopDown = (bytes[17] & 0x20) != 0,
    };
}

void CheckFormat(const Header& header)
{
    // Every depth let through is a multiple of 8, so PixelReader gets 1 to 4 bytes for a value. A
    // palette goes with one-byte values only, which can't number more than 256 entries.
    const bool isKnown = header.hasPalette
                             ? header.paletteLength <= 256 && header.depth == 8 &&
                                   (header.paletteEntrySize == 24 || header.paletteEntrySize == 32)
                             : header.depth == 8 || header.depth == 16 || header.depth == 24 || header.depth == 32;
    if (!isKnown)
        throw ZyInvalidFile("Invalid TGA header.");
}

ZyColor Decode(const std::uint8_t* value, std::size_t byteCount)
{
    switch (byteCount)
    {
    case 1:
        return {value[0], value[0], value[0], 255};
    case 2:
    {
        const int word = value[0] | value[1] << 8;
        // Five bits become the upper five of a byte: 31 gives 248, and the word 0x7C00 gives 0, 0,
        // 248.
        const auto scale = [word](int shift) { return static_cast<std::uint8_t>((word >> shift & 31) << 3); };
        return {scale(0), scale(5), scale(10), static_cast<std::uint8_t>(word & 0x8000 ? 128 : 0)};
    }
    case 3:
        return {value[0], value[1], value[2], 255};
    default:
        return {value[0], value[1], value[2], value[3]};
    }
}

/// Reads values of a fixed size and turns them into colours.
class PixelReader
{
public:
    PixelReader(ZyStream& stream, int bitCount) : m_stream(stream), m_byteCount(static_cast<std::size_t>(bitCount) / 8)
    {}

    /// Values are then numbers of these colours.
    void SetPalette(std::array<ZyColor, 256> palette)
    {
        m_palette = palette;
        m_hasPalette = true;
    }

    void Read(std::span<ZyColor> pixels)
    {
        m_buffer.resize(pixels.size() * m_byteCount);
        m_stream.ReadRequired(std::as_writable_bytes(std::span(m_buffer)));
        for (std::size_t i = 0; i < pixels.size(); ++i)
        {
            const std::uint8_t* value = m_buffer.data() + i * m_byteCount;
            // The palette has 256 entries in memory even if the file holds fewer, so no index
            // leaves the array.
            pixels[i] = m_hasPalette ? m_palette[*value] : Decode(value, m_byteCount);
        }
    }

    void ReadPackets(std::span<ZyColor> pixels)
    {
        while (!pixels.empty())
        {
            std::uint8_t packet = 0;
            m_stream.ReadRequired(std::as_writable_bytes(std::span(&packet, 1)));
            // The low seven bits hold the count less one: 0x83 is one value for a run of 4 pixels,
            // 0x03 is 4 values.
            const std::size_t count = (packet & 0x7F) + 1u;
            // Without this, first and subspan below would reach past the end of the picture.
            if (count > pixels.size())
                throw ZyInvalidFile("");
            const bool isRun = packet & 0x80;
            Read(pixels.first(isRun ? 1 : count));
            if (isRun)
                std::ranges::fill(pixels.first(count), pixels.front());
            pixels = pixels.subspan(count);
        }
    }

private:
    ZyStream& m_stream;
    std::size_t m_byteCount;
    std::array<ZyColor, 256> m_palette{};
    bool m_hasPalette = false;
    std::vector<std::uint8_t> m_buffer;
};
} // namespace

void ZyBitmap::LoadTGA(ZyStream& stream, std::int64_t mostPixels)
{
    const Header header = ReadHeader(stream);
    CheckFormat(header);
    // Sides above 32767 have turned negative by now. A negative width counts as 0, as two negative
    // sides would multiply to a positive number. The check has to come before the bitmap is made.
    if (std::int64_t{std::max(header.size.x, 0)} * header.size.y > mostPixels)
        throw ZyException(ZyTranslate("The picture is too large."), ZyErrorCode::Data);
    stream.Seek(header.idLength, ZySeekOrigin::Current);
    ZyBitmap loaded(header.size, true);
    if (loaded.IsEmpty())
        return Clear();

    PixelReader reader(stream, header.depth);
    if (header.hasPalette)
    {
        std::array<ZyColor, 256> palette{};
        // Takes a reader of its own, as an entry has 3 or 4 bytes and a pixel only one.
        PixelReader(stream, header.paletteEntrySize)
            .Read(std::span(palette).first(static_cast<std::size_t>(header.paletteLength)));
        reader.SetPalette(palette);
    }
    if (header.isRunLengthEncoded)
        reader.ReadPackets(loaded.m_pixels);
    else
        for (int y = 0; y < loaded.GetHeight(); ++y)
            reader.Read({loaded.GetRow(y), static_cast<std::size_t>(loaded.GetWidth())});

    // Rows were filled in the order of the file, which begins at the bottom unless the flag is
    // set.
    if (!header.isTopDown)
        loaded.FlipVertically();
    Swap(loaded);
}
