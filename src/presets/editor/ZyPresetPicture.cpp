/*
 * Makes the entry that lists and menus show for a preset, from its picture or its shortened name,
 * with a fixed text for one that can't be read.
 */
#include "presets/editor/ZyPresetPicture.h"

#include "core/ZyException.h"
#include "core/text/ZyShorten.h"
#include "core/text/ZyTranslate.h"
#include "presets/ZyPresetElements.h"

ZyString ZyMakeShownName(const ZyString& name, const char* unnamed)
{
    constexpr std::size_t mostLetters = 200;
    return name.IsEmpty() ? ZyTranslate(unnamed) : ZyShorten(name, mostLetters);
}

std::optional<ZyContentData> ZyGetPresetEntry(const ZyXMLItem& preset, const ZyPresetPicture& picture,
                                              const ZyControl& view)
try
{
    // ZyGetPresetContent keeps the promise that picture functions never see a compressed preset.
    if (picture)
        return picture(ZyGetPresetContent(preset), view);
    return ZyContentData(ZyMakeShownName(preset.GetAttribute("name"), "Unnamed preset"));
}
catch (const ZyException&)
{
    return ZyContentData(ZyTranslate("Damaged preset")); // So that it can be replaced or deleted.
}
