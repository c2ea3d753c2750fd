#pragma once

#include <csignal>
#include <cstddef>
#include <fstream>
#include <sys/prctl.h>
#include <sys/ptrace.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

/// Runs the function in a process of its own, which ends with this thread, and returns how that ended.
template <typename Function>
int Fork(Function function)
{
    const pid_t child = fork();
    if (child == 0)
    {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        function();
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    return status;
}

/// Whether the function returns true in a process of its own that can get only so much memory on top of what it has.
/// Sanitizers need far more, so there it has no limit.
template <typename Function>
bool SucceedsWithin([[maybe_unused]] std::size_t bytes, Function function)
{
    return Fork([&]() noexcept {
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
               std::size_t pages = 0;
               std::ifstream("/proc/self/statm") >> pages;
               const rlim_t all = pages * static_cast<std::size_t>(sysconf(_SC_PAGESIZE)) + bytes;
               const rlimit limit{all, all};
               setrlimit(RLIMIT_AS, &limit);
#endif
               _exit(function() ? 0 : 1);
           }) == 0;
}

/// Runs the function in a process of its own and kills that right before or behind a call of the system: `point`
/// counts both. Returns false when the function ended first.
template <typename Function>
bool KillAtSystemCall(int point, Function function)
{
    const pid_t child = fork();
    if (child == 0)
    {
        if (ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) != 0)
            _exit(1);
        raise(SIGSTOP);
        function();
        _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    for (; WIFSTOPPED(status) && point > 0; --point)
    {
        ptrace(PTRACE_SYSCALL, child, nullptr, nullptr);
        waitpid(child, &status, 0);
    }
    if (!WIFSTOPPED(status))
        return false;
    kill(child, SIGKILL);
    waitpid(child, &status, 0);
    return true;
}
