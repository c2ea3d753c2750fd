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

/// What the clocks of all tracks have in common. All are counts of samples.
struct ZySongClock
{
    /// By how much the tracks are ahead of the song's position, since that has jumped back.
    std::atomic<std::int64_t> ahead = 0;
    /// The same before the last jump, for those that have yet to come to it.
    std::atomic<std::int64_t> formerAhead = 0;
    /// What the first track had counted at that jump.
    std::atomic<std::int64_t> jumpedAt = 0;
    /// What those that agree have come to.
    std::atomic<std::int64_t> count = 0;
};

/// Counts the samples of one track. What sounds together has the same count on all tracks, whenever they were added: so
/// they can measure it in the same pieces.
///
/// The count begins with the song's position, and goes on where that jumps, as at the end of a loop, or runs unlike the
/// audio. Hosts play their tracks in any order, in parallel, and some a little ahead of others.
///
/// Say that two tracks have counted to 1000, where a loop from 0 ends. The first is told position 0 and goes on with
/// 1000, now 1000 ahead: it notes that as `ahead`, the 0 from before as `formerAhead`, and 1000 as `jumpedAt`. At 0,
/// the second comes to the same `ahead` by itself. If it is told 1000 and more instead, only the first has leapt: the
/// second sets `ahead` back to 0, and the first joins it.
///
/// Belongs to the audio thread.
class ZyTrackClock
{
public:
    explicit ZyTrackClock(std::shared_ptr<ZySongClock> song) : m_song(std::move(song)) {}

    /// Once for each block. Returns the count at its first sample.
    std::int64_t Pass(const ZyBlockTime& block, std::size_t sampleCount, double sampleRate);
    /// The next block doesn't go on where the last one ended.
    void Interrupt() { m_isNew = true; }

private:
    void Follow(std::int64_t position, std::int64_t sampleCount, double sampleRate);
    void Join(std::int64_t position);
    void GoOn(std::int64_t position);
    void FindOthers(std::int64_t position, std::int64_t sampleCount, double sampleRate);
    bool Agrees() const;

    std::shared_ptr<ZySongClock> m_song;
    std::int64_t m_count = 0;    ///< At the next sample.
    std::int64_t m_ahead = 0;    ///< Of the song's position, as this track knows it.
    std::int64_t m_rounding = 0; ///< By how much the count may yet be corrected.
    std::int64_t m_apart = 0;    ///< For how many samples the others have been at the same place with another count.
    std::int64_t m_unrest = 0;   ///< Grows by a second with each block apart, up to two, and passes while it agrees.
    bool m_isNew = true;
    bool m_isSongPlaying = false;
};
