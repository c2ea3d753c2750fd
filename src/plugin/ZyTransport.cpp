#include "plugin/ZyTransport.h"

#include <algorithm>
#include <cmath>
#include <utility>

void ZyTransport::SetBarStart(double position)
{
    constexpr double steps = 96; // To a quarter note, so that bars of every signature end on one.
    barStart = std::floor(position * steps + 0.5) / steps;
}

double ZyTransport::GetBarLength() const { return 4.0 * std::max(1, numerator) / std::max(1, denominator); }

double ZyTransport::GetBarStartAt(double position) const
{
    return barStart + std::max(0.0, std::floor((position - barStart) / GetBarLength())) * GetBarLength();
}

void ZyTransport::SetSamplePosition(double position)
{
    constexpr double furthest = 1LL << 52; // Thousands of years. Up to there, doubles hold every sample.
    const bool stands = std::exchange(m_previousSamplePosition, position) == position;
    samplePosition.reset();
    if (!stands && std::abs(position) < furthest)
        samplePosition = std::llround(position);
}

void ZyTransport::SetCycle(double start, double end)
{
    if (end - 1e-20 > start)
    {
        cycleStart = start;
        cycleEnd = end;
    }
    else
        ClearCycle();
}

void ZyTransport::SetPlaying(bool playing)
{
    const bool before = m_playing;
    m_jumped = playing && std::abs(m_previousPosition - songPosition) > 2;
    m_playing = playing;
    if (playing)
        m_previousPosition = songPosition;
    m_playingChanged = m_playing != before;
}
