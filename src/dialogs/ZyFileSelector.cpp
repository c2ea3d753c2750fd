#include "dialogs/ZyFileSelector.h"

#include "core/ZyGuard.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyTranslate.h"
#include "dialogs/ZyDirectoryTreeControl.h"
#include "dialogs/ZyFileListBox.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZySplitter.h"

namespace
{
/// Small buttons along the bottom of a tree or a list, below its scroll bar.
class ButtonRow
{
public:
    /// Without a layout it makes one, above so many rows.
    ButtonRow(ZyControl& half, ZyLayout* row, bool isFramed, std::size_t rowsBelow = 0)
        : m_half(half),
          m_row(row ? *row : half.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom)),
          m_isFramed(isFramed)
    {
        if (!row)
            half.MoveLastLayoutTo(rowsBelow);
    }

    void Add(ZyString name, const ZyString& text, std::function<void()> action)
    {
        auto& button = m_half.AddChild<ZyButton>(std::move(name), ZyTranslate(text));
        button.SetTabStop(false);
        button.SetBorderless(!m_isFramed);
        button.OnClick.Connect(m_half, std::move(action));
        m_row.AddControl(button);
    }

private:
    ZyControl& m_half;
    ZyLayout& m_row;
    bool m_isFramed;
};

std::unique_ptr<ZyDirectoryTreeControl> CreateTree(const ZyString& rootPath, const ZyFileSelectorOptions& options)
{
    ZyGuard("ZyFileSelector::ZyFileSelector create root path ", [&] { ZyFile::CreatePath(rootPath); });
    const ZyDirectoryTreeDynamic::Options nodes{.readsFolderSettings = options.hasTreeIcons};
    return std::make_unique<ZyDirectoryTreeControl>("DirectoryTree", rootPath, nodes);
}

bool ShowsListIcons(const ZyNamedStringListArray& filters, const ZyFileSelectorOptions& options)
{
    return options.hasListIcons && !(options.dropsEqualIcons && ZyGetOnlyExtension(filters));
}

void SetUpHalf(ZyItemView& half, const char* caption, const ZyFileSelectorOptions& options)
{
    half.SetUsesParentHelp(true);
    half.SetMinimalVisibleRows(4);
    if (options.hasCaptions)
        half.SetCaption(ZyTranslate(caption), ZyCaptionType::Small);
}
} // namespace

ZyFileSelector::ZyFileSelector(ZyString name, const ZyString& rootPath, ZyNamedStringListArray filters,
                               const ZyFileSelectorOptions& options)
    : ZyPanel(std::move(name)),
      m_filters(std::move(filters)),
      m_holder(options.showsTree ? static_cast<ZyControl&>(AddChild<ZySplitter>("splitter")) : *this),
      m_tree(m_holder.AddChild(CreateTree(rootPath, options))),
      m_list(m_holder.AddChild<ZyFileListBox>("FileList", false, ShowsListIcons(m_filters, options)))
{
    SetUpHalf(m_tree, "Directory tree", options);
    SetUpHalf(m_list, "Available files", options);
    if (options.hasDirectoryButtons)
        CreateDirectoryButtons(m_tree);
    if (options.hasFileButtons)
        CreateFileButtons(m_list);
    PlaceHalves(options.showsTree);
    ConnectHalves();
}

void ZyFileSelector::PlaceHalves(bool showsTree)
{
    m_tree.Show(showsTree);
    if (!showsTree)
        return SetOverlayControl(&m_list);
    auto& splitter = static_cast<ZySplitter&>(m_holder);
    splitter.SetUsesParentHelp(true);
    splitter.SetGridSize(2, 1);
    splitter.SetControl(0, 0, &m_tree);
    splitter.SetControl(1, 0, &m_list);
    SetOverlayControl(&splitter);
}

void ZyFileSelector::CreateDirectoryButtons(ZyDirectoryTreeControl& tree, ZyLayout* row, bool isFramed)
{
    ButtonRow changes(tree, row, isFramed);
    changes.Add("create", "Create", [&tree] { tree.CreateSubdirectory(); });
    changes.Add("rename", "Rename", [&tree] { tree.RenameSelectedDirectory(); });
    changes.Add("delete", "Delete", [&tree] { tree.DeleteSelectedDirectory(); });
    if (!tree.ShowsWholeSystem())
        return;
    ButtonRow places(tree, nullptr, isFramed, row ? 0 : 1);
    places.Add("0", "Root", [&tree] { tree.GoToSystemFolder(std::nullopt); });
    places.Add("1", "Documents", [&tree] { tree.GoToSystemFolder(ZySystemFolder::Documents); });
    places.Add("2", "Home", [&tree] { tree.GoToSystemFolder(ZySystemFolder::Home); });
    places.Add("3", "Desktop", [&tree] { tree.GoToSystemFolder(ZySystemFolder::Desktop); });
    places.Add("Drives", "Drives", [&tree] { tree.ShowDrivesMenu(); });
}

void ZyFileSelector::CreateFileButtons(ZyFileListBox& list, ZyLayout* row, bool isFramed)
{
    ButtonRow changes(list, row, isFramed);
    changes.Add("rename", "Rename", [&list] { list.RenameSelectedEntry(); });
    changes.Add("delete", "Delete", [&list] { list.DeleteSelectedEntry(); });
}

void ZyFileSelector::ConnectHalves()
{
    m_tree.OnSelectionChanged.Connect(*this, [this] {
        FollowTree();
        OnFolderChanged.Fire({this});
        Notify();
    });
    m_list.OnSelectionChanged.Connect(*this, [this] { Notify(); });
    m_list.OnClick.Connect(*this, [this] { OnFileClicked.Fire({this}); });
    m_list.OnDoubleClick.Connect(*this, &ZyFileSelector::OpenDoubleClickedEntry);
}

ZyString ZyFileSelector::GetSelectedDirectoryPath() const { return m_tree.GetSelectedDirectoryPath(); }

ZyString ZyFileSelector::GetFolder() const { return m_tree.GetSelectedRelativePath(); }

ZyString ZyFileSelector::GetSelectedItemText() const { return m_list.GetSelectedFileName(); }

void ZyFileSelector::SetFolder(const ZyString& path, const ZyString& fileToSelect)
{
    m_tree.SelectPath(path);
    UpdateFileList(fileToSelect);
}

void ZyFileSelector::SetFilter(ZyNamedStringListArray filters)
{
    m_filters = std::move(filters);
    UpdateFileList(GetSelectedItemText());
}

void ZyFileSelector::UpdateFileList(const ZyString& fileToSelect)
{
    m_listedFolder = GetSelectedDirectoryPath();
    m_list.RemoveAllItems();
    m_list.Enable(ZyFile::IsAccessibleFolder(m_listedFolder) && ZyGuard("ZyFileSelector::UpdateFileList", [this] {
                      m_list.SetDirectory(m_listedFolder, m_filters);
                  }));
    SelectFile(fileToSelect);
}

void ZyFileSelector::SelectFile(const ZyString& name) { m_list.SelectEntry(name); }

/// The tree's news are posted: a list that shows the folder by then keeps its current file.
void ZyFileSelector::FollowTree()
{
    if (m_listedFolder != GetSelectedDirectoryPath())
        UpdateFileList();
}

void ZyFileSelector::OpenDoubleClickedEntry(const ZyOnClickParams& click)
{
    if (m_list.HitsCurrentItem(click))
        OnFileActivated.Post({this});
}

/// The list can find its files only when the tree has its folder again.
void ZyFileSelector::LoadState(const ZyXMLItem& state)
{
    LoadStateWithout(m_list, state);
    FollowTree();
    LoadStateWithout(m_tree, state);
}

void ZyFileSelector::LoadStateWithout(ZyControl& half, const ZyXMLItem& state)
{
    half.SetStoresState(false);
    ZyPanel::LoadState(state);
    half.SetStoresState(true);
}

void ZyFileSelector::GetHelpText(ZyHelpDescription& help) const
{
    ZyPanel::GetHelpText(help);
    help.SetControl("File selector",
                    "File selector contains a directory tree you use to move across the file system. In many cases "
                    "the range is limited to a subtree to maintain better organisation. Next to the tree you can see "
                    "list of files present in selected directory. There is a splitter between both of them you can "
                    "use to change size of both of the lists.");
}
