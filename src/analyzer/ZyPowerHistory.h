#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <optional>

/// The last values of an endless series. One thread appends, any number of threads read; nobody waits.
template <typename T, std::size_t capacity>
class ZyPowerHistory
{
public:
    void Append(T value)
    {
        const std::uint64_t index = m_count.load(std::memory_order_relaxed);
        // Who sees this value also sees the count before it, and so that the slot's former value is gone.
        m_values[index % capacity].store(value, std::memory_order_release);
        m_count.store(index + 1, std::memory_order_release);
    }

    /// How many values were ever appended.
    std::uint64_t GetCount() const { return m_count.load(std::memory_order_acquire); }

    /// Nothing when the value is not there yet or no longer there.
    std::optional<T> Get(std::uint64_t index) const
    {
        const T value = m_values[index % capacity].load(std::memory_order_acquire);
        const std::uint64_t count = GetCount();
        if (index >= count || index + capacity <= count)
            return std::nullopt;
        return value;
    }

private:
    static_assert(std::atomic<T>::is_always_lock_free);

    std::array<std::atomic<T>, capacity> m_values{};
    std::atomic<std::uint64_t> m_count = 0;
};
