#pragma once

#include <chrono>
#include <functional>
#include <memory>

/// Work for the host's main loop: Ardour can be told of a VST 2's edits only there, and a host may not call by itself.
///
/// It needs GLib's loop in the program's first thread, which most programs with Qt or GTK run. Elsewhere it is never
/// done.
class ZyHostTimer
{
public:
    /// What the work throws is the caller's to catch: nothing may get into the host's loop.
    ZyHostTimer(std::chrono::milliseconds delay, std::function<void()> work);
    ~ZyHostTimer(); ///< Waits for the work if another thread is about it.
    ZyHostTimer(const ZyHostTimer&) = delete;
    ZyHostTimer& operator=(const ZyHostTimer&) = delete;

    /// Has the work done once, after the delay. Any thread, and the work itself.
    void Start();
    /// Whether the loop runs in another thread than this one.
    bool IsElsewhere() const;

private:
    struct Loop;
    struct State;

    const std::chrono::milliseconds m_delay;
    const std::shared_ptr<State> m_state;
};
