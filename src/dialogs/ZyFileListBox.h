#pragma once

#include "dialogs/ZyNamedStringList.h"
#include "gui/lists/ZyListBox.h"

/// A file or a folder in a ZyFileListBox.
class ZyFileListBoxItem final : public ZyListBoxItem
{
public:
    ZyFileListBoxItem(ZyString name, ZyString displayName, bool isFolder);

    const ZyString& GetName() const { return m_name; }               ///< In its folder, with its extension.
    const ZyString& GetDisplayName() const { return m_displayName; } ///< May lack the extension.
    ZyString GetKey() const override { return m_name; }
    bool IsFolder() const { return m_isFolder; }
    void LoadIcon(const ZyString& folder); ///< Looks for it only once at each size of the style.

private:
    ZyString m_name, m_displayName;
    bool m_isFolder;
    int m_iconSize = 0; ///< For which it was looked for.
};

/// Lists what a folder held when it was last read: folders before files, both in the order of their names.
///
/// Icons are loaded when their rows are first painted, so a large folder costs little more than reading it.
class ZyFileListBox final : public ZyListBox
{
public:
    explicit ZyFileListBox(ZyString name = {}, bool showsFolders = false, bool showsIcons = true);

    /// Replaces all items. Without filters every file is listed. Throws, and is empty, when the folder can't be read.
    void SetDirectory(ZyString directory, ZyNamedStringListArray filters = {});
    const ZyString& GetDirectory() const { return m_directory; }

    /// The name of exactly that spelling, else the first that differs in case; -1 without any.
    int FindItemByName(const ZyString& name) const { return FindItemByText(name); }
    /// Makes it the current and only selected entry, silently. An unknown name changes nothing.
    void SelectEntry(const ZyString& name);
    const ZyFileListBoxItem* GetSelectedEntry() const; ///< Null in an empty list.
    // Both are empty unless the current entry is a file.
    ZyString GetSelectedFileName() const;
    ZyString GetSelectedPath() const;

    // Both ask the user, change the disk, and tell why when that fails.
    void RenameSelectedEntry();
    void DeleteSelectedEntry();

    void Refresh() override;
    int GetItemHeight() const override;
    void LoadFromXml(const ZyXMLItem& item) override;

protected:
    void PaintItemContent(ZyDrawer& drawer, const ZyRect& rect, int index) override;

private:
    using ZyListBox::AddItem, ZyListBox::InsertItem; // All items are files or folders.

    void AddEntries(bool areFolders);
    std::unique_ptr<ZyFileListBoxItem> CreateEntry(const ZyString& name, bool isFolder) const;
    void ShowRenamed(std::unique_ptr<ZyFileListBoxItem> entry);

    ZyString m_directory;
    ZyNamedStringListArray m_filters;
    bool m_hidesExtensions = false;
    const bool m_showsFolders, m_showsIcons;
};
