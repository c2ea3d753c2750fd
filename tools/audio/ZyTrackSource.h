#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

/// One track's audio, read from start to end in blocks of any size.
class ZyTrackSource
{
public:
    virtual ~ZyTrackSource() = default;

    const std::string& GetName() const { return m_name; }
    int GetSampleRate() const { return m_sampleRate; }
    int GetChannelCount() const { return m_channelCount; }
    /// In samples of each channel; nothing when the file does not say it.
    std::optional<std::uint64_t> GetLength() const { return m_length; }

    /// Fills one buffer for each channel. Returns how many samples each got; fewer than asked for only at the end.
    virtual int Read(float* const* channels, int samples) = 0;
    virtual void Rewind() = 0;

protected:
    std::string m_name;
    int m_sampleRate = 0;
    int m_channelCount = 0;
    std::optional<std::uint64_t> m_length;
};

/// Opens a WAV file of whole numbers or floating point, also with the extensible header, as RF64 or from a pipe. Throws
/// std::runtime_error with the file's name when it can't be read or is of another kind.
///
/// ZyLoadWAV would not do for a whole mix: it knows none of these forms, and holds all of a file in memory.
std::unique_ptr<ZyTrackSource> OpenWaveFile(const std::filesystem::path& path);

/// Streams WAV files like OpenWaveFile, and loads AIFF, KVT, FLAC and MP3 files at once, whatever fits into the free
/// memory. Throws in the same way.
std::unique_ptr<ZyTrackSource> OpenAudioFile(const std::filesystem::path& path);

/// The eight tracks of a short song that can be played in a loop, the same at each call. Its guitar masks its lead
/// vocal.
std::vector<std::unique_ptr<ZyTrackSource>> MakeExampleTracks();
