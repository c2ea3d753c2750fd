#include "platform/ZyClock.h"

#include "platform/linux/ZyEventLoop.h"

#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

namespace
{
int stops = 0;
ZyClock::Time stoppedAt;
ZyClock::Time::duration aheadOfSystem{};
} // namespace

ZyClock::Time ZyClock::Now() { return stops > 0 ? stoppedAt : std::chrono::steady_clock::now() + aheadOfSystem; }

ZyStoppedClock::ZyStoppedClock()
{
    stoppedAt = ZyClock::Now();
    ++stops;
}

ZyStoppedClock::~ZyStoppedClock()
{
    if (--stops == 0)
        WhenIdle({});
    aheadOfSystem = stoppedAt - std::chrono::steady_clock::now();
}

void ZyStoppedClock::Advance(std::chrono::milliseconds time) const
{
    ZyEventLoop& loop = ZyEventLoop::GetCurrent();
    const ZyClock::Time end = stoppedAt + time;
    // Each step is at least a millisecond, or a timer that is always due would hold time up.
    while (loop.RunPending() && stoppedAt < end)
        stoppedAt = std::min(end, std::max(loop.GetNextTimerDue(), stoppedAt + 1ms));
}

void ZyStoppedClock::WhenIdle(std::function<void()> act) const
{
    ZyEventLoop::GetCurrent().SetIdleTask(std::move(act));
}
