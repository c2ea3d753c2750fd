#pragma once

#include <mutex>

/// A mutex that a thread cannot take again and again while another one waits. With a plain one, a busy worker that
/// unlocks and locks at once is back before the waiting thread has woken up.
class ZyFairMutex
{
public:
    void lock()
    {
        const std::lock_guard nextInLine(m_entrance);
        m_inside.lock();
    }
    void unlock() { m_inside.unlock(); }

private:
    std::mutex m_entrance, m_inside;
};
