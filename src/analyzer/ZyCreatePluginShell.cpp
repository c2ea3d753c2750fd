#include "analyzer/ZyCreatePluginShell.h"

#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "plugin/ZyPluginSettings.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"

std::unique_ptr<ZyAudioPlugin> ZyCreatePluginShell()
{
    const std::optional<ZyXMLItem> defaultSettings = ZyPluginSettings::GetDefaultSettings();
    return std::make_unique<ZyTarvelonAudioEffectPlugin>(
        "ZyQuorlith", std::make_unique<ZyQuorlithAudioEffectPlugin>(),
        ZyTarvelonAudioEffectPlugin::Options{.surround = ZyPluginSettings::HasSurround(),
                                             .ordersParameters = ZyPluginSettings::OrdersParameters(),
                                             .defaultSettings = defaultSettings ? &*defaultSettings : nullptr});
}
