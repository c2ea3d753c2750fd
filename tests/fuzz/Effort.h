#pragma once

#include "Require.h"

#include <sys/resource.h>

/// While it lives, the program may take a few seconds of the processor, and its memory may reach twice what the most
/// demanding input takes that is accepted. Sanitizers, with which a fuzzer is built, also keep what was freed.
class Effort
{
public:
    Effort() = default;
    ~Effort()
    {
        constexpr double mostSeconds = 10;
#if defined(__clang__) || defined(__SANITIZE_THREAD__) || defined(__SANITIZE_ADDRESS__)
        constexpr long mostKilobytes = 1 << 20;
#else
        constexpr long mostKilobytes = 1 << 18;
#endif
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
