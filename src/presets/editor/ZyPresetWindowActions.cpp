// What the buttons of the preset window do. Each holds on to its folder or preset while it asks the user, since the
// window may show a newer reading of the list by the time of the answer.

#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "dialogs/ZyFileDialog.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "presets/ZyPresetElements.h"
#include "presets/ZyPresetManager.h"
#include "presets/editor/ZyAskForNewPreset.h"
#include "presets/editor/ZyPresetFolderTree.h"
#include "presets/editor/ZyPresetListBox.h"
#include "presets/editor/ZyPresetWindow.h"

namespace
{
std::optional<ZyString> AskForArchive(bool isSaving, ZyControl& owner)
{
    return ZyFileDialog::AskForPath(
        {.name = "ExportPresets",
         .isSaving = isSaving,
         .title = ZyTranslate(isSaving ? "Export preset directory" : "Import preset directory"),
         .filters = {{ZyTranslate("Preset directories"), {"zypresets"}}}},
        &owner);
}
} // namespace

bool ZyPresetWindow::Confirm(const char* question)
{
    return ZyMessageDialogWindow::ShowQuestion(ZyTranslate(question), this);
}

void ZyPresetWindow::OnNewFolder()
{
    const ZyListedItem parent = m_tree.GetSelectedFolder();
    if (const auto name = ZyAskForPresetName("Enter name of the new folder", ZyTranslate("New folder "), *this))
        ShowFolder(m_list.AddFolder(*parent, *name));
}

void ZyPresetWindow::OnRenameFolder()
{
    const ZyListedItem folder = m_tree.GetSelectedFolder();
    if (const auto name = ZyAskForPresetName("Enter new name of the folder", folder->GetAttribute("Name"), *this))
    {
        m_tree.ShowRenamedFolder(m_list.RenameFolder(*folder, *name));
        Refresh();
    }
}

void ZyPresetWindow::OnDeleteFolder()
{
    const ZyListedItem folder = m_tree.GetSelectedFolder();
    if (Confirm("Are you sure you want to delete selected folder including all presets and subfolders?"))
        ShowFolder(m_list.DeleteFolder(*folder));
}

void ZyPresetWindow::OnExportDirectory()
{
    const ZyListedItem folder = m_tree.GetSelectedFolder();
    if (const auto path = AskForArchive(true, *this))
        m_list.ExportFolder(*folder, *path);
}

void ZyPresetWindow::OnImportDirectory()
{
    const ZyListedItem folder = m_tree.GetSelectedFolder();
    const auto path = AskForArchive(false, *this);
    if (!path)
        return;
    const ZyForeignPresets archive = m_manager.ReadArchive(*path);
    ZyString question = ZyTranslate("This function will replace remove all presets in selected directory and replace "
                                    "them with presets loaded from the file. Are you sure you want to continue?");
    if (archive.leftOut > 0)
        question = ZyFormat(ZyTranslate("Presets in the file that are too large and will be left out: {0}."),
                            archive.leftOut) +
                   "\n\n" + question;
    if (!ZyMessageDialogWindow::ShowQuestion(question, this))
        return;
    const ZyListedItem filled = m_list.ImportFolder(*folder, archive.list);
    ShowFolder({filled, &ZyGetTopFolder(*filled)});
}

void ZyPresetWindow::OnLoadPreset()
{
    if (const ZyListedItem preset = m_listBox.GetSelectedPreset())
        m_manager.LoadPreset(*preset);
}

void ZyPresetWindow::OnAddPreset()
{
    const ZyListedItem folder = m_tree.GetSelectedFolder();
    if (std::optional<ZyXMLItem> preset = ZyAskForNewPreset(m_manager, m_listBox.GetItemCount(), *this))
        FinishWith(m_list.AddPreset(*folder, std::move(*preset)));
}

void ZyPresetWindow::OnReplacePreset()
{
    const ZyListedItem preset = m_listBox.GetSelectedPreset();
    if (preset && Confirm("Are you sure you want to replace selected preset?"))
        FinishWith(m_list.ReplacePreset(*preset, m_manager.MakeReplacement(*preset)));
}

void ZyPresetWindow::FinishWith(const ZyListedItem& preset)
{
    m_manager.FinishStoring(*preset);
    Close(ZyModalValue::Cancel);
}

void ZyPresetWindow::OnDeletePreset()
{
    const ZyListedItem preset = m_listBox.GetSelectedPreset();
    if (preset && Confirm("Are you sure you want to delete selected preset?"))
        ShowFolder(m_list.DeletePreset(*preset));
}
