#include "platform/linux/ZyEventLoop.h"

#include "platform/ZyErrorReport.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <climits>
#include <stdexcept>
#include <system_error>

namespace
{
thread_local ZyEventLoop* currentLoop = nullptr;

void RunGuarded(const auto& task) noexcept
{
    try
    {
        task();
    }
    catch (const std::exception& failure)
    {
        ZyReportError(failure.what());
    }
    catch (...)
    {
        ZyReportError("Unknown failure in the event loop.");
    }
}
} // namespace

ZyEventLoop::ZyEventLoop() : m_wakeUp(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK))
{
    if (m_wakeUp < 0)
        throw std::system_error(errno, std::generic_category(), "eventfd");
}

ZyEventLoop::~ZyEventLoop() { close(m_wakeUp); }

ZyEventLoop& ZyEventLoop::GetCurrent()
{
    if (!currentLoop)
        throw std::logic_error("This belongs to the GUI thread.");
    return *currentLoop;
}

bool ZyEventLoop::IsCurrent() noexcept { return currentLoop != nullptr; }

bool ZyEventLoop::Post(Task task)
{
    const std::lock_guard guard(m_mutex);
    if (m_isEnding)
        return false;
    m_tasks.push_back(std::move(task));
    if (m_tasks.size() == 1)
        WakeUp();
    return true;
}

void ZyEventLoop::RequestEnd()
{
    const std::lock_guard guard(m_mutex);
    m_isEnding = true;
    WakeUp();
}

bool ZyEventLoop::IsEnding() const
{
    const std::lock_guard guard(m_mutex);
    return m_isEnding;
}

void ZyEventLoop::Run()
{
    currentLoop = this;
    RunUntil([] { return false; });
    while (RunNextTask())
        ;
    RunEndTasks();
    currentLoop = nullptr;
}

void ZyEventLoop::RunUntil(const std::function<bool()>& hasEnded)
{
    while (!IsEnding() && !hasEnded())
        if (!DispatchNext())
            WaitForWork();
}

// The kinds of work take turns, so that a flood of one does not starve the others.
bool ZyEventLoop::DispatchNext()
{
    static constexpr std::array kinds{&ZyEventLoop::RunNextTask, &ZyEventLoop::RunNextTimer,
                                      &ZyEventLoop::HandleNextSourceEvent};
    for (std::size_t tried = 0; tried < kinds.size(); ++tried)
        if ((this->*kinds[m_turn++ % kinds.size()])())
            return true;
    return false;
}

bool ZyEventLoop::RunNextTask()
{
    Task task;
    {
        const std::lock_guard guard(m_mutex);
        if (m_tasks.empty())
            return false;
        task = std::move(m_tasks.front());
        m_tasks.pop_front();
    }
    RunGuarded(task);
    return true;
}

bool ZyEventLoop::RunNextTimer()
{
    const auto now = ZyClock::Now();
    std::shared_ptr<ZyTimer::State> next;
    std::erase_if(m_timers, [](const auto& timer) { return timer.expired(); });
    for (const auto& entry : m_timers)
        if (auto timer = entry.lock(); timer->due && *timer->due <= now && (!next || *timer->due < *next->due))
            next = std::move(timer);
    if (!next)
        return false;
    const auto onTime = *next->due + next->interval;
    next->due = onTime > now ? onTime : now + next->interval;
    RunGuarded(next->function);
    return true;
}

bool ZyEventLoop::HandleNextSourceEvent()
{
    std::erase_if(m_sources, [](const auto& source) { return source.expired(); });
    for (std::size_t i = 0; i < m_sources.size(); ++i)
    {
        const auto source = m_sources[i].lock();
        if (!source)
            continue;
        bool handled = true; // Also when it fails: more may have been read ahead.
        RunGuarded([&] { handled = source->handleNext(); });
        if (handled)
            return true;
    }
    return false;
}

// Neither a timer that is always late nor a flood of tasks may keep the caller here, or the user's events from it.
bool ZyEventLoop::RunPending()
{
    constexpr int mostTimers = 10, mostRounds = 1024;
    for (int i = 0; i < mostTimers && RunNextTimer(); ++i)
        ;
    for (int i = 0; i < mostRounds; ++i)
    {
        const bool hasRunTask = RunNextTask(), hasHandledEvent = HandleNextSourceEvent();
        if (!hasRunTask && !hasHandledEvent)
            break;
    }
    return !IsEnding();
}

void ZyEventLoop::WaitForWork()
{
    if (m_idleTask)
        return RunGuarded(m_idleTask);
    std::vector<pollfd> waits{{m_wakeUp, POLLIN, 0}};
    for (const auto& entry : m_sources)
        if (const auto source = entry.lock())
            waits.push_back({source->descriptor, POLLIN, 0});
    poll(waits.data(), waits.size(), GetMillisecondsToNextTimer());
    eventfd_t ignored;
    eventfd_read(m_wakeUp, &ignored);
}

ZyClock::Time ZyEventLoop::GetNextTimerDue() const
{
    auto due = ZyClock::Time::max();
    for (const auto& entry : m_timers)
        if (const auto timer = entry.lock(); timer && timer->due)
            due = std::min(due, *timer->due);
    return due;
}

int ZyEventLoop::GetMillisecondsToNextTimer() const
{
    const ZyClock::Time due = GetNextTimerDue();
    if (due == ZyClock::Time::max())
        return -1;
    const auto wait = std::chrono::ceil<std::chrono::milliseconds>(due - ZyClock::Now()).count();
    return static_cast<int>(std::clamp<decltype(wait)>(wait, 0, INT_MAX));
}

void ZyEventLoop::WakeUp() { eventfd_write(m_wakeUp, 1); }

void ZyEventLoop::RunEndTasks()
{
    while (!m_endTasks.empty())
    {
        const Task task = std::move(m_endTasks.back());
        m_endTasks.pop_back();
        RunGuarded(task);
    }
}
