#pragma once

#include "core/ZyObject.h"

#include <functional>
#include <mutex>
#include <vector>

/// The library object: what the whole library shares, from its first plug-in instance to its last (see ZyLibrary).
class ZyModule final : public ZyObject
{
public:
    ~ZyModule() override;

    /// Runs the function when the library object goes and the GUI thread has ended, the newest first. For the shared
    /// objects of other rooms, which register on first use. Any thread.
    void AtRelease(std::function<void()> function);

private:
    std::mutex m_mutex;
    std::vector<std::function<void()>> m_releases;
};
