#pragma once

#include "gui/base/windows/ZyWindow.h"
#include "presets/ZyPresetList.h"
#include "presets/editor/ZyPresetPicture.h"

class ZyButton;
class ZyPresetFolderTree;
class ZyPresetListBox;
class ZyPresetManager;
class ZySplitter;

/// All presets of one type: the folders, the presets of the selected one, and what can be done with both.
///
/// It shows the list as it was when the window was made, or after its last action. Each action is saved at once, with
/// whatever others have changed meanwhile. A preset that is loaded elsewhere gets selected. The manager must outlive
/// the window.
class ZyPresetWindow final : public ZyWindow
{
public:
    explicit ZyPresetWindow(ZyPresetManager& manager, ZyPresetPicture picture = {});

    /// Tells of a list that could not be read, and starts the online exchange when it is due.
    void ShowModeless(ZyControl* owner) override;
    void Refresh() override;
    /// The manager's current preset wins over the stored selection.
    void LoadState(const ZyXMLItem& state) override;

private:
    using Action = void (ZyPresetWindow::*)();

    int GetSpareHeight() const override;
    ZyPresetFolderTree& AddFolderTree();
    ZyPresetListBox& AddListBox(ZyPresetPicture picture);
    ZyButton& AddButton(ZyControl& bar, const char* caption, ZyStdIcon icon, Action action);
    void OpenList();
    void ReadListAgain();
    void ShowLoadedPreset();
    void ShowFolder(const ZyListedItem& folder);
    void ShowPreset(const ZyListedItem& preset);
    void ExchangeIfDue();
    void Run(Action action);

    void OnNewFolder();
    void OnRenameFolder();
    void OnDeleteFolder();
    void OnExportDirectory();
    void OnImportDirectory();
    void OnLoadPreset();
    void OnAddPreset();
    void OnReplacePreset();
    void OnDeletePreset();
    void FinishWith(const ZyListedItem& preset);
    bool ConfirmLossOfPreset(const char* question); ///< Of the selected one.

    ZyPresetManager& m_manager;
    const ZyPresetList& m_list;
    ZySplitter& m_splitter;
    std::vector<ZyButton*> m_subfolderButtons, m_presetButtons; ///< Those that need one.
    ZyPresetFolderTree& m_tree;
    ZyPresetListBox& m_listBox;
    ZyListedItem m_pendingPreset; ///< Until the stored state has been loaded.
    std::optional<ZyString> m_openingFailure;
    ZyEvent<ZyEventParams> m_shown;
};
