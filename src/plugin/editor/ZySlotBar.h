#pragma once

#include "gui/controls/ZyPanel.h"

class ZyContentData;
class ZySelector;
class ZyTarvelonAudioEffectPlugin;

/// The bottom of an editor: the slots "A" to "H", the way back to the one before, and copying and pasting of settings.
class ZySlotBar final : public ZyContainer
{
public:
    explicit ZySlotBar(ZyTarvelonAudioEffectPlugin& plugin);

    void Refresh() override; ///< Shows the slot that MIDI or a loaded project has chosen.

private:
    void AddSelector();
    void AddButton(const char* name, ZyContentData content, const ZyString& help, void (ZySlotBar::*action)());
    void ChoosePreviousSlot();
    void CopySettingsToClipboard();
    void PasteSettingsFromClipboard();

    ZyTarvelonAudioEffectPlugin& m_plugin;
    ZyLayout& m_row;
    ZySelector& m_selector;
    int m_shownSlot = -1;
};
