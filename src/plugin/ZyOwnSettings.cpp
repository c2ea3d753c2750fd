#include "plugin/ZyOwnSettings.h"

namespace
{
constexpr const char* separateName = "EffectSettings";

constexpr const char* frameworksAttributes[] = {
    "Version", "ChannelMode", "SurroundChannelsEnable", "EnableSurroundProcessing", "ControllersEnabled",
    "NoteControllersEnabled", "Bypass", "MaxLFOBlockSize", "PresetTriggerPrevious", "PresetTriggerNext", "PresetIndex",
    "UsedPresets", "CurrentPresetIndex",
    // Of presets.
    "name", "compressed", "ExchangeIndex"};
constexpr const char* frameworksSubItems[] = {separateName, "Preset0", "Preset1", "Preset2", "Preset3", "Preset4",
                                              "Preset5", "Preset6", "Preset7", "PreviousNextPresetController",
                                              "Controllers", "NoteControllers",
                                              // Of lists of presets.
                                              "preset", "Directory", "ActivePreset"};

void MoveAttribute(const char* name, ZyXMLItem& from, ZyXMLItem& to)
{
    if (const ZyString* const value = from.FindAttribute(name))
    {
        to.SetAttribute(name, *value);
        from.RemoveAttribute(name);
    }
}

void MoveFrameworksSubItems(ZyXMLItem& from, ZyXMLItem& to)
{
    for (const char* const name : frameworksSubItems)
        while (ZyXMLItem* const item = from.FindSubItem(name))
        {
            to.AddSubItem({}) = std::move(*item);
            from.RemoveSubItem(*item);
        }
}

void MoveFrameworksParts(ZyXMLItem& from, ZyXMLItem& to)
{
    for (const char* const name : frameworksAttributes)
        MoveAttribute(name, from, to);
    MoveFrameworksSubItems(from, to);
}
} // namespace

void ZyStoreOwnSettings(ZyXMLItem& settings, const std::function<void(ZyXMLItem&)>& store)
{
    const ZyString untouched = u"\uFFFF"; // No document can hold it.
    ZyXMLItem frameworks, own(separateName);
    MoveFrameworksParts(settings, frameworks);
    frameworks.RemoveSubItems(separateName);
    for (const char* const name : frameworksAttributes)
        settings.SetAttribute(name, untouched);
    store(settings);

    // An effect that leaves out its usual value has removed the attribute.
    bool sharesNames = false;
    for (const char* const name : frameworksAttributes)
        if (settings.GetAttribute(name) == untouched)
            settings.RemoveAttribute(name);
        else
        {
            sharesNames = true;
            MoveAttribute(name, settings, own);
        }
    MoveFrameworksSubItems(settings, own);
    MoveFrameworksParts(frameworks, settings);
    if (sharesNames || !own.GetSubItems().empty())
        settings.AddSubItem({}) = std::move(own);
}

std::optional<ZyXMLItem> ZySeparateOwnSettings(const ZyXMLItem& settings)
{
    const ZyXMLItem* const stored = settings.FindSubItem(separateName);
    if (!stored)
        return std::nullopt;
    ZyXMLItem separate, own, frameworks;
    separate.CopyFrom(settings);
    own.CopyFrom(*stored);
    MoveFrameworksParts(separate, frameworks);
    MoveFrameworksParts(own, separate);
    return separate;
}
