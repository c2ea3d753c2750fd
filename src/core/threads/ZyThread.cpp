#include "core/threads/ZyThread.h"

#include "core/ZyGuard.h"
#include "core/text/ZyTranslate.h"
#include "platform/ZyStartThread.h"
#include "platform/ZySystem.h"

#include <algorithm>
#include <array>
#include <condition_variable>
#include <mutex>
#include <system_error>
#include <thread>
#include <vector>

/// What a thread shares with those who wait for it. It outlives its ZyThread while StopAll still waits.
struct ZyThread::State
{
    /// A forked child has no copy of the thread to wait for, and what lay on its stack may be gone.
    bool IsOfAnotherProcess() const { return process != ZyGetProcessId(); }

    void RequestStop()
    {
        std::unique_lock lock(mutex);
        isStopRequested = true;
        changed.notify_all();
        std::stop_source source = stop;
        lock.unlock();
        source.request_stop(); // It calls those who wait for it.
    }

    void WaitForEnd()
    {
        std::unique_lock lock(mutex);
        changed.wait(lock, [this] { return !isRunning; });
        if (thread.joinable())
            thread.join();
    }

    std::mutex mutex; ///< Guards the rest.
    std::condition_variable changed;
    bool isRunning = false;
    bool isStopRequested = false;
    bool isWoken = false;
    std::stop_source stop;
    std::thread thread;
    const int process = ZyGetProcessId();
};

namespace
{
std::mutex registryMutex;
std::vector<std::weak_ptr<ZyThread::State>> registry;

void SetOwnPriority(ZyThread::Priority priority)
{
    static constexpr std::array niceness{19, 10, 5, 0, -5, -10, -20};
    ZySetOwnNiceness(niceness[static_cast<std::size_t>(priority)]);
}
} // namespace

ZyThread::ZyThread(std::function<void(ZyThread&)> body, Priority priority)
    : m_body(std::move(body)), m_priority(priority), m_state(std::make_shared<State>())
{
    const std::lock_guard guard(registryMutex);
    std::erase_if(registry, [](const auto& state) { return state.expired(); });
    registry.push_back(m_state);
}

ZyThread::~ZyThread()
{
    if (m_state->IsOfAnotherProcess())
    {
        static_cast<void>(new std::shared_ptr(m_state)); // Its destructors would wait as well.
        return;
    }
    m_state->RequestStop();
    m_state->WaitForEnd();
}

void ZyThread::Start()
{
    const std::lock_guard guard(m_state->mutex);
    if (m_state->isRunning)
        return;
    if (m_state->thread.joinable())
        m_state->thread.join();
    m_state->isStopRequested = m_state->isWoken = false;
    m_state->stop = {};
    try
    {
        m_state->thread = ZyStartThread("work", [this] { Run(); });
    }
    catch (const std::system_error&)
    {
        throw ZyException(ZyTranslate("Could not create system thread."));
    }
    m_state->isRunning = true;
}

void ZyThread::Run()
{
    if (m_priority != Priority::Normal)
        SetOwnPriority(m_priority);
    ZyGuard("ZyThread::Run", [this] { m_body(*this); });
    {
        const std::lock_guard guard(m_state->mutex);
        m_state->isRunning = false;
        m_state->changed.notify_all();
    }
    // Who hears of it may start the thread again.
    ZyGuard("ZyThread::Run", [this] { OnFinished.Post({.sender = this}); });
}

void ZyThread::RequestStop() { m_state->RequestStop(); }

bool ZyThread::WaitForEnd(std::chrono::milliseconds atMost)
{
    std::unique_lock lock(m_state->mutex);
    return m_state->changed.wait_for(lock, atMost, [this] { return !m_state->isRunning; });
}

void ZyThread::WaitForEnd() { m_state->WaitForEnd(); }

void ZyThread::WakeUp()
{
    const std::lock_guard guard(m_state->mutex);
    m_state->isWoken = true;
    m_state->changed.notify_all();
}

bool ZyThread::IsStopRequested() const
{
    const std::lock_guard guard(m_state->mutex);
    return m_state->isStopRequested;
}

std::stop_token ZyThread::GetStopToken() const
{
    const std::lock_guard guard(m_state->mutex);
    return m_state->stop.get_token();
}

bool ZyThread::Wait(std::chrono::milliseconds atMost)
{
    // The clock would overflow with the longest times, and end the waiting at once.
    atMost = std::min<std::chrono::milliseconds>(atMost, std::chrono::years(1));
    std::unique_lock lock(m_state->mutex);
    const bool isWoken =
        m_state->changed.wait_for(lock, atMost, [this] { return m_state->isWoken || m_state->isStopRequested; });
    m_state->isWoken = false;
    return isWoken;
}

// Threads come and go meanwhile, also because a body ends those that it started itself.
void ZyThread::StopAll()
{
    std::vector<std::shared_ptr<State>> states;
    {
        const std::lock_guard guard(registryMutex);
        for (const auto& state : registry)
            if (auto existing = state.lock(); existing && !existing->IsOfAnotherProcess())
                states.push_back(std::move(existing));
    }
    for (const auto& state : states)
        state->RequestStop();
    for (const auto& state : states)
        state->WaitForEnd();
}
