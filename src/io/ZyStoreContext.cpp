#include "io/ZyStoreContext.h"

#include "io/ZyXMLItem.h"

ZyStoreContext ZyStoreContext::GetSubContext(const ZyString& name) const
{
    static const ZyXMLItem missing;
    if (m_target)
        return ForStoring(m_target->GetOrAddSubItem(name));
    const ZyXMLItem* const item = m_item.FindSubItem(name);
    return ForLoading(item ? *item : missing);
}

int ZyStoreContext::Exchange(const ZyString& name, int value) const
{
    if (m_target)
        m_target->SetAttributeInt(name, value);
    return Read(name, value);
}

bool ZyStoreContext::Exchange(const ZyString& name, bool value) const { return Exchange(name, int(value)) != 0; }

ZyString ZyStoreContext::Exchange(const ZyString& name, const ZyString& value) const
{
    if (m_target)
        m_target->SetAttribute(name, value);
    return m_item.GetAttribute(name, value);
}

int ZyStoreContext::Exchange(const ZyString& name, int value, int defaultValue) const
{
    if (m_target && value == defaultValue)
        m_target->RemoveAttribute(name);
    else if (m_target)
        m_target->SetAttributeInt(name, value);
    return Read(name, defaultValue);
}

bool ZyStoreContext::Exchange(const ZyString& name, bool value, bool defaultValue) const
{
    return Exchange(name, int(value), int(defaultValue)) != 0;
}

int ZyStoreContext::Read(const ZyString& name, int missing) const
{
    const ZyString* const text = m_item.FindAttribute(name);
    return text ? static_cast<int>(text->ParseInteger()) : missing;
}
