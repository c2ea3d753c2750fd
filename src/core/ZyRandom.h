#pragma once

#include <atomic>
#include <cstdint>

/// A linear congruential generator whose numbers any thread may draw.
template <typename State>
class ZyRandomGenerator
{
public:
    constexpr explicit ZyRandomGenerator(State seed) : m_state(seed) {}

    void Seed(State seed) noexcept { m_state = seed; }

    /// Advances the state and returns it. The lower bits repeat soon.
    State Advance() noexcept
    {
        State state = m_state.load(std::memory_order_relaxed);
        while (!m_state.compare_exchange_weak(state, GetNext(state), std::memory_order_relaxed))
            ;
        return GetNext(state);
    }

private:
    static constexpr State GetNext(State state) { return state * 214013 + 2531011; }

    std::atomic<State> m_state;
};

/// The generator of random settings and presets, seeded with the clock when the library is loaded.
class ZyRandomSeed
{
public:
    /// 0 to 65535.
    static std::uint32_t Draw() noexcept { return GetGenerator().Advance() >> 16; }
    /// 0 to 1, both included.
    static double DrawShare() noexcept { return (Draw() & 32767) / 32767.0; }
    /// From -1 to 1.
    static double DrawLevel() noexcept { return (static_cast<int>(Draw() & 32767) - 16383) / 16384.0; }
    static ZyRandomGenerator<std::uint32_t>& GetGenerator() noexcept;
};

/// The generator with the long period, for signals.
class ZyRandomState
{
public:
    static std::uint64_t Draw() noexcept { return GetGenerator().Advance(); }
    static ZyRandomGenerator<std::uint64_t>& GetGenerator() noexcept;
};
