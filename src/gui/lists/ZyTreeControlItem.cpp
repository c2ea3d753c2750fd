#include "gui/lists/ZyTreeControlItem.h"

#include "core/ZyException.h"
#include "core/text/ZyNameComparison.h"
#include "gui/lists/ZyTreeControl.h"

#include <algorithm>
#include <utility>

ZyTreeControlItem::ZyTreeControlItem(ZyContentData content, bool isOpen)
    : ZyViewItem(std::move(content)), m_isOpen(isOpen)
{}

ZyTreeControl* ZyTreeControlItem::FindTree() const { return m_parent ? m_parent->FindTree() : m_tree; }

ZyTreeControlItem& ZyTreeControlItem::AddChild(ZyContentData content)
{
    return AddChild(std::make_unique<ZyTreeControlItem>(std::move(content)));
}

void ZyTreeControlItem::InsertChild(std::size_t index, std::unique_ptr<ZyTreeControlItem> child)
{
    child->m_parent = this;
    const auto place = static_cast<std::ptrdiff_t>(std::min(index, m_children.size()));
    m_children.insert(m_children.begin() + place, std::move(child));
    if (ZyTreeControl* tree = FindTree())
        tree->ForgetRows();
}

std::unique_ptr<ZyTreeControlItem> ZyTreeControlItem::RemoveChild(ZyTreeControlItem& child)
{
    const auto found = std::ranges::find(m_children, &child, &std::unique_ptr<ZyTreeControlItem>::get);
    if (found == m_children.end())
        throw ZyException("Index out of range.");
    if (ZyTreeControl* tree = FindTree())
        tree->ForgetBranch(child);
    std::unique_ptr<ZyTreeControlItem> removed = std::move(*found);
    m_children.erase(found);
    removed->m_parent = nullptr;
    return removed;
}

void ZyTreeControlItem::DeleteChildren()
{
    if (ZyTreeControl* tree = FindTree())
        for (const auto& child : m_children)
            tree->ForgetBranch(*child);
    m_children.clear();
    m_areChildrenLoaded = false;
}

const ZyTreeControlItem::List& ZyTreeControlItem::GetChildren()
{
    if (!std::exchange(m_areChildrenLoaded, true))
        LoadChildren();
    return m_children;
}

ZyTreeControlItem* ZyTreeControlItem::FindChild(const ZyString& key)
{
    if (key.IsEmpty())
        return nullptr;
    const List& children = GetChildren();
    auto found = std::ranges::find(children, key, &ZyTreeControlItem::GetKey);
    if (found == children.end())
        found =
            std::ranges::find_if(children, [&](const auto& child) { return ZyAreNamesEqual(child->GetKey(), key); });
    return found != children.end() ? found->get() : nullptr;
}

ZyTreeControlItem* ZyTreeControlItem::Find(const std::function<bool(const ZyTreeControlItem&)>& fits)
{
    if (fits(*this))
        return this;
    for (const auto& child : m_children)
        if (ZyTreeControlItem* found = child->Find(fits))
            return found;
    return nullptr;
}

int ZyTreeControlItem::GetLevel() const { return m_parent ? m_parent->GetLevel() + 1 : 0; }

bool ZyTreeControlItem::Contains(const ZyTreeControlItem* item) const
{
    while (item && item != this)
        item = item->m_parent;
    return item != nullptr;
}

void ZyTreeControlItem::SetOpen(bool isOpen)
{
    if (std::exchange(m_isOpen, isOpen) == isOpen)
        return;
    if (ZyTreeControl* tree = FindTree())
        tree->ForgetRows();
    if (!isOpen)
        OnClosed();
}

void ZyTreeControlItem::OpenAncestors()
{
    for (ZyTreeControlItem* ancestor = m_parent; ancestor; ancestor = ancestor->m_parent)
        ancestor->SetOpen(true);
}
