#pragma once

#include <array>
#include <atomic>

/// Hands the newest value from one writing thread to one reading thread. Neither ever waits; older values are skipped.
template <typename T>
class ZyTripleBuffer
{
public:
    /// Writer: the value to fill before Publish. It holds whatever was there two or three values ago.
    T& GetNext() { return m_values[m_written]; }
    void Publish() { m_written = m_shared.exchange(m_written | isNew, std::memory_order_acq_rel) & indexBits; }

    /// Reader: the newest value. The reference stays valid and unchanged until the next call.
    const T& Read()
    {
        if (m_shared.load(std::memory_order_relaxed) & isNew)
            m_read = m_shared.exchange(m_read, std::memory_order_acq_rel) & indexBits;
        return m_values[m_read];
    }

private:
    static constexpr unsigned indexBits = 3;
    static constexpr unsigned isNew = 4;

    std::array<T, 3> m_values{};
    unsigned m_written = 0;
    std::atomic<unsigned> m_shared{1};
    unsigned m_read = 2;
};
