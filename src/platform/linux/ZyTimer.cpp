#include "platform/ZyTimer.h"

#include "platform/linux/ZyEventLoop.h"

ZyTimer::ZyTimer(std::function<void()> function) : m_state(std::make_shared<State>())
{
    m_state->function = std::move(function);
    ZyEventLoop::GetCurrent().Add(m_state);
}

// While its function runs, a nested loop could still find it.
ZyTimer::~ZyTimer() { Stop(); }

void ZyTimer::Start(std::chrono::milliseconds interval)
{
    m_state->interval = interval;
    m_state->due = ZyClock::Now() + interval;
}

void ZyTimer::Stop() { m_state->due.reset(); }

bool ZyTimer::IsRunning() const { return m_state->due.has_value(); }
