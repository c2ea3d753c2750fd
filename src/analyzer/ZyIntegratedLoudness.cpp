/*
 * Turns the published hop powers into overlapping blocks and sorts these by loudness into classes
 * that hold only a power sum and a count. The relative gate then moves through the classes instead
 * of through all blocks. Over the last hour, each new block pushes the oldest one out by adding it
 * with a count of -1.
 */
#include "analyzer/ZyIntegratedLoudness.h"

#include <algorithm>

namespace
{
/// In hops. Who comes back later than that starts afresh with the last hour.
constexpr std::uint64_t longestLag = 500;

double GetBlockPower(const ZyLoudnessHistory& history, std::uint64_t firstHop)
{
    double sum = 0;
    for (std::uint64_t i = 0; i < ZyLoudness::hopsPerBlock; ++i)
        sum += history.hops.Get(firstHop + i).value_or(0);
    return sum / ZyLoudness::hopsPerBlock;
}
} // namespace

void ZyIntegratedLoudness::Start(std::uint64_t firstHop)
{
    m_classes.fill({});
    m_all = m_aboveGate = {};
    m_gate = 0;
    m_firstHop = m_nextHop = firstHop;
    m_power = 0;
}

void ZyIntegratedLoudness::Reset(const ZyLoudnessHistory& history) { Start(history.hops.GetCount()); }

void ZyIntegratedLoudness::Update(const ZyLoudnessHistory& history)
{
    const std::uint64_t end = history.hops.GetCount();
    const bool forgets = m_span == Span::LastHour;
    // Up to this lag the oldest block is at most 36,500 hops behind the end, within the 36,600
    // that the history is declared with, so its power can be read again to take it out.
    if (forgets && end > m_firstHop + ZyLoudness::historyBlocks + longestLag)
        Start(end - ZyLoudness::historyBlocks);
    if (m_nextHop + ZyLoudness::hopsPerBlock > end)
        return;
    for (; m_nextHop + ZyLoudness::hopsPerBlock <= end; ++m_nextHop)
    {
        if (forgets && m_nextHop - m_firstHop == ZyLoudness::historyBlocks)
            AddBlock(GetBlockPower(history, m_firstHop++), -1);
        AddBlock(GetBlockPower(history, m_nextHop), 1);
    }
    m_power = GetGatedPower();
}

void ZyIntegratedLoudness::Class::Add(double morePower, std::int64_t moreBlocks)
{
    count += moreBlocks;
    // An emptied class drops what rounding left of its power.
    power = count > 0 ? power + morePower : 0;
}

void ZyIntegratedLoudness::AddBlock(double power, int count)
{
    static const double highest = ZyLoudness::FromLUFS(absoluteGate + static_cast<double>(classCount) / classesPerUnit);
    // Limits the power to that of 30 LUFS, so that one extreme block can't outweigh the rest.
    // Removal passes here too and so takes off the same amount.
    power = std::min(power, highest);
    const double loudness = ZyLoudness::ToLUFS(power);
    // Digital silence comes out at -200.691 and ends here.
    if (loudness <= absoluteGate)
        return;
    const std::size_t index = GetClass(loudness);
    m_classes[index].Add(power * count, count);
    m_all.Add(power * count, count);
    if (index > m_gate)
        m_aboveGate.Add(power * count, count);
}

std::size_t ZyIntegratedLoudness::GetClass(double loudness)
{
    // A loudness of -22.95 lies 47.05 above the gate and falls into class 470. Exactly 30 would
    // give 1000, hence the upper limit.
    return std::min(static_cast<std::size_t>(std::max(loudness - absoluteGate, 0.0) * classesPerUnit), classCount - 1);
}

double ZyIntegratedLoudness::GetGatedPower()
{
    const double threshold = m_all.GetMean() * 0.1; // 10 LU below
    MoveGate(GetClass(ZyLoudness::ToLUFS(threshold)));
    Class passed = m_aboveGate;
    const Class& atGate = m_classes[m_gate];
    // The threshold cuts through this class, so it passes or fails as a whole by its mean. For a
    // mean of -22.95 LUFS the threshold is -32.95, in class 370; the classes from 371 up pass
    // anyway.
    if (atGate.GetMean() > threshold)
        passed.Add(atGate.power, atGate.count);
    return passed.GetMean();
}

// Keeps m_aboveGate equal to the sum of the classes above m_gate. Downwards, the class is added
// before the gate leaves it; upwards, it is taken off once the gate has reached it.
void ZyIntegratedLoudness::MoveGate(std::size_t index)
{
    for (; m_gate > index; --m_gate)
        m_aboveGate.Add(m_classes[m_gate].power, m_classes[m_gate].count);
    while (m_gate < index)
    {
        ++m_gate;
        m_aboveGate.Add(-m_classes[m_gate].power, -m_classes[m_gate].count);
    }
}
