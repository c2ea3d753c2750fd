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
    /// What it uses of a height. On a low screen it leaves out its last rows, which the list of the tracks has as well.
    int FitHeight(int room) const;

private:
    void AddNameAndColor();
    void AddCheckBox(ZyString name, const ZyString& text, bool ZyTrackLook::*member, const ZyString& help);
    void Rename();

    ZyQuorlithAudioEffectPlugin& m_analyzer;
    ZyEdit* m_name = nullptr;
    std::vector<const ZyControl*> m_spareRows;
    ZyTrackLook m_look; ///< That the controls show.
    ZyPresetBar m_presetBar{*this, m_analyzer.GetVisualPresets()};
};
