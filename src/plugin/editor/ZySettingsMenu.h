#pragma once

#include "core/threads/ZyWorker.h"
#include "gui/lists/ZyMenu.h"
#include "parameters/ZyParameterLook.h"

class ZyEditorWindow;

/// The menu behind an editor's "Settings", what its rows do, and the windows that they open.
class ZySettingsMenu
{
public:
    explicit ZySettingsMenu(ZyEditorWindow& editor) : m_editor(editor) {}

    void Show(ZyCaptionButton& button);
    void RefreshWindows(); ///< The instance's settings have changed.
    void CancelWork();

private:
    void AddWindowRows();
    void AddDefaultRows();
    void AddEditorModeRows();
    void AddWebRows();
    void AddRow(int id, const ZyString& title, const ZyString& description, ZyStdIcon icon);
    void RunCommand(int id);

    void ShowWindow(std::unique_ptr<ZyWindow>& holder, std::unique_ptr<ZyWindow> window);
    void SetDefaultSize();
    void ResetDefaultSizeAndStyle();
    void SetDefaultSettings();
    void SetEditorMode(ZyEditorMode mode);
    void CheckForUpdates();
    void OfferUpdate(const ZyString& version);
    void OpenPage(const ZyString& path);
    void ContactSupport();
    void MailSupport();
    void Tell(const ZyString& message);
    bool Ask(const ZyString& question);

    ZyEditorWindow& m_editor;
    std::unique_ptr<ZyMenu> m_menu;
    std::unique_ptr<ZyWindow> m_settingsWindow, m_midiWindow;
    ZyWorker m_opener;
};
