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

    /// Starts with an empty frame. Leaves out that many of the next samples, so that all frames end that much later.
    void Start(std::size_t skipped)
    {
        m_fill = 0;
        m_skipped = skipped;
    }

    /// Calls `onFrame(std::span<const float>)` for every frame that the samples complete.
    template <typename OnFrame>
    void Feed(std::span<const float> samples, OnFrame&& onFrame)
    {
        const std::size_t skipped = std::min(m_skipped, samples.size());
        m_skipped -= skipped;
        m_advance += skipped;
        samples = samples.subspan(skipped);
        while (!samples.empty())
        {
            const std::size_t count = std::min(samples.size(), m_samples.size() - m_fill);
            std::copy_n(samples.begin(), count, m_samples.begin() + static_cast<std::ptrdiff_t>(m_fill));
            m_fill += count;
            m_advance += count;
            samples = samples.subspan(count);
            if (m_fill < m_samples.size())
                continue;
            onFrame(std::span<const float>(m_samples));
            std::copy(m_samples.end() - static_cast<std::ptrdiff_t>(m_overlap), m_samples.end(), m_samples.begin());
            m_fill = m_overlap;
            m_advance = 0;
        }
    }

    /// For onFrame: how many samples came after the end of the frame before, whether or not it started anew since.
    std::size_t GetAdvance() const { return m_advance; }

private:
    std::vector<float> m_samples;
    std::size_t m_overlap;
    std::size_t m_fill = 0;
    std::size_t m_skipped = 0; ///< Still to be left out.
    std::size_t m_advance = 0;
};
