#pragma once

#include "plugin/editor/ZyEditorHeader.h"
#include "plugin/editor/ZyHostScale.h"
#include "plugin/editor/ZyPluginEditor.h"
#include "plugin/editor/ZySettingsMenu.h"

/// An editor's window with all its controls: the header, the parameters, the effect's own view and the slots.
///
/// It lives until its last dialog has returned, and holds the instance as long.
class ZyEditorWindow final : public ZyWindow
{
public:
    /// The size is the least that the whole window has in a style that is not enlarged.
    ZyEditorWindow(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin, ZySize size, ZyPluginEditor::Fill fill,
                   Kind kind = Kind::Embedded);
    ~ZyEditorWindow() override;

    ZyTarvelonAudioEffectPlugin& GetPlugin() const { return *m_plugin; }

    /// Without a window of the host's, one that is not embedded opens by itself.
    void OpenIn(std::uintptr_t hostWindow);
    void CloseEditor();
    /// What the host should give the editor.
    ZyHostSize GetHostSize() const { return m_hostScale.ToHost(GetCurrentSize()); }
    ZyHostSize GetLeastHostSize() const { return m_hostScale.ToHost(GetMinimalSize()); }
    void SetHostSize(ZyHostSize size);

    /// Makes the controls anew for another editor mode. The window stays as large as it was, where they have room.
    void RebuildEditor(ZyEditorMode mode);
    ZyEditorMode GetEditorMode() const { return m_mode; }

    /// Shows what has changed in the instance. The open window does so twenty times a second.
    void ProcessUpdate();

    ZyVector2DT<bool> GetAdaptSize() const override { return {true, true}; }

private:
    void OnTimer() override;
    void OnResized() override;
    void OnSeen() override { m_hostScale.BeSeen(); }
    ZySize GetLeastSizeInHost() const override { return m_hostScale.GetLeastSize(GetMinimalSize()); }
    ZySize LimitMinimalSize(ZySize needed) override;
    void OnStyleChanged() override;
    void BuildContents();
    void TakeDefaultSize();
    void ReturnToChosenSize();
    void AskFor(ZySize size);
    unsigned GetSharedEditCount() const;
    void ReportSharedEdits();
    void FollowMouse();

    const std::shared_ptr<ZyTarvelonAudioEffectPlugin> m_plugin;
    const ZySize m_leastSize;
    const ZyPluginEditor::Fill m_fill;
    ZyHostScale m_hostScale;
    ZyEditorMode m_mode;
    ZyControl& m_root;
    ZyControl& m_slots;
    ZyControl* m_parameters = nullptr;
    ZyEffectView* m_view = nullptr;
    unsigned m_settingsRevision = 0; ///< Of the settings that the controls show.
    unsigned m_sharedEditCount = 0;  ///< That the host knows of.
    ZyEvent<ZyEventParams> m_gestureEnds;
    int m_stepsToGestureEnd = 0;
    ZyEditorHeader m_header;
    ZySettingsMenu m_settingsMenu;
};
