// Any bytes are read or refused. What was read and written once stays the same from then on.

#include "core/ZyException.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXML.h"

#include <algorithm>
#include <cstdlib>

static std::vector<std::byte> Rewrite(std::span<const std::byte> document, ZyXML::Layout layout)
{
    auto stream = ZyMemoryStream::ReadFrom(document);
    ZyMemoryStream written;
    ZyXML::Write(ZyXML::Read(stream), written, layout);
    return written.TakeData();
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    std::vector<std::byte> first;
    try
    {
        first = Rewrite(std::as_bytes(std::span(data, size)), ZyXML::Layout::Compact);
    }
    catch (const ZyException&)
    {
        return 0;
    }
    const auto second = Rewrite(first, ZyXML::Layout::Compact);
    const auto third = Rewrite(Rewrite(second, ZyXML::Layout::Indented), ZyXML::Layout::Compact);
    if (!std::ranges::equal(second, third))
        std::abort();
    return 0;
}
