#include "presets/editor/ZyShowPresetMenu.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyTranslate.h"
#include "gui/lists/ZyMenu.h"
#include "presets/ZyPresetElements.h"
#include "presets/ZyPresetManager.h"
#include "presets/editor/ZyAskForNewPreset.h"
#include "richtext/ZyFormatMarkup.h"

namespace
{
// Presets have the numbers from 0 on.
constexpr std::int64_t closeId = -1, editId = -2, addId = -3;

ZyListedItem ReadExistingList(const ZyPresetList& list)
try
{
    return ZyFile::Exists(list.GetPath()) ? list.Read() : nullptr;
}
catch (const ZyException&)
{
    return nullptr;
}

/// Names stand in line with those of the commands; a picture takes the whole row.
void AddPreset(ZyMenu& menu, ZyContentData entry, std::int64_t id, bool isPicture)
{
    if (isPicture)
        menu.AddItem(std::move(entry), id);
    else
        menu.AddItem(ZyFormatMarkup("{0}", entry.GetText()), ZyImageSource(), id);
}

void AddCommands(ZyMenu& menu)
{
    const ZyString description = ZyTranslate("Shows a preset editor providing additional features.");
    menu.AddItem(ZyTranslate("Add"), description, ZyStdIcon::Add, addId);
    menu.AddItem(ZyTranslate("Edit"), description, ZyStdIcon::Process, editId);
    menu.AddItem(ZyTranslate("Close"), ZyTranslate("Closes this menu."), ZyStdIcon::Close, closeId);
}
} // namespace

bool ZyShowPresetMenu(ZyPresetManager& manager, const ZyPresetPicture& picture, ZyControl& owner)
{
    const ZyListedItem top = ReadExistingList(manager.GetList());
    if (!top)
        return true;

    ZyMenu menu;
    std::vector<const ZyXMLItem*> presets;
    for (const ZyXMLItem& preset : ZyGetPresets(*top))
        if (std::optional<ZyContentData> entry = ZyGetPresetEntry(preset, picture, owner))
        {
            AddPreset(menu, std::move(*entry), std::ssize(presets), picture != nullptr);
            presets.push_back(&preset);
        }
    if (!presets.empty())
        menu.AddSeparator();
    AddCommands(menu);
    menu.ShowModal(&owner);

    const std::int64_t chosen = menu.GetChosenId();
    if (chosen >= 0)
        manager.LoadPreset(*presets[static_cast<std::size_t>(chosen)]);
    else if (chosen == addId)
        if (std::optional<ZyXMLItem> preset = ZyAskForNewPreset(manager, 0, owner))
            manager.FinishStoring(*manager.GetList().AddPreset(*top, std::move(*preset)));
    return chosen == editId;
}
