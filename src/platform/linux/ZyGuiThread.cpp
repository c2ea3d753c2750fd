#include "platform/ZyGuiThread.h"

#include "platform/ZyStartThread.h"
#include "platform/linux/ZyEventLoop.h"

#include <unistd.h>

#include <condition_variable>
#include <exception>
#include <utility>

namespace
{

struct Running
{
    ZyEventLoop loop;
    std::thread thread;
    pid_t process = getpid();
};

// Static objects of other files may still post while the process ends, so nothing here has a destructor.
std::mutex startMutex;
std::mutex joinMutex;
Running* running = nullptr;
bool isUnloading = false;

/// For hosts that end with instances open.
struct JoinAtExit
{
    ~JoinAtExit()
    {
        {
            const std::lock_guard guard(startMutex);
            isUnloading = true;
        }
        ZyGuiThread::Join();
    }
};

/// How a task ended that another thread waits for: with an exception or with none.
class Answer
{
public:
    void Give(std::exception_ptr failure)
    {
        const std::lock_guard guard(m_mutex);
        m_failure = std::move(failure);
        m_isThere = true;
        m_arrived.notify_one();
    }

    std::exception_ptr Wait()
    {
        std::unique_lock lock(m_mutex);
        m_arrived.wait(lock, [this] { return m_isThere; });
        return std::move(m_failure);
    }

private:
    std::mutex m_mutex;
    std::condition_variable m_arrived;
    std::exception_ptr m_failure;
    bool m_isThere = false;
};

std::exception_ptr RunAndCatch(const ZyGuiThread::Task& task)
{
    try
    {
        task();
        return nullptr;
    }
    catch (...)
    {
        return std::current_exception();
    }
}

void Start()
{
    static JoinAtExit joinAtExit;
    auto started = std::make_unique<Running>();
    started->thread = ZyStartThread("GUI", [&loop = started->loop] { loop.Run(); });
    running = started.release();
}

} // namespace

bool ZyGuiThread::Post(Task task)
{
    const std::lock_guard guard(startMutex);
    if (isUnloading)
        return false;
    if (!running)
        Start();
    return running->loop.Post(std::move(task));
}

bool ZyGuiThread::Call(const Task& task)
{
    if (IsCurrent())
    {
        task();
        return true;
    }

    Answer answer;
    if (!Post([&] { answer.Give(RunAndCatch(task)); }))
        return false;
    if (const auto failure = answer.Wait())
        std::rethrow_exception(failure);
    return true;
}

bool ZyGuiThread::IsCurrent() noexcept { return ZyEventLoop::IsCurrent(); }

bool ZyGuiThread::ProcessPendingMessages() { return ZyEventLoop::GetCurrent().RunPending(); }

void ZyGuiThread::AtEnd(Task task) { ZyEventLoop::GetCurrent().AddEndTask(std::move(task)); }

void ZyGuiThread::Join()
{
    if (IsCurrent())
        return;
    const std::lock_guard joining(joinMutex);
    {
        const std::lock_guard guard(startMutex);
        // A forked child has no copy of the thread to wait for.
        if (!running || running->process != getpid())
            return;
        running->loop.RequestEnd();
    }
    running->thread.join();
    const std::lock_guard guard(startMutex);
    delete running;
    running = nullptr;
}
