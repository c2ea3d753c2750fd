#pragma once

#include <optional>

/// The event loop once more, inside one of its own tasks: for a window whose call returns the user's answer.
///
/// Posted tasks, timers and sources go on meanwhile. Belongs to the GUI thread.
class ZyNestedLoop
{
public:
    ZyNestedLoop() = default;
    ZyNestedLoop(const ZyNestedLoop&) = delete;
    ZyNestedLoop& operator=(const ZyNestedLoop&) = delete;

    /// Returns the result once the loop has ended; 0 when the GUI thread is ending.
    int Run();

    /// The first result stays. A loop returns only after all that were started later.
    void End(int result);
    bool HasEnded() const { return m_result.has_value(); }

private:
    std::optional<int> m_result;
};
