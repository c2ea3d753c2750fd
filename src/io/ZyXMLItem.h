#pragma once

#include "core/text/ZyString.h"

#include <cstdint>
#include <memory>
#include <ranges>
#include <vector>

struct ZyAttribute
{
    ZyString name;
    ZyString value;

    friend bool operator==(const ZyAttribute&, const ZyAttribute&) = default;
};

/// One element of an XML document, with everything below it.
///
/// Names are matched with ZyCompareNames: "Name" and "NAME" are the same attribute and select the same sub-items.
/// An item keeps its address until it is removed from its parent. One thread at a time uses a tree. A const item only
/// hands out const ones, so a tree that several share can't be changed through any of its items.
class ZyXMLItem final
{
    /// Makes items of those pointers whose items have the name.
    static auto Select(ZyString name)
    {
        const auto hasName = [name = std::move(name)](const auto& item) { return item->IsNamed(name); };
        return std::views::filter(hasName) | std::views::transform([](const auto& item) -> auto& { return *item; });
    }

public:
    using List = std::vector<std::unique_ptr<ZyXMLItem>>;

    explicit ZyXMLItem(ZyString name = {}) : m_name(std::move(name)) {}
    /// Moving hands over name, text, attributes and sub-items; each item stays where it is in its own tree.
    ZyXMLItem(ZyXMLItem&& other) noexcept;
    ZyXMLItem& operator=(ZyXMLItem&& other) noexcept;

    /// Replaces name, text, attributes and sub-items by copies of the other's.
    void CopyFrom(const ZyXMLItem& other);
    /// Whether those are the same in both.
    bool operator==(const ZyXMLItem& other) const;

    const ZyString& GetName() const { return m_name; }
    void SetName(ZyString name) { m_name = std::move(name); }
    /// In a document, a run of blanks becomes one, and those at its ends go. Attributes keep all of theirs.
    const ZyString& GetText() const { return m_text; }
    void SetText(ZyString text) { m_text = std::move(text); }
    void AppendText(const ZyString& text);      ///< With a blank between it and the text before.
    ZyXMLItem* GetParent() { return m_parent; } ///< Null for a root.
    const ZyXMLItem* GetParent() const { return m_parent; }

    /// In the order of their names.
    const std::vector<ZyAttribute>& GetAttributes() const { return m_attributes; }
    const ZyString* FindAttribute(const ZyString& name) const;
    bool HasAttribute(const ZyString& name) const { return FindAttribute(name) != nullptr; }
    ZyString GetAttribute(const ZyString& name, const ZyString& defaultValue = {}) const;
    /// The digits at the start of the value, limited to what an int holds. Without any it is 0, not the default.
    int GetAttributeInt(const ZyString& name, int defaultValue = 0) const;
    bool GetAttributeBool(const ZyString& name, bool defaultValue = false) const; ///< Any number but 0 is true.
    const ZyString& GetRequiredAttribute(const ZyString& name) const;             ///< Throws when it is missing.
    /// Replaces the value of an existing attribute, whose name keeps its form, or adds one.
    void SetAttribute(const ZyString& name, ZyString value);
    void SetAttributeInt(const ZyString& name, std::int64_t value);
    void SetAttributeDouble(const ZyString& name, double value); ///< With 12 significant digits.
    /// Replaces all of them. Of those with equal names the last one counts.
    void SetAttributes(std::vector<ZyAttribute> attributes);
    void RemoveAttribute(const ZyString& name);

    /// Pointers, in document order.
    const List& GetSubItems() { return m_subItems; }
    auto GetSubItems() const
    {
        return m_subItems | std::views::transform([](const auto& item) -> const ZyXMLItem* { return item.get(); });
    }
    /// The sub-items with one name, in document order: for (ZyXMLItem& preset : list.GetSubItems("preset")) ...
    auto GetSubItems(ZyString name) { return GetSubItems() | Select(std::move(name)); }
    auto GetSubItems(ZyString name) const { return GetSubItems() | Select(std::move(name)); }
    bool IsNamed(const ZyString& name) const;
    ZyXMLItem* FindSubItem(const ZyString& name); ///< The first with that name, or null.
    const ZyXMLItem* FindSubItem(const ZyString& name) const;
    /// The first with that name and an attribute whose value matches like a name, or null.
    ZyXMLItem* FindSubItemWithAttribute(const ZyString& name, const ZyString& attribute, const ZyString& value);
    const ZyXMLItem* FindSubItemWithAttribute(const ZyString& name, const ZyString& attribute,
                                              const ZyString& value) const;
    ZyXMLItem& GetRequiredSubItem(const ZyString& name); ///< Throws when there is none.
    const ZyXMLItem& GetRequiredSubItem(const ZyString& name) const;
    ZyXMLItem& GetOrAddSubItem(const ZyString& name);
    ZyXMLItem& AddSubItem(ZyString name); ///< At the end, whether or not there is one with that name.
    void RemoveSubItem(const ZyXMLItem& item);
    void RemoveSubItems(ZyString name); ///< By value, as it may be the name of one of them.
    void ClearChildren() { m_subItems.clear(); }

private:
    void AdoptSubItems();

    ZyXMLItem* m_parent = nullptr;
    ZyString m_name;
    ZyString m_text;
    std::vector<ZyAttribute> m_attributes;
    List m_subItems;
};
