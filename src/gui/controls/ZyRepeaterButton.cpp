#include "gui/controls/ZyRepeaterButton.h"

void ZyRepeaterButton::OnPushed()
{
    StartTimer(m_delay.Begin());
    HandleClick();
}

void ZyRepeaterButton::OnTimer()
{
    if (!IsEnabled())
        return StopTimer();
    StartTimer(m_delay.Shorten());
    HandleClick();
}
