/*
 * Keeps running statistics of logarithmic spectra, one block at a time, in three ways: a mean over
 * a ring of recent blocks, a mean since the last reset, and a falling maximum. The ring remembers
 * what each block added and to which of two sums, so a new block costs the same however long the
 * ring is. Both means leave silent blocks out as soon as one with sound is there. Before the first
 * block, GetResult gives silence for the means and the empty value for the maximum.
 */
#include "analyzer/ZyBlockProcessor.h"

#include "core/ZyMultiversion.h"

#include <algorithm>
#include <utility>

namespace
{
/// How finely logarithms are counted. The sum of 5 s of the loudest blocks still fits 32 bits.
constexpr float stepsPerNeper = 65536;

using Steps = std::span<std::int32_t, ZySpectrum::binCount>;

/// The bins take the place of the steps, also in their sum.
ZY_MULTIVERSION void Replace(Steps steps, ZySpectrum::ConstBins bins, Steps sum)
{
    for (std::size_t i = 0; i < bins.size(); ++i)
    {
        // The exchange hands back what this block added before, so the sum changes by the
        // difference and stays exact. The product must fit 32 bits.
        const auto next = static_cast<std::int32_t>(bins[i] * stepsPerNeper);
        sum[i] += next - std::exchange(steps[i], next);
    }
}
} // namespace

// The cap of 900 guards the sums: 900 * 65536 is 58,982,400, so they hold while the mean stays
// within about 36 nepers of zero. At least one block is needed, as ProcessBlock divides by the
// size of the ring.
ZyBlockProcessorAverage::ZyBlockProcessorAverage(std::size_t blockCount)
    : m_history(std::min<std::size_t>(blockCount, 900))
{}

void ZyBlockProcessorAverage::Reset()
{
    m_sounding = m_silent = {};
    // Also clears the pointers to the sums, or the next round would take blocks off counts that
    // are already zero.
    std::ranges::fill(m_history, Block{});
    m_next = 0;
}

void ZyBlockProcessorAverage::ProcessBlock(ZySpectrum::ConstBins bins, bool isSilent)
{
    Block& block = m_history[m_next];
    m_next = (m_next + 1) % m_history.size();
    Sum* const sum = isSilent ? &m_silent : &m_sounding;
    if (block.sum != sum)
    {
        static constexpr std::array<float, ZySpectrum::binCount> nothing{};
        if (block.sum)
        {
            // The block leaves its old sum before it joins the other. Replacing it by zeros also
            // zeroes its own steps, so that the call below adds the new bins in full.
            --block.sum->count;
            Replace(block.bins, nothing, block.sum->bins);
        }
        block.sum = sum;
        ++sum->count;
    }
    Replace(block.bins, bins, sum->bins);
}

void ZyBlockProcessorAverage::GetResult(ZySpectrum::Bins bins) const
{
    const Sum& sum = IsSilent() ? m_silent : m_sounding;
    if (sum.count == 0)
    {
        std::fill(bins.begin(), bins.end(), ZySpectrum::silence);
        return;
    }
    // Two blocks of -2 and -4 sum to -393216 steps; divided by 2 * 65536 that gives -3.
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
    // Once a block with sound was counted, silent ones change neither sum nor count.
    if (isSilent && !m_isSilent)
        return;
    // The first block with sound throws away the silent ones before it, which would pull the mean
    // down.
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
    // The old peak falls before the comparison, so a new value counts in full in its own block.
    for (std::size_t i = 0; i < bins.size(); ++i)
        m_peak[i] = std::max(m_peak[i] - m_fallPerBlock, bins[i]);
}

void ZyBlockProcessorMaximum::GetResult(ZySpectrum::Bins bins) const
{
    std::copy(m_peak.begin(), m_peak.end(), bins.begin());
}
