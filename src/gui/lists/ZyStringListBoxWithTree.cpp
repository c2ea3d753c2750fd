#include "gui/lists/ZyStringListBoxWithTree.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "gui/controls/ZySplitter.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyTreeControl.h"

#include <algorithm>
#include <utility>

namespace
{
/// Unlike keys, names that differ in case make two branches.
ZyTreeControlItem& GetOrAddBranch(ZyTreeControlItem& parent, const ZyString& name)
{
    for (const auto& child : parent.GetChildren())
        if (child->GetKey() == name)
            return *child;
    return parent.AddChild(name);
}
} // namespace

ZyStringListBoxWithTree::ZyStringListBoxWithTree(ZyString name, const ZyString& rootCaption)
    : ZyContainer(std::move(name)),
      m_splitter(AddChild<ZySplitter>("splitter")),
      m_tree(m_splitter.AddChild<ZyTreeControl>("tree")),
      m_list(m_splitter.AddChild<ZyListBox>("list")),
      m_singleList(AddChild<ZyListBox>("listsingle"))
{
    m_splitter.SetGridSize(2, 1);
    m_splitter.SetControl(0, 0, &m_tree);
    m_splitter.SetControl(1, 0, &m_list);
    m_tree.SetMinimalClientSize({200, 200});
    m_list.SetMinimalClientSize({200, 200});
    m_singleList.SetMinimalClientSize({300, 200});
    m_shownBranch = &m_tree.ResetRoot(rootCaption);
    m_tree.SelectItem(m_tree.GetRoot());
    m_tree.OnSelectionChanged.Connect(*this, [this] { Refresh(); });
    m_tree.OnItemOpened.Connect(*this, [this] { Refresh(); });
    for (ZyListBox* list : {&m_list, &m_singleList})
        list->OnDoubleClick.Connect(*this, [this, list](const ZyOnClickParams& click) {
            if (list->HitsCurrentItem(click))
                OnEntryDoubleClick.Fire({this});
        });
    ShowTreeIfNeeded();
}

bool ZyStringListBoxWithTree::HasGroups() const { return m_tree.GetRoot()->HasChildren(); }

ZyListBox& ZyStringListBoxWithTree::GetShownList() const { return HasGroups() ? m_list : m_singleList; }

void ZyStringListBoxWithTree::ShowTreeIfNeeded()
{
    SetOverlayControl(HasGroups() ? static_cast<ZyControl*>(&m_splitter) : &m_singleList);
    m_singleList.Show(!HasGroups());
    m_splitter.Show(HasGroups());
}

void ZyStringListBoxWithTree::AddEntry(const std::vector<ZyString>& path, std::int64_t key)
{
    if (path.empty())
        return;
    ZyTreeControlItem* branch = m_tree.GetRoot();
    for (std::size_t level = 0; level + 1 < path.size(); ++level)
        branch = &GetOrAddBranch(*branch, path[level]);
    m_entries.push_back({branch, path.back(), key});
    if (branch == m_shownBranch)
        for (ZyListBox* list : {&m_list, &m_singleList})
            list->AddItem(path.back(), key);
    m_tree.Refresh();
    ShowTreeIfNeeded();
    OnListChanged.Fire({this});
}

void ZyStringListBoxWithTree::Refresh()
{
    if (std::exchange(m_shownBranch, m_tree.GetSelectedItem()) == m_tree.GetSelectedItem())
        return;
    m_list.RemoveAllItems();
    for (const Entry& entry : m_entries)
        if (entry.branch == m_shownBranch)
            m_list.AddItem(entry.text, entry.key);
    OnListChanged.Fire({this});
}

void ZyStringListBoxWithTree::SetCurrentByKey(std::int64_t key)
{
    const auto entry = std::ranges::find(m_entries, key, &Entry::key);
    if (entry == m_entries.end())
        throw ZyException(ZyTranslate("Unknown item to set."));
    m_tree.SelectItem(entry->branch);
    m_tree.MakeItemVisible(*entry->branch);
    Refresh();
    GetShownList().SetCurrentIndex(GetShownList().FindItemById(key));
}

std::optional<std::int64_t> ZyStringListBoxWithTree::GetCurrentKey() const
{
    const ZyListBoxItem* item = GetShownList().GetSelectedItem();
    return item ? std::optional(item->GetId()) : std::nullopt;
}
