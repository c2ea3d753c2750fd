#pragma once

#include "core/text/ZyEnumNames.h"
#include "io/values/ZyValueList.h"

/// One of an enumeration's values: ZyValueEnum(&font, zyStdFontNames). An unknown name in a file is the first.
class ZyValueEnum final : public ZyValueList
{
public:
    ZyValueEnum(ZyValueRef<int> variable, const ZyEnumNames& names);

    void ReadDefinition(const ZyXMLItem& element) override;

protected:
    bool SetStorageText(const ZyString& name) override;
};
