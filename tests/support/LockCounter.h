#pragma once

#include <dlfcn.h>
#include <functional>
#include <pthread.h>

/// How often the current thread has locked a mutex. Include this in one source file of a program only: it replaces the
/// system's function.
thread_local int lockCount = 0;
/// Runs before each of those, with its number: for what another thread might do at that moment. A plain pointer, since
/// a thread's end must not lock anything for it.
thread_local const std::function<void(int number)>* beforeLock = nullptr;

extern "C" int pthread_mutex_lock(pthread_mutex_t* mutex)
{
    static const auto lock = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_NEXT, "pthread_mutex_lock"));
    if (const int number = ++lockCount; beforeLock)
        (*beforeLock)(number);
    return lock(mutex);
}
