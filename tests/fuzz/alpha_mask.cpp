/*
 * Loads the input as an alpha mask and builds its runs; a ZyException is a proper answer to bad
 * data.
 */
#include "LargePictures.h"
#include "core/ZyException.h"
#include "drawing/ZyAlphaMask.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    // Width and height are stored with the lowest byte first, so the positions are listed
    // backwards.
    if (IsLargePicture({data, size}, {3, 2, 1, 0}, {7, 6, 5, 4}))
        return 0;
    try
    {
        ZyAlphaMask mask;
        mask.LoadFromMemory(std::as_bytes(std::span(data, size)));
        mask.BuildRuns();
    }
    catch (const ZyException&)
    {}
    return 0;
}
