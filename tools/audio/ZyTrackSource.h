#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

/// One track's audio, read once from start to end in blocks of any size.
class ZyTrackSource
{
public:
    virtual ~ZyTrackSource() = default;

    const std::string& GetName() const { return m_name; }
    int GetSampleRate() const { return m_sampleRate; }
    int GetChannelCount() const { return m_channelCount; }

    /// Fills one buffer for each channel. Returns how many samples each got; fewer than asked for only at the end.
    virtual int Read(float* const* channels, int samples) = 0;

protected:
    std::string m_name;
    int m_sampleRate = 0;
    int m_channelCount = 0;
};

/// Opens a WAV file of whole numbers or floating point, also with the extensible header. Throws std::runtime_error
/// with the file's name when it can't be read or is of another kind.
std::unique_ptr<ZyTrackSource> OpenWaveFile(const std::filesystem::path& path);

/// A bass, a voice-like tone and a hi-hat: a small mix whose tracks differ clearly, the same at each call.
std::vector<std::unique_ptr<ZyTrackSource>> MakeExampleTracks();
