#pragma once

#include "core/ZyException.h"

#include <memory>
#include <ranges>
#include <vector>

/// Owns objects in order; each keeps its address until it is removed. Values belong in a std::vector.
template <typename T>
class ZyList
{
public:
    std::size_t GetCount() const { return m_items.size(); }
    /// A bad index throws "Index out of range.".
    T& operator[](std::size_t index) const { return *m_items[CheckIndex(index)]; }
    /// for (T& item : list.GetItems()) ...
    auto GetItems() const
    {
        return std::views::transform(m_items, [](const auto& item) -> T& { return *item; });
    }

    T& Append(std::unique_ptr<T> item) { return *m_items.emplace_back(std::move(item)); }
    /// Hands the object over; it is deleted when the result is not kept. A bad index throws "Index out of range.".
    std::unique_ptr<T> RemoveAt(std::size_t index)
    {
        std::unique_ptr<T> item = std::move(m_items[CheckIndex(index)]);
        m_items.erase(m_items.begin() + static_cast<std::ptrdiff_t>(index));
        return item;
    }
    void Clear() { m_items.clear(); }

private:
    std::size_t CheckIndex(std::size_t index) const
    {
        if (index >= m_items.size())
            throw ZyException("Index out of range.");
        return index;
    }

    std::vector<std::unique_ptr<T>> m_items;
};
