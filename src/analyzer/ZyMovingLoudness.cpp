#include "analyzer/ZyMovingLoudness.h"

#include <algorithm>

namespace
{
/// In steps. What a window needs of the time before must still be there.
constexpr std::uint64_t longestLag = 600;
} // namespace

ZyMovingLoudness::ZyMovingLoudness(int steps, const ZyLoudnessHistory& history)
    : m_steps(static_cast<std::uint64_t>(steps)), m_end(history.steps.GetCount()), m_sum(SumWindow(history))
{}

double ZyMovingLoudness::SumWindow(const ZyLoudnessHistory& history) const
{
    double sum = 0;
    for (std::uint64_t i = m_end - std::min(m_end, m_steps); i < m_end; ++i)
        sum += history.steps.Get(i).value_or(0);
    return sum;
}

void ZyMovingLoudness::Update(const ZyLoudnessHistory& history)
{
    const std::uint64_t end = history.steps.GetCount();
    if (end > m_end + longestLag)
    {
        m_end = end - longestLag;
        m_sum = SumWindow(history);
    }
    for (; m_end < end; ++m_end)
    {
        const double leaving = m_end >= m_steps ? history.steps.Get(m_end - m_steps).value_or(0) : 0;
        m_sum += history.steps.Get(m_end).value_or(0) - leaving;
        m_maximum = std::max(m_maximum, GetPower());
    }
    m_sum = SumWindow(history); // A fresh one every time: rounding errors don't live on.
}
