#pragma once

#include "graphs/ZyAxisRenderer.h"
#include "graphs/ZyBarGraph.h"
#include "gui/base/windows/ZyWindow.h"
#include "modulation/ZySignalGenerator.h"
#include "modulation/editor/ZyEditorParts.h"
#include "modulation/editor/ZySampleLoader.h"
#include "presets/editor/ZyPresetBar.h"

class ZyMenu;

/// Edits a signal generator: its shape, or its harmonics. It opens the windows for all else, and has presets once it
/// has a caption.
///
/// It edits the generator in place, so no other thread may use that. After each change it computes the waveform and
/// posts OnNotify. Others on the GUI thread may change the generator at any time, and then call Refresh.
class ZySignalGeneratorEditor final : public ZyControl
{
public:
    /// Without a generator it has one of its own. A wide editor has two shape controls in a row; they are never knobs.
    explicit ZySignalGeneratorEditor(ZyString name = {}, std::shared_ptr<ZySignalGenerator> generator = {},
                                     ZyValueControlKind kind = ZyValueControlKind::Tracker, bool isWide = false);
    ~ZySignalGeneratorEditor() override;

    ZySignalGenerator& GetGenerator() const { return *m_generator; }
    ZyPresetManager& GetPresets() { return m_presets; }

    // Which control the user has changed. Presets, modes and the like post only OnNotify. Items are indices.

    ZyEvent<ZyEventParams> OnTrackersChanged;     ///< One of the four shape controls.
    ZyEvent<ZyEventParams> OnViewerChanged;       ///< The phase, in the picture of the waveform.
    ZyEvent<ZyEventParams> OnAdvancedChanged;     ///< The phase, a skew or the halving.
    ZyEvent<ZyEventParams> OnEnvelopeChanged;     ///< The custom shape.
    ZyEvent<ZyEventParams> OnHarmonicsRandomized; ///< The settings from which the harmonics are generated.
    ZyEvent<ZyOnItemParams<int>> OnStepChanged, OnStepTypeChanged;
    ZyEvent<ZyOnItemParams<int>> OnAdvancedItemChangedEven; ///< The level of a harmonic of the shape.
    ZyEvent<ZyOnItemParams<int>> OnAdvancedItemChangedOdd;  ///< Its phase.
    ZyEvent<ZyOnItemParams<int>> OnMagnitudeChanged, OnPhaseChanged;

    // One of each. Those that read files stay when they are closed, and still take what they were reading.

    void OpenAdvancedEditor();
    void OpenStepSequencer();
    void OpenHarmonicsGenerator();
    void EditEnvelope(); ///< Returns when its window is closed.

    /// Computes the waveform, and shows all settings again, also in the open windows.
    void Refresh() override;
    /// "type" names a basic shape; an unknown one throws.
    void LoadFromXml(const ZyXMLItem& item) override;
    /// The state holds the whole generator. Where that belongs to a project, call SetStoresState(false).
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;
    void GetHelpText(ZyHelpDescription& help) const override;

private:
    using Mode = ZySignalGenerator::Mode;

    void AddModeButtons();
    ZyButton& AddModeButton(Mode mode, ZyContentData icon, const char* help);
    void AddShapeControls(ZyControl& page, bool isWide);
    ZyControlValue& AddShapeControl(ZyControl& panel, const char* name, const char* label,
                                    std::unique_ptr<ZyValue> value);
    void AddViewer(ZyControl& page);
    void AddHarmonicsControls(ZyControl& page);
    void AddHarmonicsGraph(ZyControl& page, const char* name, const char* help, ZyBarGraph& graph,
                           ZyHarmonics::List& values, ZyEvent<ZyOnItemParams<int>>& event);

    ZyPresetKind MakePresetKind();
    void RandomizeHarmonics();
    void TakeRandomHarmonics();
    void ShowSignalTypeMenu();
    void TakeSignalType(std::int64_t id);
    void PutWindow(std::unique_ptr<ZyWindow>& place, std::unique_ptr<ZyWindow> window);
    void OpenWindow(ZyWindow& window);
    void TakeChange();
    void UpdateModeControls();
    void UpdateHarmonicsAxis();

    const std::shared_ptr<ZySignalGenerator> m_generator;
    const ZyValueControlKind m_kind;
    std::array<ZyControl*, 2> m_pages{}; ///< By mode.
    std::array<ZyButton*, 2> m_modeButtons{};
    ZyButton* m_convertButton = nullptr;
    ZyAxisRendererIntegers m_harmonicAxis;
    int m_labelledHarmonics = 0;
    ZyBarGraph m_magnitudes, m_phases;

    ZyPresetManager m_presets{MakePresetKind()};
    ZyPresetBar m_presetBar{*this, m_presets};
    std::unique_ptr<ZyWindow> m_advancedWindow, m_stepSequencerWindow, m_harmonicsGeneratorWindow;
    ZyWeakPointer<ZyWindow> m_envelopeWindow;
    std::unique_ptr<ZyMenu> m_signalTypeMenu;
    ZySampleLoader m_loader{*this};
};
