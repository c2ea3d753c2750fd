#include "parameters/ZyStoredParameters.h"

#include "io/ZyXMLEntities.h"
#include "io/ZyXMLItem.h"
#include "parameters/ZyParameter.h"

#include <algorithm>

namespace
{
/// The attributes that hold a parameter. Some have none, and an enumeration's is not its key.
ZyXMLItem StoreAlone(const ZyParameter& parameter, const ZyString& key)
{
    ZyXMLItem item;
    parameter.Store(item, key);
    return item;
}
} // namespace

bool ZyStoredParameters::Reserve(const ZyParameter& parameter, const ZyString& key)
{
    const ZyXMLItem stored = StoreAlone(parameter, key);
    const auto isTaken = [this](const ZyAttribute& each) { return m_attributes.contains(each.name); };
    if (std::ranges::any_of(stored.GetAttributes(), isTaken))
        return false;
    for (const ZyAttribute& each : stored.GetAttributes())
        m_attributes.insert(each.name);
    return true;
}

void ZyStoredParameters::Add(std::shared_ptr<ZyParameter> parameter, const ZyString& name, const ZyString& group)
{
    const ZyString plainKey = "parameter" + name;
    const bool isReadable = ZyIsXMLName(plainKey);
    if (isReadable && Reserve(*parameter, plainKey))
    {
        m_entries.push_back({std::move(parameter), plainKey, {}});
        return;
    }
    // No plain key begins like this, so those of parameters that follow are still free.
    const auto makeKey = [](const ZyString& text) { return "encodedParameter" + ZyMakeXMLName(text); };
    ZyString key = makeKey(isReadable ? ZyString::JoinWithDash(group, name) : name);
    for (int number = 1; !Reserve(*parameter, key); number++)
        key = makeKey(ZyString::JoinWithDash(group, name) + (number > 1 ? " " + ZyString::FromInteger(number) : ""));
    m_entries.push_back({std::move(parameter), std::move(key), isReadable ? plainKey : ZyString()});
}

ZyStoredParameters ZyStoredParameters::BeginMore() const
{
    ZyStoredParameters more;
    more.m_attributes = m_attributes;
    return more;
}

void ZyStoredParameters::Store(ZyXMLItem& item) const
{
    for (const Entry& entry : m_entries)
        entry.parameter->Store(item, entry.key);
}

void ZyStoredParameters::Load(const ZyXMLItem& item) const
{
    for (const auto& [parameter, key, olderKey] : m_entries)
    {
        const auto isStored = [&item](const ZyAttribute& each) { return item.HasAttribute(each.name); };
        const bool isOlder =
            !olderKey.IsEmpty() && std::ranges::none_of(StoreAlone(*parameter, key).GetAttributes(), isStored);
        parameter->Load(item, isOlder ? olderKey : key);
    }
}
