#pragma once

#include "dialogs/ZyDialogWindow.h"
#include "gui/base/ZyOnItemParams.h"
#include "modulation/editor/ZySampleLoader.h"

class ZyEnvelopeEditorControl;
class ZySignalGenerator;
struct ZyEnvelope;

/// The window "Advanced settings": a generator's custom sample, and what bends its period out of shape.
///
/// It edits the generator in place and posts OnNotify after each change, upon which its owner computes the waveform.
/// Neither of its buttons takes anything back.
class ZySignalGeneratorEditorAdvanced final : public ZyDialogWindow
{
public:
    explicit ZySignalGeneratorEditorAdvanced(std::shared_ptr<ZySignalGenerator> generator);

    // Posted after OnNotify.
    ZyEvent<ZyEventParams> OnShapeChanged; ///< The phase, one of the skews, or the halving.
    ZyEvent<ZyOnItemParams<int>> OnHarmonicLevelChanged, OnHarmonicPhaseChanged; ///< 0 is the second harmonic.

    void Refresh() override; ///< After others have changed the generator.

private:
    void AddCustomSamplePanel(ZyControl& parent);
    void AddShapePanel(ZyControl& parent);
    void AddHarmonicsPanel(ZyControl& parent);
    ZyEnvelopeEditorControl& AddTransform(const char* name, const char* caption, const char* help, ZyEnvelope& envelope,
                                          bool& isEnabled);
    void LoadCustomSample();
    void TakeChange();

    const std::shared_ptr<ZySignalGenerator> m_generator;
    ZyControl* m_customSamplePanel = nullptr;
    ZyEnvelopeEditorControl *m_shapeTransform = nullptr, *m_amplitudeTransform = nullptr;
    ZySampleLoader m_loader{*this};
};
