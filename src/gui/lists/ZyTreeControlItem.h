#pragma once

#include "gui/lists/ZyViewItem.h"

#include <concepts>

class ZyTreeControl;

/// One row of a tree, with the branch below it, which it owns.
///
/// Items can be added, removed, opened and closed at any time: their tree never keeps one that is gone. Its Refresh
/// shows the changes. A class whose children are costly to find overrides LoadChildren, HasChildren and OnClosed.
class ZyTreeControlItem : public ZyViewItem
{
public:
    using List = std::vector<std::unique_ptr<ZyTreeControlItem>>;

    explicit ZyTreeControlItem(ZyContentData content = ZyString(), bool isOpen = true);

    template <std::derived_from<ZyTreeControlItem> T>
    T& AddChild(std::unique_ptr<T> child)
    {
        T& added = *child;
        InsertChild(m_children.size(), std::move(child));
        return added;
    }
    ZyTreeControlItem& AddChild(ZyContentData content);
    void InsertChild(std::size_t index, std::unique_ptr<ZyTreeControlItem> child); ///< At most at the end.
    std::unique_ptr<ZyTreeControlItem> RemoveChild(ZyTreeControlItem& child);      ///< Throws for another's child.
    /// Whoever asks for them next has LoadChildren called again.
    void DeleteChildren();

    const List& GetChildren();
    const List& GetLoadedChildren() const { return m_children; } ///< Never calls LoadChildren.
    /// Whether the row has an expander.
    virtual bool HasChildren() { return !GetChildren().empty(); }
    ZyTreeControlItem* FindChild(const ZyString& key); ///< The exact key before one in another case; or null.
    /// The first that fits among this item and the loaded ones below it, parents before their children; or null.
    ZyTreeControlItem* Find(const std::function<bool(const ZyTreeControlItem&)>& fits);

    ZyTreeControlItem* GetParent() const { return m_parent; } ///< Null for a root.
    int GetLevel() const;                                     ///< 0 for a root.
    bool HasNextSibling() const { return m_parent && m_parent->m_children.back().get() != this; }
    bool Contains(const ZyTreeControlItem* item) const; ///< It is this item, or lies below it.

    bool IsOpen() const { return m_isOpen; }
    void SetOpen(bool isOpen);
    void OpenAncestors();

protected:
    /// Adds the children when they are first needed.
    virtual void LoadChildren() {}
    /// The place to call DeleteChildren, for a branch that is to be read afresh when it opens again.
    virtual void OnClosed() {}

private:
    friend ZyTreeControl;

    ZyTreeControl* FindTree() const;

    ZyTreeControlItem* m_parent = nullptr;
    ZyTreeControl* m_tree = nullptr; ///< Only a root knows it.
    List m_children;
    std::size_t m_row = 0; ///< Where the tree listed it last.
    bool m_isOpen;
    bool m_areChildrenLoaded = false;
};
