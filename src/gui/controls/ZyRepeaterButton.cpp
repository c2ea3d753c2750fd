#include "gui/controls/ZyRepeaterButton.h"

namespace
{
constexpr std::chrono::milliseconds firstDelay{200}, shortestDelay{40};
}

void ZyRepeaterButton::OnPushed() { ClickAndWait(firstDelay); }

void ZyRepeaterButton::OnTimer()
{
    if (IsEnabled())
        ClickAndWait(std::max(m_delay * 9 / 10, shortestDelay));
    else
        StopTimer();
}

void ZyRepeaterButton::ClickAndWait(std::chrono::milliseconds delay)
{
    m_delay = delay;
    StartTimer(delay);
    HandleClick();
}
