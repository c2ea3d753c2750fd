// A tree's description, its stored state and its help.

#include "gui/base/ZyHelpDescription.h"
#include "gui/lists/ZyListAttributes.h"
#include "gui/lists/ZyTreeControl.h"
#include "io/ZyXMLItem.h"

namespace
{
/// Answers the last item of the branch that is marked as selected, or null.
ZyTreeControlItem* LoadBranch(ZyTreeControlItem& item, const ZyXMLItem& element)
{
    item.LoadFromXml(element);
    item.SetOpen(element.GetAttributeBool(ZyTreeItemAttributes().isOpen, true));
    ZyTreeControlItem* selected = element.GetAttributeBool(ZyViewItemAttributes().isSelected) ? &item : nullptr;
    for (const ZyXMLItem& inner : element.GetSubItems("item"))
        if (ZyTreeControlItem* marked = LoadBranch(item.AddChild(ZyString()), inner))
            selected = marked;
    return selected;
}

/// One element for each level below the root, from the top down.
void StorePath(const ZyTreeControlItem& item, ZyXMLItem& path)
{
    if (!item.GetParent())
        return;
    StorePath(*item.GetParent(), path);
    if (const ZyString key = item.GetKey(); !key.IsEmpty())
        path.AddSubItem("item").SetAttribute("id", key);
}

/// As far as its items still exist.
ZyTreeControlItem& FollowPath(ZyTreeControlItem& root, const ZyXMLItem* path)
{
    ZyTreeControlItem* item = &root;
    if (path)
        for (const ZyXMLItem& step : path->GetSubItems("item"))
        {
            ZyTreeControlItem* child = item->FindChild(step.GetAttribute("id"));
            if (!child)
                break;
            item = child;
        }
    return *item;
}

void CloseAndUncheck(ZyTreeControlItem& item)
{
    item.check = ZyCheckBoxState::Off;
    item.SetOpen(false);
    for (const auto& child : item.GetLoadedChildren())
        CloseAndUncheck(*child);
}
} // namespace

void ZyTreeControl::LoadFromXml(const ZyXMLItem& item)
{
    ZyItemView::LoadFromXml(item);
    SetShowRoot(item.GetAttributeBool(ZyTreeAttributes().showsRoot, m_showsRoot));
    auto root = std::make_unique<ZyTreeControlItem>();
    const ZyXMLItem* element = item.FindSubItem("item");
    ZyTreeControlItem* selected = element ? LoadBranch(*root, *element) : nullptr;
    SetRoot(std::move(root));
    if (selected && !IsHiddenRoot(*selected))
        SelectItem(selected);
}

bool ZyTreeControl::StoreState(ZyXMLItem& state) const
{
    state.SetAttributes({});
    state.ClearChildren();
    const bool isStored = ZyItemView::StoreState(state);
    if (!m_root)
        return isStored;
    if (m_selected)
        StorePath(*m_selected, state.AddSubItem("selected"));
    if (const ZyTreeControlItem* first = GetFirstVisibleItem())
        StorePath(*first, state.AddSubItem("firstvisible"));
    StoreItemState(*m_root, state);
    return true;
}

bool ZyTreeControl::StoreItemState(const ZyTreeControlItem& item, ZyXMLItem& state) const
{
    const bool isChecked = HasItemChecks() && item.check != ZyCheckBoxState::Off;
    const bool isOpen = item.IsOpen() || IsHiddenRoot(item);
    if (isChecked)
        state.SetAttributeInt("check", static_cast<int>(item.check));
    if (isOpen)
        state.SetAttribute("open", "1");
    if (!isOpen && !HasItemChecks())
        return false;
    bool isStored = isChecked || isOpen;
    for (const auto& child : item.GetLoadedChildren())
        if (ZyXMLItem element("item"); !child->GetKey().IsEmpty() && StoreItemState(*child, element))
        {
            element.SetAttribute("id", child->GetKey());
            state.AddSubItem("item") = std::move(element);
            isStored = true;
        }
    return isStored;
}

void ZyTreeControl::LoadState(const ZyXMLItem& state)
{
    ZyItemView::LoadState(state);
    if (!m_root)
        return;
    m_selected = m_firstVisible = nullptr;
    CloseAndUncheck(*m_root);
    LoadItemState(*m_root, state);
    if (ZyTreeControlItem& selected = FollowPath(*m_root, state.FindSubItem("selected")); !IsHiddenRoot(selected))
        SelectItem(&selected, ZyNotify::Yes);
    m_firstVisible = &FollowPath(*m_root, state.FindSubItem("firstvisible"));
    Refresh();
}

void ZyTreeControl::LoadItemState(ZyTreeControlItem& item, const ZyXMLItem& state)
{
    if (HasItemChecks())
        item.check = ZyViewItem::ReadCheck(state);
    item.SetOpen(state.GetAttributeBool("open"));
    for (const ZyXMLItem& element : state.GetSubItems("item"))
        if (ZyTreeControlItem* child = item.FindChild(element.GetAttribute("id")))
            LoadItemState(*child, element);
}

void ZyTreeControl::GetHelpText(ZyHelpDescription& help) const
{
    ZyItemView::GetHelpText(help);
    help.SetControl("Tree-control", {});
    help.AddItems(
        {"<control>Left mouse button</control> selects an item. If you click on a check-box, the item will be "
         "checked/unchecked.",
         "<control>Mouse-wheel</control> scrolls the view.",
         "<control>Up</control> and <control>down</control> arrow keys, <control>page-up</control> and "
         "<control>page-down</control> move the selection.",
         "<control>Enter</control> opens/closes selected item."});
    if (HasItemChecks())
        help.AddItems({"<control>Space</control> checks or unchecks selected item."});
    help.AddItems(
        {"<control>Home</control> key selects the topmost item, <control>End</control> selects the last one."});
}
