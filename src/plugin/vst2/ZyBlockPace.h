#pragma once

#include <algorithm>
#include <atomic>
#include <chrono>

/// Notices offline rendering by its pace, for hosts that don't speak of it.
///
/// A live host can be early only by what its device buffers. Who has come much further ahead plays nothing of it for
/// as long, so that a block may wait. Before an export, Ardour renders two seconds of silence: enough to notice it.
class ZyBlockPace
{
public:
    using Seconds = std::chrono::duration<double>;
    using Time = std::chrono::steady_clock::time_point;

    /// The audio thread: a block of that length begins.
    void AddBlock(Seconds length, Time now = std::chrono::steady_clock::now())
    {
        const Seconds passed = now - m_previous.exchange(now);
        // Not all of a block counts, so that the lead melts away at the pace of a live host.
        m_lead = std::clamp(m_lead.load() + length * 0.875 - passed, Seconds(0), Seconds(1));
    }
    /// Any thread. Without further blocks, it isn't for long.
    bool IsFarAhead(Time now = std::chrono::steady_clock::now()) const
    {
        return m_lead.load() - (now - m_previous.load()) > farAhead;
    }
    /// Any thread: the host has come to an end, and may play live from now on.
    void Restart() { m_lead = Seconds(0); }

private:
    static constexpr Seconds farAhead{0.25};

    std::atomic<Time> m_previous = Time();
    std::atomic<Seconds> m_lead = Seconds(0);
};
