#include "parameters/ZyStoredParameters.h"

#include "io/ZyXMLEntities.h"
#include "io/ZyXMLItem.h"
#include "parameters/ZyParameter.h"

#include <algorithm>

namespace
{
/// No plain key begins like this.
constexpr std::u16string_view madeUpKey = u"encodedParameter";

ZyString MakeKey(const ZyString& text) { return ZyString(madeUpKey) + ZyMakeXMLName(text); }

/// The attributes that hold a parameter. Some have none, and an enumeration's is not its key.
ZyXMLItem StoreAlone(const ZyParameter& parameter, const ZyString& key)
{
    ZyXMLItem item;
    parameter.Store(item, key);
    return item;
}

/// Whether the item has anything of it.
bool IsStored(const ZyXMLItem& item, const ZyParameter& parameter, const ZyString& key)
{
    const auto isThere = [&item](const ZyAttribute& each) { return item.HasAttribute(each.name); };
    return !key.IsEmpty() && std::ranges::any_of(StoreAlone(parameter, key).GetAttributes(), isThere);
}
} // namespace

bool ZyKeepsNamesakesApart(const ZyXMLItem& settings)
{
    const auto isMadeUp = [](const ZyAttribute& each) { return each.name.Find(madeUpKey) == 0u; };
    return settings.FindSubItem(zyOwnSettingsName) || std::ranges::any_of(settings.GetAttributes(), isMadeUp);
}

void ZyStoredParameters::Add(std::shared_ptr<ZyParameter> parameter, const ZyString& name, const ZyString& group)
{
    const auto getOrder = [](const Entry& entry) { return entry.parameter->GetOrder(); };
    const auto place = std::ranges::upper_bound(m_entries, parameter->GetOrder(), {}, getOrder);
    const std::size_t number = m_entries.size();
    m_entries.insert(place, {std::move(parameter), name, group, number});
}

/// Whether the parameter finds room under that key, which it then has.
bool ZyStoredParameters::Take(const ZyParameter& parameter, const ZyString& key, Attributes& taken)
{
    const ZyXMLItem stored = StoreAlone(parameter, key);
    const auto isTaken = [&taken](const ZyAttribute& each) { return taken.contains(each.name); };
    if (std::ranges::any_of(stored.GetAttributes(), isTaken))
        return false;
    for (const ZyAttribute& each : stored.GetAttributes())
        taken.insert(each.name);
    return true;
}

std::vector<ZyStoredParameters::Place> ZyStoredParameters::FindPlaces() const
{
    Attributes taken;
    std::vector<Place> places;
    const auto getFullName = [](const Entry& entry) { return ZyString::JoinWithDash(entry.group, entry.name); };
    for (const Entry& entry : m_entries)
    {
        const ZyString plainKey = "parameter" + entry.name;
        Place& place = places.emplace_back(Place{&entry, ZyIsXMLName(plainKey) ? plainKey : MakeKey(entry.name)});
        place.isFirst = Take(*entry.parameter, place.sharedKey, taken);
        for (int number = 1; !place.isFirst && place.ownKey.IsEmpty(); ++number)
        {
            const ZyString key = MakeKey(getFullName(entry) + (number > 1 ? " " + ZyString::FromInteger(number) : ""));
            if (Take(*entry.parameter, key, taken))
                place.ownKey = key;
        }
    }
    for (Place& place : places)
        if (const ZyString key = MakeKey(getFullName(*place.entry));
            place.isFirst && Take(*place.entry->parameter, key, taken))
            place.ownKey = key;
    return places;
}

void ZyStoredParameters::Store(ZyXMLItem& item) const
{
    for (const Place& place : FindPlaces())
        place.entry->parameter->Store(item, place.isFirst ? place.sharedKey : place.ownKey);
}

ZyStoredParameters::Keys ZyStoredParameters::Load(const ZyXMLItem& item, const Keys& before) const
{
    std::vector<Place> places = FindPlaces();
    const bool isApart = ZyKeepsNamesakesApart(item);
    Attributes read;
    Keys keys(places.size());
    for (const Place& place : places)
    {
        const ZyParameter& parameter = *place.entry->parameter;
        // An enumeration also reads the key of a number that it was in another version, unless that is another's.
        const bool isThere =
            IsStored(item, parameter, place.sharedKey) || (place.isFirst && !read.contains(place.sharedKey));
        // Another version may have had another first one: that which is stored nowhere else.
        const bool isFirst =
            isThere && !IsStored(item, parameter, place.ownKey) && Take(parameter, place.sharedKey, read);
        const bool isOlder = !isApart && parameter.GetOrder() < zyLaterOrder;
        keys[place.entry->number] = isFirst || isOlder || place.ownKey.IsEmpty() ? place.sharedKey : place.ownKey;
    }
    // As they were added, since one may change others, such as a choice of their values.
    std::ranges::sort(places, {}, [](const Place& place) { return place.entry->number; });
    for (std::size_t i = 0; i < places.size(); ++i)
        if (i >= before.size() || keys[i] != before[i])
            places[i].entry->parameter->Load(item, keys[i]);
    return keys;
}
