/*
 * Shows the folders of one list reading as a tree whose items refer to the folder elements.
 * ShowFolder builds new items only for a folder from another reading, and then takes over from the
 * old tree what was closed and which row was at the top. m_list keeps the elements alive for the
 * items.
 */
#include "presets/editor/ZyPresetFolderTree.h"

#include "core/text/ZyTranslate.h"
#include "presets/ZyPresetElements.h"
#include "presets/editor/ZyPresetPicture.h"

namespace
{
ZyString GetFolderName(const ZyXMLItem& folder)
{
    return ZyMakeShownName(folder.GetAttribute("Name"), "Unnamed folder");
}

class FolderItem final : public ZyTreeControlItem
{
public:
    /// `before` showed the folder of that name until now, or is null. Its children are used up.
    FolderItem(const ZyXMLItem& element, ZyTreeControlItem* before)
        : ZyTreeControlItem(ZyPresetFolderTree::GetLabel(element), !before || before->IsOpen()), folder(element)
    {
        // Old items are matched by shown name below the same parent, and a folder without a match
        // starts open. Of two folders named A, the first takes one old A, which is then removed,
        // and the second takes the other.
        for (const ZyXMLItem& inner : ZyGetPresetFolders(element))
        {
            ZyTreeControlItem* const shown = before ? before->FindChild(GetFolderName(inner)) : nullptr;
            AddChild(std::make_unique<FolderItem>(inner, shown));
            if (shown)
                before->RemoveChild(*shown); // The next namesake has its own.
        }
    }

    const ZyXMLItem& folder;
};

const ZyXMLItem& GetFolder(const ZyTreeControlItem& item) { return static_cast<const FolderItem&>(item).folder; }
} // namespace

ZyContentData ZyPresetFolderTree::GetLabel(const ZyXMLItem& folder)
{
    if (!folder.GetParent())
        return ZyContentData(ZyTranslate("Default")).SetFont(ZyStdFont::Italic);
    return GetFolderName(folder);
}

void ZyPresetFolderTree::ShowRenamedFolder(const ZyListedItem& folder)
{
    GetSelectedItem()->SetContent(GetLabel(*folder)); // By its name the next tree knows what was closed.
    ShowFolder(folder);
}

void ZyPresetFolderTree::ShowFolder(const ZyListedItem& folder)
{
    if (const ZyXMLItem& top = ZyGetTopFolder(*folder); &top != m_list.get())
    {
        const int firstRow = GetVisibleIndex(GetFirstVisibleItem());
        // Comes before the change of m_list, which until then keeps the folders of the old items
        // alive.
        SetRoot(std::make_unique<FolderItem>(top, GetRoot()));
        m_list = {folder, &top};
        if (ZyTreeControlItem* const first = GetItemAtIndex(firstRow))
            SetFirstVisibleItem(*first);
    }
    // Compared by address, which works because the tree now shows the very reading that holds the
    // folder.
    ZyTreeControlItem* const item =
        GetRoot()->Find([&folder](const auto& each) { return &GetFolder(each) == folder.get(); });
    SelectItem(item);
    MakeItemVisible(*item);
    Refresh();
}

ZyListedItem ZyPresetFolderTree::GetSelectedFolder() const
{
    return GetSelectedItem() ? ZyListedItem(m_list, &GetFolder(*GetSelectedItem())) : m_list;
}
