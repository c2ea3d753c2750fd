/*
 * Low-passes a signal and thins it out, with m_skip carrying the next sample's place across
 * blocks.
 */
#include "dsp/ZyDecimator.h"

ZyDecimator::ZyDecimator(std::size_t factor, double cutOff, double sampleRate)
    : m_factor(factor), m_lowPass(cutOff, sampleRate)
{}

std::span<const float> ZyDecimator::Process(std::span<const float> input, std::span<float> output)
{
    if (m_factor == 1)
        return input;
    m_lowPass.Process(input, output);
    std::size_t count = 0;
    // Factor 4, a skip of 1 and 6 samples: takes 1 and 5, then leaves 9 - 6 = 3.
    for (; m_skip < input.size(); m_skip += m_factor)
        output[count++] = output[m_skip];
    m_skip -= input.size();
    return output.first(count);
}

std::int64_t ZyDecimator::Align(std::int64_t position)
{
    const auto factor = static_cast<std::int64_t>(m_factor);
    // Position 10 with factor 4 skips 2 and returns 3; position 8 skips none.
    const std::int64_t skipped = (factor - position % factor) % factor;
    m_skip = static_cast<std::size_t>(skipped);
    return (position + skipped) / factor;
}
