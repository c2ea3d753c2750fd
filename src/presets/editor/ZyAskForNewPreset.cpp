#include "presets/editor/ZyAskForNewPreset.h"

#include "core/text/ZyTranslate.h"
#include "dialogs/ZyEditTextDialog.h"
#include "presets/ZyPresetManager.h"

static std::optional<ZyString> AskForNewPresetName(int presetCount, ZyControl& owner)
{
    std::optional<ZyString> name = ZyTranslate("Preset ") + ZyString::FromInteger(presetCount + 1);
    do
        name =
            ZyEditTextDialog::AskForText({.info = ZyTranslate("Enter name of the new preset"), .text = *name}, &owner);
    while (name && name->IsEmpty());
    return name;
}

std::optional<ZyXMLItem> ZyAskForNewPreset(const ZyPresetManager& manager, int presetCount, ZyControl& owner)
{
    if (!manager.GetKind().asksForName)
        return manager.MakePreset();
    if (const std::optional<ZyString> name = AskForNewPresetName(presetCount, owner))
        return manager.MakePreset(*name);
    return std::nullopt;
}
