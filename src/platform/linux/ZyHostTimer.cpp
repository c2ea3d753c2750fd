#include "platform/ZyHostTimer.h"

#include <thread>
#include <utility>

#include <dlfcn.h>

namespace
{
struct Work
{
    std::thread::id thread;
    std::function<void()> run;
};

/// Another thread may have taken the loop over.
int RunWork(void* data)
{
    const auto& work = *static_cast<const Work*>(data);
    if (work.thread == std::this_thread::get_id())
        work.run();
    return 1; // Comes again.
}

void EndWork(void* data) { delete static_cast<Work*>(data); }
} // namespace

/// GLib's functions, when the host has loaded it.
class ZyHostTimer::Loop
{
public:
    Loop() : m_library(dlopen("libglib-2.0.so.0", RTLD_LAZY | RTLD_NOLOAD), dlclose) {}

    /// Whether the calling thread runs the main loop, or nobody does yet.
    bool IsOurs() const
    {
        if (!m_library || !Find<int(void*)>("g_main_context_acquire")(nullptr))
            return false;
        Find<void(void*)>("g_main_context_release")(nullptr);
        return true;
    }
    unsigned Add(std::chrono::milliseconds interval, std::unique_ptr<Work> work) const
    {
        constexpr int usualPriority = 0;
        const auto add = Find<unsigned(int, unsigned, int (*)(void*), void*, void (*)(void*))>("g_timeout_add_full");
        return add(usualPriority, static_cast<unsigned>(interval.count()), RunWork, work.release(), EndWork);
    }
    void Remove(unsigned source) const { Find<int(unsigned)>("g_source_remove")(source); }

private:
    template <typename Function>
    Function* Find(const char* name) const
    {
        return reinterpret_cast<Function*>(dlsym(m_library.get(), name));
    }

    std::unique_ptr<void, int (*)(void*)> m_library;
};

ZyHostTimer::ZyHostTimer(std::chrono::milliseconds interval, std::function<void()> work)
    : m_loop(std::make_unique<const Loop>())
{
    if (m_loop->IsOurs())
        m_source = m_loop->Add(interval, std::make_unique<Work>(std::this_thread::get_id(), std::move(work)));
}

ZyHostTimer::~ZyHostTimer()
{
    if (m_source != 0)
        m_loop->Remove(m_source);
}
