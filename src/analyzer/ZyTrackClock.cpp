#include "analyzer/ZyTrackClock.h"

#include "analyzer/ZyTimeGrid.h"

#include <cstdlib>

namespace
{
/// Less than any loop apart.
bool AreNear(std::int64_t a, std::int64_t b) { return std::abs(a - b) < 5'000; }
} // namespace

std::int64_t ZyTrackClock::Pass(const ZyBlockTime& block, std::size_t sampleCount)
{
    if (std::exchange(m_isSongPlaying, block.isSongPlaying) != block.isSongPlaying)
    {
        if (!block.isSongPlaying)
            m_song->ahead = 0; // Each playback measures the same.
        Interrupt();
    }
    if (block.position)
        Follow(*block.position);
    const auto samples = static_cast<std::int64_t>(sampleCount);
    m_age += samples;
    return std::exchange(m_count, m_count + samples);
}

void ZyTrackClock::Follow(std::int64_t position)
{
    // Some hosts play tracks up to 0.2 s before others. Whoever has just come meets all of them in that time, as well
    // as a jump that only some have noticed yet, and then joins anew. Not forever: some positions jump with every
    // block.
    constexpr std::int64_t joiningTime = 10'500;
    constexpr int mostJumps = 3;

    const std::int64_t common = m_song->ahead;
    const bool isJoining = m_age < joiningTime;
    if (isJoining)
        m_ahead = common;
    const std::int64_t leap = position + m_ahead - m_count;
    if (leap <= 0 && leap >= -ZyTimeGrid::rounding)
        return;
    const bool isFar = !AreNear(leap, 0);
    if (isJoining && isFar && ++m_jumps < mostJumps)
        m_age = 0;
    // Tracks that began with other roundings all end with the latest. Not forever, either: a song that plays a little
    // too fast would shorten all that is measured.
    const bool isRounding = leap > 0 && leap <= ZyTimeGrid::rounding;
    if (isJoining && (isFar || m_age == 0 || isRounding))
        m_count += leap;
    // The song has jumped, and the count goes on. So all tracks come to the same number: the first notes it.
    else if (AreNear(common, std::exchange(m_ahead, m_ahead - leap)))
        m_song->ahead = m_ahead;
}
