#pragma once

#include "gui/lists/ZyTreeControlItem.h"

/// A folder, or a file, in a ZyDirectoryTreeControl. It reads its folder when it opens, and forgets it when it closes.
class ZyDirectoryTreeDynamic final : public ZyTreeControlItem
{
public:
    /// The same for all nodes of a tree.
    struct Options
    {
        bool includesFiles = false;
        /// Icons, and the font that a folder asks for in its file ".dirsettings": <settings font="bold"/>.
        bool readsFolderSettings = true;
    };

    /// The name of a root is its path.
    ZyDirectoryTreeDynamic(ZyString name, Options options, bool isFile = false);

    const ZyString& GetName() const { return m_name; }
    void SetName(ZyString name);
    bool IsFile() const { return m_isFile; }
    ZyString GetKey() const override { return m_name; }
    ZyString GetPath() const;
    ZyDirectoryTreeDynamic* GetParentFolder() const; ///< Null for the root.

    /// The child of exactly that name, also a subfolder that is new on the disk; else one that differs in case; else
    /// null.
    ZyDirectoryTreeDynamic* FindEntry(const ZyString& name);
    /// Looks once for a first subfolder. A folder that can't be read may have one.
    bool HasChildren() override;
    void ForgetChildren();
    void LoadLook(); ///< Icon and font. Reads them only once at each size of the style.

private:
    void LoadChildren() override;
    void OnClosed() override { ForgetChildren(); }
    void AddEntries(bool areFiles);
    ZyDirectoryTreeDynamic& InsertFolder(const ZyString& name);

    ZyString m_name;
    const Options m_options;
    const bool m_isFile;
    std::optional<bool> m_hasUnlistedChildren;
    int m_iconSize = 0; ///< For which the look was read.
};
