#include "core/files/ZyInvalidFile.h"
#include "dsp/ZyCleanSample.h"
#include "samples/ZyReadInterleaved.h"
#include "samples/ZySampleFiles.h"

#include <algorithm>
#include <bit>

// A header of 60 bytes, then one channel after the other, as 32-bit integers that are shares of the header's scale.
ZySampleBuffer ZyLoadKVT(ZyByteReader reader)
{
    reader.Require(60, "No KVT header found.");
    const auto readInteger = [](ZyByteReader& from) { return static_cast<std::int32_t>(from.ReadLittleEndian(4)); };
    const bool isKVT = reader.ReadIdentifier() == "KVT1";
    reader.Skip(32);
    const int sampleRate = readInteger(reader), channels = readInteger(reader), samples = readInteger(reader);
    const auto scale = std::bit_cast<float>(readInteger(reader));
    reader.Skip(8);
    if (!isKVT || channels < 1 || channels > ZySampleBuffer::maxChannels || samples < 1 || sampleRate < 1)
        throw ZyInvalidFile("Invalid KVT header.");

    const auto length = static_cast<std::size_t>(samples);
    reader.Require(static_cast<std::uint64_t>(channels) * length * 4, "Could not load samples.");
    std::vector<ZyByteReader> sources;
    for (int channel = 0; channel < channels; ++channel)
        sources.emplace_back(reader.Read(length * 4), reader.GetStopToken());

    ZySampleBuffer buffer(channels, sampleRate, 0);
    buffer.source = {.bits = 32, .scale = scale};
    buffer.Reserve(length);
    const double factor = scale / 2147483647.0;
    while (buffer.GetLength() < length)
    {
        ZySampleBuffer piece(channels, sampleRate, std::min(zyPieceLength, length - buffer.GetLength()));
        for (int channel = 0; channel < channels; ++channel)
            for (float& sample : piece.GetChannel(channel))
                sample =
                    ZyCleanSample(static_cast<float>(readInteger(sources[static_cast<std::size_t>(channel)]) * factor));
        buffer.Append(piece);
    }
    return buffer;
}
