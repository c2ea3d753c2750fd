#include "io/values/ZyValueEnum.h"

#include "io/ZyXMLItem.h"

namespace
{
ZyStringList GetNames(const ZyEnumNames& names)
{
    ZyStringList list;
    for (int value = 0; value < names.GetCount(); ++value)
        list.push_back(names.GetName(value));
    return list;
}
} // namespace

ZyValueEnum::ZyValueEnum(ZyValueRef<int> variable, const ZyEnumNames& names)
    : ZyValueList(std::move(variable), GetNames(names))
{}

bool ZyValueEnum::SetStorageText(const ZyString& name) { return SetIndex(FindItem(name).value_or(0)); }

void ZyValueEnum::ReadDefinition(const ZyXMLItem& element)
{
    ZyValueList::ReadDefinition(element);
    const ZyString* const value = element.FindAttribute("value");
    const ZyString* const initial = element.FindAttribute("default");
    if (initial || value)
    {
        SetStorageText(initial ? *initial : *value);
        SetDefaultIndex(GetIndex());
    }
    if (value)
        SetStorageText(*value);
}
