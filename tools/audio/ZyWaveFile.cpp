#include "audio/ZyTrackSource.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <cstring>
#include <fstream>
#include <limits>
#include <sstream>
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

bool Is(const char* bytes, const char* name) { return std::memcmp(bytes, name, 4) == 0; }

float Decode(const char* bytes, Encoding encoding)
{
    switch (encoding)
    {
    case Encoding::Unsigned8:
        return static_cast<float>(Load<std::uint8_t>(bytes) - 128) / 128;
    case Encoding::Signed16:
        return static_cast<float>(Load<std::int16_t>(bytes)) / 32768;
    case Encoding::Signed24:
        return static_cast<float>(Load<std::uint16_t>(bytes) | Load<std::int8_t>(bytes + 2) * 65536) / 8388608;
    case Encoding::Signed32:
        return static_cast<float>(Load<std::int32_t>(bytes)) / 2147483648.0f;
    case Encoding::Float32:
        return Load<float>(bytes);
    case Encoding::Float64:
        return static_cast<float>(Load<double>(bytes));
    }
    return 0;
}

/// What comes through a pipe is kept in memory, so that it can be read again. Null when the file can't be opened.
std::unique_ptr<std::streambuf> OpenSeekable(const std::filesystem::path& path)
{
    auto file = std::make_unique<std::filebuf>();
    if (!file->open(path, std::ios::in | std::ios::binary))
    {
        return nullptr;
    }
    if (!std::filesystem::is_fifo(path))
    {
        return file;
    }
    auto copy = std::make_unique<std::stringbuf>();
    std::ostream(copy.get()) << file.get();
    return copy;
}

class ZyWaveFile final : public ZyTrackSource
{
public:
    explicit ZyWaveFile(const std::filesystem::path& path)
        : m_bytesOfFile(OpenSeekable(path)), m_file(m_bytesOfFile.get())
    {
        m_name = path.filename().string();
        if (std::error_code ignored; std::filesystem::is_directory(path, ignored))
        {
            Fail("is a folder: name the files in it");
        }
        if (!m_file)
        {
            Fail("can't be opened");
        }
        Rewind();
    }

    void Rewind() override
    {
        m_file.clear();
        m_file.seekg(0);
        char header[12];
        if (!m_file.read(header, sizeof header) || !(Is(header, "RIFF") || Is(header, "RF64")) ||
            !Is(header + 8, "WAVE"))
        {
            Fail("is no WAV file");
        }
        FindData();
    }

    int Read(float* const* channels, int samples) override
    {
        const std::size_t frameSize = m_sampleSize * static_cast<std::size_t>(m_channelCount);
        const auto wanted = std::min(static_cast<std::uint64_t>(samples) * frameSize, m_dataLeft);
        m_bytes.resize(wanted);
        m_file.read(m_bytes.data(), static_cast<std::streamsize>(wanted));
        m_dataLeft -= wanted;
        const int count = static_cast<int>(static_cast<std::size_t>(m_file.gcount()) / frameSize);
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
        std::uint64_t longSize = 0; // RF64 says the size of its data in a chunk ahead.
        char chunk[8];
        while (m_file.read(chunk, sizeof chunk))
        {
            const auto size = Load<std::uint32_t>(chunk + 4);
            if (Is(chunk, "data"))
            {
                if (!m_channelCount)
                {
                    break;
                }
                return SetDataSize(IsPlaceholder(size) ? longSize : size);
            }
            char start[40] = {};
            const auto startSize = std::min<std::streamsize>(size, sizeof start);
            m_file.read(start, startSize);
            if (Is(chunk, "fmt "))
            {
                ReadFormat(start);
            }
            else if (Is(chunk, "ds64"))
            {
                longSize = Load<std::uint64_t>(start + 8);
            }
            m_file.ignore(static_cast<std::streamsize>(size) + (size & 1) - startSize);
        }
        Fail("holds no audio");
    }

    /// What programs write that don't know the size yet: about the largest number, with or without a sign.
    static bool IsPlaceholder(std::uint32_t size) { return (size & 0x7FFFFFFF) >= 0x7FFF0000; }

    /// Data without a size lasts to the end of the file.
    void SetDataSize(std::uint64_t size)
    {
        m_dataLeft = size > 0 ? size : std::numeric_limits<std::uint64_t>::max();
        if (size > 0)
        {
            m_length = size / (m_sampleSize * static_cast<std::size_t>(m_channelCount));
        }
    }

    void ReadFormat(const char* format)
    {
        constexpr int wholeNumbers = 1, floatingPoint = 3, extensible = 0xFFFE;
        int kind = Load<std::uint16_t>(format);
        if (kind == extensible)
        {
            kind = Load<std::uint16_t>(format + 24);
        }
        const int channels = Load<std::uint16_t>(format + 2);
        const auto rate = Load<std::uint32_t>(format + 4);
        const int bits = Load<std::uint16_t>(format + 14);
        if (channels < 1 || bits < 1 || rate < 1 || rate > 10000000)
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
        m_sampleRate = static_cast<int>(rate);
        m_sampleSize = static_cast<std::size_t>(bits) / 8;
    }

    std::unique_ptr<std::streambuf> m_bytesOfFile;
    std::istream m_file;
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
