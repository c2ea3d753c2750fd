#include "analyzer/ZyTrackClock.h"

#include "analyzer/ZyTimeGrid.h"

#include <algorithm>
#include <cstdlib>

namespace
{
bool AreAlike(std::int64_t a, std::int64_t b) { return std::abs(a - b) <= 2 * ZyTimeGrid::rounding; }
} // namespace

std::int64_t ZyTrackClock::Pass(const ZyBlockTime& block, std::size_t sampleCount, double sampleRate)
{
    if (std::exchange(m_isSongPlaying, block.isSongPlaying) != block.isSongPlaying)
    {
        if (!block.isSongPlaying)
            m_song->ahead = m_song->formerAhead = 0; // Each playback measures the same.
        Interrupt();
    }
    const auto samples = static_cast<std::int64_t>(sampleCount);
    if (block.position)
        Follow(*block.position, samples, sampleRate);
    return std::exchange(m_count, m_count + samples);
}

void ZyTrackClock::Follow(std::int64_t position, std::int64_t sampleCount, double sampleRate)
{
    const std::int64_t leap = position + m_ahead - m_count;
    if (m_isNew)
        Join(position);
    else if (leap > 0 && leap <= m_rounding) // Tracks that began with other roundings all end with the latest.
    {
        m_count += leap;
        m_rounding -= leap;
    }
    else if (leap > 0 || leap < -ZyTimeGrid::rounding)
        GoOn(position);

    if (!Agrees())
        FindOthers(position, sampleCount, sampleRate);
    if (Agrees())
    {
        m_unrest = std::max<std::int64_t>(m_unrest - sampleCount, 0);
        m_apart = 0;
        m_song->count = m_count;
    }
}

/// Where some have noticed a jump and others not yet, this track belongs to those that are nearer.
void ZyTrackClock::Join(std::int64_t position)
{
    const std::int64_t ahead = m_song->ahead, former = m_song->formerAhead, count = m_song->count;
    m_ahead = std::abs(position + ahead - count) <= std::abs(position + former - count) ? ahead : former;
    m_count = position + m_ahead;
    m_rounding = ZyTimeGrid::rounding;
    m_apart = 0;
    m_isNew = false;
}

/// The position has jumped, and the count goes on. The first track takes that for a jump of the song, and notes it: the
/// others come to the same number, or take it back.
void ZyTrackClock::GoOn(std::int64_t position)
{
    const bool isFirst = Agrees();
    const std::int64_t former = std::exchange(m_ahead, m_count - position);
    if (!isFirst)
        return;
    const bool isCorrection = std::abs(m_ahead - former) <= ZyTimeGrid::rounding;
    if (!isCorrection || AreAlike(former, m_song->formerAhead)) // Else some may yet have to come to the last jump.
    {
        m_song->formerAhead = former;
        m_song->jumpedAt = m_count;
    }
    m_song->ahead = m_ahead;
}

/// Some track has leapt alone, as when the latency before it changes or its host has left it out without a word. If it
/// is this one, it joins the others, which costs it a piece of what it measures. While the position runs unlike the
/// audio, it parts again and again from those that the host plays before it or after it: then it joins them once a
/// second at most.
void ZyTrackClock::FindOthers(std::int64_t position, std::int64_t sampleCount, double sampleRate)
{
    const auto second = static_cast<std::int64_t>(sampleRate);
    // Where plug-ins have latency, Ardour plays tracks up to 0.2 s before others.
    const auto isNearOthers = [&](std::int64_t count) { return std::abs(count - m_song->count) <= second / 4; };
    const bool isOfBefore = AreAlike(m_ahead, m_song->formerAhead);
    if (isOfBefore && m_count > m_song->jumpedAt + ZyTimeGrid::rounding)
    {
        m_song->ahead = m_ahead; // The song has gone on here: only the track has leapt that noted the jump.
        return;
    }
    if (isOfBefore && isNearOthers(m_count))
        return; // It has yet to come to the jump.

    const bool joinsAtOnce = m_unrest <= second; // Twice in a row, since Ardour changes the latency in two steps.
    m_unrest = std::min(m_unrest + second, 2 * second);
    if (!isNearOthers(position + m_song->ahead))
        return; // What comes by only now and then is another song.
    m_apart += sampleCount;
    if (joinsAtOnce || m_apart >= second)
        Join(position);
}

bool ZyTrackClock::Agrees() const { return AreAlike(m_song->ahead, m_ahead); }
