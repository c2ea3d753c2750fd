#include "audio/ZyTrackSource.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>
#include <fstream>
#include <limits>
#include <stdexcept>

static_assert(std::endian::native == std::endian::little, "WAV files and their reader are little-endian");

namespace
{
enum class Encoding
{
    Unsigned8,
    Signed16,
    Signed24,
    Signed32,
    Float32,
    Float64,
};

template <typename Value>
Value Load(const char* bytes)
{
    Value value;
    std::memcpy(&value, bytes, sizeof value);
    return value;
}

float Decode(const char* bytes, Encoding encoding)
{
    switch (encoding)
    {
    case Encoding::Unsigned8:
        return float(Load<std::uint8_t>(bytes) - 128) / 128;
    case Encoding::Signed16:
        return float(Load<std::int16_t>(bytes)) / 32768;
    case Encoding::Signed24:
        return float(Load<std::uint16_t>(bytes) | Load<std::int8_t>(bytes + 2) * 65536) / 8388608;
    case Encoding::Signed32:
        return float(Load<std::int32_t>(bytes)) / 2147483648.0f;
    case Encoding::Float32:
        return Load<float>(bytes);
    case Encoding::Float64:
        return float(Load<double>(bytes));
    }
    return 0;
}

class ZyWaveFile final : public ZyTrackSource
{
public:
    explicit ZyWaveFile(const std::filesystem::path& path) : m_file(path, std::ios::binary)
    {
        m_name = path.filename().string();
        if (!m_file)
        {
            Fail("can't be opened");
        }
        char header[12];
        if (!m_file.read(header, sizeof header) || std::memcmp(header, "RIFF", 4) || std::memcmp(header + 8, "WAVE", 4))
        {
            Fail("is no WAV file");
        }
        FindData();
    }

    int Read(float* const* channels, int samples) override
    {
        const std::size_t frameSize = m_sampleSize * std::size_t(m_channelCount);
        const auto wanted = std::min(std::uint64_t(samples) * frameSize, m_dataLeft);
        m_bytes.resize(wanted);
        m_file.read(m_bytes.data(), std::streamsize(wanted));
        m_dataLeft -= wanted;
        const int count = int(std::size_t(m_file.gcount()) / frameSize);
        const char* position = m_bytes.data();
        for (int sample = 0; sample < count; ++sample)
        {
            for (int channel = 0; channel < m_channelCount; ++channel, position += m_sampleSize)
            {
                channels[channel][sample] = Decode(position, m_encoding);
            }
        }
        return count;
    }

private:
    [[noreturn]] void Fail(const std::string& reason) const { throw std::runtime_error(m_name + ' ' + reason); }

    /// Leaves the file at its first sample.
    void FindData()
    {
        char chunk[8];
        while (m_file.read(chunk, sizeof chunk))
        {
            const auto size = Load<std::uint32_t>(chunk + 4);
            if (!std::memcmp(chunk, "data", 4))
            {
                if (!m_channelCount)
                {
                    break;
                }
                // A program that wrote into a pipe did not know the size.
                const bool unknown = size == 0 || size >= 0x7FFFF000;
                m_dataLeft = unknown ? std::numeric_limits<std::uint64_t>::max() : size;
                return;
            }
            const auto next = m_file.tellg() + std::streamoff(size) + std::streamoff(size & 1);
            if (!std::memcmp(chunk, "fmt ", 4))
            {
                ReadFormat(size);
            }
            m_file.seekg(next);
        }
        Fail("holds no audio");
    }

    void ReadFormat(std::uint32_t size)
    {
        char format[40] = {};
        if (size < 16 || !m_file.read(format, std::min<std::streamsize>(size, sizeof format)))
        {
            Fail("has a broken header");
        }
        constexpr int wholeNumbers = 1, floatingPoint = 3, extensible = 0xFFFE;
        int kind = Load<std::uint16_t>(format);
        if (kind == extensible)
        {
            kind = Load<std::uint16_t>(format + 24);
        }
        const int channels = Load<std::uint16_t>(format + 2);
        const auto rate = Load<std::uint32_t>(format + 4);
        const int bits = Load<std::uint16_t>(format + 14);
        if (channels < 1 || rate < 1 || rate > 10000000)
        {
            Fail("has a broken header");
        }
        if (kind == wholeNumbers && (bits == 8 || bits == 16 || bits == 24 || bits == 32))
        {
            m_encoding = Encoding(bits / 8 - 1);
        }
        else if (kind == floatingPoint && (bits == 32 || bits == 64))
        {
            m_encoding = bits == 32 ? Encoding::Float32 : Encoding::Float64;
        }
        else
        {
            Fail("holds compressed or unusual audio (kind " + std::to_string(kind) + ", " + std::to_string(bits) +
                 " bits)");
        }
        m_channelCount = channels;
        m_sampleRate = int(rate);
        m_sampleSize = std::size_t(bits) / 8;
    }

    std::ifstream m_file;
    Encoding m_encoding = Encoding::Signed16;
    std::size_t m_sampleSize = 0;
    std::uint64_t m_dataLeft = 0;
    std::vector<char> m_bytes;
};
} // namespace

std::unique_ptr<ZyTrackSource> OpenWaveFile(const std::filesystem::path& path)
{
    return std::make_unique<ZyWaveFile>(path);
}
