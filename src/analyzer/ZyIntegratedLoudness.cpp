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
    m_all = {};
    m_classesEnd = 0;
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
    m_power = GetGatedPower();
}

void ZyIntegratedLoudness::Class::Add(double blockPower, int blockCount)
{
    count += blockCount;
    power = count > 0 ? power + blockPower * blockCount : 0;
}

void ZyIntegratedLoudness::AddBlock(double power, int count)
{
    static const double highest = ZyLoudness::FromLUFS(absoluteGate + static_cast<double>(classCount) / classesPerUnit);
    power = std::min(power, highest);
    const double loudness = ZyLoudness::ToLUFS(power);
    if (loudness <= absoluteGate)
        return;
    const auto index = std::min(static_cast<std::size_t>((loudness - absoluteGate) * classesPerUnit), classCount - 1);
    m_classes[index].Add(power, count);
    m_all.Add(power, count);
    m_classesEnd = std::max(m_classesEnd, index + 1);
}

double ZyIntegratedLoudness::GetGatedPower() const
{
    const double threshold = m_all.GetMean() * 0.1; // 10 LU below
    const double classes = (ZyLoudness::ToLUFS(threshold) - absoluteGate) * classesPerUnit;
    Class sum;
    for (auto i = static_cast<std::size_t>(std::max(classes, 0.0)); i < m_classesEnd; ++i)
        if (m_classes[i].GetMean() > threshold)
        {
            sum.power += m_classes[i].power;
            sum.count += m_classes[i].count;
        }
    return sum.GetMean();
}
