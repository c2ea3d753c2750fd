#include "core/files/ZyInvalidFile.h"
#include "samples/ZySampleFiles.h"

#include <cmath>
#include <optional>

namespace
{
struct Format
{
    ZyInterleavedFormat samples;
    double sampleRate;
};

void ExpectIdentifier(ZyByteReader& reader, std::string_view identifier)
{
    if (reader.ReadIdentifier() != identifier)
        throw ZyInvalidFile("The stream is not an AIFF standard file.");
}

/// A floating-point number of 80 bits: sign, 15 bits of exponent, 64 of mantissa.
double ReadExtended(ZyByteReader& reader)
{
    const std::uint32_t signAndExponent = reader.ReadBigEndian(2);
    const int exponent = static_cast<int>(signAndExponent & 0x7FFF) - 16383;
    const double high = reader.ReadBigEndian(4), low = reader.ReadBigEndian(4);
    const double size = std::ldexp(high, exponent - 31) + std::ldexp(low, exponent - 63);
    return signAndExponent & 0x8000 ? -size : size;
}

Format ReadFormat(ZyByteReader chunk)
{
    const int channels = static_cast<int>(chunk.ReadBigEndian(2));
    chunk.Skip(4); // The number of frames follows from the size of the sound chunk.
    const int bits = static_cast<int>(chunk.ReadBigEndian(2));
    return {{channels, bits, ZyInterleavedFormat::Coding::BigEndianInteger}, std::round(ReadExtended(chunk))};
}

ZySampleBuffer ReadSamples(ZyByteReader& reader, std::uint32_t chunkSize, const std::optional<Format>& format)
{
    if (!format)
        throw ZyInvalidFile("No format chunk found.");
    const std::uint64_t start = 8 + static_cast<std::uint64_t>(reader.PeekBigEndian(4));
    if (start > chunkSize || !reader.Has(chunkSize))
        throw ZyInvalidFile("Could not load AIFF samples.");
    return ZySampleBuffer::LoadInterleaved(reader.Read(chunkSize).subspan(start), format->samples, format->sampleRate,
                                           reader.GetStopToken());
}
} // namespace

ZySampleBuffer ZyLoadAIFF(ZyByteReader reader)
{
    ExpectIdentifier(reader, "FORM");
    reader.Skip(4);
    ExpectIdentifier(reader, "AIFF");
    std::optional<Format> format;
    while (true)
    {
        const std::string_view identifier = reader.ReadIdentifier();
        const std::uint32_t size = reader.ReadBigEndian(4);
        if (identifier == "SSND")
            return ReadSamples(reader, size, format);
        const ZyByteReader chunk(reader.ReadUpTo(size));
        reader.Skip(size % 2);
        if (identifier == "COMM")
            format = ReadFormat(chunk);
    }
}
