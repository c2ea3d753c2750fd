#pragma once

#include <functional>
#include <memory>

/// Lets the GUI thread, to which it belongs, wait for something that arrives at a file descriptor.
class ZyEventSource
{
public:
    /// The function handles one event, or answers false at once when there is none. It is asked before each wait even
    /// when the descriptor is silent, because a source may have read ahead. It may destroy the source, and does so
    /// when the other side is gone.
    ZyEventSource(int descriptor, std::function<bool()> handleNext);
    ZyEventSource(const ZyEventSource&) = delete;
    ZyEventSource& operator=(const ZyEventSource&) = delete;

    struct State;

private:
    std::shared_ptr<State> m_state;
};
