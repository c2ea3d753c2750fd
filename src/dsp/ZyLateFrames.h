#pragma once

#include <algorithm>
#include <cstddef>
#include <span>
#include <utility>
#include <vector>

/// Keeps the last samples of a signal, so that a frame of them can still be read a while after its end.
class ZyLateFrames
{
public:
    /// At most `latest` samples may come between the end of a frame and its reading.
    ZyLateFrames(std::size_t length, std::size_t latest) : m_length(length), m_samples(length + latest) {}

    /// Before samples that don't go on where the last ones ended: no frame holds both.
    void Interrupt() { m_fill = 0; }

    void Append(std::span<const float> samples)
    {
        m_fill += samples.size();
        m_sinceEnd += samples.size();
        while (!samples.empty())
        {
            const std::size_t count = std::min(samples.size(), m_samples.size() - m_next);
            std::copy_n(samples.begin(), count, m_samples.begin() + static_cast<std::ptrdiff_t>(m_next));
            m_next += count;
            if (m_next == m_samples.size())
                m_next = 0;
            samples = samples.subspan(count);
        }
    }

    /// A frame ends here. Returns false, and leaves it out, when there aren't enough samples for one.
    bool EndFrame()
    {
        if (m_fill < m_length)
            return false;
        m_advance = std::exchange(m_sinceEnd, 0);
        return true;
    }
    void Read(std::span<float> frame) const
    {
        const std::size_t size = m_samples.size();
        const std::size_t first = (m_next + 2 * size - m_sinceEnd - m_length) % size;
        const std::size_t beginning = std::min(m_length, size - first);
        // Between pointers, where compilers don't make a slow loop of it.
        std::copy_n(&m_samples[first], beginning, frame.data());
        std::copy_n(m_samples.data(), m_length - beginning, frame.data() + beginning);
    }
    /// How many samples lie between the ends of the last two frames, whether or not it was interrupted since.
    std::size_t GetAdvance() const { return m_advance; }

private:
    std::size_t m_length;
    std::vector<float> m_samples; ///< As a ring.
    std::size_t m_next = 0;       ///< In the ring.
    std::size_t m_fill = 0;       ///< Since the start.
    std::size_t m_sinceEnd = 0;   ///< Of the last frame.
    std::size_t m_advance = 0;
};
