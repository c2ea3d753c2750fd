#include "analyzer/ZyCurve.h"

#include "core/ZyMultiversion.h"
#include "dsp/ZyFastExp.h"
#include "dsp/ZyFastLog.h"
#include "dsp/ZyVector.h"

#include <algorithm>
#include <cmath>

namespace
{
using Bins = std::array<float, ZySpectrum::binCount>;
using Frequencies = std::array<float, std::tuple_size_v<ZyCurve>>;

const Frequencies& GetFrequencies()
{
    static const Frequencies frequencies = [] {
        Frequencies result;
        for (std::size_t i = 0; i < result.size(); ++i)
            result[i] = static_cast<float>(ZyGetCurveFrequency(static_cast<double>(i)));
        return result;
    }();
    return frequencies;
}

ZY_MULTIVERSION void Exponentiate(std::span<float> values)
{
    for (float& value : values)
        value = ZyFastExp(value);
}

/// Weakens what has no strong second, third and fourth harmonic of its own. The highest peak keeps its level.
void Deharmonize(Bins& bins, double amount)
{
    constexpr std::size_t first = 2; // An offset fills the bins below, and has no say.
    const auto getHighest = [&bins] { return ZyVectorMax(std::span(bins).subspan(first)); };
    const float highest = getHighest();
    if (amount <= 1e-10 || highest <= 1e-5f)
        return;
    Bins original = bins;
    std::fill_n(original.begin(), first, 0.0f);
    const auto rest = static_cast<float>(std::pow(1 - amount, 16));
    for (const std::size_t harmonic : {2u, 3u, 4u})
    {
        constexpr std::size_t toneWidth = 4;    // What is nearer may be the same tone.
        const std::size_t reach = harmonic / 2; // It may lie in any of the bins around.
        Bins levels{};
        for (std::size_t bin = first; bin * harmonic + reach < bins.size(); ++bin)
            for (std::size_t i = std::max(bin * harmonic - reach, bin + toneWidth); i <= bin * harmonic + reach; ++i)
                levels[bin] = std::max(levels[bin], original[i]);

        // Without a limit, a tone that lacks a harmonic would be beaten by the noise at half its frequency.
        constexpr float limit = 20;
        for (std::size_t i = 0; i < bins.size(); ++i)
            bins[i] *= rest + (1 - rest) * std::clamp(levels[i], original[i] / limit, original[i] * limit);
    }
    ZyVectorScaleInPlace(bins, highest / getHighest());
}

Bins GetDeharmonized(ZySpectrum::ConstBins logarithms, double amount)
{
    Bins bins;
    std::copy(logarithms.begin(), logarithms.end(), bins.begin());
    Exponentiate(bins);
    Deharmonize(bins, amount);
    for (float& bin : bins)
        bin = std::max(ZyFastLog(std::max(bin, 1e-30f)), ZySpectrum::silence);
    return bins;
}

/// Faster than std::lerp, which minds infinities.
float Mix(float low, float high, float share) { return low + share * (high - low); }

/// Reads logarithmic bins at the points from `first` to `last`. Low points lie between two bins, high ones have
/// several.
void Interpolate(ZySpectrum::ConstBins bins, double sampleRate, std::size_t first, std::size_t last, ZyCurve& curve)
{
    static const auto halfBand = static_cast<float>(ZyGetCurveFrequency(0.5) / ZyGetCurveFrequency(0));
    constexpr std::size_t highest = ZySpectrum::binCount - 1;
    const Frequencies& frequencies = GetFrequencies();
    const auto binsPerHertz = static_cast<float>(ZySpectrum::blockSize / sampleRate);
    auto next = static_cast<std::size_t>(frequencies[first] / halfBand * binsPerHertz) + 1;
    for (std::size_t i = first; i <= last; ++i)
    {
        const float middle = frequencies[i] * binsPerHertz;
        const auto bin = static_cast<std::size_t>(middle);
        const std::size_t end = std::min(static_cast<std::size_t>(middle * halfBand) + 1, bins.size());
        float magnitude =
            bin < highest ? Mix(bins[bin], bins[bin + 1], middle - static_cast<float>(bin)) : ZySpectrum::silence;
        for (; next < end; ++next)
            magnitude = std::max(magnitude, bins[next]);
        curve[i] = magnitude;
    }
}

/// With super-resolution every level serves two bands of the curve: it fades in over one and out over the next.
using BandEnds = std::array<std::size_t, ZySpectrum::levelCount + 1>;

/// From the highest band down. They share what the sample rate leaves of the axis, so that each level has its bands.
BandEnds GetBandEnds(double sampleRate)
{
    const double highest = std::clamp(sampleRate / 2, ZyCurveLowest, ZyCurveHighest);
    const double share = std::log(highest / ZyCurveLowest) / std::log(ZyCurveHighest / ZyCurveLowest);
    BandEnds ends = {1023, 818, 613, 408, 203, 0};
    for (std::size_t& end : ends)
        end = static_cast<std::size_t>((static_cast<double>(end) + 0.5) * share);
    return ends;
}

/// Leads from the lower level, at the first point, to the upper one.
void Blend(const ZyCurve& upper, const ZyCurve& lower, std::size_t first, std::size_t last, ZyCurve& curve)
{
    const auto width = static_cast<float>(last - first + 1);
    for (std::size_t i = first; i <= last; ++i)
        curve[i] = Mix(lower[i], upper[i], static_cast<float>(i - first) / width);
}
} // namespace

double ZyGetCurveFrequency(double point)
{
    const double share = (point + 0.5) / static_cast<double>(std::tuple_size_v<ZyCurve>);
    return ZyCurveLowest * std::pow(ZyCurveHighest / ZyCurveLowest, share);
}

ZySpectrumLevels ZyMatchLevels(ZySpectrumLevels levels)
{
    for (std::size_t i = 1; i < levels.size(); ++i)
        if (!levels[0] || levels[0]->isOnlyLevel || !levels[i] ||
            levels[i]->sampleRate * static_cast<double>(1 << i) != levels[0]->sampleRate)
            levels[i] = nullptr;
    return levels;
}

void ZyComputeCurve(const ZySpectrumLevels& levels, double deharmonize, ZyCurve& curve)
{
    ZyComputeLogarithmicCurve(levels, deharmonize, curve);
    Exponentiate(curve);
}

void ZyComputeLogarithmicCurve(const ZySpectrumLevels& levels, double deharmonize, ZyCurve& curve)
{
    const auto read = [&](std::size_t level, std::size_t first, std::size_t last, ZyCurve& result) {
        const ZySpectrum* spectrum = levels[level];
        if (!spectrum || spectrum->sampleRate <= 0)
            std::fill(&result[first], &result[last] + 1, ZySpectrum::silence);
        else if (deharmonize > 0)
            Interpolate(GetDeharmonized(spectrum->bins, deharmonize), spectrum->sampleRate, first, last, result);
        else
            Interpolate(spectrum->bins, spectrum->sampleRate, first, last, result);
    };

    if (!levels[0] || levels[0]->isOnlyLevel)
        read(0, 0, curve.size() - 1, curve);
    else
    {
        const BandEnds ends = GetBandEnds(levels[0]->sampleRate);
        ZyCurve upper;
        ZyCurve lower;
        read(0, ends[2], curve.size() - 1, upper);
        std::copy(&upper[ends[1]], upper.end(), &curve[ends[1]]);
        for (std::size_t band = 1; band < ZySpectrum::levelCount; ++band)
        {
            read(band, ends[std::min(band + 2, ends.size() - 1)], ends[band], lower);
            Blend(upper, lower, ends[band + 1], ends[band], curve);
            std::swap(upper, lower);
        }
    }
}
