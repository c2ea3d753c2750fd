#pragma once

#include "gui/controls/ZyPanel.h"

class ZyListBox;
class ZySplitter;
class ZyTreeControl;
class ZyTreeControlItem;

/// Entries in groups to pick one from: a tree of the groups beside a list of the selected group's entries.
///
/// While no entry lies in a group, a single list takes the place of both.
class ZyStringListBoxWithTree : public ZyContainer
{
public:
    ZyStringListBoxWithTree(ZyString name, const ZyString& rootCaption);

    /// The path names the groups from the top down, and last the entry. An empty one adds nothing.
    void AddEntry(const std::vector<ZyString>& path, std::int64_t key);
    /// Shows the first entry with that key, and makes it current. Throws when there is none.
    void SetCurrentByKey(std::int64_t key);
    std::optional<std::int64_t> GetCurrentKey() const; ///< None while the list is empty.

    ZyTreeControl& GetTree() const { return m_tree; }
    ZyListBox& GetShownList() const;

    ZyEvent<ZyEventParams> OnEntryDoubleClick;
    ZyEvent<ZyEventParams> OnListChanged; ///< Fired at once: there are other entries to pick one from, or none.

    void Refresh() override;

private:
    struct Entry
    {
        ZyTreeControlItem* branch;
        ZyString text;
        std::int64_t key;
    };

    bool HasGroups() const;
    void ShowTreeIfNeeded();

    ZySplitter& m_splitter;
    ZyTreeControl& m_tree;
    ZyListBox &m_list, &m_singleList;
    std::vector<Entry> m_entries;
    const ZyTreeControlItem* m_shownBranch = nullptr;
};
