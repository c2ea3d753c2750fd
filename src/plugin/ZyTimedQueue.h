#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <utility>
#include <vector>

/// Keeps MIDI events until the audio has come to them, in the order of their time, however the host brings them. The
/// audio thread's, for which the memory is set aside before.
template <typename Event>
class ZyTimedQueue
{
public:
    struct Entry
    {
        std::int64_t time; ///< In samples.
        Event event;
    };

    explicit ZyTimedQueue(std::size_t capacity = 0) { Reserve(capacity); }
    /// The system gives only the memory that is used, but all of it to hosts that lock theirs. There is a little more,
    /// so that what is over has to be cleared away only now and then.
    void Reserve(std::size_t capacity)
    {
        m_capacity = capacity;
        m_entries.reserve(capacity + capacity / 8);
    }

    std::span<const Entry> GetAll() const { return std::span(m_entries).subspan(static_cast<std::size_t>(m_past)); }
    const Entry* GetFirst() const { return GetAll().empty() ? nullptr : &GetAll().front(); }
    bool IsFull() const { return GetAll().size() == m_capacity; }

    /// Behind those of the same time. It must not be full.
    void Add(std::int64_t time, const Event& event)
    {
        if (m_entries.size() == m_entries.capacity())
            m_entries.erase(m_entries.begin(), m_entries.begin() + std::exchange(m_past, 0));
        const auto isBefore = [](std::int64_t value, const Entry& entry) { return value < entry.time; };
        m_entries.insert(std::upper_bound(m_entries.begin() + m_past, m_entries.end(), time, isBefore), {time, event});
    }

    void DropFirst()
    {
        if (static_cast<std::size_t>(++m_past) == m_entries.size())
            Clear();
    }
    void Clear()
    {
        m_entries.clear();
        m_past = 0;
    }

private:
    std::size_t m_capacity;
    std::vector<Entry> m_entries;
    std::ptrdiff_t m_past = 0; ///< How many at the beginning are over.
};
