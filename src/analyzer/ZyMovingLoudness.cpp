#include "analyzer/ZyMovingLoudness.h"

#include <algorithm>

void ZyMovingLoudness::Update(const ZyLoudnessHistory& history)
{
    const std::uint64_t end = history.steps.GetCount();
    constexpr std::uint64_t longestLag = ZyLoudness::historySteps; // Older ones may vanish while we read.
    for (m_next = std::max(m_next, end - std::min(end, longestLag)); m_next < end; ++m_next)
        if (const auto power = history.steps.Get(m_next))
        {
            m_power = *power;
            m_maximum.momentary = std::max(m_maximum.momentary, power->momentary);
            m_maximum.shortTerm = std::max(m_maximum.shortTerm, power->shortTerm);
        }
}
