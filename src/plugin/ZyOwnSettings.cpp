#include "plugin/ZyOwnSettings.h"

#include "parameters/ZyStoredParameters.h"
#include "presets/ZyPresetElements.h"

#include <algorithm>

namespace
{
constexpr const char* frameworksAttributes[] = {
    "Version", "ChannelMode", "SurroundChannelsEnable", "EnableSurroundProcessing", "ControllersEnabled",
    "NoteControllersEnabled", "Bypass", "MaxLFOBlockSize", "PresetTriggerPrevious", "PresetTriggerNext", "PresetIndex",
    "UsedPresets", "CurrentPresetIndex", "CurrentPresetMark", zySettingsOwner,
    // Of presets.
    "name", "compressed", "ExchangeIndex"};
constexpr const char* frameworksSubItems[] = {zyOwnSettingsName, "Preset0", "Preset1", "Preset2", "Preset3", "Preset4",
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

void MoveFrameworksParts(ZyXMLItem& from, ZyXMLItem& to)
{
    for (const char* const name : frameworksAttributes)
        MoveAttribute(name, from, to);
    for (const char* const name : frameworksSubItems)
        while (ZyXMLItem* const item = from.FindSubItem(name))
        {
            to.AddSubItem({}) = std::move(*item);
            from.RemoveSubItem(*item);
        }
}

bool IsFrameworks(const ZyXMLItem& subItem)
{
    return std::ranges::any_of(frameworksSubItems, [&](const char* name) { return subItem.IsNamed(name); });
}

void CopySubItems(const ZyXMLItem& from, ZyXMLItem& to, auto&& isWanted)
{
    for (const auto& subItem : from.GetSubItems())
        if (isWanted(*subItem))
            to.AddSubItem({}).CopyFrom(*subItem);
}
} // namespace

void ZyStoreOwnSettings(ZyXMLItem& settings, const std::function<void(ZyXMLItem&)>& store)
{
    ZyXMLItem frameworks, own(zyOwnSettingsName);
    MoveFrameworksParts(settings, frameworks);
    frameworks.RemoveSubItems(zyOwnSettingsName);
    store(settings);
    MoveFrameworksParts(settings, own);
    // Also without any, so that the effect doesn't take the framework's for settings that it leaves out.
    settings.AddSubItem({}) = std::move(own);
    MoveFrameworksParts(frameworks, settings);
}

std::optional<ZyXMLItem> ZySeparateOwnSettings(const ZyXMLItem& settings)
{
    const ZyXMLItem* const separate = settings.FindSubItem(zyOwnSettingsName);
    if (!separate)
        return std::nullopt;
    ZyXMLItem own(settings.GetName());
    own.SetText(settings.GetText());
    own.SetAttributes(settings.GetAttributes());
    for (const char* const name : frameworksAttributes)
        own.RemoveAttribute(name);
    for (const auto& [name, value] : separate->GetAttributes())
        own.SetAttribute(name, value);
    CopySubItems(settings, own, [](const ZyXMLItem& subItem) { return !IsFrameworks(subItem); });
    CopySubItems(*separate, own, [](const ZyXMLItem&) { return true; });
    return own;
}
