#include "presets/editor/ZyAskForNewPreset.h"

#include "core/text/ZyTranslate.h"
#include "dialogs/ZyEditTextDialog.h"
#include "presets/ZyPresetManager.h"

std::optional<ZyString> ZyAskForPresetName(const char* info, ZyString proposal, ZyControl& owner)
{
    std::optional<ZyString> name = std::move(proposal);
    do
        name = ZyEditTextDialog::AskForText({.info = ZyTranslate(info), .text = *name}, &owner);
    while (name && ZyString(*name).Trim().IsEmpty());
    return name;
}

std::optional<ZyXMLItem> ZyAskForNewPreset(const ZyPresetManager& manager, int presetCount, ZyControl& owner)
{
    if (!manager.GetKind().asksForName)
        return manager.MakePreset();
    const ZyString proposal = ZyTranslate("Preset ") + ZyString::FromInteger(presetCount + 1);
    if (const auto name = ZyAskForPresetName("Enter name of the new preset", proposal, owner))
        return manager.MakePreset(*name);
    return std::nullopt;
}
