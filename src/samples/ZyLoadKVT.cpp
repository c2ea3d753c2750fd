#include "core/files/ZyInvalidFile.h"
#include "dsp/ZyCleanSample.h"
#include "samples/ZySampleFiles.h"

#include <bit>

// A header of 60 bytes, then one channel after the other, as 32-bit integers that are shares of the header's scale.
ZySampleBuffer ZyLoadKVT(ZyByteReader reader)
{
    reader.Require(60, "No KVT header found.");
    const auto readInteger = [&] { return static_cast<std::int32_t>(reader.ReadLittleEndian(4)); };
    const bool isKVT = reader.ReadIdentifier() == "KVT1";
    reader.Skip(32);
    const int sampleRate = readInteger(), channels = readInteger(), length = readInteger();
    const auto scale = std::bit_cast<float>(readInteger());
    reader.Skip(8);
    if (!isKVT || channels < 1 || channels > ZySampleBuffer::maxChannels || length < 1 || sampleRate < 1)
        throw ZyInvalidFile("Invalid KVT header.");

    reader.Require(static_cast<std::uint64_t>(channels) * static_cast<std::uint64_t>(length) * 4,
                   "Could not load samples.");
    ZySampleBuffer buffer(channels, sampleRate, static_cast<std::size_t>(length));
    buffer.source = {.bits = 32, .scale = scale};
    const double factor = scale / 2147483647.0;
    for (int channel = 0; channel < channels; ++channel)
        for (float& sample : buffer.GetChannel(channel))
            sample = ZyCleanSample(static_cast<float>(readInteger() * factor));
    return buffer;
}
