#include "analyzer/ZyTrackClock.h"

#include "analyzer/ZyTimeGrid.h"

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
    const bool isSteady = std::abs(leap) <= ZyTimeGrid::rounding;
    if (m_isNew)
        Join(position);
    else if (leap > 0 && leap <= m_rounding) // Tracks that began with other roundings all end with the latest.
    {
        m_count += leap;
        m_rounding -= leap;
    }
    else if (leap > 0 || !isSteady)
        GoOn(position);

    if (!Agrees())
        FindOthers(position, sampleCount, sampleRate, isSteady);
    if (Agrees())
    {
        m_agreed = true;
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
    m_agreed = true;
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
    m_song->formerAhead = former;
    m_song->jumpedAt = m_count;
    m_song->ahead = m_ahead;
}

/// While the position runs unlike the audio, a track can hardly agree with those that the host plays before it or after
/// it: then it seldom tries.
void ZyTrackClock::FindOthers(std::int64_t position, std::int64_t sampleCount, double sampleRate, bool isSteady)
{
    const auto second = static_cast<std::int64_t>(sampleRate);
    // Some hosts play tracks up to 0.2 s before others.
    const auto isNearOthers = [&](std::int64_t count) { return std::abs(count - m_song->count) <= second / 4; };
    const bool isAtSamePlace = isNearOthers(position + m_song->ahead);
    const bool hasJustParted = isSteady && std::exchange(m_agreed, false);
    if (isAtSamePlace)
        m_apart += sampleCount;

    const bool isOfBefore = AreAlike(m_ahead, m_song->formerAhead);
    const bool hasYetToJump = isOfBefore && isNearOthers(m_count);
    if (isOfBefore && isSteady && m_count > m_song->jumpedAt + ZyTimeGrid::rounding)
        m_song->ahead = m_ahead; // The song has gone on here: only the track has leapt that noted the jump.
    // Either this track has just leapt alone, as when the latency before it changes or its host has left it out without
    // a word, or it has been apart for long. What comes by only now and then is another song.
    else if (isAtSamePlace && !hasYetToJump && (hasJustParted || m_apart >= second))
        Join(position);
}

bool ZyTrackClock::Agrees() const { return AreAlike(m_song->ahead, m_ahead); }
