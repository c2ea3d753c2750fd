#pragma once

#include <chrono>
#include <thread>

/// For what other threads do: whether it is so within half a minute. A test that waits without end can't fail.
template <typename Condition>
[[nodiscard]] bool ComesTrue(Condition&& condition)
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    for (; !condition(); std::this_thread::yield())
        if (std::chrono::steady_clock::now() > end)
            return false;
    return true;
}
