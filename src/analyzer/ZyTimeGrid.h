#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <utility>

/// Cuts a track's samples into parts of one length, each of which begins where the track's clock shows a multiple of
/// it.
class ZyTimeGrid
{
public:
    /// A host may compute the song's position anew for each block, and be wrong by a few samples. What corrects the
    /// clock by as many takes no part.
    static constexpr std::int64_t rounding = 4;

    explicit ZyTimeGrid(std::size_t length)
        : m_length(static_cast<std::int64_t>(std::max<std::size_t>(length, 1))), m_rest(m_length)
    {}

    /// Before each block: what the clock shows. Returns whether that is another time than after the last sample. A part
    /// that is entered between its ends doesn't count.
    bool Follow(std::int64_t time)
    {
        const std::int64_t leap = time - GetTime();
        const bool isCorrection = std::abs(leap) <= 2 * rounding;
        if (leap == 0 || (isCorrection && leap >= m_rest)) // That waits for the next part.
            return false;
        if (isCorrection)
        {
            m_rest -= leap;
            return true;
        }
        const std::int64_t phase = (time % m_length + m_length) % m_length; // Counts also from before the song's start.
        m_number = (time - phase) / m_length;
        m_rest = m_length - phase;
        m_isEmpty = true;
        m_isWhole = phase == 0;
        return true;
    }
    /// The part under way doesn't count, unless it has yet to begin.
    void DropPart() { m_isWhole = m_isWhole && m_isEmpty; }

    std::size_t GetLength() const { return static_cast<std::size_t>(m_length); }
    /// How many samples the part under way still takes: at least one.
    std::size_t GetRest() const { return static_cast<std::size_t>(m_rest); }
    /// Whether it has none yet.
    bool IsEmpty() const { return m_isEmpty; }
    std::int64_t GetNumber() const { return m_number; }
    /// What the clock shows at the next sample.
    std::int64_t GetTime() const { return (m_number + 1) * m_length - m_rest; }

    /// Takes no more samples than the rest. Returns whether they complete a part that counts.
    bool Pass(std::size_t count)
    {
        m_rest -= static_cast<std::int64_t>(count);
        m_isEmpty = m_rest == 0;
        if (!m_isEmpty)
            return false;
        m_rest = m_length;
        ++m_number;
        return std::exchange(m_isWhole, true);
    }

private:
    std::int64_t m_length;
    std::int64_t m_number = 0;
    std::int64_t m_rest;
    bool m_isEmpty = true;
    bool m_isWhole = true;
};
