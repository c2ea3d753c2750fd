#pragma once

#include "core/ZyObject.h"
#include "core/ZyString.h"

#include <functional>
#include <mutex>
#include <vector>

/// The library object: what the whole library shares, from its first plug-in instance to its last (see ZyLibrary).
class ZyModule final : public ZyObject
{
public:
    ZyModule();
    ~ZyModule() override;

    /// The library's own file.
    const ZyString& GetPath() const { return m_path; }

    /// Another module asks for a service by its name, in any case. All that this library knows answer 0; -1 for others.
    virtual int Command(const char* name, const void* argument);

    /// Runs the function when the library object goes and the GUI thread has ended, the newest first. For the shared
    /// objects of other rooms, which register on first use. Any thread.
    void AtRelease(std::function<void()> function);

private:
    const ZyString m_path;
    std::mutex m_mutex;
    std::vector<std::function<void()>> m_releases;
};
