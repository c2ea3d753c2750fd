#include "io/values/ZyValue.h"

#include "io/ZyXMLEntities.h"
#include "io/ZyXMLItem.h"

#include <cmath>

/// With a name that no attribute can have, nothing of the whole file could be written.
void ZyValue::Store(ZyXMLItem& item) const { item.SetAttribute(ZyMakeXMLName(m_name), GetStorageText()); }

bool ZyValue::Load(const ZyXMLItem& item)
{
    const ZyString* const text = item.FindAttribute(ZyMakeXMLName(m_name));
    return text ? SetStorageText(*text) : SetDefault();
}

void ZyValue::ReadDefinition(const ZyXMLItem& element) { m_name = element.GetAttribute("id", m_name); }

int ZyValue::GetItem() const { return static_cast<int>(std::lround(GetNormalized() * (GetItemCount() - 1))); }

double ZyValue::GetItemPosition(int index) const
{
    const int count = GetItemCount();
    return count > 1 ? index / (count - 1.0) : 0;
}
