#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <stop_token>

/// Work that an audio thread may ask for: it only leaves a mark, and a worker does it.
class ZyErrand
{
public:
    /// Which errands the worker does. What must be done soon has one of its own: others may take long, such as those
    /// that call the host.
    enum class Workers
    {
        OneForAll,
        OneForThis,
    };

    /// What the work throws is reported.
    ZyErrand(const char* name, std::function<void()> work, Workers workers = Workers::OneForAll);
    ~ZyErrand();
    ZyErrand(const ZyErrand&) = delete;
    ZyErrand& operator=(const ZyErrand&) = delete;

    /// The worker does it only between these two. Stop waits for the end of this errand, whatever others are about.
    void Start();
    void Stop();
    std::stop_token GetStopToken() const; ///< For the work, if it takes long: Stop asks it to end soon.

    // Any thread; they neither wait nor allocate.
    void Request() noexcept; ///< Requests that come before the worker does are one.
    /// The worker waits until this hasn't been called for so long.
    void RequestAfter(std::chrono::milliseconds silence) noexcept;
    /// Meanwhile the worker begins nothing, and leaves all requests to Finish.
    void SetResting(bool isResting) noexcept;

    /// Does it on this thread, if it is requested, and waits for the worker if that has begun.
    void Finish();

private:
    class Worker;
    struct Job;

    const std::shared_ptr<Job> m_job;
    std::shared_ptr<Worker> m_worker;
};
