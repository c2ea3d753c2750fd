#pragma once

#include <functional>

/// The thread that owns all windows, controls, fonts and styles, and the only event loop.
///
/// It starts on first use and runs posted tasks in order, timers (ZyTimer) and the events of sources such as the
/// display (ZyEventSource). What a task throws is reported and dropped.
class ZyGuiThread
{
public:
    using Task = std::function<void()>;

    /// Runs the task later, after all that were posted before. Any thread; false, and nothing happens, when the loop
    /// is ending.
    static bool Post(Task task);

    /// Runs the task and waits for it; what it throws is thrown here. On the GUI thread itself it runs at once. False,
    /// and nothing happens, when the loop is ending.
    static bool Call(const Task& task);

    static bool IsCurrent() noexcept;

    /// Does what waits by now, without waiting for more, so that long work doesn't hold up the windows. False when the
    /// thread is ending, and the work should, too. GUI thread only.
    static bool ProcessPendingMessages();

    /// Runs the task at the thread's very end, the newest first: for what lives as long as the thread. GUI thread only.
    static void AtEnd(Task task);

    /// Ends all nested loops, runs what was posted, and waits for the thread's end; it starts again on next use.
    /// Any thread but the GUI thread itself, where this does nothing.
    static void Join();
};
