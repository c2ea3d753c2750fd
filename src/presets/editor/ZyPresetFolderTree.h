#pragma once

#include "gui/lists/ZyTreeControl.h"
#include "presets/ZyPresetList.h"

/// The folders of one reading of a preset list.
class ZyPresetFolderTree final : public ZyTreeControl
{
public:
    explicit ZyPresetFolderTree(ZyString name) : ZyTreeControl(std::move(name)) {}

    static ZyContentData GetLabel(const ZyXMLItem& folder); ///< What a row shows.

    /// Shows the reading that holds the folder, and selects that silently. Folders that the user has closed stay so.
    void ShowFolder(const ZyListedItem& folder);
    /// The same for the selected one, which has got another name.
    void ShowRenamedFolder(const ZyListedItem& folder);
    /// The top folder while none is selected. Only after ShowFolder.
    ZyListedItem GetSelectedFolder() const;

private:
    using ZyTreeControl::ResetRoot, ZyTreeControl::SetRoot; // All items are folders of the list.

    ZyListedItem m_list;
};
