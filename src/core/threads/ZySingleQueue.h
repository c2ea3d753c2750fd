#pragma once

#include <atomic>
#include <cstddef>
#include <vector>

/// A queue of fixed size from one writing thread to one reading thread. Neither ever waits or allocates.
template <typename T>
class ZySingleQueue
{
public:
    explicit ZySingleQueue(std::size_t capacity) : m_slots(capacity + 1) {}

    /// Writer: the slot to fill before Push; null when the queue is full.
    T* GetFree()
    {
        const std::size_t end = m_end.load(std::memory_order_relaxed);
        return Next(end) == m_begin.load(std::memory_order_acquire) ? nullptr : &m_slots[end];
    }
    void Push() { m_end.store(Next(m_end.load(std::memory_order_relaxed)), std::memory_order_release); }
    bool Push(const T& value)
    {
        T* slot = GetFree();
        if (!slot)
            return false;
        *slot = value;
        Push();
        return true;
    }

    /// Reader: the oldest value, valid until Pop; null when the queue is empty.
    const T* GetFirst() const
    {
        const std::size_t begin = m_begin.load(std::memory_order_relaxed);
        return begin == m_end.load(std::memory_order_acquire) ? nullptr : &m_slots[begin];
    }
    void Pop() { m_begin.store(Next(m_begin.load(std::memory_order_relaxed)), std::memory_order_release); }

private:
    std::size_t Next(std::size_t position) const { return position + 1 == m_slots.size() ? 0 : position + 1; }

    std::vector<T> m_slots;
    std::atomic<std::size_t> m_begin = 0;
    std::atomic<std::size_t> m_end = 0;
};
