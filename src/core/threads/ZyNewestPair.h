#pragma once

#include <algorithm>
#include <array>
#include <atomic>
#include <utility>

/// Hands the newest value, and the one before it, from one writing thread to one reading thread. Neither ever waits;
/// older values are skipped.
template <typename T>
class ZyNewestPair
{
public:
    /// Writer: the value to fill before Publish. It holds whatever was there a few values ago.
    T& GetNext() { return m_values[m_written]; }
    void Publish()
    {
        unsigned before = m_shared.load(std::memory_order_relaxed);
        while (!m_shared.compare_exchange_weak(
            before, Pack({m_written, GetPair(before).newest}, std::min(GetNewCount(before) + 1, 2u)),
            std::memory_order_acq_rel, std::memory_order_relaxed))
        {}
        m_written = GetPair(before).previous;
    }
    /// Writer: whether the reader has taken in all that was published.
    bool IsRead() const { return GetNewCount(m_shared.load(std::memory_order_relaxed)) == 0; }

    /// Reader: takes in what was published. Both values stay valid and unchanged until the next call.
    void Update()
    {
        unsigned before = m_shared.load(std::memory_order_relaxed);
        Pair taken, left;
        do
        {
            const Pair shared = GetPair(before);
            if (GetNewCount(before) == 0)
                return;
            const bool isOnlyOneNew = GetNewCount(before) == 1;
            taken = {shared.newest, isOnlyOneNew ? m_read.newest : shared.previous};
            left = {isOnlyOneNew ? shared.previous : m_read.newest, m_read.previous};
        } while (!m_shared.compare_exchange_weak(before, Pack(left, 0), std::memory_order_acq_rel,
                                                 std::memory_order_relaxed));
        m_read = taken;
    }
    const T& GetNewest() const { return m_values[m_read.newest]; }
    const T& GetPrevious() const { return m_values[m_read.previous]; }

private:
    struct Pair
    {
        unsigned newest, previous;
    };

    // What both threads share: two values, and how many of them the reader doesn't know yet.
    static unsigned Pack(const Pair& pair, unsigned newCount)
    {
        return pair.newest | pair.previous << 4 | newCount << 8;
    }
    static Pair GetPair(unsigned shared) { return {shared & 15, shared >> 4 & 15}; }
    static unsigned GetNewCount(unsigned shared) { return shared >> 8; }

    std::array<T, 5> m_values{};
    unsigned m_written = 0;
    std::atomic<unsigned> m_shared = Pack({1, 2}, 0);
    Pair m_read{3, 4};
};
