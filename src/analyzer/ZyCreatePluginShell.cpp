/*
 * Defines the identity of the product and builds its plug-in: an analyzer effect, adapted to the
 * default settings if there are any, inside a shell with the product's name.
 */
#include "analyzer/ZyCreatePluginShell.h"

#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "plugin/ZyPluginSettings.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"

// Initialized at compile time, so that static initializers elsewhere can read it in any order.
constinit const ZyProductIdentity zyProductIdentity{"ZyQuorlith", "ZyQr"};

std::unique_ptr<ZyAudioPlugin> ZyCreatePluginShell()
{
    auto effect = std::make_unique<ZyQuorlithAudioEffectPlugin>();
    std::optional<ZyXMLItem> defaultSettings = ZyPluginSettings::GetDefaultSettings();
    if (defaultSettings)
        effect->AdaptDefaults(*defaultSettings);
    // Without stored defaults the pointer is null; otherwise it leads to a local that ends with
    // this function.
    return std::make_unique<ZyTarvelonAudioEffectPlugin>(
        zyProductIdentity.name, std::move(effect),
        ZyTarvelonAudioEffectPlugin::Options{.surround = ZyPluginSettings::HasSurround(),
                                             .ordersParameters = ZyPluginSettings::OrdersParameters(),
                                             .defaultSettings = defaultSettings ? &*defaultSettings : nullptr});
}
