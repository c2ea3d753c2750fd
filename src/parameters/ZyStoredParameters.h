#pragma once

#include "core/text/ZyNameComparison.h"

#include <memory>
#include <unordered_set>
#include <vector>

class ZyParameter;
class ZyXMLItem;

/// The sub-item of stored settings that holds those of the effect's own that are called like the framework's.
inline constexpr const char* zyOwnSettingsName = "EffectSettings";

/// Whether each parameter had a place of its own in these settings. Older versions kept one value for all of a name.
bool ZyKeepsNamesakesApart(const ZyXMLItem& settings);

/// Parameters with their places among the attributes of stored settings. Each has its own, whatever it is called.
class ZyStoredParameters
{
public:
    /// Its place is "parameter" and the name. Of namesakes only the first by GetOrder has that one, so that what a
    /// later version adds leaves the others where they are. For the rest, and where XML can't hold the name, another
    /// place is made up, with the group if that helps to tell them apart.
    void Add(std::shared_ptr<ZyParameter> parameter, const ZyString& name, const ZyString& group = {});

    void Store(ZyXMLItem& item) const;
    /// Where each was read, in the order of adding.
    using Keys = std::vector<ZyString>;
    /// What the item lacks gets its default. Those that a list of fewer has read from the same place stay as they are.
    Keys Load(const ZyXMLItem& item, const Keys& before = {}) const;

private:
    using Attributes = std::unordered_set<ZyString, ZyNameHash, ZyNameEqual>;
    struct Entry
    {
        std::shared_ptr<ZyParameter> parameter;
        ZyString name, group;
        std::size_t number; ///< In the order of adding.
    };
    struct Place
    {
        const Entry* entry;
        ZyString sharedKey; ///< That of all namesakes. The first of them is stored there.
        ZyString ownKey{};  ///< That of the others. The first one has it too, if the group tells it from them.
        bool isFirst = false;
    };

    static bool Take(const ZyParameter& parameter, const ZyString& key, Attributes& taken);
    std::vector<Place> FindPlaces() const;

    std::vector<Entry> m_entries; ///< By GetOrder.
};
