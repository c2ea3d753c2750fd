/*
 * Loads any bytes as a TGA picture, taking a ZyException as a refusal, and leaves out inputs whose
 * header asks for a large one.
 */
#include "LargePictures.h"
#include "core/ZyException.h"
#include "drawing/ZyBitmap.h"
#include "io/ZyMemoryStream.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    // A TGA header holds the width in bytes 12 and 13 and the height in 14 and 15, low byte first,
    // so each pair here names the high byte first.
    if (IsLargePicture({data, size}, {13, 12}, {15, 14}))
        return 0;
    ZyMemoryStream stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(data, size)));
    try
    {
        ZyBitmap().LoadTGA(stream);
    }
    catch (const ZyException&)
    {}
    return 0;
}
