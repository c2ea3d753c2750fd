#include "plugin/ZyPluginSettings.h"

#include "core/ZyException.h"
#include "core/ZyGuard.h"
#include "core/text/ZyCharacters.h"
#include "io/ZyConfigurationFile.h"
#include "io/ZyXML.h"
#include "io/ZyXMLEntities.h"

namespace
{
bool GetFlag(const ZyConfigurationFile& file, const ZyString& name, bool missing)
{
    return file.Load().GetAttributeBool(name, missing);
}

void SetFlag(const ZyConfigurationFile& file, const ZyString& name, bool flag)
{
    file.Change([&](ZyXMLItem& configuration) { configuration.SetAttributeInt(name, flag); });
}

ZyString GetSizeName(const ZyString& pluginName)
{
    ZyString name = "DefaultSize";
    for (const char16_t character : pluginName)
    {
        if (!ZyIsBlank(character))
            name += character;
    }
    return ZyMakeXMLName(name);
}
} // namespace

bool ZyPluginSettings::HasSurround() { return GetFlag(ZyConfigurationFile::ForAllPlugins(), "Surround", false); }
void ZyPluginSettings::SetSurround(bool surround)
{
    SetFlag(ZyConfigurationFile::ForAllPlugins(), "Surround", surround);
}

bool ZyPluginSettings::IsConfirmationEnabled()
{
    return GetFlag(ZyConfigurationFile::ForAllPlugins(), "ConfirmationEnabled", true);
}
void ZyPluginSettings::SetConfirmationEnabled(bool enabled)
{
    SetFlag(ZyConfigurationFile::ForAllPlugins(), "ConfirmationEnabled", enabled);
}

bool ZyPluginSettings::IsTabletMode() { return GetFlag(ZyConfigurationFile::ForAllPlugins(), "TabletMode", false); }
void ZyPluginSettings::SetTabletMode(bool tabletMode)
{
    SetFlag(ZyConfigurationFile::ForAllPlugins(), "TabletMode", tabletMode);
}

bool ZyPluginSettings::ExchangesPresets()
{
    const ZyConfigurationFile file = ZyConfigurationFile::ForAllPlugins();
    const ZyXMLItem configuration = file.Load();
    if (!configuration.HasAttribute("OnlinePresetExchange"))
        ZyGuard("ZyPluginSettings::ExchangesPresets", [&file] {
            file.Check(); // Only the user's own change may replace a damaged one.
            SetExchangesPresets(false);
        });
    return configuration.GetAttributeBool("OnlinePresetExchange");
}
void ZyPluginSettings::SetExchangesPresets(bool exchanges)
{
    SetFlag(ZyConfigurationFile::ForAllPlugins(), "OnlinePresetExchange", exchanges);
}

bool ZyPluginSettings::OrdersParameters()
{
    return GetFlag(ZyConfigurationFile::ForThisPlugin(), "AutomationCompatibilityMode", true);
}
void ZyPluginSettings::SetOrdersParameters(bool orders)
{
    SetFlag(ZyConfigurationFile::ForThisPlugin(), "AutomationCompatibilityMode", orders);
}

ZyEditorMode ZyPluginSettings::GetEditorMode()
{
    const ZyXMLItem configuration = ZyConfigurationFile::ForThisPlugin().Load();
    const ZyString* const name = configuration.FindAttribute("EditorMode");
    return name ? zyEditorModeNames.Parse<ZyEditorMode>(*name) : ZyEditorMode::Knobs;
}
void ZyPluginSettings::SetEditorMode(ZyEditorMode mode)
{
    ZyConfigurationFile::ForThisPlugin().Change(
        [&](ZyXMLItem& configuration) { configuration.SetAttribute("EditorMode", zyEditorModeNames.GetName(mode)); });
}

std::optional<ZySize> ZyPluginSettings::GetDefaultSize(const ZyString& pluginName)
{
    const ZyXMLItem configuration = ZyConfigurationFile::ForThisPlugin().Load();
    const ZyString* const size = configuration.FindAttribute(GetSizeName(pluginName));
    return size ? std::optional(ZyParsePoint(*size)) : std::nullopt;
}
void ZyPluginSettings::SetDefaultSize(const ZyString& pluginName, std::optional<ZySize> size)
{
    ZyConfigurationFile::ForThisPlugin().Change([&](ZyXMLItem& configuration) {
        if (size)
            configuration.SetAttribute(GetSizeName(pluginName), ZyFormatPoint(*size));
        else
            configuration.RemoveAttribute(GetSizeName(pluginName));
    });
}

std::optional<ZyXMLItem> ZyPluginSettings::GetDefaultSettings()
{
    const ZyXMLItem configuration = ZyConfigurationFile::ForThisPlugin().Load();
    const ZyXMLItem* const stored = configuration.FindSubItem("DefaultSettings");
    if (!stored)
        return std::nullopt;
    try
    {
        return ZyXML::ReadHexText(*stored, ZyXML::settingsLimits);
    }
    catch (const ZyException&)
    {
        return std::nullopt;
    }
}
void ZyPluginSettings::SetDefaultSettings(const ZyXMLItem& settings)
{
    ZyConfigurationFile::ForThisPlugin().Change([&](ZyXMLItem& configuration) {
        ZyXML::StoreAsHexText(configuration.GetOrAddSubItem("DefaultSettings"), settings, ZyXML::settingsLimits);
    });
}
