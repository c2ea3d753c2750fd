// Any bytes are a pack whose resources can be read, or are refused, with little effort.

#include "Effort.h"
#include "core/ZyException.h"
#include "io/ZyResourcePack.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const Effort effort;
    std::int64_t allowance = 1 << 16;
    try
    {
        auto stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(data, size)));
        ZyResourcePack pack;
        pack.Load(stream);
        for (const auto& item : pack.GetIndex().GetRequiredSubItem("resources").GetSubItems())
            if (pack.FindResource(item->GetAttribute("id")))
                pack.OpenResource(item->GetAttribute("id"), allowance).ReadAllHex();
    }
    catch (const ZyException&)
    {}
    return 0;
}
