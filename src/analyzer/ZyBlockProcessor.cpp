#include "analyzer/ZyBlockProcessor.h"

#include "core/ZyMultiversion.h"

#include <algorithm>

namespace
{
/// How finely logarithms are counted. The sum of 5 s of the loudest blocks still fits 32 bits.
constexpr float stepsPerNeper = 65536;

using Steps = std::span<std::int32_t, ZySpectrum::binCount>;

ZY_MULTIVERSION void Add(ZySpectrum::ConstBins bins, Steps steps, Steps sum)
{
    for (std::size_t i = 0; i < bins.size(); ++i)
    {
        steps[i] = static_cast<std::int32_t>(bins[i] * stepsPerNeper);
        sum[i] += steps[i];
    }
}

ZY_MULTIVERSION void Remove(Steps steps, Steps sum)
{
    for (std::size_t i = 0; i < steps.size(); ++i)
        sum[i] -= steps[i];
}
} // namespace

ZyBlockProcessorAverage::ZyBlockProcessorAverage(std::size_t blockCount)
    : m_history(std::min<std::size_t>(blockCount, 900))
{}

void ZyBlockProcessorAverage::Reset()
{
    m_sounding = m_silent = {};
    for (Block& block : m_history)
        block.sum = nullptr;
    m_next = 0;
}

void ZyBlockProcessorAverage::ProcessBlock(ZySpectrum::ConstBins bins, bool isSilent)
{
    Block& block = m_history[m_next];
    m_next = (m_next + 1) % m_history.size();
    if (block.sum)
    {
        --block.sum->count;
        Remove(block.bins, block.sum->bins);
    }
    block.sum = isSilent ? &m_silent : &m_sounding;
    ++block.sum->count;
    Add(bins, block.bins, block.sum->bins);
}

void ZyBlockProcessorAverage::GetResult(ZySpectrum::Bins bins) const
{
    const Sum& sum = IsSilent() ? m_silent : m_sounding;
    if (sum.count == 0)
    {
        std::fill(bins.begin(), bins.end(), ZySpectrum::silence);
        return;
    }
    const float scale = 1 / (stepsPerNeper * static_cast<float>(sum.count));
    for (std::size_t i = 0; i < bins.size(); ++i)
        bins[i] = static_cast<float>(sum.bins[i]) * scale;
}

void ZyBlockProcessorAverageInfinite::Reset()
{
    m_sum.fill(0);
    m_count = 0;
    m_isSilent = true;
}

void ZyBlockProcessorAverageInfinite::ProcessBlock(ZySpectrum::ConstBins bins, bool isSilent)
{
    if (isSilent && !m_isSilent)
        return;
    if (!isSilent && m_isSilent)
        Reset();
    m_isSilent = isSilent;
    for (std::size_t i = 0; i < bins.size(); ++i)
        m_sum[i] += bins[i];
    ++m_count;
}

void ZyBlockProcessorAverageInfinite::GetResult(ZySpectrum::Bins bins) const
{
    if (m_count == 0)
    {
        std::fill(bins.begin(), bins.end(), ZySpectrum::silence);
        return;
    }
    const double scale = 1 / static_cast<double>(m_count);
    for (std::size_t i = 0; i < bins.size(); ++i)
        bins[i] = static_cast<float>(m_sum[i] * scale);
}

ZyBlockProcessorMaximum::ZyBlockProcessorMaximum(float fallPerBlock) : m_fallPerBlock(fallPerBlock)
{
    m_peak.fill(empty);
}

void ZyBlockProcessorMaximum::Reset() { m_peak.fill(empty); }

void ZyBlockProcessorMaximum::ProcessBlock(ZySpectrum::ConstBins bins, bool)
{
    for (std::size_t i = 0; i < bins.size(); ++i)
        m_peak[i] = std::max(m_peak[i] - m_fallPerBlock, bins[i]);
}

void ZyBlockProcessorMaximum::GetResult(ZySpectrum::Bins bins) const
{
    std::copy(m_peak.begin(), m_peak.end(), bins.begin());
}
