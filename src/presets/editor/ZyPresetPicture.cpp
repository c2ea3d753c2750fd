#include "presets/editor/ZyPresetPicture.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "presets/ZyPresetElements.h"

std::optional<ZyContentData> ZyGetPresetEntry(const ZyXMLItem& preset, const ZyPresetPicture& picture,
                                              const ZyControl& view)
try
{
    if (picture)
        return picture(ZyGetPresetContent(preset), view);
    const ZyString name = preset.GetAttribute("name");
    return ZyContentData(name.IsEmpty() ? ZyTranslate("Unnamed preset") : name);
}
catch (const ZyException&)
{
    return ZyContentData(ZyTranslate("Damaged preset")); // So that it can be replaced or deleted.
}
