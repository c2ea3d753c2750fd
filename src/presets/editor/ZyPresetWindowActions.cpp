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

#include <algorithm>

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

// The label is the tree's, so that the top folder appears here under the same name as there.
ZyString CountPresets(const ZyXMLItem& folder)
{
    return ZyFormat(ZyTranslate("Presets in \"{0}\": {1}"), ZyPresetFolderTree::GetLabel(folder).GetText(),
                    ZyCollectPresets(folder).size());
}

/// What has moved up where that one was deleted, the last one before it, or else the parent.
ZyListedItem FindNeighbour(const ZyListedItem& parent, const ZyXMLItem& deleted)
{
    // The deleted folder is still in the old reading and `parent` is from the new one, so both
    // rows of folders are walked in step until the old one reaches it. If B goes from A, B, C, the
    // second pass pairs B with C and stops at C. If C goes, the walk ends at B. If no folder is
    // left, the parent remains.
    auto before = ZyGetPresetFolders(*deleted.GetParent());
    auto left = ZyGetPresetFolders(*parent);
    const ZyXMLItem* neighbour = parent.get();
    for (auto old = before.begin(), each = left.begin(); each != left.end(); ++old, ++each)
    {
        neighbour = &*each;
        if (&*old == &deleted)
            break;
    }
    return {parent, neighbour};
}
} // namespace

/// It is named as the list shows it: the program may have selected it, and not the user.
bool ZyPresetWindow::ConfirmLossOfPreset(const char* question)
{
    // There must be a selected row; callers make sure of that by asking for the preset first.
    const ZyContentData& preset = m_listBox.GetSelectedItem()->GetContent();
    const ZyString name = preset.GetText();
    // An entry without text is a mere picture, so the question shows the picture in place of a
    // name.
    if (name.IsEmpty())
        return ZyMessageDialogWindow::ShowQuestion(ZyTranslate(question), this, ZyModalValue::No, {}, preset);
    return ZyMessageDialogWindow::ShowQuestion(ZyTranslate(question) + "\n\n\"" + name + "\"", this);
}

void ZyPresetWindow::OnNewFolder()
{
    const ZyListedItem parent = m_tree.GetSelectedFolder();
    // The new folder gets selected, and where it comes from a newer reading, the tree is rebuilt
    // around it.
    if (const auto name = ZyAskForPresetName("Enter name of the new folder", ZyTranslate("New folder "), *this))
        ShowFolder(m_list.AddFolder(*parent, *name));
}

void ZyPresetWindow::OnRenameFolder()
{
    const ZyListedItem folder = m_tree.GetSelectedFolder();
    if (const auto name = ZyAskForPresetName("Enter new name of the folder", folder->GetAttribute("Name"), *this))
    {
        m_tree.ShowRenamedFolder(m_list.RenameFolder(*folder, *name));
        // The tree was called directly here and not through ShowFolder, so the list box and the
        // buttons still have to follow.
        Refresh();
    }
}

void ZyPresetWindow::OnDeleteFolder()
{
    const ZyListedItem folder = m_tree.GetSelectedFolder();
    const ZyString question =
        ZyTranslate("Are you sure you want to delete selected folder including all presets and subfolders?") + "\n\n" +
        CountPresets(*folder);
    // An empty folder goes without a question. The old element is still held by `folder` after the
    // deletion, which FindNeighbour needs to find its place. It also needs the folder to have a
    // parent; Run refreshes before the action, and that disables the button for the top folder.
    if (folder->GetSubItems().empty() || ZyMessageDialogWindow::ShowQuestion(question, this))
        ShowFolder(FindNeighbour(m_list.DeleteFolder(*folder), *folder));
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
    // Read before the question, so that it can name the numbers, and so that a file that can't be
    // read fails while the folder is still untouched.
    const ZyForeignPresets archive = m_manager.ReadArchive(*path);
    ZyString warning;
    if (archive.leftOut > 0)
        warning = ZyFormat(ZyTranslate("Presets in the file that are too large and will be left out: {0}."),
                           archive.leftOut) +
                  "\n\n";
    if (!folder->GetSubItems().empty())
        warning += ZyTranslate("This function will remove all presets in selected directory and replace them with "
                               "presets loaded from the file.") +
                   " ";
    const ZyString question = warning + ZyTranslate("Are you sure you want to continue?") + "\n\n" +
                              CountPresets(*folder) + "\n" +
                              ZyFormat(ZyTranslate("Presets in the file: {0}"), ZyCollectPresets(archive.list).size());
    // The warning is empty only if no preset is left out and the folder holds nothing. Then
    // nothing can be lost, and the import starts without a question.
    if (warning.IsEmpty() || ZyMessageDialogWindow::ShowQuestion(question, this))
        ShowFolder(m_list.ImportFolder(*folder, archive.list)); // Not the top, which the next file would replace.
}

void ZyPresetWindow::OnLoadPreset()
{
    // Enter can get here with an empty list, where there is no preset to load.
    if (const ZyListedItem preset = m_listBox.GetSelectedPreset())
        m_manager.LoadPreset(*m_list.ReadPreset(*preset)); // The user wants what it holds now.
}

void ZyPresetWindow::OnAddPreset()
{
    const ZyListedItem folder = m_tree.GetSelectedFolder();
    // After a cancel the window stays open; only a stored preset closes it.
    if (std::optional<ZyXMLItem> preset = ZyAskForNewPreset(m_manager, m_listBox.GetItemCount(), *this))
        FinishWith(m_list.AddPreset(*folder, std::move(*preset)));
}

void ZyPresetWindow::OnReplacePreset()
{
    const ZyListedItem preset = m_listBox.GetSelectedPreset();
    // The replacement is made after the answer, from the settings as they are by then.
    if (preset && ConfirmLossOfPreset("Are you sure you want to replace selected preset?"))
        FinishWith(m_list.ReplacePreset(*preset, m_manager.MakeReplacement(*preset)));
}

// The window closes last. If FinishStoring throws, it is still open for Run to show the message.
void ZyPresetWindow::FinishWith(const ZyListedItem& preset)
{
    m_manager.FinishStoring(*preset);
    Close(ZyModalValue::Cancel);
}

void ZyPresetWindow::OnDeletePreset()
{
    const ZyListedItem preset = m_listBox.GetSelectedPreset();
    if (!preset || !ConfirmLossOfPreset("Are you sure you want to delete selected preset?"))
        return;
    // Taken before ShowFolder fills the list anew. Of five rows, deleting row 1 selects the new
    // row 1, and deleting row 4 gives min(4, 3), the new last one. An emptied list gives -1.
    const int row = m_listBox.GetCurrentIndex();
    ShowFolder(m_list.DeletePreset(*preset));
    m_listBox.SetCurrentIndex(std::min(row, m_listBox.GetItemCount() - 1)); // Not the first after the last.
}
