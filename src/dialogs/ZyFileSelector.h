#pragma once

#include "dialogs/ZyNamedStringList.h"
#include "gui/controls/ZyPanel.h"

class ZyDirectoryTreeControl;
class ZyFileListBox;

struct ZyFileSelectorOptions
{
    bool hasCaptions = false;
    bool hasDirectoryButtons = true;
    bool hasFileButtons = true;
    bool hasTreeIcons = true;
    bool hasListIcons = true;
    bool dropsEqualIcons = true; ///< No icons in the list where all filters together have one extension.
    bool showsTree = true;
};

/// A tree of folders beside the files of the selected one, with buttons to create, rename and delete.
///
/// The list is empty until a folder is selected or UpdateFileList is called. For a folder that can't be read it is
/// empty and disabled. OnNotify tells of another folder or another file.
class ZyFileSelector final : public ZyPanel
{
public:
    /// A root path, which is created when it is missing, limits the tree to what lies below it.
    explicit ZyFileSelector(ZyString name = {}, const ZyString& rootPath = {}, ZyNamedStringListArray filters = {},
                            const ZyFileSelectorOptions& options = {});

    ZyDirectoryTreeControl& GetTree() const { return m_tree; }
    ZyFileListBox& GetList() const { return m_list; }

    ZyString GetSelectedDirectoryPath() const;
    ZyString GetFolder() const;           ///< To be shown: from the tree's root on.
    ZyString GetSelectedItemText() const; ///< The current file's name; empty without one.

    // None of these tells of its change.
    void SetFolder(const ZyString& path, const ZyString& fileToSelect = {}); ///< An absolute path.
    void SetFilter(ZyNamedStringListArray filters); ///< The current file stays, if they admit it.
    void UpdateFileList(const ZyString& fileToSelect = {});
    void SelectFile(const ZyString& name);

    // The buttons of the two halves, also for a tree or a list that stands alone. They go into one of its layouts, or
    // else into a new row at its bottom.
    static void CreateDirectoryButtons(ZyDirectoryTreeControl& tree, ZyLayout* row = nullptr, bool isFramed = true);
    static void CreateFileButtons(ZyFileListBox& list, ZyLayout* row = nullptr, bool isFramed = true);

    ZyEvent<ZyEventParams> OnFolderChanged; ///< The list shows the new folder by then.
    ZyEvent<ZyEventParams> OnFileClicked;
    ZyEvent<ZyEventParams> OnFileActivated; ///< Posted for a double click on a file.

    ZyVector2DT<bool> GetAdaptSize() const override { return {true, true}; }
    void LoadState(const ZyXMLItem& state) override;
    void GetHelpText(ZyHelpDescription& help) const override;

private:
    void PlaceHalves(bool showsTree);
    void ConnectHalves();
    void FollowTree();
    void OpenDoubleClickedEntry(const ZyOnClickParams& click);
    void LoadStateWithout(ZyControl& half, const ZyXMLItem& state);

    ZyNamedStringListArray m_filters;
    ZyControl& m_holder; ///< Of both halves: the splitter, or the selector itself.
    ZyDirectoryTreeControl& m_tree;
    ZyFileListBox& m_list;
    ZyString m_listedFolder;
};
