#include "mix/ZyPartials.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace
{
constexpr double lowestAudible = 20, highestAudible = 20'000;
constexpr double leastStep = 0.15; ///< In octaves: a little less than a whole tone, which few play exactly.
// In nepers.
constexpr double faintest = 2.3;  ///< 20 dB below the strongest.
constexpr double silence = -12.7; ///< -110 dB: the dither of 16-bit files lies below.

struct Partial
{
    double frequency;
    double level;
};

/// Where between its bins a sine must lie for its window to leave these three logarithmic magnitudes, and how high.
Partial Locate(const ZySpectrum& spectrum, std::size_t bin)
{
    const double side = spectrum.bins[bin + 1] > spectrum.bins[bin - 1] ? 1 : -1;
    const double ratio = std::exp(std::max(spectrum.bins[bin + 1], spectrum.bins[bin - 1]) - spectrum.bins[bin]);
    const double offset = std::max((2 * ratio - 1) / (ratio + 1), 0.0);
    const double turn = std::numbers::pi * offset;
    const double loss = offset > 1e-6 ? std::sin(turn) / (turn * (1 - offset * offset)) : 1;
    return {(static_cast<double>(bin) + side * offset) * spectrum.sampleRate / ZySpectrum::blockSize,
            spectrum.bins[bin] - std::log(loss)};
}

bool HasContent(const ZySpectrum& spectrum) { return std::ranges::max(spectrum.bins) > ZySpectrum::silence + 0.1f; }
} // namespace

void ZyPartials::Add(const ZySpectrumLevels& levels)
{
    for (std::size_t i = 0; i < levels.size(); ++i)
    {
        Level& level = m_levels[i];
        if (!levels[i] || std::exchange(level.newest, levels[i]->number) == levels[i]->number)
            continue;
        level.sampleRate = levels[i]->sampleRate;
        ++level.count;
        for (std::size_t bin = 0; bin < level.powers.size(); ++bin)
            level.powers[bin] += std::exp(2 * levels[i]->bins[bin]);
    }
}

ZySpectrum ZyPartials::Level::GetMean() const
{
    ZySpectrum mean;
    mean.sampleRate = sampleRate;
    for (std::size_t bin = 0; count > 0 && bin < powers.size(); ++bin)
        mean.bins[bin] = static_cast<float>(std::log(powers[bin] / static_cast<double>(count)) / 2);
    return mean;
}

std::vector<double> ZyPartials::FindStrongest(std::size_t count) const
{
    std::vector<Partial> partials;
    double lowest = lowestAudible;
    // The last level tells low frequencies apart best; each one is asked only for what its low-pass leaves alone. Two
    // may find a tone at their border on either side of it, so they overlap.
    constexpr double overlap = 0.999;
    for (std::size_t i = m_levels.size(); i-- > 0;)
    {
        const ZySpectrum mean = m_levels[i].GetMean();
        if (!HasContent(mean))
            continue;
        const double highest = std::min(mean.sampleRate * (i > 0 ? 0.2 : 0.5), highestAudible);
        const auto& bins = mean.bins;
        for (std::size_t bin = 1; bin + 1 < bins.size(); ++bin)
        {
            if (bins[bin] <= bins[bin - 1] || bins[bin] < bins[bin + 1])
                continue;
            const Partial partial = Locate(mean, bin);
            if (partial.level > silence && partial.frequency >= lowest * overlap && partial.frequency < highest)
                partials.push_back(partial);
        }
        lowest = highest;
    }
    std::sort(partials.begin(), partials.end(), [](const Partial& a, const Partial& b) { return a.level > b.level; });

    std::vector<double> frequencies;
    for (const Partial& partial : partials)
    {
        if (frequencies.size() == count || partial.level < partials.front().level - faintest)
            break;
        const auto isNear = [&](double stronger) {
            return std::abs(std::log2(partial.frequency / stronger)) < leastStep;
        };
        if (std::none_of(frequencies.begin(), frequencies.end(), isNear))
            frequencies.push_back(partial.frequency);
    }
    return frequencies;
}
