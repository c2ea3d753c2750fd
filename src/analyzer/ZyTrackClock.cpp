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
    const auto samples = static_cast<std::int64_t>(sampleCount);
    if (block.position)
        Follow(*block.position, samples, sampleRate);
    return std::exchange(m_count, m_count + samples);
}

void ZyTrackClock::Follow(std::int64_t position, std::int64_t sampleCount, double sampleRate)
{
    // Some hosts play tracks up to 0.2 s before others: in this time, all come past the same place.
    const auto meetingTime = static_cast<std::int64_t>(0.25 * sampleRate);
    const auto shortestLoop = static_cast<std::int64_t>(0.1 * sampleRate);
    constexpr int mostLeaps = 5; // Where more follow each other, the song runs unlike the audio.

    const std::int64_t leap = position + m_ahead - m_count;
    const bool hasLeapt = std::abs(leap) > ZyTimeGrid::rounding;
    const bool isYoung = m_age < meetingTime;
    m_steady = hasLeapt ? 0 : m_steady + sampleCount;
    if (m_steady >= meetingTime && !isYoung)
        m_leaps = 0;
    const bool isApart = IsApart(position, meetingTime);
    if (isApart)
        m_apart += sampleCount;

    // A track leaps alone when the latency before it changes, or when its host has left it out without a word. Where it
    // leaps back by a loop, the song has jumped.
    const bool leapsAlone = hasLeapt && leap > -shortestLoop;
    const bool joins = ((isYoung || leapsAlone) && m_leaps < mostLeaps) || m_apart >= 2 * meetingTime;
    if (m_age == 0 || (isApart && joins))
    {
        m_ahead = m_song->ahead;
        m_count = position + m_ahead;
        if (isYoung && ++m_leaps < mostLeaps)
            m_age = 0; // Only some of the others may have noticed a jump so far.
    }
    else if (isYoung && leap > 0 && !hasLeapt)
        m_count += leap; // Tracks that began with other roundings all end with the latest.
    else if (leap > 0 || hasLeapt)
        GoOn(position);
    if (hasLeapt && m_leaps < mostLeaps)
        ++m_leaps;

    m_age += sampleCount;
    if (Agrees())
    {
        m_apart = 0;
        if (!isYoung)
            m_song->count = m_count;
    }
}

/// Whether the others are at the same place now, but with another count.
bool ZyTrackClock::IsApart(std::int64_t position, std::int64_t meetingTime) const
{
    const std::int64_t common = position + m_song->ahead;
    return std::abs(common - m_count) > 2 * ZyTimeGrid::rounding && std::abs(common - m_song->count) <= meetingTime;
}

/// The song has jumped, and the count goes on. So all tracks come to the same number: the first notes it.
void ZyTrackClock::GoOn(std::int64_t position)
{
    const bool isFirst = Agrees();
    m_ahead = m_count - position;
    if (isFirst)
        m_song->ahead = m_ahead;
}

bool ZyTrackClock::Agrees() const { return std::abs(m_song->ahead - m_ahead) <= ZyTimeGrid::rounding; }
