#include "analyzer/ZyCreateAnalyzerShell.h"

#include "plugin/ZyPluginSettings.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"

std::unique_ptr<ZyAudioPlugin> ZyCreateAnalyzerShell(ZyString name,
                                                     ZyQuorlithAudioEffectPlugin::EditorFactory createEditor)
{
    auto effect = std::make_unique<ZyQuorlithAudioEffectPlugin>(createEditor);
    std::optional<ZyXMLItem> defaultSettings = ZyPluginSettings::GetDefaultSettings();
    if (defaultSettings)
        effect->AdaptDefaults(*defaultSettings);
    return std::make_unique<ZyTarvelonAudioEffectPlugin>(
        std::move(name), std::move(effect),
        ZyTarvelonAudioEffectPlugin::Options{.surround = ZyPluginSettings::HasSurround(),
                                             .ordersParameters = ZyPluginSettings::OrdersParameters(),
                                             .defaultSettings = defaultSettings ? &*defaultSettings : nullptr});
}
