// A list's description, its stored state and its help.

#include "core/text/ZyNameComparison.h"
#include "gui/base/ZyHelpDescription.h"
#include "gui/lists/ZyListAttributes.h"
#include "gui/lists/ZyListBox.h"
#include "io/ZyXMLItem.h"

void ZyListBox::LoadAttributes(const ZyXMLItem& item)
{
    constexpr ZyListBoxAttributes attributes;
    ZyItemView::LoadFromXml(item);
    SetMultiSelect(item.GetAttributeBool(attributes.isMultiSelect, m_isMultiSelect));
    SetSelectOnMove(item.GetAttributeBool(attributes.selectsOnMove, m_selectsOnMove));
    SetItemsMovable(item.GetAttributeBool(attributes.areItemsMovable, m_areItemsMovable));
    SetColumnCount(item.GetAttributeInt(attributes.columnCount, m_columnCount));
    SetColumnWidth(item.GetAttributeInt(attributes.columnWidth, m_columnWidth));
    SetComputeColumnCount(item.GetAttributeBool(attributes.computesColumnCount, m_computesColumnCount));
}

void ZyListBox::LoadFromXml(const ZyXMLItem& item)
{
    LoadAttributes(item);
    for (const ZyXMLItem& element : item.GetSubItems("item"))
    {
        auto row = std::make_unique<ZyListBoxItem>();
        row->LoadFromXml(element);
        if (m_isMultiSelect && element.GetAttributeBool(ZyViewItemAttributes().isSelected))
            m_selection.insert(row.get());
        m_items.push_back(std::move(row));
    }
    UpdateScrolling();
    SetCurrentIndex(item.GetAttributeInt(ZyListBoxAttributes().current, m_current));
    Refresh();
}

bool ZyListBox::StoreState(ZyXMLItem& state) const
{
    state.RemoveAttribute("selected");
    state.RemoveSubItems("item");
    bool isStored = ZyItemView::StoreState(state);
    if (const ZyString key = GetSelectedText(); !key.IsEmpty())
    {
        state.SetAttribute("selected", key);
        isStored = true;
    }
    return StoreItemStates(state) || isStored;
}

bool ZyListBox::StoreItemStates(ZyXMLItem& state) const
{
    for (const auto& item : m_items)
    {
        const bool isChecked = HasItemChecks() && item->check != ZyCheckBoxState::Off;
        const bool isSelected = m_selection.contains(item.get());
        if ((!isChecked && !isSelected) || item->GetKey().IsEmpty())
            continue;
        ZyXMLItem& element = state.AddSubItem("item");
        element.SetAttribute("id", item->GetKey());
        if (isChecked)
            element.SetAttributeInt("check", static_cast<int>(item->check));
        if (isSelected)
            element.SetAttribute("selected", "1");
    }
    return state.FindSubItem("item") != nullptr;
}

void ZyListBox::LoadState(const ZyXMLItem& state)
{
    ZyItemView::LoadState(state);
    m_selection.clear();
    for (const auto& item : m_items)
        item->check = ZyCheckBoxState::Off;
    SetCurrentIndex(FindItemByText(state.GetAttribute("selected")), ZyNotify::Yes);
    if (HasItemChecks() || m_isMultiSelect)
        LoadItemStates(state);
    Refresh();
}

void ZyListBox::LoadItemStates(const ZyXMLItem& state)
{
    std::unordered_map<ZyString, int> exact;
    ZyNameMap<int> inAnyCase;
    for (int index = 0; index < GetItemCount(); ++index)
    {
        const ZyString key = GetItem(index).GetKey();
        exact.try_emplace(key, index);
        inAnyCase.try_emplace(key, index);
    }
    for (const ZyXMLItem& element : state.GetSubItems("item"))
    {
        const ZyString key = element.GetAttribute("id");
        if (key.IsEmpty() || !inAnyCase.contains(key))
            continue;
        const int index = exact.contains(key) ? exact[key] : inAnyCase[key];
        if (HasActiveCheckBox(index))
            SetItemCheck(index, ZyViewItem::ReadCheck(element), ZyNotify::Yes);
        SetItemSelected(index, element.GetAttributeBool("selected"), ZyNotify::Yes);
    }
}

void ZyListBox::GetHelpText(ZyHelpDescription& help) const
{
    ZyItemView::GetHelpText(help);
    help.SetControl(m_isMultiSelect ? "Multi-selection listbox" : "Listbox", {});
    help.AddItems(
        {"<control>Left mouse button</control> selects an item. If you click on a check-box, the item will be "
         "checked/unchecked."});
    if (m_areItemsMovable)
        help.AddItems(
            {"<control>Left mouse button drag</control> changes the order of items by moving selected item(s)."});
    help.AddItems({"<control>Mouse-wheel</control> scrolls the view.",
                   "<control>Arrow keys</control>, <control>page-up</control> and <control>page-down</control> move "
                   "the selection."});
    if (HasItemChecks())
        help.AddItems({"<control>Space</control> checks or unchecks selected item(s)."});
    help.AddItems({"<control>Home</control> key selects the first item, <control>End</control> selects the last one."});
    if (!m_isMultiSelect)
        return;
    help.AddItems({"<control>Click with Ctrl</control> switches items selection state.",
                   "<control>Click with Shift</control> selects all items from the clicked one to the selected one."});
}
