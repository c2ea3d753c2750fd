#pragma once

#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "gui/controls/ZyPanel.h"
#include "presets/editor/ZyPresetBar.h"

class ZyEdit;

/// "This instance": how the editor's own track looks in all editors.
class ZyInstancePanel final : public ZyPanel
{
public:
    explicit ZyInstancePanel(ZyQuorlithAudioEffectPlugin& analyzer);

    /// Shows a look that has changed elsewhere.
    void FollowLook();

private:
    void AddNameAndColor();
    void AddCheckBox(ZyString name, const ZyString& text, bool ZyTrackLook::*member, const ZyString& help);
    void Rename();

    ZyQuorlithAudioEffectPlugin& m_analyzer;
    ZyEdit* m_name = nullptr;
    ZyTrackLook m_look; ///< That the controls show.
    ZyPresetBar m_presetBar{*this, m_analyzer.GetVisualPresets()};
};
