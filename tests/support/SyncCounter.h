#pragma once

#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>

/// How often the program has waited until a file or folder was on the disk. Include this in one source file of a
/// program only: it replaces the system's functions.
std::atomic<int> syncCount = 0;

extern "C" int fsync(int file)
{
    ++syncCount;
    return static_cast<int>(syscall(SYS_fsync, file));
}
extern "C" int fdatasync(int file)
{
    ++syncCount;
    return static_cast<int>(syscall(SYS_fdatasync, file));
}
