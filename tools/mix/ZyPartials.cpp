#include "mix/ZyPartials.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace
{
constexpr double faintest = 2.3; ///< 20 dB below the strongest, in nepers.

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

bool HasContent(const ZySpectrum* spectrum)
{
    return spectrum && *std::max_element(spectrum->bins.begin(), spectrum->bins.end()) > ZySpectrum::silence + 0.1f;
}
} // namespace

std::vector<double> FindStrongestPartials(const ZySpectrumLevels& levels, std::size_t count)
{
    std::vector<Partial> partials;
    double lowest = 20;
    // The last level tells low frequencies apart best; each one is asked only for what its low-pass leaves alone.
    for (std::size_t i = levels.size(); i-- > 0;)
    {
        if (!HasContent(levels[i]))
            continue;
        const double highest = levels[i]->sampleRate * (i > 0 ? 0.2 : 0.5);
        const auto& bins = levels[i]->bins;
        for (std::size_t bin = 1; bin + 1 < bins.size(); ++bin)
        {
            if (bins[bin] <= bins[bin - 1] || bins[bin] < bins[bin + 1])
                continue;
            const Partial partial = Locate(*levels[i], bin);
            if (partial.frequency >= lowest && partial.frequency < highest)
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
            return std::abs(std::log2(partial.frequency / stronger)) < 1.0 / 6;
        };
        if (std::none_of(frequencies.begin(), frequencies.end(), isNear))
            frequencies.push_back(partial.frequency);
    }
    return frequencies;
}
