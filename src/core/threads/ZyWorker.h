#pragma once

#include "core/text/ZyString.h"
#include "core/threads/ZyEventTarget.h"

#include <functional>
#include <memory>
#include <optional>
#include <stop_token>

/// Does one piece of work at a time beside the GUI thread, to which it belongs, and tells there how it ended.
///
/// Its end cancels the work, so make it its owner's last member.
class ZyWorker
{
public:
    /// Returns or throws soon after the token asks for it, and touches no control.
    using Work = std::function<void(std::stop_token stop)>;
    /// Gets the message of what the work threw, or nothing. It may start new work, or destroy the worker.
    using Done = std::function<void(const std::optional<ZyString>& failure)>;

    ZyWorker();
    ~ZyWorker();

    /// Cancels the work before. `done` is called like a handler that is connected with the target.
    void Start(Work work, ZyEventTarget& target, Done done);
    /// Asks the work to stop and waits for that. Nobody hears of its end.
    void Cancel();

private:
    struct Job;
    std::unique_ptr<Job> m_job;
};
