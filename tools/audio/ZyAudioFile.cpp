#include "audio/ZyTrackSource.h"
#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "samples/ZySampleFiles.h"

#include <algorithm>
#include <fstream>
#include <stdexcept>

namespace
{
/// A file that is held in memory as a whole.
class ZyLoadedFile final : public ZyTrackSource
{
public:
    explicit ZyLoadedFile(const std::filesystem::path& path) : m_buffer(ZyLoadAudioFile(ZyFile::FromNative(path)))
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
