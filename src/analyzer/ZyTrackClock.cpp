#include "analyzer/ZyTrackClock.h"

#include "analyzer/ZyTimeGrid.h"

#include <cstdlib>

std::int64_t ZyTrackClock::Pass(const ZyBlockTime& block, std::size_t sampleCount, double sampleRate)
{
    if (std::exchange(m_isSongPlaying, block.isSongPlaying) != block.isSongPlaying)
    {
        if (!block.isSongPlaying)
            m_song->ahead = 0; // Each playback measures the same.
        Interrupt();
    }
    if (block.position)
        Follow(*block.position, sampleRate);
    const auto samples = static_cast<std::int64_t>(sampleCount);
    m_age += samples;
    return std::exchange(m_count, m_count + samples);
}

void ZyTrackClock::Follow(std::int64_t position, double sampleRate)
{
    const auto toSamples = [sampleRate](double seconds) { return static_cast<std::int64_t>(seconds * sampleRate); };
    const auto isFar = [shortestLoop = toSamples(0.1)](std::int64_t leap) { return std::abs(leap) >= shortestLoop; };
    // Some hosts play tracks up to 0.2 s before others. Whoever has just come meets all of them in that time, as well
    // as a jump that only some have noticed yet, and then joins anew. Not forever: some positions jump with every
    // block.
    const std::int64_t joiningTime = toSamples(0.22);
    constexpr int mostJumps = 3;

    const std::int64_t common = m_song->ahead;
    // Some hosts leave out muted tracks without a word. Then the others have gone on, and are where this one is now.
    const std::int64_t latest = m_song->count;
    if (m_age >= joiningTime && std::abs(latest - m_count) > joiningTime &&
        std::abs(position + common - latest) <= joiningTime)
        Interrupt();
    const bool isJoining = m_age < joiningTime;
    if (isJoining)
        m_ahead = common;
    else
        m_song->count = m_count;
    const std::int64_t leap = position + m_ahead - m_count;
    if (leap <= 0 && leap >= -ZyTimeGrid::rounding)
        return;
    if (isJoining && isFar(leap) && ++m_jumps < mostJumps)
        m_age = 0;
    // Tracks that began with other roundings all end with the latest. Not forever, either: a song that plays a little
    // too fast would shorten all that is measured.
    const bool isRounding = leap > 0 && leap <= ZyTimeGrid::rounding;
    if (isJoining && (isFar(leap) || m_age == 0 || isRounding))
        m_count += leap;
    // The song has jumped, and the count goes on. So all tracks come to the same number: the first notes it.
    else if (!isFar(common - std::exchange(m_ahead, m_ahead - leap)))
        m_song->ahead = m_ahead;
}
