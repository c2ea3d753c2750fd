#include "core/files/ZyInvalidFile.h"
#include "samples/ZySampleFiles.h"

#include <optional>

namespace
{
struct Format
{
    ZyInterleavedFormat samples;
    double sampleRate;
};

void ReadHeader(ZyByteReader& reader)
{
    reader.Require(12, "No WAVe header found.");
    if (reader.ReadIdentifier() != "RIFF")
        throw ZyInvalidFile("The stream is not a RIFF standard file.");
    reader.Skip(4);
    if (reader.ReadIdentifier() != "WAVE")
        throw ZyInvalidFile("Note a WAVe file.");
}

/// The length and the body of a chunk, which is padded to an even length.
ZyByteReader ReadChunk(ZyByteReader& reader, const char* whenMissing)
{
    reader.Require(4, whenMissing);
    const std::uint32_t length = reader.ReadLittleEndian(4);
    const ZyByteReader body(reader.ReadUpTo(length));
    reader.Skip(length % 2);
    return body;
}

Format ReadFormat(ZyByteReader& reader)
{
    using enum ZyInterleavedFormat::Coding;
    constexpr std::uint32_t integerTag = 1, floatTag = 3;
    ZyByteReader chunk = ReadChunk(reader, "No format chunk found.");
    chunk.Require(16, "No format chunk found.");
    const std::uint32_t tag = chunk.ReadLittleEndian(2);
    if (tag != integerTag && tag != floatTag)
        throw ZyInvalidFile("Invalid WAVe file format tag contents.");
    const int channels = static_cast<int>(chunk.ReadLittleEndian(2));
    const double sampleRate = chunk.ReadLittleEndian(4);
    chunk.Skip(6); // Bytes per second and per frame follow from the rest.
    return {{channels, static_cast<int>(chunk.ReadLittleEndian(2)), tag == floatTag ? Float : Integer}, sampleRate};
}

ZySampleBuffer ReadSamples(ZyByteReader& reader, const std::optional<Format>& format)
{
    reader.Require(4, "No data chunk length found.");
    const auto length = static_cast<std::int32_t>(reader.ReadLittleEndian(4));
    if (length <= 0)
        throw ZyInvalidFile("Invalid data chunk length.");
    if (!format)
        throw ZyInvalidFile("No format chunk found.");
    const std::size_t wholeFrames =
        static_cast<std::size_t>(length) - static_cast<std::size_t>(length) % format->samples.GetFrameSize();
    reader.Require(wholeFrames, "Could not load WAV samples.");
    return ZySampleBuffer::LoadInterleaved(reader.Read(wholeFrames), format->samples, format->sampleRate,
                                           reader.GetStopToken());
}
} // namespace

ZySampleBuffer ZyLoadWAV(ZyByteReader reader)
{
    ReadHeader(reader);
    std::optional<Format> format;
    while (true)
    {
        reader.Require(4, "No chunk identifier found.");
        const std::string_view identifier = reader.ReadIdentifier();
        if (identifier == "data")
            return ReadSamples(reader, format);
        if (identifier == "fmt ")
            format = ReadFormat(reader);
        else
            ReadChunk(reader, "No unknown chunk length found.");
    }
}
