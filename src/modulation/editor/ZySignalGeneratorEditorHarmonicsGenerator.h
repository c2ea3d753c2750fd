#pragma once

#include "dialogs/ZyDialogWindow.h"
#include "graphs/ZyAudioImageGraph.h"
#include "graphs/ZyAxisRenderer.h"
#include "graphs/ZyLineGraphVertical.h"
#include "modulation/editor/ZyEditorParts.h"
#include "modulation/editor/ZySampleLoader.h"

class ZyEdit;
struct ZyHarmonics;

/// The window "Harmonics generator": the settings from which harmonics are made up, or taken from a sample.
///
/// After each change it generates them anew, in place, and posts OnNotify; then its owner computes the waveform.
class ZySignalGeneratorEditorHarmonicsGenerator final : public ZyDialogWindow
{
public:
    /// Reads the sample that the settings name, but leaves the harmonics as they are.
    ZySignalGeneratorEditorHarmonicsGenerator(std::shared_ptr<ZyHarmonics> harmonics, ZyValueControlKind kind);

    ZyEvent<ZyEventParams> OnSettingChanged; ///< Posted after OnNotify, for the ten value controls.

    void Refresh() override; ///< After others have changed the settings.

private:
    /// A waveform, and the samples that it needs.
    struct Picture
    {
        void Show(const std::shared_ptr<const ZySampleBuffer>& sample);

        std::shared_ptr<const ZySampleBuffer> shown;
        ZyAudioImageGraph graph;
    };

    void AddGeneratorPanel();
    void AddPostProcessorPanel();
    void AddAnalyzerPanel();
    void AddSetting(ZyControl& panel, const char* name, const char* label, std::unique_ptr<ZyValue> value,
                    const char* help);
    void AddLog(ZyControl& panel);
    ZyGraphEditor& AddGraphEditor(ZyControl& panel, const char* name, const char* caption, const char* help);
    void AnalyseAudioFile();
    void ReloadSample();
    void Regenerate();

    const std::shared_ptr<ZyHarmonics> m_harmonics;
    const ZyValueControlKind m_kind;
    ZyAxisRendererPercents m_levelAxis;
    Picture m_sample, m_period;
    ZyLineGraphVertical m_positionLine;
    ZyEdit* m_log = nullptr;
    ZySampleLoader m_loader{*this};
};
