#pragma once

#include "core/text/ZyEnumNames.h"
#include "io/ZyCurrentPreset.h"
#include "modulation/ZyEnvelope.h"
#include "modulation/ZyHarmonics.h"
#include "modulation/ZyPeriodOperations.h"
#include "modulation/ZyStepSequence.h"

/// One period of a signal, ready to be played.
struct ZyWaveform
{
    ZySignalShapes::Period samples{}; ///< Within -1 to 1.

    /// The phase runs from 0 to 1; between the samples, it is interpolated.
    float GetValueAt(double phase) const;
};

/// The settings of an oscillator, and the period that follows from them.
///
/// A plain value without a lock: an audio thread plays a copy of the waveform. Whoever changes a setting calls
/// ComputeWaveform afterwards. Assigning keeps every member at its address. Numbers run from 0 to 1 unless they say
/// otherwise.
class ZySignalGenerator
{
public:
    static constexpr const char* presetType = "ZySignalGenerator";

    enum class Mode
    {
        Normal,
        Harmonics,
    };
    static constexpr auto modeNames = ZyEnumNames::UpTo<Mode::Harmonics>(u"Normal|Harmonics");

    /// A sine.
    ZySignalGenerator();

    Mode mode = Mode::Normal;

    // In the normal mode, the shape is morphed towards the envelope, the steps and the sample, by their depths.
    double shape = ZySignalShapes::sine; ///< 0 to 15; a fraction morphs towards the next basic shape.
    ZyEnvelope envelope;                 ///< Values from -1 to 1.
    double envelopeDepth = 0;
    ZyStepSequence steps;
    double stepDepth = 0;
    bool isCustomSampleEnabled = false;
    ZySignalShapes::Period customSample{};
    double customSampleDepth = 0; ///< Falls back to 0 without a sample.
    int sampleLoadCount = 0;      ///< Never stored. Goes up when LoadFromXml replaces the sample.
    ZyPeriodOperations operations;
    double smoothness = 0;

    ZyHarmonics harmonics; ///< All that counts in the other mode.

    ZyCurrentPreset currentPreset; ///< Only kept, for whoever shows the presets.

    void ComputeWaveform();
    const ZyWaveform& GetWaveform() const { return m_waveform; }

    /// Squeezes the whole first channel into one period. Throws for an empty sample.
    void SetCustomSample(const ZySampleBuffer& sample);
    /// Switches to the harmonics of the present waveform, and computes it anew.
    void ConvertToHarmonics();

    void StoreToXml(ZyXMLItem& item) const;
    /// Computes the waveform. Older versions stored only what counts in the item's mode: then the rest stays. So does
    /// everything when it throws.
    void LoadFromXml(const ZyXMLItem& item);

private:
    void MixSources(ZySignalShapes::Period& period) const;
    void SynthesizeShape(ZySignalShapes::Period& period) const;
    void StoreShape(ZyXMLItem& item) const;
    void LoadShape(const ZyXMLItem& item);

    ZyWaveform m_waveform;
};
