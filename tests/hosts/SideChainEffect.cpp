// A plug-in that plays what its side-chain hears.

#include "support/SideChainEffect.h"

#include "module/ZyCreatePluginShell.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"

constinit const ZyProductIdentity zyProductIdentity{"ZySideChainEffect", "ZySc"};

std::shared_ptr<ZyAudioPlugin> ZyCreatePluginShell()
{
    return ZyTarvelonAudioEffectPlugin::Create(zyProductIdentity, std::make_unique<SideChainEffect<>>(), nullptr);
}
