#include "gui/base/ZyHelpDescription.h"

#include "core/text/ZyTranslate.h"

void ZyHelpDescription::SetControl(const ZyString& name, const ZyString& description)
{
    controlName = ZyTranslate(name);
    control = ZyTranslate(description);
}

void ZyHelpDescription::AddItems(std::initializer_list<ZyString> lines)
{
    for (const ZyString& line : lines)
        items.push_back(ZyTranslate(line));
}
