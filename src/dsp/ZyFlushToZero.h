#pragma once

#include <xmmintrin.h>

/// While it lives, this thread's numbers too small for normal precision count as zero: decaying filters stay fast.
/// The thread's former mode comes back at the end.
class ZyFlushToZero
{
public:
    ZyFlushToZero() : m_before(_mm_getcsr()) { _mm_setcsr(m_before | flushToZero | denormalsAreZero); }
    ~ZyFlushToZero() { _mm_setcsr(m_before); }
    ZyFlushToZero(const ZyFlushToZero&) = delete;
    ZyFlushToZero& operator=(const ZyFlushToZero&) = delete;

private:
    static constexpr unsigned flushToZero = 0x8000;
    static constexpr unsigned denormalsAreZero = 0x0040;

    unsigned m_before;
};
