#pragma once

#include <algorithm>
#include <chrono>

/// How long what is held down waits until it acts again: at first longer than a click, then ever less.
class ZyRepeatDelay
{
public:
    std::chrono::milliseconds Begin() { return m_delay = std::chrono::milliseconds(200); }
    std::chrono::milliseconds Shorten() { return m_delay = std::max(m_delay * 9 / 10, std::chrono::milliseconds(40)); }

private:
    std::chrono::milliseconds m_delay{0};
};
