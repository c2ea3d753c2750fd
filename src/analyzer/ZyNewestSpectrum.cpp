#include "analyzer/ZyNewestSpectrum.h"

#include <algorithm>
#include <utility>

void ZyNewestSpectrum::Update()
{
    for (std::size_t i = 0; i < m_levels.size(); ++i)
        if (auto* const published = m_spectra.Find(i))
            published->Update();
    Show(false);
}

void ZyNewestSpectrum::Match(std::span<ZyNewestSpectrum* const> tracks)
{
    const auto isBehind = [](const ZyNewestSpectrum& track, const ZyNewestSpectrum& other) {
        auto *const published = track.m_spectra.Find(0), *const others = other.m_spectra.Find(0);
        return published && others && published->GetNewest().time == others->GetPrevious().time;
    };
    for (ZyNewestSpectrum* const track : tracks)
        if (std::ranges::any_of(tracks, [&](const auto* other) { return other != track && isBehind(*other, *track); }))
            track->Show(true);
}

/// The levels as they were at the newest step, or at the one before.
void ZyNewestSpectrum::Show(bool isPrevious)
{
    const auto* const highest = m_spectra.Find(0);
    ZySpectrumLevels levels{};
    for (std::size_t i = 0; i < levels.size(); ++i)
        if (const auto* const published = m_spectra.Find(i))
        {
            const bool isTooNew = isPrevious && published->GetNewest().time == highest->GetNewest().time;
            levels[i] = isTooNew ? &published->GetPrevious() : &published->GetNewest();
        }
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
