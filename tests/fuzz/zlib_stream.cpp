// Any bytes are decompressed or refused, and come back from their own compressed form.

#include "core/ZyException.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyZLibStream.h"

#include <algorithm>
#include <cstdlib>

namespace
{
std::vector<std::byte> Decompress(std::span<const std::byte> data)
{
    // 1 << 20 is 1048576 bytes. A few compressed bytes can unfold into very many, so the stream is
    // given a bound, and the check below makes sure that it kept to it.
    constexpr std::int64_t limit = 1 << 20;
    auto source = ZyMemoryStream::ReadFrom(data);
    ZyMemoryStream target;
    ZyZLibStream(source, ZyZLibStream::Mode::Decompress, limit).CopyTo(target);
    if (target.GetSize() > limit)
        std::abort();
    return target.TakeData();
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    const auto bytes = std::as_bytes(std::span(data, size));
    try
    {
        // The result doesn't matter here: random bytes need only end in data or in a ZyException.
        Decompress(bytes);
    }
    catch (const ZyException&)
    {}

    ZyMemoryStream compressed;
    ZyZLibStream compressor(compressed, ZyZLibStream::Mode::Compress);
    compressor.Write(bytes);
    // Writes out what the compressor still holds back. Without it the compressed data would lack
    // its end.
    compressor.FinishCompression();
    // This stands outside the try block, so a refusal of our own compressed data ends the run too.
    if (!std::ranges::equal(Decompress(compressed.GetData()), bytes))
        std::abort();
    return 0;
}
