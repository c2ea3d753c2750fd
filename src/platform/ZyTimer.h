#pragma once

#include <chrono>
#include <functional>
#include <memory>

/// Calls a function again and again on the GUI thread, to which it belongs. It ends with its object.
///
/// The function may stop, restart or destroy the timer. A late call is made once, not made up for.
class ZyTimer
{
public:
    explicit ZyTimer(std::function<void()> function);
    ~ZyTimer();
    ZyTimer(const ZyTimer&) = delete;
    ZyTimer& operator=(const ZyTimer&) = delete;

    /// A running timer starts anew.
    void Start(std::chrono::milliseconds interval);
    void Stop();
    bool IsRunning() const;

    struct State;

private:
    std::shared_ptr<State> m_state;
};
