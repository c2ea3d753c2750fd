#include "core/threads/ZyWorker.h"

#include "core/threads/ZyThread.h"

#include <exception>

struct ZyWorker::Job
{
    explicit Job(Work work) : thread([this, body = std::move(work)](ZyThread& own) { Run(body, own.GetStopToken()); })
    {}

    void Run(const Work& work, std::stop_token stop)
    try
    {
        work(std::move(stop));
    }
    catch (const std::exception& error)
    {
        failure = error.what();
    }

    std::optional<ZyString> failure;
    ZyThread thread;
};

ZyWorker::ZyWorker() = default;
ZyWorker::~ZyWorker() = default;

void ZyWorker::Start(Work work, ZyEventTarget& target, Done done)
{
    Cancel();
    auto job = std::make_unique<Job>(std::move(work));
    job->thread.OnFinished.Connect(target, [this, done = std::move(done)] {
        const std::optional<ZyString> failure = m_job->failure;
        m_job = nullptr;
        done(failure);
    });
    job->thread.Start();
    m_job = std::move(job);
}

void ZyWorker::Cancel() { m_job = nullptr; }
