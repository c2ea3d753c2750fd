/*
 * Delays samples by swapping them with a ring, where m_oldest marks both the next to leave and the
 * place for the next to enter.
 */
#include "dsp/ZyDelayLine.h"

#include <algorithm>

void ZyDelayLine::Process(std::span<float> samples)
{
    if (m_samples.empty())
        return;
    while (!samples.empty())
    {
        // Stops at the ring's end; a block longer than the delay takes several rounds.
        const std::size_t count = std::min(samples.size(), m_samples.size() - m_oldest);
        std::swap_ranges(samples.begin(), samples.begin() + count, m_samples.begin() + m_oldest);
        m_oldest = (m_oldest + count) % m_samples.size();
        samples = samples.subspan(count);
    }
}

void ZyDelayLine::Clear() { std::fill(m_samples.begin(), m_samples.end(), 0.0f); }

void ZyDelayLine::TakeOver(const ZyDelayLine& other)
{
    const std::size_t kept = std::min(m_samples.size(), other.m_samples.size());
    // A line of 3 that takes over 5 drops the 2 oldest.
    const std::size_t dropped = other.m_samples.size() - kept;
    Clear();
    for (std::size_t i = 0; i < kept; ++i)
        m_samples[i] = other.m_samples[(other.m_oldest + dropped + i) % other.m_samples.size()];
    m_oldest = 0;
}
