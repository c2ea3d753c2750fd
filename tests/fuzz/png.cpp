/*
 * Feeds the input to the PNG reader as a file with corrected checksums and writes a picture that
 * loads out again. IsLargePicture is asked first, with bytes 16 to 23, where a PNG keeps its width
 * and height. The repair works on a copy because the input is constant.
 */
#include "LargePictures.h"
#include "core/ZyException.h"
#include "drawing/ZyBitmap.h"
#include "io/ZyMemoryStream.h"

#include <zlib.h>

namespace
{
/// Makes every chunk's checksum right: otherwise hardly a changed file would get past them.
void RepairChecksums(std::span<std::uint8_t> file)
{
    const auto getWord = [](std::span<const std::uint8_t> bytes) {
        return static_cast<std::uint32_t>(bytes[0]) << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
    };
    // Skips the signature of 8 bytes. A chunk takes at least 12: length, type and checksum.
    for (auto chunk = file.subspan(std::min<std::size_t>(8, file.size())); chunk.size() >= 12;)
    {
        const std::uint32_t length = getWord(chunk);
        // Subtracting avoids length + 12, which could wrap around in 32 bits.
        if (length > chunk.size() - 12)
            return;
        // The checksum covers type and data but not the length.
        const auto checksum = crc32(0, chunk.data() + 4, length + 4);
        for (std::size_t i = 0; i < 4; ++i)
            chunk[length + 8 + i] = static_cast<std::uint8_t>(checksum >> (24 - 8 * i));
        chunk = chunk.subspan(length + 12);
    }
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    if (IsLargePicture({data, size}, {16, 17, 18, 19}, {20, 21, 22, 23}))
        return 0;
    std::vector<std::uint8_t> file(data, data + size);
    RepairChecksums(file);
    ZyMemoryStream stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(file)));
    try
    {
        ZyBitmap bitmap;
        bitmap.LoadPNG(stream);
        ZyMemoryStream copy;
        bitmap.SavePNG(copy);
    }
    catch (const ZyException&)
    {}
    return 0;
}
