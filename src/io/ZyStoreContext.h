#pragma once

#include "core/ZyString.h"

class ZyXMLItem;

/// Lets one operation both store an object's settings into an XML item and read them back.
///
/// Each value passes through: `m_mode = context.Exchange("Mode", m_mode)`. Storing writes it and returns it as it came;
/// loading returns what the item says.
class ZyStoreContext
{
public:
    static ZyStoreContext ForStoring(ZyXMLItem& item) { return {item, &item}; }
    static ZyStoreContext ForLoading(const ZyXMLItem& item) { return {item, nullptr}; }

    bool IsStoring() const { return m_target != nullptr; }
    const ZyXMLItem& GetItem() const { return m_item; }

    /// The sub-item with that name. Storing adds a missing one; when loading it reads as an empty item.
    ZyStoreContext GetSubContext(const ZyString& name) const;

    // Always written; a missing attribute leaves the value alone.
    int Exchange(const ZyString& name, int value) const;
    bool Exchange(const ZyString& name, bool value) const;
    ZyString Exchange(const ZyString& name, const ZyString& value) const;
    ZyString Exchange(const ZyString& name, const char* value) const = delete; ///< It would become a bool.

    // Written only when it is not the default, which a missing attribute stands for.
    int Exchange(const ZyString& name, int value, int defaultValue) const;
    bool Exchange(const ZyString& name, bool value, bool defaultValue) const;

private:
    int Read(const ZyString& name, int missing) const;
    ZyStoreContext(const ZyXMLItem& item, ZyXMLItem* target) : m_item(item), m_target(target) {}

    const ZyXMLItem& m_item;
    ZyXMLItem* m_target;
};
