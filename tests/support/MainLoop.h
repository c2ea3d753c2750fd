#pragma once

#include <memory>
#include <stdexcept>

#include <dlfcn.h>

/// GLib's main loop, as most hosts have it. It belongs to the thread that makes it. Only what is made later finds it.
class MainLoop
{
public:
    MainLoop()
    {
        if (!m_library || !Find<int(void*)>("g_main_context_acquire")(nullptr))
            throw std::runtime_error("There is no main loop to run.");
    }
    ~MainLoop() { Find<void(void*)>("g_main_context_release")(nullptr); }
    MainLoop(const MainLoop&) = delete;
    MainLoop& operator=(const MainLoop&) = delete;

    /// Does what is due.
    void Run() { Find<int(void*, int)>("g_main_context_iteration")(nullptr, 0); }

private:
    template <typename Function>
    Function* Find(const char* name) const
    {
        return reinterpret_cast<Function*>(dlsym(m_library.get(), name));
    }

    const std::unique_ptr<void, int (*)(void*)> m_library{dlopen("libglib-2.0.so.0", RTLD_NOW), dlclose};
};
