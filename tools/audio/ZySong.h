#pragma once

#include "audio/ZyTrackSource.h"

#include <array>
#include <chrono>
#include <functional>
#include <span>
#include <stop_token>

/// Tracks that play side by side on stereo channels, and begin again together when the longest has ended.
class ZySong
{
public:
    using Stereo = std::array<float*, 2>;
    /// Gets one block of a track. A mono track fills both channels; of more than two, the first two play.
    using Listener = std::function<void(std::size_t track, const Stereo& channels, int samples)>;
    static constexpr std::chrono::milliseconds step{10};

    /// Rewinds the tracks, which must outlive the song.
    explicit ZySong(std::span<const std::unique_ptr<ZyTrackSource>> tracks);

    /// Plays the next step of every track.
    void PlayStep(const Listener& listener);
    /// Goes on until it is told to stop. For a thread of its own: a failure ends it with a message.
    void PlayInRealTime(const std::stop_token& stop, const Listener& listener) noexcept;

    /// The most samples that a step of the track has.
    static int GetLargestBlock(const ZyTrackSource& track);

private:
    void Rewind();
    bool PlayStep(std::size_t index, const Listener& listener); ///< False when the track has ended.

    std::span<const std::unique_ptr<ZyTrackSource>> m_tracks;
    std::int64_t m_playedSteps = 0;
    std::vector<float> m_samples;
};
