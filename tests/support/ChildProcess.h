#pragma once

#include <csignal>
#include <sys/prctl.h>
#include <sys/ptrace.h>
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
