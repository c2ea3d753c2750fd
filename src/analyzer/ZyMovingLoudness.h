#pragma once

#include <algorithm>
#include <atomic>
#include <cstdint>

/// The power of the last 0.4 s and of the last 3 s.
struct ZyMovingPower
{
    float momentary = 0;
    float shortTerm = 0;
};

/// A track's moving loudness, and the highest since the last reset. The audio thread publishes it, also while nobody
/// looks; any thread may read and reset it.
class ZyMovingLoudness
{
public:
    /// The windows that end with a further step.
    void Publish(ZyMovingPower power)
    {
        m_power = power;
        ZyMovingPower highest = m_highest;
        // Fails when a reset came in between, which then counts.
        while (!m_highest.compare_exchange_weak(
            highest, {std::max(highest.momentary, power.momentary), std::max(highest.shortTerm, power.shortTerm)}))
        {}
        m_stepCount.fetch_add(1);
    }

    ZyMovingPower GetPower() const { return m_power; }
    ZyMovingPower GetHighest() const { return m_highest; }
    void ResetHighest() { m_highest = ZyMovingPower(); }
    /// How many steps there ever were.
    std::uint64_t GetStepCount() const { return m_stepCount; }

private:
    static_assert(std::atomic<ZyMovingPower>::is_always_lock_free);

    std::atomic<ZyMovingPower> m_power{};
    std::atomic<ZyMovingPower> m_highest{};
    std::atomic<std::uint64_t> m_stepCount = 0;
};
