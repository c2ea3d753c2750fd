#include "plugin/ZyTransport.h"

#include <algorithm>
#include <cmath>
#include <utility>

void ZyTransport::SetBarStart(double position)
{
    const double beats = std::max(1, denominator / 4);
    barStart = std::floor(position * beats + 0.5) / beats;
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
