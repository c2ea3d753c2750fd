#include "core/ZyThread.h"

#include "core/ZyEntryPoint.h"
#include "core/ZyTranslate.h"
#include "platform/ZyStartThread.h"

#include <array>
#include <system_error>

// Threads from their first start to their destruction.
static std::mutex registryMutex;
static std::vector<ZyThread*> registry;

static void SetOwnPriority(ZyThread::Priority priority)
{
    static constexpr std::array niceness{19, 10, 5, 0, -5, -10, -20};
    ZySetOwnNiceness(niceness[static_cast<std::size_t>(priority)]);
}

ZyThread::ZyThread(std::function<void(ZyThread&)> body, Priority priority)
    : m_body(std::move(body)), m_priority(priority)
{}

ZyThread::~ZyThread()
{
    RequestStop();
    WaitForEnd();
    std::lock_guard lock(registryMutex);
    std::erase(registry, this);
}

void ZyThread::Start()
{
    std::scoped_lock lock(registryMutex, m_mutex);
    if (m_isRunning)
        return;
    if (m_thread.joinable())
        m_thread.join();
    m_isStopRequested = m_isWoken = false;
    try
    {
        m_thread = ZyStartThread("ZyQuorlith work", [this] { Run(); });
    }
    catch (const std::system_error&)
    {
        throw ZyException(ZyTranslate("Could not create system thread."));
    }
    m_isRunning = true;
    std::erase(registry, this);
    registry.push_back(this);
}

void ZyThread::Run()
{
    if (m_priority != Priority::Normal)
        SetOwnPriority(m_priority);
    ZyGuard("ZyThread::Run", [this] { m_body(*this); });
    OnFinished.Post({.sender = this});
    std::lock_guard lock(m_mutex);
    m_isRunning = false;
    m_changed.notify_all();
}

void ZyThread::RequestStop()
{
    std::lock_guard lock(m_mutex);
    m_isStopRequested = true;
    m_changed.notify_all();
}

bool ZyThread::WaitForEnd(std::chrono::milliseconds atMost)
{
    std::unique_lock lock(m_mutex);
    return m_changed.wait_for(lock, atMost, [this] { return !m_isRunning; });
}

void ZyThread::WaitForEnd()
{
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [this] { return !m_isRunning; });
    if (m_thread.joinable())
        m_thread.join();
}

void ZyThread::WakeUp()
{
    std::lock_guard lock(m_mutex);
    m_isWoken = true;
    m_changed.notify_all();
}

bool ZyThread::IsStopRequested() const
{
    std::lock_guard lock(m_mutex);
    return m_isStopRequested;
}

bool ZyThread::Wait(std::chrono::milliseconds atMost)
{
    std::unique_lock lock(m_mutex);
    const bool isWoken = m_changed.wait_for(lock, atMost, [this] { return m_isWoken || m_isStopRequested; });
    m_isWoken = false;
    return isWoken;
}

void ZyThread::StopAll()
{
    std::lock_guard lock(registryMutex);
    for (ZyThread* thread : registry)
        thread->RequestStop();
    for (ZyThread* thread : registry)
        thread->WaitForEnd();
}
