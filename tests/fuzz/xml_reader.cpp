// Any bytes are read or refused. What was read and written once stays the same from then on.

#include "core/ZyException.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <cstdlib>

static std::vector<std::byte> Rewrite(std::span<const std::byte> document, ZyXMLItem::Layout layout)
{
    auto stream = ZyMemoryStream::ReadFrom(document);
    ZyXMLItem item;
    item.Read(stream);
    ZyMemoryStream written;
    item.Write(written, layout);
    return written.TakeData();
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    std::vector<std::byte> first;
    try
    {
        first = Rewrite(std::as_bytes(std::span(data, size)), ZyXMLItem::Layout::Compact);
    }
    catch (const ZyException&)
    {
        return 0;
    }
    const auto second = Rewrite(first, ZyXMLItem::Layout::Compact);
    const auto third = Rewrite(Rewrite(second, ZyXMLItem::Layout::Indented), ZyXMLItem::Layout::Compact);
    if (!std::ranges::equal(second, third))
        std::abort();
    return 0;
}
