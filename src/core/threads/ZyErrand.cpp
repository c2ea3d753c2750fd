#include "core/threads/ZyErrand.h"

#include "core/ZyEntryPoint.h"
#include "core/threads/ZyThread.h"

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <mutex>
#include <vector>

/// Changes whenever the worker has something to look at. Waking those who wait for a word takes no lock.
static std::atomic<std::uint32_t> calls{0};

static void WakeWorker() noexcept
{
    calls++;
    calls.notify_all();
}

struct ZyErrand::Job
{
    /// Under the lock.
    void Finish()
    {
        if (isRequested.exchange(false))
            ZyGuard(name, work);
    }

    const char* const name;
    const std::function<void()> work;
    std::atomic<bool> isRequested{false};
    std::mutex lock{};
    bool isStarted = false; ///< Under the lock. The worker may come to a job that was stopped meanwhile.
};

class ZyErrand::Worker
{
public:
    Worker() { m_thread.Start(); }

    /// It lives while somebody holds it.
    static std::shared_ptr<Worker> Share()
    {
        const std::lock_guard guard(sharingLock);
        std::shared_ptr<Worker> worker = shared.lock();
        if (!worker)
            shared = worker = std::make_shared<Worker>();
        return worker;
    }

    /// The last holder waits for the thread's end, and so does whoever wants a new one: there are never two.
    static void LetGo(std::shared_ptr<Worker>& worker)
    {
        const std::lock_guard guard(sharingLock);
        worker.reset();
    }

    void Add(std::shared_ptr<Job> job)
    {
        const std::lock_guard guard(m_lock);
        m_jobs.push_back(std::move(job));
    }

    void Remove(const std::shared_ptr<Job>& job)
    {
        const std::lock_guard guard(m_lock);
        std::erase(m_jobs, job);
    }

private:
    void Run(const std::stop_token& stop)
    {
        const std::stop_callback wakeToStop(stop, WakeWorker);
        for (std::uint32_t seen = calls; !stop.stop_requested(); seen = calls)
        {
            while (const std::shared_ptr<Job> job = FindRequested())
            {
                const std::lock_guard guard(job->lock);
                if (job->isStarted)
                    job->Finish();
            }
            calls.wait(seen);
        }
    }

    std::shared_ptr<Job> FindRequested()
    {
        const std::lock_guard guard(m_lock);
        const auto found = std::ranges::find_if(m_jobs, [](const auto& job) { return job->isRequested.load(); });
        return found == m_jobs.end() ? nullptr : *found;
    }

    static inline std::mutex sharingLock;
    static inline std::weak_ptr<Worker> shared;

    std::mutex m_lock; ///< Not held while a job is done, which may take long.
    std::vector<std::shared_ptr<Job>> m_jobs;
    ZyThread m_thread{[this](ZyThread& thread) { Run(thread.GetStopToken()); }};
};

ZyErrand::ZyErrand(const char* name, std::function<void()> work) : m_job(new Job{name, std::move(work)}) {}

ZyErrand::~ZyErrand() { Stop(); }

void ZyErrand::Start()
{
    if (m_worker)
        return;
    {
        const std::lock_guard guard(m_job->lock);
        m_job->isStarted = true;
    }
    m_worker = Worker::Share();
    m_worker->Add(m_job);
    WakeWorker();
}

void ZyErrand::Stop()
{
    if (!m_worker)
        return;
    m_worker->Remove(m_job);
    {
        const std::lock_guard guard(m_job->lock);
        m_job->isStarted = false;
    }
    Worker::LetGo(m_worker);
}

void ZyErrand::Request() noexcept
{
    m_job->isRequested = true;
    WakeWorker();
}

void ZyErrand::Finish()
{
    const std::lock_guard guard(m_job->lock);
    m_job->Finish();
}
