#include "dialogs/ZyProgress.h"

#include "core/threads/ZyThrowWhenStopped.h"

#include <algorithm>
#include <utility>

namespace
{
std::size_t ToIndex(int level) { return static_cast<std::size_t>(std::clamp(level, 0, ZyProgress::mostLevels - 1)); }
} // namespace

ZyProgress::ZyProgress(double minimum, double maximum, double value)
    : m_minimum(minimum), m_maximum(std::max(minimum, maximum))
{
    m_state.values.fill(m_minimum);
    m_state.values[0] = std::clamp(value, m_minimum, m_maximum);
}

void ZyProgress::CheckCancelled() const { ZyThrowWhenStopped(GetStopToken()); }

void ZyProgress::SetValue(double value, int level)
{
    const std::lock_guard guard(m_mutex);
    ChangeValue(value, level);
}

void ZyProgress::AddValue(double step, int level)
{
    const std::lock_guard guard(m_mutex);
    ChangeValue(m_state.values[ToIndex(level)] + step, level);
}

void ZyProgress::ChangeValue(double value, int level)
{
    CheckCancelled();
    value = std::clamp(value, m_minimum, m_maximum);
    m_state.hasRestarted = m_state.hasRestarted || value == m_minimum;
    const auto changed = m_state.values.begin() + ToIndex(level);
    if (std::exchange(*changed, value) != value)
        std::fill(changed + 1, m_state.values.end(), m_minimum);
}

void ZyProgress::SetStatus(ZyString text, int level)
{
    CheckCancelled();
    const std::lock_guard guard(m_mutex);
    m_state.newStatus[ToIndex(level)] = std::move(text);
}

void ZyProgress::SetCustomStatistics(ZyString text)
{
    const std::lock_guard guard(m_mutex);
    m_state.customStatistics = std::move(text);
}

ZyProgress::Report ZyProgress::TakeReport(int levelCount)
{
    const std::lock_guard guard(m_mutex);
    Report report{m_state.values, std::exchange(m_state.newStatus, {}), m_state.customStatistics,
                  std::exchange(m_state.hasRestarted, false)};
    for (std::size_t level = ToIndex(levelCount - 1); level > 0 && m_maximum > m_minimum; --level)
    {
        const double share = (report.values[level] - m_minimum) / (m_maximum - m_minimum);
        report.values[level - 1] = std::min(report.values[level - 1] + share, m_maximum);
    }
    return report;
}
