#pragma once

#include <chrono>
#include <functional>

/// The time of the GUI thread: timers follow it, and so does whatever controls time themselves, such as repeats and
/// animations. It never goes back.
class ZyClock
{
public:
    using Time = std::chrono::steady_clock::time_point;

    /// Belongs to the GUI thread.
    static Time Now();
};

/// While one lives, ZyClock stands still unless it is moved: for tests, which then wait for nothing. Afterwards the
/// clock goes on from where it stood.
///
/// Belongs to the GUI thread.
class ZyStoppedClock
{
public:
    ZyStoppedClock();
    ~ZyStoppedClock();
    ZyStoppedClock(const ZyStoppedClock&) = delete;
    ZyStoppedClock& operator=(const ZyStoppedClock&) = delete;

    /// Lets time pass at once. Each timer is called at its moment, and what it posts runs before the next moment.
    void Advance(std::chrono::milliseconds time) const;

    /// From now on the event loop, a nested one too, calls this where it would wait. So what a test does next depends
    /// on no other thread, and a seed does the same on a busier machine.
    void WhenIdle(std::function<void()> act) const;
};
