// Any text is decoded or refused, and any bytes come back from their hexadecimal form.

#include "core/ZyException.h"
#include "io/ZyHexData.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <cstdlib>

namespace
{
std::vector<std::byte> Decode(const ZyXMLItem& item, bool compressed)
{
    ZyMemoryStream data;
    ZyDecodeHexCompressed(item, data, compressed);
    return data.TakeData();
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const auto bytes = std::as_bytes(std::span(data, size));
    ZyXMLItem item;
    // Both forms share one item, so SetText in the second pass has to replace the hexadecimal text
    // that the first pass has encoded into it.
    for (const bool compressed : {false, true})
    {
        item.SetText(std::string_view(reinterpret_cast<const char*>(data), size));
        try
        {
            Decode(item, compressed);
        }
        catch (const ZyException&)
        {}
        // From here on a ZyException is not caught: refusing the item's own encoding ends the run
        // just as a mismatch does.
        ZyEncodeCompressedHexBlock(item, bytes, compressed);
        if (!std::ranges::equal(Decode(item, compressed), bytes))
            std::abort();
    }
    return 0;
}
