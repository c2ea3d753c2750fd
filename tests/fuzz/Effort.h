#pragma once

#include "Require.h"

#include <sys/resource.h>

/// While it lives, the program may take a few seconds of the processor, and never more than a gigabyte of memory:
/// enough for any honest input, also where a sanitizer slows it down.
class Effort
{
public:
    Effort() = default;
    ~Effort()
    {
        constexpr double mostSeconds = 10;
        constexpr long mostKilobytes = 1 << 20;
        Require(GetSeconds() - m_start < mostSeconds);
        Require(GetUsage().ru_maxrss < mostKilobytes);
    }
    Effort(const Effort&) = delete;
    Effort& operator=(const Effort&) = delete;

private:
    static rusage GetUsage()
    {
        rusage usage{};
        getrusage(RUSAGE_SELF, &usage);
        return usage;
    }
    static double GetSeconds()
    {
        const timeval time = GetUsage().ru_utime;
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) / 1e6;
    }

    const double m_start = GetSeconds();
};
