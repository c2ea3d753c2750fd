/*
 * Turns the settings and, where one is loaded, the sample into magnitudes and phases. Generate
 * first tries to cut one period out of the sample and analyse it, then blends in numbers drawn
 * from a seeded series, and finally runs the magnitudes through a chain of level effects. When the
 * analysis fails, the made-up numbers get the whole weight. Harmonics that wait for their sample
 * stay as they are until TakeSample delivers it, or reports it unreadable while the user wants
 * others.
 */
#include "core/ZyRoundHalfUp.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "dsp/ZyPitchDetectorFFT.h"
#include "dsp/ZyVector.h"
#include "modulation/ZyHarmonics.h"

#include <algorithm>
#include <cmath>

namespace
{
using List = ZyHarmonics::List;
using Samples = std::span<const float>;
using ZySignalShapes::periodLength;

/// The same numbers from 0 to 1 for the same seed.
class Series
{
public:
    explicit Series(std::uint64_t seed) : m_random(seed * 2882400018u * (seed + 1)) {}
    double Draw() { return static_cast<double>(m_random.Advance()) / 0x1p64; }

private:
    ZyRandomGenerator<std::uint64_t> m_random;
};

/// From the position on, but so that two of the longest periods follow, where the sample has them.
Samples GetAnalysedPart(Samples sample, double position)
{
    const auto wanted = static_cast<std::size_t>(static_cast<double>(sample.size()) * std::clamp(position, 0.0, 1.0));
    // A sample of three period lengths at position 0.5 is read from 1 length on, not from 1.5. The
    // inner minimum keeps the unsigned subtraction from wrapping, so a sample shorter than two
    // lengths is read from 0.
    return sample.subspan(std::min(wanted, sample.size() - std::min(sample.size(), 2 * periodLength)));
}

double DetectPitch(Samples samples, double sampleRate)
{
    const std::size_t oneSecond = std::max(static_cast<std::size_t>(ZyRoundHalfUp(sampleRate)), periodLength);
    ZyPitchDetectorFFT detector(sampleRate, {.minimumFrequency = 20});
    detector.Feed(samples.first(std::min(oneSecond, samples.size())));
    return detector.GetPitch();
}

/// The first sample from `first` on that has risen to zero or above; the last one if there is none.
std::size_t FindRisingCrossing(Samples samples, std::size_t first)
{
    for (std::size_t i = first; i < samples.size(); ++i)
    {
        if (samples[i - 1] < 0 && samples[i] >= 0)
            return i;
    }
    return samples.size() - 1;
}

Samples CutPeriod(Samples samples, double expectedLength)
{
    samples = samples.subspan(FindRisingCrossing(samples.first(std::min(samples.size(), periodLength + 1)), 1));
    samples = samples.first(std::min(samples.size(), periodLength));
    // Starting two samples early leaves room for a slightly wrong pitch: 48000 Hz at 440 Hz gives
    // 109.09, so crossings count from 107 on. The lower limit of 3 leaves at least 1, as
    // FindRisingCrossing looks at the sample before.
    const auto earliestEnd =
        static_cast<std::size_t>(std::clamp(expectedLength, 3.0, static_cast<double>(periodLength))) - 2;
    return samples.first(FindRisingCrossing(samples, earliestEnd) + 1);
}

/// Takes magnitudes and phases from one period of the loaded sample; false if that cannot be done.
bool AnalyseSample(ZyHarmonics& harmonics)
{
    const ZySampleBuffer* const sample = harmonics.loadedSample.get();
    if (!sample || sample->GetLength() < periodLength)
    {
        harmonics.analysisStatus = ZyTranslate("Sample not loaded or too short.");
        return false;
    }
    const Samples part = GetAnalysedPart(sample->GetChannel(0), harmonics.samplePosition);
    harmonics.pitchPlan = ZyFFTPlan(ZyPitchDetectorFFT::frameSize);
    const double pitch = DetectPitch(part, sample->GetSampleRate());
    // The negated test also catches NaN, and it keeps the division below away from zero.
    if (!(pitch > 10))
    {
        harmonics.analysisStatus = ZyTranslate("Unable to detect sample pitch.");
        return false;
    }
    const Samples cut = CutPeriod(part, sample->GetSampleRate() / pitch);
    ZySignalShapes::Period period;
    ZyResampleLinear(cut, period);
    harmonics.Analyse(period);

    auto shown = std::make_shared<ZySampleBuffer>(1, sample->GetSampleRate(), periodLength);
    std::ranges::copy(period, shown->GetChannel(0).begin());
    harmonics.analysedPeriod = std::move(shown);
    harmonics.analysisStatus =
        ZyFormat(ZyTranslate("Sample analyzed successfully.\nDetected pitch {0}Hz, length of a period {1} samples"),
                 pitch, cut.size());
    return true;
}

/// How well a harmonic, counted from 1, goes with the fundamental: 0 to 1.
double GetConsonance(std::size_t harmonic)
{
    // Indexed by the semitones above the last octave. Harmonic 3 lies 19.02 semitones up: entry 19
    // % 12 = 7 gives 0.8, less 0.0015 for being off. Harmonic 11 is nearly half a semitone off,
    // which costs 0.95 and leaves 0.
    constexpr double ofInterval[] = {1, 0.1, 0.6, 0.3, 0.3, 0.5, 0.15, 0.8, 0.15, 0.4, 0.45, 0.2};
    const double semitones = 12 * std::log2(static_cast<double>(harmonic));
    const int nearest = ZyRoundHalfUp(semitones);
    return std::max(0.0, ofInterval[nearest % 12] - std::pow(2 * (semitones - nearest), 2));
}

// Both branches meet at strength 0.5, where the liking counts as it is. A liking of 0.8 is
// softened to 0.9 at strength 0.25, and sharpened to 0.8^5 = 0.33 at strength 1.
double WeighConsonance(double consonance, double harmonicity)
{
    const double liking = harmonicity >= 0 ? consonance : 1 - consonance;
    const double strength = std::abs(harmonicity);
    return strength >= 0.5 ? std::pow(liking, (strength - 0.5) * 8 + 1) : std::lerp(1.0, liking, 2 * strength);
}

double MakeUpLevel(const ZyHarmonics& harmonics, std::size_t index, double random)
{
    const double emptiness = std::pow(1 - harmonics.fullness, 10);
    // Low fullness stretches the random range far beyond 0 and 1, and the clamp turns the excess
    // into silent or full levels. At fullness 0 it runs from -1000 to 201, so about 83% become 0;
    // at 0.5 about 45% do; at 1 the random number passes unchanged.
    const double level = std::clamp(std::lerp(-1000 * emptiness, 200 * emptiness + 1, random), 0.0, 1.0);
    const double height = static_cast<double>(index) / ZyHarmonics::maxCount;
    const double tilt = std::pow(harmonics.slope >= 0 ? height : 1 - height, 10 * harmonics.slope * harmonics.slope);
    return level * tilt * WeighConsonance(GetConsonance(index + 1), harmonics.harmonicity);
}

void MixInSeries(ZyHarmonics& harmonics, Series& series, double weight)
{
    const auto mixIn = [weight](float& value, double madeUp) {
        value = static_cast<float>(value * (1 - weight) + madeUp * weight);
    };
    mixIn(harmonics.magnitudes[0], std::lerp(harmonics.fundamentalMinimum, 1.0, series.Draw()));
    mixIn(harmonics.phases[0], 0);
    for (std::size_t i = 1; i < ZyHarmonics::maxCount; ++i)
    {
        mixIn(harmonics.phases[i], series.Draw());
        mixIn(harmonics.magnitudes[i], MakeUpLevel(harmonics, i, series.Draw()));
    }
}

// The exponent runs from 1/4 to 4, so 0.5 becomes 0.84 or 0.06, while 0 and 1 stay.
void Sharpen(List& levels, double amount)
{
    for (float& level : levels)
        level = std::pow(level, static_cast<float>(std::pow(4, amount)));
}

void AddNoise(List& levels, Series& series, double amount)
{
    for (float& level : std::span(levels).subspan(1))
        level = static_cast<float>(std::clamp(level + (2 * series.Draw() - 1) * amount, 0.0, 1.0));
}

// Stretches the last tenth below the threshold down to 0, which avoids a jump: at threshold 0.5,
// 0.48 becomes 0.3 and 0.45 becomes 0. The threshold must be above 0.
void Clean(List& levels, float threshold)
{
    const float silent = 0.9f * threshold;
    for (float& level : levels)
    {
        if (level < threshold)
            level = std::max(0.0f, level - silent) * threshold / (threshold - silent);
    }
}

// Two straight lines that meet at the knee, which is lifted to 1 - knee; 0 and 1 stay. At amount
// 0.5, 0.2505 becomes 0.7495.
void Compress(List& levels, double amount)
{
    const double knee = 0.5 - 0.499 * amount;
    for (float& level : levels)
        level = static_cast<float>(level < knee ? level * (1 - knee) / knee
                                                : (level - knee) * knee / (1 - knee) + 1 - knee);
}

/// Echoes each harmonic in its octaves. From the top down, so that no echo is echoed again.
void Harmonize(List& levels, double amount)
{
    for (std::size_t source = levels.size() / 2; source >= 1; --source)
    {
        double level = levels[source - 1];
        for (std::size_t octave = 2 * source; octave <= levels.size() && level >= 1e-5; octave *= 2)
        {
            level *= amount;
            levels[octave - 1] += static_cast<float>(level);
        }
    }
}

void PostProcess(ZyHarmonics& harmonics, Series& series)
{
    constexpr double audible = 1e-5;
    List& levels = harmonics.magnitudes;
    // The thresholds of the later steps are absolute, so the loudest level is brought to 1 first.
    // Near silence is left alone rather than divided by almost nothing.
    if (const float loudest = ZyVectorMax(levels); loudest > 1e-10f)
        ZyVectorScaleInPlace(levels, 1 / loudest);
    Sharpen(levels, harmonics.postProcessSharpen);
    if (harmonics.postProcessNoise > audible)
        AddNoise(levels, series, harmonics.postProcessNoise);
    if (harmonics.postProcessClean > audible)
        Clean(levels, static_cast<float>(harmonics.postProcessClean));
    if (harmonics.postProcessCompress > audible)
        Compress(levels, harmonics.postProcessCompress);
    if (harmonics.postProcessHarmonize > audible)
        Harmonize(levels, harmonics.postProcessHarmonize);
    ZyVectorClamp(levels, 0, 1);
}
} // namespace

void ZyHarmonics::Generate()
{
    if (sampleFile == SampleFile::Unread && !sampleFilePath.IsEmpty() && sampleRatio > 0)
        sampleFile = SampleFile::Needed;
    const double madeUpShare = AnalyseSample(*this) ? 1 - sampleRatio : 1;
    // The wait ends when a sample is there, or when the user wants others and the file is no
    // longer expected, as after Unreadable.
    awaitsSample = awaitsSample && !loadedSample && (!wantsOthers || sampleFile == SampleFile::Needed);
    if (awaitsSample)
        return;
    wantsOthers = false;
    Series series(seed);
    if (madeUpShare != 0)
        MixInSeries(*this, series, madeUpShare);
    PostProcess(*this, series);
}

void ZyHarmonics::TakeSample(std::shared_ptr<const ZySampleBuffer> sample)
{
    loadedSample = std::move(sample);
    // Unreadable also stops further requests for the file, since Generate turns just Unread into
    // Needed.
    sampleFile = loadedSample ? SampleFile::Unread : SampleFile::Unreadable;
    if (loadedSample || (awaitsSample && wantsOthers))
        Generate();
}
