#pragma once

#include "parameters/ZyMIDIControllers.h"
#include "plugin/ZyAudioEffectPlugin.h"
#include "plugin/ZyAudioPlugin.h"
#include "plugin/ZyPresetController.h"
#include "plugin/ZyProductIdentity.h"
#include "plugin/ZyTimedControllers.h"
#include "presets/ZyPresetManager.h"
#include "presets/ZyPresetStepper.h"

/// Presents an effect to the host adapters as a plug-in: its ports, host parameters, MIDI controllers and settings.
class ZyAudioEffectPluginToAudioPluginAdapter : public ZyAudioPlugin
{
public:
    struct Options
    {
        bool surround = false;                      ///< Groups of eight channels in place of two.
        bool ordersParameters = true;               ///< Numbers them as all versions do, not as they are added.
        const ZyXMLItem* defaultSettings = nullptr; ///< In place of the effect's own.
        const char* maker = ZyProductIdentity().maker;
        const char* version = ZyProductIdentity().version;
    };

    ZyAudioEffectPluginToAudioPluginAdapter(ZyString name, std::unique_ptr<ZyAudioEffectPlugin> effect,
                                            const Options& options);

    int GetTailSize() const override { return m_effect->GetTailSize(); }
    ZyAudioEffectPlugin& GetEffect() const { return *m_effect; }
    ZyMIDIControllers& GetMIDIControllers() { return m_controllers; }
    ZyPresetController& GetPresetController() { return m_presetController; }

    // The part of the settings that presets, slots and the clipboard hold.
    void CopySettingsTo(ZyXMLItem& item) const;
    void ApplySettings(const ZyXMLItem& item, By by = By::User); ///< The host learns the new values.

    ZyPresetManager& GetPresets() { return m_presets; }
    ZyPresetManager& GetControllerPresets() { return m_controllerPresets; } ///< Of MIDI and note controllers.
    /// Loads a mix of the presets, then lets the effect mix those of its parts. False when there are too few, or it
    /// drew a damaged one.
    bool GenerateRandomSettingsSmart();
    /// Makes the effect louder by a factor, as far as its gain parameter goes. False when it has none.
    bool ChangeGain(double factor);

    /// While there is a host, a worker steps through the presets as the triggers and MIDI ask for it.
    void SetHostAdapter(ZyAudioPluginAdapter* adapter) override;
    /// Takes the steps that no worker has made yet; negative for back.
    int TakePresetSteps() { return m_presetStepper.TakeSteps(); }

    /// Where a MIDI event came from: for learning controllers from what the user moves.
    struct MIDISource
    {
        std::int16_t channel = 0; ///< 1 to 16, or 0 when nothing came.
        std::int16_t number = 0;  ///< Of the controller, as ZyController counts them, or of the note.
    };
    /// The last one since the call before.
    MIDISource TakeMovedController() { return m_movedController.exchange({}); }
    MIDISource TakePlayedNote() { return m_playedNote.exchange({}); }
    /// While the user teaches controllers, MIDI steps through no presets: one would replace what is being set.
    std::atomic<bool> isLearning = false;

    void ProcessNote(const ZyMIDINoteEvent& event) override;
    void ProcessAftertouch(ZyMIDITime time, int channel, int note, double value) override;
    void ProcessPitchBend(ZyMIDITime time, int channel, double value) override;
    bool ProcessMIDIController(ZyMIDITime time, int channel, int controller, double value) override;

protected:
    std::unique_ptr<ZyAudioEffectProcessor> CreateProcessor(const ZyEffectChannels& channels,
                                                            double sampleRate) override;
    void PrepareForProcessingOnce() override;
    void SetWorkersResting(bool areResting) override;
    void FinishRequests() override;
    int PassTime(int samples) override { return m_timedControllers.PassTime(samples); }
    bool HaveNotesMoved() override { return m_controllers.HaveNotesMoved(); }
    std::optional<ZyGoal> Foresee(const ZyParameter& parameter, int samples) const override
    {
        return m_timedControllers.Foresee(parameter, samples);
    }
    void Store(ZyXMLItem& item) const override;
    void Load(const ZyXMLItem& item) override;

    /// As ChangeSettings, for what changes many settings at once: the host learns which parameters have new values.
    void ChangeForHost(By by, const std::function<void()>& change);

    // The same part of the settings, under the instance's lock.
    void StoreSettings(ZyXMLItem& item) const;
    /// Throws before anything has changed.
    void LoadSettings(const ZyXMLItem& item,
                      ZyMIDIControllers::Others otherControllers = ZyMIDIControllers::Others::Reset,
                      std::span<const int> keptControllers = {});

private:
    /// A host parameter that steps through the presets whenever it rises over two thirds.
    struct PresetTrigger
    {
        ZyParameterFloat parameter;
        int step;
        const char* key;                   ///< In the settings.
        std::atomic<double> lastValue = 0; ///< That the audio thread has seen.
    };

    ZyPresetKind DescribePresets(const ZyString& name);
    ZyPresetKind DescribeControllerPresets(const ZyString& name);
    void ApplyPreset(const ZyXMLItem& preset, By by);
    void NamePorts(bool surround);
    void LoadChannelMode(const ZyXMLItem& item);
    void LoadPresetTriggers(const ZyXMLItem& item);
    std::array<int, 2> ListPresetTriggers() const; ///< As the host numbers them.
    void OnControllerMoved(ZyMIDITime time, int channel, int controller, double value);
    void StepByMIDI(int step);
    void AddParameters(bool ordered);
    void RebuildAutomationParameters(ZyParameterList::Temporary dynamic);
    /// Of these parameters' new values, and that its project has changed. It never hears of the preset triggers, which
    /// it may have moved meanwhile: it could play them back much later, and they would then step once more.
    void TellHost(const std::vector<int>& changed);

    std::unique_ptr<ZyAudioEffectPlugin> m_effect;
    ZyMIDIControllers m_controllers;
    ZyTimedControllers m_timedControllers{m_controllers};
    ZyPresetController m_presetController;
    std::array<PresetTrigger, 2> m_presetTriggers;
    std::atomic<MIDISource> m_movedController{};
    std::atomic<MIDISource> m_playedNote{};
    int m_settingsVersion = 0x70A00;
    ZyPresetManager m_presets, m_controllerPresets;
    ZyPresetStepper m_presetStepper{m_presets, [this](const ZyXMLItem& preset) { ApplyPreset(preset, By::Song); }};
};
