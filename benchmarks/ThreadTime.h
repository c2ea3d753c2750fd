#pragma once

#include <ctime>

/// The calling thread's processor time, which doesn't run while other programs do.
inline double GetThreadSeconds()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}
