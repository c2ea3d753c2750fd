#pragma once

#include "core/threads/ZyEvent.h"

#include <utility>

/// Counts how often an event is fired.
struct Counter : ZyEventTarget
{
    template <typename Params>
    explicit Counter(ZyEvent<Params>& event)
    {
        event.Connect(*this, [this] { ++count; });
    }

    int Take() { return std::exchange(count, 0); }

    int count = 0;
};
