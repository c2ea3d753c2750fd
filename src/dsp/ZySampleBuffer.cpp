#include "dsp/ZySampleBuffer.h"

#include "core/threads/ZyThrowWhenStopped.h"
#include "dsp/ZyCleanSample.h"

#include <bit>
#include <cstdint>
#include <limits>

namespace
{
using Coding = ZyInterleavedFormat::Coding;

void CheckChannelCount(int channels)
{
    if (channels < 1 || channels > ZySampleBuffer::maxChannels)
        throw ZyException("Audio must have 1 to 8 channels.");
}

/// With the sample's highest bit as the word's.
std::uint32_t ReadWord(std::span<const std::byte> sample, bool isBigEndian)
{
    std::uint32_t word = 0;
    for (std::size_t i = 0; i < sample.size(); ++i)
        word = word >> 8 | std::to_integer<std::uint32_t>(sample[isBigEndian ? sample.size() - 1 - i : i]) << 24;
    return word;
}

float Decode(std::span<const std::byte> sample, ZyInterleavedFormat format)
{
    const std::uint32_t word = ReadWord(sample, format.coding == Coding::BigEndianInteger);
    if (format.coding == Coding::Float)
        return ZyCleanSample(std::bit_cast<float>(word));

    const std::int32_t value = static_cast<std::int32_t>(word) >> (32 - format.bits);
    switch (format.bits)
    {
    case 8:
        return static_cast<float>(format.coding == Coding::Integer ? static_cast<int>(word >> 24) - 127 : value) *
               (1.0f / 127);
    case 16:
        return static_cast<float>(value) * (1.0f / 32767);
    case 24:
        return static_cast<float>(value) * (1.0f / 8388607);
    default:
        return format.channels == 1 ? static_cast<float>(value) * ZySampleBuffer::int32Factor
                                    : static_cast<float>(value * 4.656613150633165e-10);
    }
}
} // namespace

std::size_t ZyInterleavedFormat::GetFrameSize() const
{
    CheckChannelCount(channels);
    const bool isKnown = bits == 32 || (coding != Coding::Float && (bits == 8 || bits == 16 || bits == 24));
    if (!isKnown)
        throw ZyException("Invalid source bitrate.");
    return static_cast<std::size_t>(channels * bits / 8);
}

ZySampleBuffer::ZySampleBuffer(int channels, double sampleRate, std::size_t length) : m_sampleRate(sampleRate)
{
    CheckChannelCount(channels);
    if (!(sampleRate >= 1 && sampleRate <= std::numeric_limits<int>::max()))
        throw ZyException("Invalid sample rate.");
    m_channels.resize(static_cast<std::size_t>(channels));
    SetLength(length);
}

void ZySampleBuffer::SetLength(std::size_t length)
{
    for (std::vector<float>& channel : m_channels)
        channel.resize(length);
}

void ZySampleBuffer::Reserve(std::size_t length)
{
    for (std::vector<float>& channel : m_channels)
        channel.reserve(length);
}

ZySampleBuffer ZySampleBuffer::LoadInterleaved(std::span<const std::byte> data, ZyInterleavedFormat format,
                                               double sampleRate, const std::stop_token& stop)
{
    const std::size_t length = data.size() / format.GetFrameSize();
    ZySampleBuffer buffer(format.channels, sampleRate, 0);
    buffer.source = {.bits = format.bits, .isFloat = format.coding == Coding::Float};
    buffer.Reserve(length);
    const auto sampleSize = static_cast<std::size_t>(format.bits / 8);
    for (std::size_t frame = 0; frame < length; ++frame)
    {
        if (frame % 4096 == 0)
            ZyThrowWhenStopped(stop);
        for (std::vector<float>& channel : buffer.m_channels)
        {
            channel.push_back(Decode(data.first(sampleSize), format));
            data = data.subspan(sampleSize);
        }
    }
    return buffer;
}
