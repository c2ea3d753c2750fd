#pragma once

#include <functional>
#include <memory>

/// Work that an audio thread may ask for: it only leaves a mark, and a worker that all errands share does it.
class ZyErrand
{
public:
    /// What the work throws is reported.
    ZyErrand(const char* name, std::function<void()> work);
    ~ZyErrand();
    ZyErrand(const ZyErrand&) = delete;
    ZyErrand& operator=(const ZyErrand&) = delete;

    /// The worker does it only between these two. Stop waits for the end of this errand, whatever others are about.
    void Start();
    void Stop();

    /// Any thread; it neither waits nor allocates. Requests that come before the worker does are one.
    void Request() noexcept;
    /// Does it on this thread, if it is requested, and waits for the worker if that has begun.
    void Finish();

private:
    class Worker;
    struct Job;

    const std::shared_ptr<Job> m_job;
    std::shared_ptr<Worker> m_worker;
};
