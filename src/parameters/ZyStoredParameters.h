#pragma once

#include "core/text/ZyNameComparison.h"

#include <memory>
#include <unordered_set>
#include <vector>

class ZyParameter;
class ZyXMLItem;

/// Parameters with their places among the attributes of stored settings. Each has its own, whatever it is called.
class ZyStoredParameters
{
public:
    /// Its place is "parameter" and the name. Where XML can't hold that name, or has it already, another one is made
    /// up, with the group if that helps to tell them apart.
    void Add(std::shared_ptr<ZyParameter> parameter, const ZyString& name, const ZyString& group = {});
    /// An empty list whose parameters share the settings with these.
    ZyStoredParameters BeginMore() const;

    void Store(ZyXMLItem& item) const;
    void Load(const ZyXMLItem& item) const; ///< What the item lacks gets its default.

private:
    struct Entry
    {
        std::shared_ptr<ZyParameter> parameter;
        ZyString key;
        /// Where older versions kept one value for all parameters of that name; empty for the first.
        ZyString olderKey;
    };

    bool Reserve(const ZyParameter& parameter, const ZyString& key);

    std::vector<Entry> m_entries;
    std::unordered_set<ZyString, ZyNameHash, ZyNameEqual> m_attributes; ///< Those that are taken.
};
