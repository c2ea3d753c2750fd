#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "analyzer/editor/ZyCreateAnalyzerEditor.h"
#include "core/ZyGuard.h"
#include "module/ZyCreatePluginShell.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"

constinit const ZyProductIdentity zyProductIdentity{"ZyQuorlith", "ZyQr"};

std::shared_ptr<ZyAudioPlugin> ZyCreatePluginShell()
{
    return ZyTarvelonAudioEffectPlugin::Create(zyProductIdentity, std::make_unique<ZyQuorlithAudioEffectPlugin>(),
                                               ZyCreateAnalyzerEditor);
}

/// What other modules of this framework look up in the library.
extern "C" [[gnu::visibility("default")]] std::int64_t
ZyQuorlithAudioEffectPluginInterface(ZyAnalyzerInterface* instance, std::int64_t request,
                                     const ZyPluginArguments* arguments)
{
    return ZyGuard("ZyQuorlithAudioEffectPluginInterface",
                   [&] { return ZyAnalyzerInterface::Call(instance, request, arguments, ZyCreateAnalyzerView); });
}
