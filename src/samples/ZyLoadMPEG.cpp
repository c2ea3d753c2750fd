#include "core/files/ZyInvalidFile.h"
#include "core/threads/ZyThrowWhenStopped.h"
#include "samples/ZyExtractMPEGAudio.h"
#include "samples/ZySampleFiles.h"

#include <memory>
#include <mpg123.h>

namespace
{
using Decoder = std::unique_ptr<mpg123_handle, decltype(&mpg123_delete)>;

struct Format
{
    int sampleRate;
    int channels;
};

Format ReadFirstHeader(const ZyByteReader& frames)
{
    const std::uint32_t header = frames.Has(4) ? frames.PeekBigEndian(4) : 0;
    const std::uint32_t layer = header >> 17 & 3, bitRate = header >> 12 & 15, rate = header >> 10 & 3;
    if (header >> 20 != 0xFFF || layer == 0 || bitRate == 15 || rate == 3)
        throw ZyInvalidFile("Error initializing MPEG decoder.");
    constexpr int rates[] = {44100, 48000, 32000};
    const bool isMPEG1 = header >> 19 & 1, isMono = (header >> 6 & 3) == 3;
    return {isMPEG1 ? rates[rate] : rates[rate] / 2, isMono ? 1 : 2};
}

void Check(bool hasWorked)
{
    if (!hasWorked)
        throw ZyInvalidFile("Error decompressing MPEG stream.");
}

/// It converts frames of another format to the given one, and searches on behind whatever is no frame.
Decoder OpenDecoder(std::span<const std::byte> frames, Format format)
{
    Decoder decoder(mpg123_new(nullptr, nullptr), mpg123_delete);
    mpg123_handle* handle = decoder.get();
    Check(handle);
    Check(mpg123_param(handle, MPG123_ADD_FLAGS, MPG123_QUIET | MPG123_SKIP_ID3V2, 0) == MPG123_OK);
    Check(mpg123_param(handle, MPG123_RESYNC_LIMIT, -1, 0) == MPG123_OK);
    Check(mpg123_format_none(handle) == MPG123_OK);
    const int channels = format.channels == 1 ? MPG123_MONO : MPG123_STEREO;
    Check(mpg123_format(handle, format.sampleRate, channels, MPG123_ENC_SIGNED_16) == MPG123_OK);
    Check(mpg123_open_feed(handle) == MPG123_OK);
    Check(mpg123_feed(handle, reinterpret_cast<const unsigned char*>(frames.data()), frames.size()) == MPG123_OK);
    return decoder;
}

std::vector<std::byte> DecodeToEnd(const Decoder& decoder, std::size_t maxSamples, const std::stop_token& stop)
{
    std::vector<std::byte> samples, block(1 << 15);
    for (int result = MPG123_OK; result != MPG123_NEED_MORE && result != MPG123_DONE;)
    {
        ZyThrowWhenStopped(stop);
        std::size_t count = 0;
        result = mpg123_read(decoder.get(), block.data(), block.size(), &count);
        Check(result == MPG123_OK || result == MPG123_NEW_FORMAT || result == MPG123_NEED_MORE ||
              result == MPG123_DONE);
        if ((samples.size() + count) / sizeof(std::int16_t) > maxSamples)
            throw ZyException("The audio file is too long.");
        samples.insert(samples.end(), block.data(), block.data() + count);
    }
    return samples;
}
} // namespace

ZySampleBuffer ZyLoadMPEG(ZyByteReader reader, std::size_t maxSamples)
{
    const std::stop_token& stop = reader.GetStopToken();
    const std::vector<std::byte> frames = ZyExtractMPEGAudio(reader);
    const Format format = ReadFirstHeader(ZyByteReader(frames));
    const std::vector<std::byte> samples = DecodeToEnd(OpenDecoder(frames, format), maxSamples, stop);
    return ZySampleBuffer::LoadInterleaved(samples, {format.channels, 16}, format.sampleRate, stop);
}
