#include "core/threads/ZyErrand.h"

#include "core/ZyGuardAndReport.h"
#include "core/threads/ZyThread.h"

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <mutex>
#include <thread>
#include <vector>

namespace
{
using Clock = std::chrono::steady_clock;

/// Rings whenever a worker has something to look at. Waking those who wait for a word takes no lock.
class Bell
{
public:
    void Ring() noexcept
    {
        ++m_rings;
        m_rings.notify_all();
    }
    std::uint32_t Count() const { return m_rings; }
    void WaitForMoreThan(std::uint32_t heard) const { m_rings.wait(heard); }

private:
    std::atomic<std::uint32_t> m_rings = 0;
};
constinit Bell bellForAll;
} // namespace

struct ZyErrand::Job
{
    bool IsWaiting() const { return isRequested && !isResting; }

    /// Under the lock.
    void Finish()
    {
        if (isRequested.exchange(false))
            ZyGuardAndReport(name, work);
    }

    const char* const name;
    const std::function<void()> work;
    const Workers workers;
    Bell ownBell{};
    Bell& bell = workers == Workers::OneForAll ? bellForAll : ownBell;
    std::atomic<bool> isRequested = false;
    std::atomic<bool> isResting = false;
    std::atomic<Clock::time_point> due = Clock::time_point();
    std::mutex lock{};
    std::stop_source stop{};
    bool isStarted = false; ///< Under the lock. The worker may come to a job that was stopped meanwhile.
};

class ZyErrand::Worker
{
public:
    explicit Worker(Bell& bell) : m_bell(bell) { m_thread.Start(); }

    /// It lives while somebody holds it.
    static std::shared_ptr<Worker> Find(Job& job)
    {
        if (job.workers == Workers::OneForThis)
            return std::make_shared<Worker>(job.bell);
        const std::lock_guard guard(sharingLock);
        std::shared_ptr<Worker> worker = shared.lock();
        if (!worker)
            shared = worker = std::make_shared<Worker>(job.bell);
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
        const std::stop_callback wakeToStop(stop, [this] { m_bell.Ring(); });
        for (std::uint32_t heard = m_bell.Count(); !stop.stop_requested(); heard = m_bell.Count())
        {
            while (const std::shared_ptr<Job> job = FindDue())
            {
                const std::lock_guard guard(job->lock);
                if (job->isStarted && !job->isResting)
                    job->Finish();
            }
            if (m_isAnyLater)
                std::this_thread::sleep_for(std::chrono::milliseconds(20)); // No bell rings when it is due.
            else
                m_bell.WaitForMoreThan(heard);
        }
    }

    /// Puts it behind all others, so that one that is requested again and again keeps none of them waiting. Where there
    /// is none, the same look tells whether one is due later: what falls due between two looks would be seen by
    /// neither.
    std::shared_ptr<Job> FindDue()
    {
        const std::lock_guard guard(m_lock);
        m_isAnyLater = false;
        for (auto job = m_jobs.begin(); job != m_jobs.end(); ++job)
        {
            if (!(*job)->IsWaiting())
                continue;
            if ((*job)->due.load() <= Clock::now())
            {
                std::rotate(job, job + 1, m_jobs.end());
                return m_jobs.back();
            }
            m_isAnyLater = true;
        }
        return nullptr;
    }

    static inline std::mutex sharingLock;
    static inline std::weak_ptr<Worker> shared;

    Bell& m_bell;
    std::mutex m_lock; ///< Not held while a job is done, which may take long.
    std::vector<std::shared_ptr<Job>> m_jobs;
    bool m_isAnyLater = false; ///< The worker's.
    ZyThread m_thread{[this](ZyThread& thread) { Run(thread.GetStopToken()); }};
};

ZyErrand::ZyErrand(const char* name, std::function<void()> work, Workers workers)
    : m_job(new Job{name, std::move(work), workers})
{}

ZyErrand::~ZyErrand() { Stop(); }

void ZyErrand::Start()
{
    if (m_worker)
        return;
    {
        const std::lock_guard guard(m_job->lock);
        m_job->stop = {};
        m_job->isStarted = true;
    }
    m_worker = Worker::Find(*m_job);
    m_worker->Add(m_job);
    m_job->bell.Ring();
}

void ZyErrand::Stop()
{
    if (!m_worker)
        return;
    m_worker->Remove(m_job);
    m_job->stop.request_stop();
    {
        const std::lock_guard guard(m_job->lock);
        m_job->isStarted = false;
    }
    Worker::LetGo(m_worker);
}

std::stop_token ZyErrand::GetStopToken() const { return m_job->stop.get_token(); }

void ZyErrand::Request() noexcept
{
    if (!m_job->isRequested.exchange(true) && !m_job->isResting)
        m_job->bell.Ring();
}

void ZyErrand::RequestAfter(std::chrono::milliseconds silence) noexcept
{
    m_job->due = Clock::now() + silence;
    Request();
}

void ZyErrand::SetResting(bool isResting) noexcept
{
    if (m_job->isResting.exchange(isResting) && m_job->IsWaiting())
        m_job->bell.Ring();
}

void ZyErrand::Finish()
{
    const std::lock_guard guard(m_job->lock);
    m_job->Finish();
}
