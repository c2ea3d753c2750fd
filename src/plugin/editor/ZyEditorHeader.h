#pragma once

#include "gui/base/ZyCaptionButton.h"
#include "gui/lists/ZyMenu.h"
#include "presets/editor/ZyPresetBar.h"

class ZyAudioPlugin;

/// Fills an editor's caption: name and version, the presets, Bypass, "!", the channel mode and Settings. The editor
/// owns both the buttons and this object.
class ZyEditorHeader
{
public:
    ZyEditorHeader(ZyControl& editor, ZyAudioPlugin& plugin, ZyPresetManager& presets);

    ZyCaptionButton& GetSettingsButton() const { return *m_settings; }
    /// Shows what the host or another window has changed.
    void Update();

private:
    void AddBypass();
    ZyCaptionButton& AddButton(const char* name, const ZyString& text, ZyString help);
    ZyCaptionButton& AddMenuButton(const char* name, const ZyString& text, const char* document);
    void ShowChannelModeMenu();

    ZyControl& m_editor;
    ZyAudioPlugin& m_plugin;
    ZyPresetBar m_presetBar;
    ZyCaptionButton* m_bypass = nullptr;
    ZyCaptionButton* m_channelMode = nullptr;
    ZyCaptionButton* m_settings = nullptr;
    bool m_showsBypass = false;
    std::unique_ptr<ZyMenu> m_menu;
};
