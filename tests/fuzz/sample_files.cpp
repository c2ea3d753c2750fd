/*
 * Offers the same bytes to each sample reader in turn, where a ZyException ends only that one
 * attempt and a NaN or infinite sample aborts the run.
 */
#include "core/ZyException.h"
#include "samples/ZySampleFiles.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>

namespace
{
/// Whatever a reader accepts must be fit to compute with.
void Try(auto read)
{
    try
    {
        const ZySampleBuffer buffer = read();
        for (int channel = 0; channel < buffer.GetChannelCount(); ++channel)
            if (!std::ranges::all_of(buffer.GetChannel(channel), [](float sample) { return std::isfinite(sample); }))
                std::abort();
    }
    catch (const ZyException&)
    {}
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    // Limits the two compressed formats, in which a short file can unfold to very many samples; 1
    // << 20 is 1048576.
    constexpr std::size_t maxSamples = 1 << 20;
    const auto file = std::as_bytes(std::span(data, size));
    Try([&] { return ZyLoadWAV(file); });
    Try([&] { return ZyLoadAIFF(file); });
    Try([&] { return ZyLoadKVT(file); });
    Try([&] { return ZyLoadFLAC(file, maxSamples); });
    Try([&] { return ZyLoadMPEG(file, maxSamples); });
    return 0;
}
