#pragma once

#include "gui/base/windows/ZyWindow.h"
#include "presets/editor/ZyPresetBar.h"

#include <array>

class ZyAudioEffectPluginToAudioPluginAdapter;
class ZyControllersPanel;
class ZyMIDISection;

/// The window "MIDI settings": controllers, notes and the preset switch trigger of one instance.
///
/// Only the switches "Learn" are its own. They count from the moment of the click until they are switched off, the user
/// goes on to another one after they have learned, or the window closes.
class ZyControllerEditor final : public ZyWindow
{
public:
    explicit ZyControllerEditor(ZyAudioEffectPluginToAudioPluginAdapter& plugin);

    /// Makes one of the controllers the current one, and may let it learn from now on. Ignores an index that none has.
    void ChooseController(int index, bool learns);

    void ShowModeless(ZyControl* owner) override;
    void Refresh() override;

private:
    template <typename Section>
    Section& AddSection();
    void OnTimer() override { Refresh(); }
    void OnHidden() override;
    std::array<ZyMIDISection*, 3> ListSections() const;
    void FinishLearning();
    void Learn();

    ZyAudioEffectPluginToAudioPluginAdapter& m_plugin;
    ZyControllersPanel& m_controllers;
    ZyMIDISection &m_notes, &m_trigger;
    ZyPresetBar m_presetBar;
};
