#include "gui/base/ZyAlignment.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"

ZyAlignment ZyParseAlignment(const ZyString& name)
{
    const auto value = name.IsEmpty() ? 0 : zyAlignmentNames.Find(name);
    if (!value)
        throw ZyException(ZyFormat("Invalid ZyAlignment identifier to parse ({0}).", name));
    return static_cast<ZyAlignment>(*value);
}
