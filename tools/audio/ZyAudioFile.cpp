#include "audio/ZyTrackSource.h"
#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "samples/ZySampleFiles.h"

#include <algorithm>
#include <fstream>
#include <new>
#include <stdexcept>
#include <sys/resource.h>
#include <unistd.h>

namespace
{
/// The system promises more memory than it has, and ends the program that uses it. While this exists, asking for more
/// than is free throws std::bad_alloc.
class ZyMemoryGuard
{
public:
    ZyMemoryGuard()
    {
        rlim_t pages = 0, kilobytes = 0;
        std::ifstream("/proc/self/statm") >> pages;
        std::ifstream memory("/proc/meminfo");
        for (std::string word; memory >> word && word != "MemAvailable:";)
            ;
        getrlimit(RLIMIT_AS, &m_former);
        if (memory >> kilobytes)
            Set(std::min(m_former.rlim_cur, pages * static_cast<rlim_t>(getpagesize()) + kilobytes * 1024));
    }
    ~ZyMemoryGuard() { Set(m_former.rlim_cur); }

private:
    void Set(rlim_t bytes) const
    {
        const rlimit limit{bytes, m_former.rlim_max};
        setrlimit(RLIMIT_AS, &limit);
    }

    rlimit m_former{};
};

ZySampleBuffer Load(const std::filesystem::path& path)
{
    constexpr std::size_t anyLength = std::size_t{1} << 48; // No preset names these files, the user does.
    const ZyMemoryGuard guard;
    return ZyLoadAudioFile(ZyFile::FromNative(path), {}, anyLength);
}

/// A file that is held in memory as a whole.
class ZyLoadedFile final : public ZyTrackSource
{
public:
    explicit ZyLoadedFile(const std::filesystem::path& path) : m_buffer(Load(path))
    {
        m_name = path.filename().string();
        m_sampleRate = static_cast<int>(m_buffer.GetSampleRate());
        m_channelCount = m_buffer.GetChannelCount();
        m_length = m_buffer.GetLength();
    }

    int Read(float* const* channels, int samples) override
    {
        const std::size_t count = std::min(static_cast<std::size_t>(samples), m_buffer.GetLength() - m_position);
        for (int channel = 0; channel < m_channelCount; ++channel)
            std::ranges::copy(m_buffer.GetChannel(channel).subspan(m_position, count), channels[channel]);
        m_position += count;
        return static_cast<int>(count);
    }

    void Rewind() override { m_position = 0; }

private:
    const ZySampleBuffer m_buffer;
    std::size_t m_position = 0;
};

/// A pipe can't be looked into without taking from it, so it counts as WAV.
bool IsWave(const std::filesystem::path& path)
{
    const ZyString extension = ZyFile::GetExtension(ZyFile::FromNative(path)).ToLower();
    if (extension == "wav" || !std::filesystem::is_regular_file(path))
        return true;
    std::string mark(4, ' ');
    std::ifstream(path).read(mark.data(), 4);
    return extension != "mp3" && (mark == "RIFF" || mark == "RF64");
}
} // namespace

std::unique_ptr<ZyTrackSource> OpenAudioFile(const std::filesystem::path& path)
try
{
    return IsWave(path) ? OpenWaveFile(path) : std::make_unique<ZyLoadedFile>(path);
}
catch (const ZyException& exception)
{
    throw std::runtime_error(path.filename().string() + ": " + exception.what());
}
catch (const std::bad_alloc&)
{
    throw std::runtime_error(path.filename().string() + " doesn't fit into the free memory. As WAV it needs none.");
}
