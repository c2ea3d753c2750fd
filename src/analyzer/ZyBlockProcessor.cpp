#include "analyzer/ZyBlockProcessor.h"

#include <algorithm>

namespace
{
/// How finely logarithms are counted. The sum of 5 s of the loudest blocks still fits 32 bits.
constexpr float stepsPerNeper = 65536;
} // namespace

ZyBlockProcessorAverage::ZyBlockProcessorAverage(std::size_t blockCount)
    : m_history(std::min<std::size_t>(blockCount, 900))
{}

void ZyBlockProcessorAverage::Reset()
{
    m_sum.fill(0);
    std::fill(m_history.begin(), m_history.end(), Block{});
    m_filled = 0;
    m_next = 0;
}

void ZyBlockProcessorAverage::ProcessBlock(ZySpectrum::ConstBins bins)
{
    Block& oldest = m_history[m_next];
    for (std::size_t i = 0; i < bins.size(); ++i)
    {
        const auto value = static_cast<std::int32_t>(bins[i] * stepsPerNeper);
        m_sum[i] += value - oldest[i];
        oldest[i] = value;
    }
    m_next = (m_next + 1) % m_history.size();
    m_filled = std::min(m_filled + 1, m_history.size());
}

void ZyBlockProcessorAverage::GetResult(ZySpectrum::Bins bins) const
{
    if (m_filled == 0)
    {
        std::fill(bins.begin(), bins.end(), ZySpectrum::silence);
        return;
    }
    const float scale = 1 / (stepsPerNeper * static_cast<float>(m_filled));
    for (std::size_t i = 0; i < bins.size(); ++i)
        bins[i] = static_cast<float>(m_sum[i]) * scale;
}

void ZyBlockProcessorAverageInfinite::Reset()
{
    m_sum.fill(0);
    m_count = 0;
}

void ZyBlockProcessorAverageInfinite::ProcessBlock(ZySpectrum::ConstBins bins)
{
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

void ZyBlockProcessorMaximum::ProcessBlock(ZySpectrum::ConstBins bins)
{
    for (std::size_t i = 0; i < bins.size(); ++i)
        m_peak[i] = std::max(m_peak[i] - m_fallPerBlock, bins[i]);
}

void ZyBlockProcessorMaximum::GetResult(ZySpectrum::Bins bins) const
{
    std::copy(m_peak.begin(), m_peak.end(), bins.begin());
}
