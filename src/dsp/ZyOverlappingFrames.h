#pragma once

#include <algorithm>
#include <cstddef>
#include <span>
#include <vector>

/// Cuts a stream of samples into frames of one length, each of which begins with the end of the one before.
class ZyOverlappingFrames
{
public:
    /// The overlap must be shorter than the frames.
    ZyOverlappingFrames(std::size_t length, std::size_t overlap) : m_samples(length), m_overlap(overlap) {}

    /// Calls `onFrame(std::span<const float>)` for every frame that the samples complete.
    template <typename OnFrame>
    void Feed(std::span<const float> samples, OnFrame&& onFrame)
    {
        while (!samples.empty())
        {
            const std::size_t count = std::min(samples.size(), m_samples.size() - m_fill);
            std::copy_n(samples.begin(), count, m_samples.begin() + static_cast<std::ptrdiff_t>(m_fill));
            m_fill += count;
            samples = samples.subspan(count);
            if (m_fill < m_samples.size())
                continue;
            onFrame(std::span<const float>(m_samples));
            std::copy(m_samples.end() - static_cast<std::ptrdiff_t>(m_overlap), m_samples.end(), m_samples.begin());
            m_fill = m_overlap;
        }
    }

private:
    std::vector<float> m_samples;
    std::size_t m_overlap;
    std::size_t m_fill = 0;
};
