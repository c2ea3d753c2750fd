#pragma once

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"

#include <algorithm>
#include <span>
#include <vector>

/// Values that leave in the order in which they came, in runs of any length. For one thread at a time.
///
/// Its storage only grows: while no more is queued than once before, nothing is allocated.
template <typename T>
class ZyArrayQueue
{
public:
    std::size_t GetCount() const { return m_values.size() - m_start; }

    /// The values must not be the queue's own.
    void Push(std::span<const T> values)
    {
        Linearize();
        // GCC 12 sees an overflow in `insert` where there is none, and would refuse every ZyWorkBuffer.
        const std::size_t count = m_values.size();
        m_values.resize(count + values.size());
        std::ranges::copy(values, m_values.begin() + static_cast<std::ptrdiff_t>(count));
    }

    // Both throw, and change nothing, when fewer values are queued.

    void Read(std::span<T> destination)
    {
        const auto oldest = m_values.begin() + static_cast<std::ptrdiff_t>(m_start);
        Drop(destination.size());
        std::copy_n(oldest, destination.size(), destination.begin());
    }

    void Drop(std::size_t count)
    {
        if (count > GetCount())
            throw ZyException(ZyTranslate("Not enough data in the queue."));
        m_start += count;
    }

    void Clear() { Drop(GetCount()); }

private:
    /// Gives up the room of the values that have left.
    void Linearize()
    {
        m_values.erase(m_values.begin(), m_values.begin() + static_cast<std::ptrdiff_t>(m_start));
        m_start = 0;
    }

    std::vector<T> m_values;
    std::size_t m_start = 0; ///< The index of the oldest one.
};
