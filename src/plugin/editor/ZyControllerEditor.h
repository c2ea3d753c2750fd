#pragma once

#include "gui/base/ZyWindow.h"
#include "presets/editor/ZyPresetBar.h"

class ZyAudioEffectPluginToAudioPluginAdapter;
class ZyMIDISection;

/// The window "MIDI settings": controllers, notes and the preset switch trigger of one instance.
///
/// Only the switches "Learn" are its own. They count from the moment of the click until they are switched off or the
/// window closes.
class ZyControllerEditor final : public ZyWindow
{
public:
    explicit ZyControllerEditor(ZyAudioEffectPluginToAudioPluginAdapter& plugin);

    void ShowModeless(ZyControl* owner) override;
    void Refresh() override;

private:
    template <typename Section>
    Section& AddSection();
    void OnTimer() override { Refresh(); }
    void OnHidden() override;
    void Learn();

    ZyAudioEffectPluginToAudioPluginAdapter& m_plugin;
    ZyMIDISection &m_controllers, &m_notes, &m_trigger;
    ZyPresetBar m_presetBar;
};
