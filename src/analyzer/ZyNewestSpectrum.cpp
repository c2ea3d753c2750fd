#include "analyzer/ZyNewestSpectrum.h"

#include <algorithm>
#include <utility>

void ZyNewestSpectrum::Update()
{
    ZySpectrumLevels levels{};
    for (std::size_t i = 0; i < levels.size(); ++i)
        if (auto* newest = m_spectra.Find(i))
            levels[i] = &newest->Read();
    m_levels = ZyMatchLevels(levels);

    std::uint64_t number = 0;
    for (const ZySpectrum* level : m_levels)
        number = std::max(number, level ? level->number : 0);
    if (std::exchange(m_number, number) != number)
        m_curves.clear();
}

bool ZyNewestSpectrum::IsSilent() const
{
    return std::ranges::all_of(m_levels, [](const ZySpectrum* level) { return !level || level->isSilent; });
}

const ZyCurve& ZyNewestSpectrum::GetCurve(double deharmonize)
{
    const auto known = std::ranges::find(m_curves, deharmonize, &Curve::deharmonize);
    if (known != m_curves.end())
        return known->points;
    constexpr std::size_t mostCurves = 8; // While the track stands still, somebody may turn the knob for long.
    if (m_curves.size() == mostCurves)
        m_curves.erase(m_curves.begin());
    m_curves.push_back({.deharmonize = deharmonize});
    ZyCurve& points = m_curves.back().points;
    if (m_levels[0])
        ZyComputeCurve(m_levels, deharmonize, points);
    return points;
}
