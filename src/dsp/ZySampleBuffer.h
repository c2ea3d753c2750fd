#pragma once

#include <cstddef>
#include <span>
#include <stop_token>
#include <vector>

/// How samples lie in a file: frame after frame, each with one sample for every channel.
struct ZyInterleavedFormat
{
    enum class Coding
    {
        Integer,          ///< Low byte first; 8 bits are unsigned, with silence at 127.
        BigEndianInteger, ///< Signed at every depth.
        Float             ///< Low byte first.
    };

    int channels = 1;
    int bits = 16;
    Coding coding = Coding::Integer;

    /// In bytes. Throws unless there are 1 to 8 channels of 8, 16, 24 or 32 bits; floats have 32.
    std::size_t GetFrameSize() const;
};

/// A piece of audio in memory, as channels of equal length. Full scale is -1 to 1; nothing limits the samples to it.
class ZySampleBuffer
{
public:
    static constexpr int maxChannels = 8;

    /// One empty channel.
    ZySampleBuffer() = default;
    /// Silence. Throws for a number of channels or a rate that no audio has.
    ZySampleBuffer(int channels, double sampleRate, std::size_t length);

    int GetChannelCount() const { return static_cast<int>(m_channels.size()); }
    std::size_t GetLength() const { return m_channels.empty() ? 0 : m_channels.front().size(); }
    bool IsEmpty() const { return GetLength() == 0; }
    double GetSampleRate() const { return m_sampleRate; }

    /// How the samples lay in the file that they came from.
    struct Source
    {
        int bits = 16;
        bool isFloat = false;
        float scale = 0; ///< What a KVT file's largest integer stands for; other formats have none.

        friend bool operator==(const Source&, const Source&) = default;
    } source;

    /// Valid until the length changes.
    std::span<float> GetChannel(int channel) { return m_channels.at(static_cast<std::size_t>(channel)); }
    std::span<const float> GetChannel(int channel) const { return m_channels.at(static_cast<std::size_t>(channel)); }

    /// Keeps the samples that fit, and adds silence.
    void SetLength(std::size_t length);
    /// So many samples in each channel will need no other memory.
    void Reserve(std::size_t length);

    /// The whole frames among the bytes. What is no number becomes silence. Throws soon after the token asks to stop.
    static ZySampleBuffer LoadInterleaved(std::span<const std::byte> data, ZyInterleavedFormat format,
                                          double sampleRate, const std::stop_token& stop = {});

    /// Full scale for one channel of 32-bit integers.
    static constexpr float int32Factor = 4.656613428188905e-10f;

    friend bool operator==(const ZySampleBuffer&, const ZySampleBuffer&) = default;

private:
    std::vector<std::vector<float>> m_channels{1};
    double m_sampleRate = 44100;
};
