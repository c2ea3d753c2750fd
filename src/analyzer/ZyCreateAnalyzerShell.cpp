/*
 * Builds an analyzer effect, fits it to the user's default settings if there are any, and wraps it
 * in a shared plug-in shell.
 */
#include "analyzer/ZyCreateAnalyzerShell.h"

#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "plugin/ZyPluginSettings.h"

std::shared_ptr<ZyTarvelonAudioEffectPlugin>
ZyCreateAnalyzerShell(ZyString name, ZyTarvelonAudioEffectPlugin::EditorFactory createEditor)
{
    auto effect = std::make_unique<ZyQuorlithAudioEffectPlugin>();
    std::optional<ZyXMLItem> defaultSettings = ZyPluginSettings::GetDefaultSettings();
    // The effect adapts before it is moved into the shell. The pointer to the settings leads to a
    // local and holds only until this function returns.
    if (defaultSettings)
        effect->AdaptDefaults(*defaultSettings);
    return std::make_shared<ZyTarvelonAudioEffectPlugin>(
        std::move(name), std::move(effect),
        ZyTarvelonAudioEffectPlugin::Options{.surround = ZyPluginSettings::HasSurround(),
                                             .ordersParameters = ZyPluginSettings::OrdersParameters(),
                                             .defaultSettings = defaultSettings ? &*defaultSettings : nullptr},
        createEditor);
}
