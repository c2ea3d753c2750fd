#include "dialogs/ZyFileDialog.h"

#include "core/files/ZyFile.h"
#include "core/text/ZyTranslate.h"
#include "dialogs/ZyDirectoryTreeControl.h"
#include "dialogs/ZyFileListBox.h"
#include "dialogs/ZyFilePrompts.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZyStatic.h"
#include "gui/edits/ZyEdit.h"
#include "gui/lists/ZyMenu.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <utility>

namespace
{
constexpr int usualRows = 16, fewestRows = 4; ///< In both halves of the selector.
} // namespace

ZyFileDialog::ZyFileDialog(ZyFileRequest request)
    : ZyDialogWindow(request.name, request.title),
      m_request(std::move(request)),
      m_pathEdit(AddChild<ZyEdit>("path")),
      m_selector(AddChild<ZyFileSelector>("fileselector", m_request.rootPath, m_request.filters, m_request.options)),
      m_firstRoot(m_selector.GetTree().GetRootPath())
{
    const ZyRect screen = GetWorkArea();
    const ZySize wanted = GetStyle().Scale({screen.GetWidth() / 3, screen.GetHeight() / 3});
    SetSize({std::min(wanted.x, screen.GetWidth()), std::min(wanted.y, screen.GetHeight())});
    SetStoresChildrenState(false);
    SetCollectsHelp(false);
    SetHelp(ZyTranslate(
        "<p><name>File selection window</name> serves to select a file to save data to or load from. You can see a "
        "file selector in the middle of the window. File selector contains a directory tree you use to move across "
        "the file system. In many cases the range is limited to a subtree to maintain better organisation. Next to "
        "the tree you can see list of files present in selected directory. There is a splitter between both of them "
        "you can use to change size of both of the lists.</p>"));
    SetUpPathRow();
    SetUpSelector();
    if (m_request.isSaving)
        AddFileNameRow();
    if (!m_request.filters.empty())
        AddFilterButton();
    m_customPanel = &AddChild<ZyContainer>("custom");
    AddBottomRow().AddControl(*m_customPanel);
    AddButtons();
    ApplyFilter(0);
    if (IsUnlimited()) // Users can write nothing at the top of the file system.
        m_selector.SetFolder(ZyFile::FromNative(ZyGetSystemFolder(ZySystemFolder::Documents)));
    ShowCurrentFolder();
}

ZyFileDialog::~ZyFileDialog() = default;

ZyModalValue ZyFileDialog::ShowModal(ZyControl* owner)
{
    if (std::exchange(m_wasShown, true))
        m_selector.UpdateFileList(m_selector.GetSelectedItemText());
    return ZyDialogWindow::ShowModal(owner);
}

std::optional<ZyString> ZyFileDialog::AskForPath(ZyFileRequest request, ZyControl* owner)
{
    ZyFileDialog dialog(std::move(request));
    if (dialog.ShowModal(owner) != ZyModalValue::Ok)
        return std::nullopt;
    return dialog.GetSelectedPath();
}

// The controls, from the top down.

void ZyFileDialog::SetUpPathRow()
{
    ZyStatic& label = ZyStatic::CreateLabel(*this, ZyTranslate("Path"), m_pathEdit);
    if (m_request.isSaving)
        label.MakeRoomFor(ZyTranslate("Filename"));
    m_pathEdit.SetHelp(
        ZyTranslate("<name>Path</name> contains current path. Write a different one and press enter to get into it."));
    m_pathEdit.OnEnter.Connect(*this, [this] { GoToTypedFolder(); });
    m_pathEdit.Show(m_request.options.showsTree);
}

void ZyFileDialog::SetUpSelector()
{
    ZyDirectoryTreeControl& tree = m_selector.GetTree();
    ZyFileListBox& list = m_selector.GetList();
    tree.SetMinimalVisibleRows(usualRows);
    list.SetMinimalVisibleRows(usualRows);
    list.SetMinimalClientSize({280, 0});
    SetOverlayControl(&m_selector);
    m_selector.OnFolderChanged.Connect(*this, [this] { ShowCurrentFolder(); });
    tree.OnClick.Connect(*this, [this, &tree](const ZyOnClickParams& click) {
        if (tree.HitsSelectedItem(click)) // Who clicks the folder that is shown has dropped what was typed as well.
            ShowCurrentFolder();
    });
    m_selector.OnFileClicked.Connect(*this, [this] { TakeSelectedFileName(); });
    m_selector.OnFileActivated.Connect(*this, [this] {
        TakeSelectedFileName();
        AcceptSelection();
    });
    list.OnSelectionChanged.Connect(*this, [this, &list] {
        if (list.HasFocus()) // The user has moved it, not the stored state.
            TakeSelectedFileName();
    });
    list.SetFocus();
}

int ZyFileDialog::GetSpareHeight() const { return (usualRows - fewestRows) * m_selector.GetList().GetItemHeight(); }

/// Below the rows that are there.
ZyLayout& ZyFileDialog::AddBottomRow()
{
    auto& row = AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom);
    MoveLastLayoutTo(0);
    return row;
}

void ZyFileDialog::AddFileNameRow()
{
    m_fileNameEdit = &AddChild<ZyEdit>("filename");
    m_fileNameEdit->SetHelp(
        ZyTranslate("<name>Filename</name> contains current filename to save data to. It is modified automatically "
                    "when you select an existing file or you can modify it manually."));
    m_fileNameEdit->SetFocus();
    ZyLayout& row = AddBottomRow();
    auto& label = AddChild<ZyStatic>("filenamelabel", ZyTranslate("Filename"));
    label.MakeRoomFor(ZyTranslate("Path"));
    row.AddControl(label);
    row.AddControl(*m_fileNameEdit);
}

void ZyFileDialog::AddFilterButton()
{
    m_filterButton = &AddChild<ZyButton>("filter", ZyTranslate("Filter"));
    m_filterButton->SetHelp(ZyTranslate("<name>Filter button</name> changes current filter, which modifies files shown "
                                        "in the file list. It may also define resulting file extension."));
    m_filterButton->Enable(m_request.filters.size() > 1);
    m_filterButton->OnClick.Connect(*this, &ZyFileDialog::ShowFilterMenu);
    AddBottomRow().AddControl(*m_filterButton);
}

void ZyFileDialog::AddButtons()
{
    ZyButtonRow row(*this);
    ZyButton& ok = row.Add("ok", ZyStdIcon::Ok, ZyModalValue::None);
    ok.SetDefaultButton();
    ok.OnClick.Connect(*this, [this] { AcceptSelection(); });
    row.Add("cancel", ZyStdIcon::Cancel, ZyModalValue::Cancel);
}

// Filters.

ZyNamedStringListArray ZyFileDialog::GetCurrentFilter() const
{
    if (m_request.filters.empty())
        return {};
    return {m_request.filters[m_filterIndex]};
}

std::optional<ZyString> ZyFileDialog::GetOnlyExtension() const { return ZyGetOnlyExtension(GetCurrentFilter()); }

ZyString ZyFileDialog::HideOnlyExtension(const ZyString& name) const
{
    const auto extension = GetOnlyExtension();
    return extension && ZyHasExtension(name, *extension) ? ZyFile::RemoveExtension(name) : name;
}

void ZyFileDialog::ApplyFilter(std::size_t index)
{
    m_filterIndex = index;
    m_selector.SetFilter(GetCurrentFilter());
    if (m_filterButton)
        m_filterButton->SetContentText(m_request.filters[index].GetText());
}

void ZyFileDialog::ShowFilterMenu()
{
    m_filterMenu = std::make_unique<ZyMenu>("FilterMenu");
    for (const ZyNamedStringList& filter : m_request.filters)
        m_filterMenu->AddItem(filter.GetText(), m_filterMenu->GetItemCount());
    m_filterMenu->OnNotify.Connect(*this,
                                   [this] { ApplyFilter(static_cast<std::size_t>(m_filterMenu->GetChosenId())); });
    m_filterMenu->ShowModeless(this);
}

// The folder.

void ZyFileDialog::GoToFolder(const ZyString& path, bool keep)
{
    if (!m_selector.GetTree().Reaches(path))
        m_selector.GetTree().SetRootPath(m_firstRoot);
    m_selector.SetFolder(path);
    m_keepsFolder = keep;
    ShowCurrentFolder();
}

/// A dialog without limits goes anywhere, whichever root its tree has just now.
ZyString ZyFileDialog::FollowTypedPath(const ZyString& folder, const ZyString& typed) const
{
    const bool isAbsolute = IsUnlimited() && std::u16string_view(typed).starts_with(u'/');
    return ZyFile::CombinePath(isAbsolute ? "/" : folder, typed);
}

bool ZyFileDialog::MayEnter(const ZyString& folder) const
{
    return ZyFile::IsAccessibleFolder(folder) && (IsUnlimited() || m_selector.GetTree().Reaches(folder));
}

/// False when the user has been told that it can't be entered.
bool ZyFileDialog::GoToTypedFolder()
{
    const ZyString path = FollowTypedPath(m_selector.GetTree().GetRootPath(), m_pathEdit.GetText());
    const bool canEnter = MayEnter(path);
    canEnter ? GoToFolder(path) : ZyFilePrompts::TellFolderIsInaccessible(*this);
    return canEnter;
}

void ZyFileDialog::ShowCurrentFolder() { m_pathEdit.SetText(GetFolder()); }

// The file.

void ZyFileDialog::SetFileName(const ZyString& name, bool keep)
{
    m_selector.SelectFile(name);
    m_keepsFileName = keep;
    ShowFileName(name);
}

void ZyFileDialog::ShowFileName(const ZyString& name)
{
    if (!m_fileNameEdit)
        return;
    m_shownFileName = name;
    m_fileNameEdit->SetText(HideOnlyExtension(name));
    m_fileNameEdit->SelectAll();
}

void ZyFileDialog::TakeSelectedFileName()
{
    ShowCurrentFolder(); // Who picks a file of this one has dropped what was typed there.
    if (const ZyString name = m_selector.GetSelectedItemText(); !name.IsEmpty())
        ShowFileName(name);
}

ZyString ZyFileDialog::GetFileName() const
{
    if (!m_fileNameEdit)
        return m_selector.GetSelectedItemText();
    const auto extension = GetOnlyExtension();
    ZyString name = m_fileNameEdit->GetText();
    // Who has clicked "Song .WAV" reads "Song ", and doesn't mean "Song.wav".
    if (name == HideOnlyExtension(m_shownFileName) && (!extension || name != m_shownFileName))
        return m_shownFileName;
    name.Trim();
    return extension ? ZyCompleteExtension(name, *extension) : name;
}

ZyString ZyFileDialog::GetSelectedPath() const
{
    return FollowTypedPath(m_selector.GetSelectedDirectoryPath(), GetFileName());
}

void ZyFileDialog::AcceptSelection()
{
    if (!IsOpen())
        return;
    // A folder that was typed without an Enter is meant as well. Who opens a file has yet to see what lies there.
    if (m_pathEdit.GetText() != GetFolder() && (!GoToTypedFolder() || !m_request.isSaving))
        return;
    const ZyString path = GetSelectedPath();
    const bool isFile = ZyFile::GetFileSize(path).has_value();
    const bool isNewName = m_request.isSaving && !GetFileName().IsEmpty() && !ZyFile::Exists(path);
    if (!isFile && !isNewName)
        return ZyFilePrompts::TellToSelectFile(*this);
    if (!MayEnter(ZyFile::GetDirectory(path)))
        return ZyFilePrompts::TellFolderIsInaccessible(*this);
    const bool mustAsk = isFile && m_request.isSaving && m_request.asksBeforeOverwriting;
    if (!mustAsk || ZyFilePrompts::ConfirmRewrite(path, *this))
        Close(ZyModalValue::Ok);
}

// Stored state.

bool ZyFileDialog::StoreState(ZyXMLItem& state) const
{
    ZyDialogWindow::StoreState(state);
    m_selector.StoreState(state.GetOrAddSubItem("Selector"));
    m_customPanel->StoreState(state.GetOrAddSubItem("Custom"));
    if (m_request.filters.size() > 1)
        state.SetAttributeInt("filterindex", static_cast<std::int64_t>(m_filterIndex));
    state.SetAttribute("Path", IsUnlimited() ? m_selector.GetSelectedDirectoryPath() : GetFolder());
    state.SetAttribute("FileName", GetFileName());
    return true;
}

/// It never leads out of the root.
ZyString ZyFileDialog::GetStoredFolder(const ZyString& path) const
{
    return ZyFile::GetAbsolutePath(ZyFile::CombinePath(m_firstRoot, ZyFile::CombinePath("/", path)));
}

void ZyFileDialog::LoadState(const ZyXMLItem& state)
{
    const ZyString folder = m_selector.GetSelectedDirectoryPath(), fileName = GetFileName();
    ZyDialogWindow::LoadState(state);
    const auto filterIndex = static_cast<std::size_t>(state.GetAttributeInt("filterindex", -1));
    if (filterIndex < m_request.filters.size() && filterIndex != m_filterIndex)
        ApplyFilter(filterIndex);
    if (const ZyXMLItem* selector = state.FindSubItem("Selector"))
        m_selector.LoadState(*selector);
    if (const ZyXMLItem* custom = state.FindSubItem("Custom"))
        m_customPanel->LoadState(*custom);
    const ZyString* const path = state.FindAttribute("Path");
    if (const ZyString wanted = path && !m_keepsFolder ? GetStoredFolder(*path) : folder;
        wanted != m_selector.GetSelectedDirectoryPath())
        GoToFolder(wanted, m_keepsFolder);
    ShowCurrentFolder();
    SetFileName(m_keepsFileName ? fileName : state.GetAttribute("FileName", fileName), m_keepsFileName);
}
