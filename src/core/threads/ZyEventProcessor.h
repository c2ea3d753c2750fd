#pragma once

#include "core/ZyObject.h"

#include <deque>
#include <functional>

/// The queue of posted events. The GUI thread fires them one by one, whether or not a window is open.
class ZyEventProcessor final : public ZyObject
{
public:
    /// The only one, which every event uses.
    static ZyEventProcessor& Get() noexcept;

    /// False, and nothing happens, when the GUI thread is ending. Any thread.
    bool Enqueue(std::function<void()> firing);

    /// Fires what waits, and what is posted meanwhile, before it returns. GUI thread only.
    void ProcessEvents();

private:
    bool ProcessNextEvent();

    std::deque<std::function<void()>> m_firings; ///< Guarded by the global lock.
};
