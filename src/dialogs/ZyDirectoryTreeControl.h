#pragma once

#include "dialogs/ZyDirectoryTreeDynamic.h"
#include "gui/lists/ZyTreeControl.h"
#include "platform/ZySystemFolders.h"

class ZyMenu;

/// The folders below a root, read from the disk as they are opened. The empty path means "/".
///
/// OnSelectionChanged is posted whenever the user has brought it to another path, also by closing a branch around the
/// selected folder, or by renaming or deleting that.
class ZyDirectoryTreeControl final : public ZyTreeControl
{
public:
    explicit ZyDirectoryTreeControl(ZyString name = {}, const ZyString& rootPath = {},
                                    ZyDirectoryTreeDynamic::Options options = {});
    ~ZyDirectoryTreeControl() override;

    const ZyString& GetRootPath() const { return GetRootFolder().GetName(); } ///< Absolute.
    void SetRootPath(const ZyString& path, ZyNotify notify = ZyNotify::No);
    bool ShowsWholeSystem() const { return GetRootPath() == "/"; }
    bool Reaches(const ZyString& absolutePath) const; ///< It is the root, or lies below it.

    ZyString GetSelectedDirectoryPath() const { return GetSelectedFolder().GetPath(); }
    /// To be shown: from the root on, which is the empty text. In a tree of the whole system it is the absolute path.
    ZyString GetSelectedRelativePath() const;
    /// Selects and shows the deepest existing item on the way to an absolute path; the root for one out of reach.
    void SelectPath(const ZyString& path, ZyNotify notify = ZyNotify::No);

    // These ask the user, change the disk, and tell why when that fails. The root is neither renamed nor deleted.

    void CreateSubdirectory();
    void RenameSelectedDirectory();
    void DeleteSelectedDirectory(); ///< Of links only the link goes.

    // These give the tree another root, or tell that it can't be read.

    void GoToSystemFolder(std::optional<ZySystemFolder> folder); ///< Nothing stands for "/".
    void ShowDrivesMenu();

    int GetItemHeight() const override;
    void LoadFromXml(const ZyXMLItem& item) override;

protected:
    void PaintItem(ZyDrawer& drawer, const ZyRect& row, ZyTreeControlItem& item) override;

private:
    using ZyTreeControl::ResetRoot, ZyTreeControl::SetRoot; // All items are folders or files.

    ZyDirectoryTreeDynamic& GetRootFolder() const { return static_cast<ZyDirectoryTreeDynamic&>(*GetRoot()); }
    ZyDirectoryTreeDynamic& GetSelectedFolder() const; ///< The root while nothing is selected.
    void Select(ZyTreeControlItem& item, ZyNotify notify);
    void ShowChangedFolder(const ZyString& path);
    void GoToRoot(const ZyString& path);
    void ShowRenamed(ZyDirectoryTreeDynamic& folder, const ZyString& newPath);
    void RemoveFolder(ZyDirectoryTreeDynamic& folder);
    bool RefuseRoot(const char* message);

    const ZyDirectoryTreeDynamic::Options m_options;
    std::unique_ptr<ZyMenu> m_drivesMenu;
};
