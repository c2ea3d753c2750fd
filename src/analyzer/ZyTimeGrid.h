#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>

/// Cuts a track's samples into parts, at the same samples as in all other tracks: where the time that they have in
/// common reaches a multiple of the parts' length.
///
/// That time jumps when the song does. The part under way then goes on to the next such moment that makes it long
/// enough, but not beyond twice its length: short loops may have none.
class ZyTimeGrid
{
public:
    /// Some hosts compute the song's position anew for each block, and are wrong by a few samples. Parts may be so much
    /// too short, or whatever corrects the time would make one of them last twice as long.
    static constexpr std::int64_t rounding = 4;

    explicit ZyTimeGrid(std::size_t length) : m_length(static_cast<std::int64_t>(std::max<std::size_t>(length, 1)))
    {
        Restart();
    }

    /// Before each block: when its first sample is. Returns whether time has jumped.
    bool Seek(std::int64_t time)
    {
        if (time == m_time)
            return false;
        m_time = time;
        FindEnd();
        return true;
    }
    /// Begins with an empty part.
    void Restart()
    {
        m_passed = 0;
        FindEnd();
    }

    /// How many samples the part under way still takes: at least one.
    std::size_t GetRest() const { return static_cast<std::size_t>(m_rest); }
    std::size_t GetPassed() const { return static_cast<std::size_t>(m_passed); }
    /// When the next sample is.
    std::int64_t GetTime() const { return m_time; }
    /// In which part of the common time that is.
    std::int64_t GetNumber() const { return (m_time - GetPhase()) / m_length; }

    /// Takes no more samples than the rest. Returns how long the part has become when that completes it, else 0.
    std::size_t Pass(std::size_t count)
    {
        const auto samples = static_cast<std::int64_t>(count);
        m_time += samples;
        m_passed += samples;
        m_rest -= samples;
        if (m_rest > 0)
            return 0;
        const std::size_t length = GetPassed();
        Restart();
        return length;
    }

private:
    /// Counts also from before the song's start.
    std::int64_t GetPhase() const { return (m_time % m_length + m_length) % m_length; }

    void FindEnd()
    {
        m_rest = m_length - GetPhase();
        if (m_passed + m_rest < m_length - rounding)
            m_rest += m_length;
        m_rest = std::min(m_rest, 2 * m_length - m_passed);
    }

    std::int64_t m_length;
    std::int64_t m_time = 0;
    std::int64_t m_passed = 0;
    std::int64_t m_rest = 0;
};
