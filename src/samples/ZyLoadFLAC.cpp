#include "core/ZyException.h"
#include "samples/ZySampleFiles.h"

#include <FLAC/stream_decoder.h>
#include <algorithm>
#include <cmath>
#include <exception>
#include <memory>

namespace
{
ZyException GetLoadError() { return ZyException("Could not load flac file."); }

/// What the library's callbacks work on. No exception may pass through the library, so a failure is kept for later.
class Decoding
{
public:
    Decoding(ZyByteReader reader, std::size_t maxSamples) : m_reader(std::move(reader)), m_maxSamples(maxSamples) {}

    ZySampleBuffer Run()
    {
        const std::unique_ptr<FLAC__StreamDecoder, decltype(&FLAC__stream_decoder_delete)> decoder(
            FLAC__stream_decoder_new(), FLAC__stream_decoder_delete);
        if (!decoder)
            throw ZyException("Error allocating flac decoder.");
        if (FLAC__stream_decoder_init_stream(decoder.get(), OnRead, nullptr, nullptr, nullptr, nullptr, OnFrame,
                                             OnMetadata, OnDamage, this) != FLAC__STREAM_DECODER_INIT_STATUS_OK)
            throw ZyException("Error initializing flac decoder.");
        Check(FLAC__stream_decoder_process_until_end_of_metadata(decoder.get()) && IsFormatAccepted());

        m_buffer = ZySampleBuffer(static_cast<int>(m_format.channels), m_format.sample_rate, 0);
        m_buffer.source.bits = static_cast<int>(m_format.bits_per_sample);
        // The header may claim any length, but few recordings have less than a byte for each of their samples.
        m_buffer.Reserve(std::min<std::size_t>(
            {m_format.total_samples, m_maxSamples / m_format.channels, m_reader.GetRest().size()}));
        Check(FLAC__stream_decoder_process_until_end_of_stream(decoder.get()));
        return std::move(m_buffer);
    }

private:
    void Check(bool hasWorked) const
    {
        if (m_failure)
            std::rethrow_exception(m_failure);
        if (!hasWorked)
            throw GetLoadError();
    }

    /// Whether it has worked.
    bool Try(auto&& step)
    try
    {
        step();
        return true;
    }
    catch (...)
    {
        m_failure = std::current_exception();
        return false;
    }

    bool IsFormatAccepted() const
    {
        return m_format.bits_per_sample >= 8 && m_format.total_samples >= 1 && m_format.sample_rate >= 11000;
    }

    void Append(const FLAC__FrameHeader& frame, const FLAC__int32* const* channels)
    {
        if (static_cast<int>(frame.channels) < m_buffer.GetChannelCount())
            throw GetLoadError();
        const std::size_t start = m_buffer.GetLength();
        if ((start + frame.blocksize) * m_format.channels > m_maxSamples)
            throw ZyException("The audio file is too long.");
        m_buffer.SetLength(start + frame.blocksize);
        const float factor = std::ldexp(ZySampleBuffer::int32Factor, 32 - static_cast<int>(frame.bits_per_sample));
        for (int channel = 0; channel < m_buffer.GetChannelCount(); ++channel)
            std::ranges::transform(std::span(channels[channel], frame.blocksize), &m_buffer.GetChannel(channel)[start],
                                   [factor](FLAC__int32 sample) { return static_cast<float>(sample) * factor; });
    }

    static FLAC__StreamDecoderReadStatus OnRead(const FLAC__StreamDecoder*, FLAC__byte* target, std::size_t* count,
                                                void* self)
    {
        Decoding& decoding = *static_cast<Decoding*>(self);
        const auto read = [&] {
            const auto bytes = decoding.m_reader.ReadUpTo(*count);
            std::ranges::copy(bytes, reinterpret_cast<std::byte*>(target));
            *count = bytes.size();
        };
        return !decoding.Try(read) ? FLAC__STREAM_DECODER_READ_STATUS_ABORT
               : *count == 0       ? FLAC__STREAM_DECODER_READ_STATUS_END_OF_STREAM
                                   : FLAC__STREAM_DECODER_READ_STATUS_CONTINUE;
    }

    static FLAC__StreamDecoderWriteStatus OnFrame(const FLAC__StreamDecoder*, const FLAC__Frame* frame,
                                                  const FLAC__int32* const* channels, void* self)
    {
        Decoding& decoding = *static_cast<Decoding*>(self);
        return decoding.Try([&] { decoding.Append(frame->header, channels); })
                   ? FLAC__STREAM_DECODER_WRITE_STATUS_CONTINUE
                   : FLAC__STREAM_DECODER_WRITE_STATUS_ABORT;
    }

    static void OnMetadata(const FLAC__StreamDecoder*, const FLAC__StreamMetadata* metadata, void* self)
    {
        if (metadata->type == FLAC__METADATA_TYPE_STREAMINFO)
            static_cast<Decoding*>(self)->m_format = metadata->data.stream_info;
    }

    /// The library goes on with the next sound frame.
    static void OnDamage(const FLAC__StreamDecoder*, FLAC__StreamDecoderErrorStatus, void*) {}

    ZyByteReader m_reader;
    const std::size_t m_maxSamples;
    FLAC__StreamMetadata_StreamInfo m_format{};
    ZySampleBuffer m_buffer;
    std::exception_ptr m_failure;
};
} // namespace

ZySampleBuffer ZyLoadFLAC(ZyByteReader reader, std::size_t maxSamples)
{
    return Decoding(std::move(reader), maxSamples).Run();
}
