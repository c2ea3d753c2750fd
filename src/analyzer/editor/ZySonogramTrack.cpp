/*
 * Packs spectra into bytes and lays them out on a row clock that several tracks share. AddBlock
 * gathers what Fetch delivers, Place turns it into rows, Advance fills up to the common time and
 * Keep trims the front. The row at the front of m_rows has the number m_end minus their count, so
 * both must change together at the back.
 */
#include "analyzer/editor/ZySonogramTrack.h"

#include "core/ZyMultiversion.h"
#include "dsp/ZyVector.h"

#include <algorithm>
#include <cmath>

namespace
{
ZY_MULTIVERSION void Quantize(const ZyCurve& values, float lowest, float step, std::uint8_t* __restrict steps)
{
    // From -20 to 5.5 a step is 0.1: -7.24 becomes step 128, read back as -7.2. A flat curve has
    // step 0 and comes back as its lowest value.
    const float stepsPerUnit = step > 0 ? 1 / step : 0;
    for (std::size_t i = 0; i < values.size(); ++i)
        steps[i] = static_cast<std::uint8_t>(static_cast<int>((values[i] - lowest) * stepsPerUnit + 0.5f));
}
} // namespace

ZySonogramRow::ZySonogramRow(const ZyCurve& logarithms)
    : m_lowest(ZyVectorMin(logarithms)), m_step((ZyVectorMax(logarithms) - m_lowest) / 255)
{
    Quantize(logarithms, m_lowest, m_step, m_steps.data());
}

ZyCurve ZySonogramRow::GetLogarithms() const
{
    ZyCurve logarithms;
    std::ranges::transform(m_steps, logarithms.begin(),
                           [lowest = m_lowest, step = m_step](float steps) { return lowest + step * steps; });
    return logarithms;
}

ZySonogramTrack::ZySonogramTrack(std::shared_ptr<ZyTrack> track, double now)
    : m_track(std::move(track)), m_reach(now), m_end(ToRow(now))
{}

/// Sums of fractions that should be whole may fall a little short.
std::int64_t ZySonogramTrack::ToRow(double time) { return static_cast<std::int64_t>(time + 1e-6); }

void ZySonogramTrack::Fetch(double deharmonize)
{
    m_deharmonize = deharmonize;
    ZySpectrumRecorder& recorder = m_track->measured.GetRecorder();
    if (!m_following)
        m_following = recorder.Follow([this](const ZySpectrumLevels& levels) { AddBlock(levels); });
    recorder.Deliver();
}

void ZySonogramTrack::AddBlock(const ZySpectrumLevels& levels)
{
    constexpr std::size_t mostBlocks = 256; // Another editor may deliver them while this one isn't updated.
    if (m_blocks.size() >= mostBlocks)
        return;
    ZyCurve logarithms;
    ZyComputeLogarithmicCurve(levels, m_deharmonize, logarithms);
    const bool isSilent = ZyVectorMax(logarithms) < ZySpectrum::silence + 0.01f;
    const double length = ZySpectrum::step / levels[0]->sampleRate;
    m_blocks.push_back({isSilent ? nullptr : std::make_shared<const ZySonogramRow>(logarithms),
                        static_cast<double>(levels[0]->time) * length, length});
}

std::int64_t ZySonogramTrack::Place(double now, double rowsPerSecond, double& clockStart)
{
    std::int64_t firstNew = m_end;
    for (const Block& block : m_blocks)
    {
        // Hosts work through their tracks one after the other, so that some are a buffer behind. One that is further
        // behind has had a break, and plays along with the others again.
        const double longestDelay = 0.25 * rowsPerSecond;
        const double length = block.length * rowsPerSecond, end = block.end * rowsPerSecond;
        const double expected = now - m_reach > longestDelay ? now : m_reach + length;
        // With 40 rows a second, 10 rows are tolerated. If m_reach is 100, the length 1 and a
        // block ends at 500 on a clock that started at 0, then 101 is expected: clockStart becomes
        // -399, and the next block ends at 102.
        if (std::abs(clockStart + end - expected) > longestDelay)
            clockStart = expected - end;
        m_reach = clockStart + end;
        const std::int64_t first = std::min(m_end, ToRow(m_reach - length));
        // Drops rows that Advance has repeated past this block's start; Keep may have left fewer
        // than that.
        m_rows.resize(m_rows.size() - std::min(m_rows.size(), static_cast<std::size_t>(m_end - first)));
        m_end = first;
        firstNew = std::min(firstNew, first);
        m_newest = block.row;
        // A gap before the block is filled with it too. Blocks half a row long fill a row every
        // second time.
        FillUntil(ToRow(m_reach), m_newest);
    }
    m_blocks.clear();
    return firstNew;
}

void ZySonogramTrack::Advance(double now, double rowsPerSecond)
{
    FillUntil(ToRow(std::min(now, m_reach + rowsPerSecond)), m_newest);
    // Silence from there on. m_reach stays, so that Place can still put late blocks over these
    // rows.
    FillUntil(ToRow(now), nullptr);
}

void ZySonogramTrack::FillUntil(std::int64_t end, const Row& row)
{
    for (; m_end < end; ++m_end)
        m_rows.push_back(row);
}

void ZySonogramTrack::Keep(std::size_t rowCount)
{
    while (m_rows.size() > rowCount)
        m_rows.pop_front();
}

const ZySonogramRow* ZySonogramTrack::FindRow(std::int64_t number) const
{
    const std::int64_t index = number - (m_end - std::ssize(m_rows));
    // With 100 rows and m_end 230, row 135 has index 5. Rows outside are null like silent ones.
    return index >= 0 && number < m_end ? m_rows[static_cast<std::size_t>(index)].get() : nullptr;
}
