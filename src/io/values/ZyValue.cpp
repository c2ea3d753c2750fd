#include "io/values/ZyValue.h"

#include "io/ZyXMLItem.h"

#include <cmath>

void ZyValue::Store(ZyXMLItem& item) const { item.SetAttribute(m_name, GetStorageText()); }

bool ZyValue::Load(const ZyXMLItem& item)
{
    const ZyString* const text = item.FindAttribute(m_name);
    return text ? SetStorageText(*text) : SetDefault();
}

void ZyValue::ReadDefinition(const ZyXMLItem& element) { m_name = element.GetAttribute("id", m_name); }

int ZyValue::GetItem() const { return static_cast<int>(std::lround(GetNormalized() * (GetItemCount() - 1))); }

double ZyValue::GetItemPosition(int index) const
{
    const int count = GetItemCount();
    return count > 1 ? index / (count - 1.0) : 0;
}
