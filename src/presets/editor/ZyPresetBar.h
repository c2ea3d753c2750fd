#pragma once

#include "presets/ZyPresetManager.h"
#include "presets/editor/ZyPresetPicture.h"

class ZyButton;
class ZyCaptionButton;
class ZyLayout;
class ZyPresetWindow;

/// The buttons through which a control offers the presets of what it edits, and the window that they open.
///
///     ZyPresetManager m_presets{{.type = "zycolor", .store = ..., .load = ..., .asksForName = false}};
///     ZyPresetBar m_presetBar{*this, m_presets, DrawSwatch};
///     ...
///     m_presetBar.AddRandomButton();
///     m_presetBar.AddToCaption();
///     m_presets.OnNotify.Connect(*this, &Editor::ShowLoadedPreset);
///
/// Make it a member of its owner; the manager must outlive it. It shows the user what fails.
class ZyPresetBar final : public ZyEventTarget
{
public:
    /// Without a picture, presets are shown by their names.
    ZyPresetBar(ZyControl& owner, ZyPresetManager& manager, ZyPresetPicture picture = {});
    ~ZyPresetBar() override;

    enum class Opens
    {
        Window, ///< With Ctrl, it loads a random preset instead.
        Menu,
    };

    /// "Presets" and two arrows. Returns the first.
    ZyCaptionButton& AddToCaption(Opens opens = Opens::Window);
    /// Only that first button, as an icon.
    ZyCaptionButton& AddIconToCaption(Opens opens = Opens::Window);
    /// "Random" in the caption, which loads a mix of presets. It belongs before the others.
    ZyCaptionButton& AddRandomButton();
    /// "Presets" and two arrows, as children of the owner in one of its layouts. Returns the first, which stretches
    /// until its placement says otherwise.
    ZyButton& AddButtons(ZyLayout& layout, Opens opens = Opens::Menu);

    // What the buttons do.

    void OpenWindow(); ///< A new one, in place of the one before.
    void OpenMenu();   ///< The presets of the top folder. Returns when the user has chosen.
    void Step(int step);
    void Randomize();

private:
    ZyCaptionButton& AddPresetsButton(ZyContentData content, Opens opens);
    ZyCaptionButton& AddCaptionButton(ZyString name, ZyContentData content, const ZyString& help,
                                      std::function<void()> action);
    ZyButton& AddButton(ZyLayout& layout, ZyString name, ZyContentData content, std::function<void()> action);
    void Open(Opens opens);
    void Try(const std::function<void()>& action);

    ZyControl& m_owner;
    ZyPresetManager& m_manager;
    const ZyPresetPicture m_picture;
    std::unique_ptr<ZyPresetWindow> m_window;
};
