#pragma once

#include "core/ZyRandom.h"
#include "core/text/ZyString.h"
#include "dsp/ZyFFT.h"
#include "dsp/ZySampleBuffer.h"
#include "modulation/ZySignalShapes.h"

#include <array>
#include <memory>
#include <optional>

class ZyXMLItem;

/// A period as a sum of harmonics, and the settings from which Generate makes them up or takes them from a sample. A
/// plain value. Numbers run from 0 to 1 unless they say otherwise.
struct ZyHarmonics
{
    static constexpr int maxCount = 256;
    using List = std::array<float, maxCount>;
    /// What has become of the file while its sample isn't loaded.
    enum class SampleFile
    {
        Unread,
        Needed, ///< Generate would have used it.
        Unreadable,
    };

    int count = 32;     ///< 1 to maxCount.
    List magnitudes{1}; ///< From the fundamental on; the square roots of the amplitudes.
    List phases{};      ///< Shares of a cycle.

    double harmonicity = 0.5; ///< -1 prefers dissonant harmonics, 1 consonant ones.
    double slope = -0.5;      ///< -1 is dark, 1 is bright.
    double fullness = 0.5;
    double fundamentalMinimum = 0.75;
    std::uint64_t seed = ZyRandomState::Draw();
    double sampleRatio = 1; ///< 0 is all made up, 1 is all from the sample.
    double samplePosition = 0.2;
    ZyString sampleFilePath;

    double postProcessSharpen = 0; ///< -1 to 1.
    double postProcessNoise = 0;
    double postProcessClean = 0;
    double postProcessCompress = 0;
    double postProcessHarmonize = 0;

    // Never stored. Copies share the buffers and plans.
    std::shared_ptr<const ZySampleBuffer> loadedSample;   ///< Null without one.
    std::shared_ptr<const ZySampleBuffer> analysedPeriod; ///< What Generate last cut out of it, or null.
    ZyString analysisStatus;                              ///< What Generate has to say about the sample.
    /// The harmonics were loaded, and come from a sample that isn't there yet. Until it is, Generate leaves them alone.
    bool awaitsSample = false;
    /// The user wants others meanwhile: if the file can't be read, they are made up without it.
    bool wantsOthers = false;
    SampleFile sampleFile = SampleFile::Unread;
    int loadCount = 0; ///< Goes up with LoadFromXml: a file that was chosen before comes too late.
    std::optional<ZyFFTPlan> periodPlan, pitchPlan; ///< Of its last transforms: the next ones find them prepared.

    /// Replaces all magnitudes and phases. Equal settings give equal results.
    void Generate();
    /// Whether Generate would have used the file at sampleFilePath. Then it is read elsewhere, and handed over.
    bool NeedsSample() const { return !loadedSample && sampleFile == SampleFile::Needed; }
    /// Generates anew. Null tells that the file can't be read, and changes only harmonics that waited for it while the
    /// user wanted others.
    void TakeSample(std::shared_ptr<const ZySampleBuffer> sample);
    /// From 1 on, the settings for Generate get new values; a smaller amount moves them at most that far.
    void Randomize(double amount);

    /// Replaces all magnitudes and phases by those of a period.
    void Analyse(const ZySignalShapes::Period& period);
    /// The sum of the harmonics in use, with a peak of 1.
    void Synthesize(ZySignalShapes::Period& period);

    void StoreToXml(ZyXMLItem& item) const;
    /// Throws for damaged lists. Forgets the loaded sample if the item names another.
    void LoadFromXml(const ZyXMLItem& item);
};
