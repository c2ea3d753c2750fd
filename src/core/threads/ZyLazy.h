#pragma once

#include <mutex>
#include <optional>

/// An object that all threads share, made on first use.
///
/// Define it outside functions: unlike a static object inside one, it then outlives the library's own threads when a
/// host ends with everything open.
template <typename T>
class ZyLazy
{
public:
    /// Any thread. What `make` throws is thrown here, and the next call tries again.
    template <typename Make>
    T& Get(const Make& make)
    {
        std::call_once(m_isMade, [&] { m_object.emplace(make()); });
        return *m_object;
    }

private:
    std::once_flag m_isMade;
    std::optional<T> m_object;
};
