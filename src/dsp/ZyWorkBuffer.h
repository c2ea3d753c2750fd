#pragma once

#include "core/ZyArrayQueue.h"

#include <array>

/// Lets an effect work on blocks of one length, whatever lengths its host brings. That delays the audio by one block.
///
/// Only its construction allocates.
template <std::size_t blockLength>
class ZyWorkBuffer
{
public:
    ZyWorkBuffer() { Reset(); }

    /// Forgets all audio: one block of silence comes out before the next sample that goes in.
    void Reset()
    {
        m_block.fill(0);
        m_fill = 0;
        m_output.Clear();
        m_output.Push(m_block);
    }

    /// Replaces the samples by finished ones. `work(std::span<float>)` changes each block that they complete.
    template <typename Work>
    void Process(std::span<float> samples, Work&& work)
    {
        while (!samples.empty())
        {
            const std::span<float> part = samples.first(std::min(samples.size(), blockLength - m_fill));
            samples = samples.subspan(part.size());
            std::ranges::copy(part, m_block.data() + m_fill);
            m_output.Read(part);
            m_fill = (m_fill + part.size()) % blockLength;
            if (m_fill > 0)
                continue;
            work(std::span<float>(m_block));
            m_output.Push(m_block);
        }
    }

private:
    std::array<float, blockLength> m_block;
    std::size_t m_fill = 0;
    ZyArrayQueue<float> m_output; ///< Holds as many samples as the block lacks.
};
