#include "dialogs/ZyDirectoryTreeControl.h"

#include "core/files/ZyFile.h"
#include "core/text/ZyTranslate.h"
#include "dialogs/ZyFileIcon.h"
#include "dialogs/ZyFilePrompts.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "gui/lists/ZyListAttributes.h"
#include "gui/lists/ZyMenu.h"
#include "io/ZyXMLItem.h"
#include "richtext/ZyFormatMarkup.h"

#include <algorithm>

namespace
{
/// Absolute, and without ".", ".." or a separator at its end.
ZyString Normalize(const ZyString& path)
{
    return ZyFile::GetAbsolutePath(ZyFile::CombinePath("/", ZyFile::GetAbsolutePath(path)));
}

/// The row above an item that is no root. But who deletes one folder after the other doesn't mean the one around them:
/// that comes last, unless it is the root, which can't be deleted. A root that isn't shown comes last, too.
ZyTreeControlItem& GetItemBeside(const ZyTreeControl& tree, ZyTreeControlItem& item)
{
    const ZyTreeControlItem::List& siblings = item.GetParent()->GetLoadedChildren();
    const bool mayGoUp = item.GetLevel() == 1 && tree.GetVisibleIndex(item.GetParent()) >= 0;
    if (!mayGoUp && siblings.size() > 1 && siblings.front().get() == &item)
        return *siblings[1];
    ZyTreeControlItem* above = tree.GetItemAtIndex(tree.GetVisibleIndex(&item) - 1);
    return above ? *above : *item.GetParent();
}
} // namespace

ZyDirectoryTreeControl::ZyDirectoryTreeControl(ZyString name, const ZyString& rootPath,
                                               ZyDirectoryTreeDynamic::Options options)
    : ZyTreeControl(std::move(name)), m_options(options)
{
    SetRootPath(rootPath);
    OnItemOpened.Connect(*this, [this](const ZyOnTreeItemParams& params) {
        // A branch that closes takes the selection to itself without a word.
        if (const ZyTreeControlItem* item = params.item.Get(); item && item == GetSelectedItem() && !item->IsOpen())
            OnSelectionChanged.Post({this});
    });
}

ZyDirectoryTreeControl::~ZyDirectoryTreeControl() = default;

void ZyDirectoryTreeControl::SetRootPath(const ZyString& path, ZyNotify notify)
{
    auto root = std::make_unique<ZyDirectoryTreeDynamic>(Normalize(path), m_options);
    root->SetContent(ZyContentData(ZyTranslate("Root")).SetFont(ZyStdFont::Italic));
    root->SetOpen(true);
    SetRoot(std::move(root));
    if (notify == ZyNotify::No)
        return;
    PostNotify();
    OnSelectionChanged.Post({this});
}

bool ZyDirectoryTreeControl::Reaches(const ZyString& absolutePath) const
{
    return ShowsWholeSystem() || std::u16string_view(absolutePath + "/").starts_with(GetRootPath() + "/");
}

ZyDirectoryTreeDynamic& ZyDirectoryTreeControl::GetSelectedFolder() const
{
    return GetSelectedItem() ? static_cast<ZyDirectoryTreeDynamic&>(*GetSelectedItem()) : GetRootFolder();
}

ZyString ZyDirectoryTreeControl::GetSelectedRelativePath() const
{
    return GetSelectedDirectoryPath().Mid(ShowsWholeSystem() ? 0 : GetRootPath().GetLength() + 1);
}

void ZyDirectoryTreeControl::SelectPath(const ZyString& path, ZyNotify notify)
{
    const ZyString wanted = Normalize(path);
    const ZyString below = Reaches(wanted) ? wanted.Mid(GetRootPath().GetLength()) : ZyString();
    ZyDirectoryTreeDynamic* folder = &GetRootFolder();
    for (const ZyString& name : below.SplitByChar(u'/'))
    {
        ZyDirectoryTreeDynamic* inner = folder->FindEntry(name);
        if (!inner)
            break;
        folder = inner;
    }
    Select(*folder, notify);
}

void ZyDirectoryTreeControl::Select(ZyTreeControlItem& item, ZyNotify notify)
{
    item.OpenAncestors();
    SelectItem(&item, notify);
    Refresh();
    MakeItemVisible(item);
}

/// Also tells of it when the folder was selected before, under another name.
void ZyDirectoryTreeControl::ShowChangedFolder(const ZyString& path)
{
    SelectPath(path);
    OnSelectionChanged.Post({this});
}

// Changes of the disk. Whatever happens while the user is asked, they concern the folder that was named.

void ZyDirectoryTreeControl::CreateSubdirectory()
{
    const ZyString parent = GetSelectedDirectoryPath();
    const auto name = ZyFilePrompts::AskForFolderName(*this);
    if (!name)
        return;
    const ZyString path = ZyFile::CombinePath(parent, *name);
    ZyFilePrompts::TryChange(*this, [&] { ZyFile::CreatePath(path); });
    GetSelectedFolder().ForgetChildren();
    ShowChangedFolder(path);
}

bool ZyDirectoryTreeControl::RefuseRoot(const char* message)
{
    if (GetSelectedFolder().GetParent())
        return false;
    ZyMessageDialogWindow::ShowError(ZyTranslate(message), this);
    return true;
}

void ZyDirectoryTreeControl::RenameSelectedDirectory()
{
    if (RefuseRoot("The root directory cannot be renamed."))
        return;
    const ZyWeakPointer<ZyDirectoryTreeDynamic> folder(&GetSelectedFolder());
    const ZyString path = GetSelectedDirectoryPath();
    const auto name = ZyFilePrompts::AskForNewName(ZyFile::GetFileName(path), !folder->IsFile(), *this);
    if (!name)
        return;
    const ZyString newPath = Normalize(ZyFile::GetSiblingPath(path, *name));
    if (ZyFilePrompts::TryChange(*this, [&] { ZyFile::Rename(path, newPath); }) && folder.Get())
        ShowRenamed(*folder.Get(), newPath);
}

/// A name with separators has moved the folder.
void ZyDirectoryTreeControl::ShowRenamed(ZyDirectoryTreeDynamic& folder, const ZyString& newPath)
{
    if (ZyFile::GetDirectory(newPath) == folder.GetParentFolder()->GetPath())
        folder.SetName(ZyFile::GetFileName(newPath));
    else
        RemoveFolder(folder);
    ShowChangedFolder(newPath);
}

void ZyDirectoryTreeControl::DeleteSelectedDirectory()
{
    if (RefuseRoot("The root directory cannot be deleted."))
        return;
    const ZyWeakPointer<ZyDirectoryTreeDynamic> folder(&GetSelectedFolder());
    const ZyString path = GetSelectedDirectoryPath();
    if (!ZyFilePrompts::ConfirmDeletion(path, folder->GetName(), !folder->IsFile(), *this))
        return;
    if (ZyFilePrompts::TryChange(*this, [&] { ZyFile::DeleteTree(path); }) && folder.Get())
        RemoveFolder(*folder.Get());
}

void ZyDirectoryTreeControl::RemoveFolder(ZyDirectoryTreeDynamic& folder)
{
    ZyTreeControlItem& next = GetItemBeside(*this, folder);
    folder.GetParent()->RemoveChild(folder);
    Select(GetSelectedItem() ? *GetSelectedItem() : next, ZyNotify::Yes);
}

// Other roots.

void ZyDirectoryTreeControl::GoToRoot(const ZyString& path)
{
    if (ZyFile::IsAccessibleFolder(path))
        SetRootPath(path, ZyNotify::Yes);
    else
        ZyFilePrompts::TellFolderIsInaccessible(*this);
}

void ZyDirectoryTreeControl::GoToSystemFolder(std::optional<ZySystemFolder> folder)
{
    ZyFilePrompts::TryChange(*this, [&] { GoToRoot(folder ? ZyFile::GetSystemPath(*folder) : "/"); });
}

void ZyDirectoryTreeControl::ShowDrivesMenu()
{
    m_drivesMenu = std::make_unique<ZyMenu>("DrivesMenu");
    for (const std::filesystem::path& volume : ZyGetVolumes())
    {
        const ZyString path = ZyFile::FromNative(volume);
        m_drivesMenu
            ->AddItem(ZyFormatMarkup("{0}", path), ZyLoadFileIconForMenu(path, GetDrawStyle()),
                      m_drivesMenu->GetItemCount())
            .OnNotify.Connect(*this, [this, path] { GoToRoot(path); });
    }
    m_drivesMenu->ShowModeless(this);
}

int ZyDirectoryTreeControl::GetItemHeight() const
{
    return std::max(ZyTreeControl::GetItemHeight(),
                    m_options.readsFolderSettings ? ZyGetFileIconRowHeight(GetStyle()) : 0);
}

/// The items come from the disk, not from the description.
void ZyDirectoryTreeControl::LoadFromXml(const ZyXMLItem& item)
{
    ZyItemView::LoadFromXml(item);
    SetShowRoot(item.GetAttributeBool(ZyTreeAttributes().showsRoot, true));
}

void ZyDirectoryTreeControl::PaintItem(ZyDrawer& drawer, const ZyRect& row, ZyTreeControlItem& item)
{
    static_cast<ZyDirectoryTreeDynamic&>(item).LoadLook();
    ZyTreeControl::PaintItem(drawer, row, item);
}
