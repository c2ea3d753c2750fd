#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <utility>

/// When a block is played.
struct ZyBlockTime
{
    /// Of its first sample, in the song. While that stands, what the host counts instead, if anything.
    std::optional<std::int64_t> position;
    bool isSongPlaying = false;
};

/// What the clocks of all tracks have in common.
struct ZySongClock
{
    /// By how many samples they are ahead of the song's position, since that has jumped back.
    std::atomic<std::int64_t> ahead = 0;
    /// What those that agree on it, and have played for a while, have come to.
    std::atomic<std::int64_t> count = 0;
};

/// Counts the samples of one track. What sounds together has the same count on all tracks, whenever they were added: so
/// they can measure it in the same pieces.
///
/// The count begins with the song's position, and goes on where that jumps, as at the end of a loop, or runs unlike the
/// audio. Hosts play their tracks in any order, in parallel, and some a little ahead of others.
///
/// Belongs to the audio thread.
class ZyTrackClock
{
public:
    explicit ZyTrackClock(std::shared_ptr<ZySongClock> song) : m_song(std::move(song)) {}

    /// Once for each block. Returns the count at its first sample.
    std::int64_t Pass(const ZyBlockTime& block, std::size_t sampleCount, double sampleRate);
    /// The next block doesn't go on where the last one ended.
    void Interrupt() { m_age = m_leaps = 0; }

private:
    void Follow(std::int64_t position, std::int64_t sampleCount, double sampleRate);
    bool IsApart(std::int64_t position, std::int64_t meetingTime) const;
    void GoOn(std::int64_t position);
    bool Agrees() const;

    std::shared_ptr<ZySongClock> m_song;
    std::int64_t m_count = 0; ///< At the next sample.
    std::int64_t m_ahead = 0; ///< Of the song's position, as this track knows it.
    bool m_isSongPlaying = false;
    int m_leaps = 0; ///< Of the position, or of a new track's count, without a steady time between them.
    // In samples.
    std::int64_t m_age = 0;    ///< Since it has begun to play along.
    std::int64_t m_steady = 0; ///< For how long the position has run like the audio.
    std::int64_t m_apart = 0;  ///< For how long the others have been at the same place with another count.
};
