#pragma once

#include "platform/ZyClock.h"
#include "platform/ZyEventSource.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyTimer.h"

#include <chrono>
#include <deque>
#include <mutex>
#include <optional>
#include <vector>

struct ZyTimer::State
{
    std::function<void()> function;
    std::chrono::milliseconds interval{};
    std::optional<ZyClock::Time> due;
};

struct ZyEventSource::State
{
    int descriptor;
    std::function<bool()> handleNext;
};

/// The loop behind ZyGuiThread. Post, RequestEnd and IsEnding are for any thread, the rest for the one that runs it.
class ZyEventLoop
{
public:
    using Task = ZyGuiThread::Task;

    ZyEventLoop();
    ~ZyEventLoop();
    ZyEventLoop(const ZyEventLoop&) = delete;
    ZyEventLoop& operator=(const ZyEventLoop&) = delete;

    /// The loop that the calling thread runs. Throws std::logic_error on other threads.
    static ZyEventLoop& GetCurrent();
    static bool IsCurrent() noexcept;

    bool Post(Task task);
    void RequestEnd();
    bool IsEnding() const;

    /// Runs until an end is requested and all that was posted before has run.
    void Run();
    void RunUntil(const std::function<bool()>& hasEnded);
    bool RunPending();
    ZyClock::Time GetNextTimerDue() const; ///< The last of all times while no timer runs.

    void Add(const std::shared_ptr<ZyTimer::State>& timer) { m_timers.push_back(timer); }
    void Add(const std::shared_ptr<ZyEventSource::State>& source) { m_sources.push_back(source); }
    void AddEndTask(Task task) { m_endTasks.push_back(std::move(task)); }
    void SetIdleTask(Task task) { m_idleTask = std::move(task); } ///< Runs in place of each wait, unless it is empty.

private:
    bool DispatchNext();
    bool RunNextTask();
    bool RunNextTimer();
    bool HandleNextSourceEvent();
    void WaitForWork();
    int GetMillisecondsToNextTimer() const;
    void WakeUp();
    void RunEndTasks();

    mutable std::mutex m_mutex;
    std::deque<Task> m_tasks;
    bool m_isEnding = false;

    int m_wakeUp;
    unsigned m_turn = 0;
    std::vector<std::weak_ptr<ZyTimer::State>> m_timers;
    std::vector<std::weak_ptr<ZyEventSource::State>> m_sources;
    std::vector<Task> m_endTasks;
    Task m_idleTask;
};
