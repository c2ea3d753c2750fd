#include "io/ZyXMLItem.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyTranslate.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace
{
/// The first attribute whose name does not sort before the given one.
template <typename Attributes>
auto FindPlace(Attributes& attributes, const ZyString& name)
{
    return std::ranges::lower_bound(attributes, name, ZyNameLess(), &ZyAttribute::name);
}

// What is found in a const item is const.

template <typename Item>
Item* Find(Item& parent, const ZyString& name)
{
    auto&& items = parent.GetSubItems();
    const auto found = std::ranges::find_if(items, [&](const auto& item) { return item->IsNamed(name); });
    return found == items.end() ? nullptr : &**found;
}

template <typename Item>
Item* Find(Item& parent, const ZyString& name, const ZyString& attribute, const ZyString& value)
{
    for (Item& item : parent.GetSubItems(name))
        if (const ZyString* found = item.FindAttribute(attribute); found && ZyAreNamesEqual(*found, value))
            return &item;
    return nullptr;
}

template <typename Item>
Item& GetRequired(Item& parent, const ZyString& name)
{
    if (Item* const item = parent.FindSubItem(name))
        return *item;
    throw ZyException(ZyFormat(ZyTranslate("Could not find required subitem ({0})."), name));
}
} // namespace

ZyXMLItem::ZyXMLItem(ZyXMLItem&& other) noexcept
    : m_name(std::exchange(other.m_name, {})),
      m_text(std::exchange(other.m_text, {})),
      m_attributes(std::exchange(other.m_attributes, {})),
      m_subItems(std::exchange(other.m_subItems, {}))
{
    AdoptSubItems();
}

ZyXMLItem& ZyXMLItem::operator=(ZyXMLItem&& other) noexcept
{
    ZyXMLItem content(std::move(other)); // The other may lie below this item.
    std::swap(m_name, content.m_name);
    std::swap(m_text, content.m_text);
    std::swap(m_attributes, content.m_attributes);
    std::swap(m_subItems, content.m_subItems);
    AdoptSubItems();
    return *this;
}

void ZyXMLItem::AdoptSubItems()
{
    for (const auto& item : m_subItems)
        item->m_parent = this;
}

void ZyXMLItem::CopyFrom(const ZyXMLItem& other)
{
    ZyXMLItem copy(other.m_name);
    copy.m_text = other.m_text;
    copy.m_attributes = other.m_attributes;
    for (const auto& item : other.m_subItems)
        copy.AddSubItem({}).CopyFrom(*item);
    *this = std::move(copy);
}

bool ZyXMLItem::operator==(const ZyXMLItem& other) const
{
    const auto areEqual = [](const auto& item, const auto& otherItem) { return *item == *otherItem; };
    return m_name == other.m_name && m_text == other.m_text && m_attributes == other.m_attributes &&
           std::ranges::equal(m_subItems, other.m_subItems, areEqual);
}

void ZyXMLItem::AppendText(const ZyString& text)
{
    if (!m_text.IsEmpty())
        m_text += u' ';
    m_text += text;
}

const ZyString* ZyXMLItem::FindAttribute(const ZyString& name) const
{
    const auto place = FindPlace(m_attributes, name);
    return place != m_attributes.end() && ZyAreNamesEqual(place->name, name) ? &place->value : nullptr;
}

ZyString ZyXMLItem::GetAttribute(const ZyString& name, const ZyString& defaultValue) const
{
    const ZyString* value = FindAttribute(name);
    return value ? *value : defaultValue;
}

int ZyXMLItem::GetAttributeInt(const ZyString& name, int defaultValue) const
{
    using Limits = std::numeric_limits<int>;
    const ZyString* value = FindAttribute(name);
    return value ? static_cast<int>(std::clamp<std::int64_t>(value->ParseInteger(), Limits::min(), Limits::max()))
                 : defaultValue;
}

bool ZyXMLItem::GetAttributeBool(const ZyString& name, bool defaultValue) const
{
    return GetAttributeInt(name, defaultValue ? 1 : 0) != 0;
}

const ZyString& ZyXMLItem::GetRequiredAttribute(const ZyString& name) const
{
    if (const ZyString* value = FindAttribute(name))
        return *value;
    throw ZyException(ZyFormat(ZyTranslate("Could not find required attribute ({0})."), name));
}

void ZyXMLItem::SetAttribute(const ZyString& name, ZyString value)
{
    const auto place = FindPlace(m_attributes, name);
    if (place != m_attributes.end() && ZyAreNamesEqual(place->name, name))
        place->value = std::move(value);
    else
        m_attributes.insert(place, {name, std::move(value)});
}

void ZyXMLItem::SetAttributeInt(const ZyString& name, std::int64_t value)
{
    SetAttribute(name, ZyString::FromInteger(value));
}

void ZyXMLItem::SetAttributeDouble(const ZyString& name, double value)
{
    SetAttribute(name, ZyString::FromDouble(value, 12));
}

void ZyXMLItem::SetAttributes(std::vector<ZyAttribute> attributes)
{
    const auto isBefore = [](const ZyAttribute& a, const ZyAttribute& b) { return ZyCompareNames(a.name, b.name) < 0; };
    const auto isNotBefore = [&](const ZyAttribute& a, const ZyAttribute& b) { return !isBefore(a, b); };
    if (std::ranges::adjacent_find(attributes, isNotBefore) != attributes.end())
    {
        std::ranges::reverse(attributes);
        std::ranges::stable_sort(attributes, isBefore);
        const auto repeated = std::ranges::unique(attributes, isNotBefore);
        attributes.erase(repeated.begin(), repeated.end());
    }
    m_attributes = std::move(attributes);
}

void ZyXMLItem::RemoveAttribute(const ZyString& name)
{
    std::erase_if(m_attributes, [&](const ZyAttribute& attribute) { return ZyAreNamesEqual(attribute.name, name); });
}

bool ZyXMLItem::IsNamed(const ZyString& name) const { return ZyAreNamesEqual(m_name, name); }

ZyXMLItem* ZyXMLItem::FindSubItem(const ZyString& name) { return Find(*this, name); }
const ZyXMLItem* ZyXMLItem::FindSubItem(const ZyString& name) const { return Find(*this, name); }

ZyXMLItem* ZyXMLItem::FindSubItemWithAttribute(const ZyString& name, const ZyString& attribute, const ZyString& value)
{
    return Find(*this, name, attribute, value);
}
const ZyXMLItem* ZyXMLItem::FindSubItemWithAttribute(const ZyString& name, const ZyString& attribute,
                                                     const ZyString& value) const
{
    return Find(*this, name, attribute, value);
}

ZyXMLItem& ZyXMLItem::GetRequiredSubItem(const ZyString& name) { return GetRequired(*this, name); }
const ZyXMLItem& ZyXMLItem::GetRequiredSubItem(const ZyString& name) const { return GetRequired(*this, name); }

ZyXMLItem& ZyXMLItem::GetOrAddSubItem(const ZyString& name)
{
    ZyXMLItem* item = FindSubItem(name);
    return item ? *item : AddSubItem(name);
}

ZyXMLItem& ZyXMLItem::AddSubItem(ZyString name)
{
    ZyXMLItem& item = *m_subItems.emplace_back(std::make_unique<ZyXMLItem>(std::move(name)));
    item.m_parent = this;
    return item;
}

void ZyXMLItem::RemoveSubItem(const ZyXMLItem& item)
{
    std::erase_if(m_subItems, [&](const auto& subItem) { return subItem.get() == &item; });
}

void ZyXMLItem::RemoveSubItems(ZyString name)
{
    std::erase_if(m_subItems, [&](const auto& item) { return item->IsNamed(name); });
}
