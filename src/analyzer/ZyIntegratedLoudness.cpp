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
    m_firstHop = m_nextHop = firstHop;
    m_power = 0;
}

void ZyIntegratedLoudness::Reset(const ZyLoudnessHistory& history) { Start(history.hops.GetCount()); }

void ZyIntegratedLoudness::Update(const ZyLoudnessHistory& history)
{
    const std::uint64_t end = history.hops.GetCount();
    if (end > m_firstHop + ZyLoudness::historyBlocks + longestLag)
        Start(end - ZyLoudness::historyBlocks);
    if (m_nextHop + ZyLoudness::hopsPerBlock > end)
        return;
    for (; m_nextHop + ZyLoudness::hopsPerBlock <= end; ++m_nextHop)
    {
        if (m_nextHop - m_firstHop == ZyLoudness::historyBlocks)
            AddBlock(GetBlockPower(history, m_firstHop++), -1);
        AddBlock(GetBlockPower(history, m_nextHop), 1);
    }
    constexpr double relativeGate = 0.1; // 10 LU below
    m_power = GetMeanAbove(GetMeanAbove(0) * relativeGate);
}

void ZyIntegratedLoudness::AddBlock(double power, int count)
{
    const double loudness = ZyLoudness::ToLUFS(power);
    if (loudness <= absoluteGate)
        return;
    const auto index = static_cast<std::size_t>((loudness - absoluteGate) * classesPerUnit);
    Class& matching = m_classes[std::min(index, classCount - 1)];
    matching.count += count;
    matching.power = matching.count > 0 ? matching.power + power * count : 0;
}

double ZyIntegratedLoudness::GetMeanAbove(double threshold) const
{
    Class sum;
    for (const Class& each : m_classes)
        if (each.power > threshold * static_cast<double>(each.count))
        {
            sum.power += each.power;
            sum.count += each.count;
        }
    return sum.count > 0 ? sum.power / static_cast<double>(sum.count) : 0;
}
