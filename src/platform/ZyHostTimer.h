#pragma once

#include <chrono>
#include <functional>
#include <memory>

/// Comes back on the thread that made it, out of that thread's main loop: for hosts that don't call by themselves.
///
/// Only where the host runs GLib's main loop, as most programs with Qt or GTK do. Elsewhere it never comes.
class ZyHostTimer
{
public:
    /// What the work throws is the caller's to catch: nothing may get into the host's loop.
    ZyHostTimer(std::chrono::milliseconds interval, std::function<void()> work);
    ~ZyHostTimer(); ///< On the same thread; the work may end its own timer.
    ZyHostTimer(const ZyHostTimer&) = delete;
    ZyHostTimer& operator=(const ZyHostTimer&) = delete;

private:
    class Loop;

    const std::unique_ptr<const Loop> m_loop;
    unsigned m_source = 0;
};
