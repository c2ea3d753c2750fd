#pragma once

#include "core/text/ZyEnumNames.h"
#include "core/threads/ZyEvent.h"

#include <chrono>
#include <stop_token>

/// Does long work beside the GUI thread. It is asked to stop and waited for, never killed.
///
/// Its body is a function, so that the thread can be its owner's last member: then it has ended before anything that
/// the body uses goes away. Threads that still run when the process ends are stopped and waited for as well.
class ZyThread final : public ZyObject
{
public:
    enum class Priority
    {
        Idle,
        Lowest,
        Low,
        Normal,
        High,
        Highest,
        Critical
    };
    static constexpr auto priorityNames =
        ZyEnumNames::UpTo<Priority::Critical>(u"Idle|Lowest|Low|Normal|High|Highest|Critical");

    /// The body returns soon after IsStopRequested says so. It must not wait for the GUI thread, which may be waiting
    /// for it: it posts its results. What it throws ends it and is reported. The system may refuse a priority above
    /// normal; the thread then runs at the normal one.
    explicit ZyThread(std::function<void(ZyThread&)> body, Priority priority = Priority::Normal);
    ~ZyThread() override;

    /// Does nothing while the thread runs. Throws "Could not create system thread.".
    void Start();

    void RequestStop();

    /// True when the thread has ended or was never started; it can then be started anew.
    bool WaitForEnd(std::chrono::milliseconds atMost);
    void WaitForEnd();

    /// Ends the body's current or next Wait.
    void WakeUp();

    /// For the body. Wait answers whether it was woken, by WakeUp or a request to stop.
    bool IsStopRequested() const;
    bool Wait(std::chrono::milliseconds atMost);
    std::stop_token GetStopToken() const; ///< The same request, for what waits elsewhere.

    /// Posted to the GUI thread when the body has returned; the sender is this thread.
    ZyEvent<ZyEventParams> OnFinished;

    /// For the end of the library: stops and waits for all that run.
    static void StopAll();

    struct State;

private:
    void Run();

    const std::function<void(ZyThread&)> m_body;
    const Priority m_priority;
    const std::shared_ptr<State> m_state;
};
