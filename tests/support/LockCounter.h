#pragma once

#include <dlfcn.h>
#include <pthread.h>

/// How often the current thread has locked a mutex. Include this in one source file of a program only: it replaces the
/// system's function.
thread_local int lockCount = 0;

extern "C" int pthread_mutex_lock(pthread_mutex_t* mutex)
{
    static const auto lock = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_NEXT, "pthread_mutex_lock"));
    ++lockCount;
    return lock(mutex);
}
