#include "core/ZyGuard.h"
#include "core/ZyLibrary.h"
#include "module/ZyCreatePluginShell.h"
#include "plugin/vst2/ZyAudioPluginVSTAdapter.h"
#include "plugin/vst3/ZyVst3Factory.h"

// What hosts find by name in the library of every plug-in. exports.map lists the same names.
#define ZY_EXPORT extern "C" [[gnu::visibility("default")]]

namespace
{
std::shared_ptr<ZyAudioPlugin> CreateShell() { return ZyReportThrown(ZyCreatePluginShell); }

constinit ZyVst3Factory
    factory({.identity = zyProductIdentity, .url = ZY_MAKER_WEB_ADDRESS, .email = "mailto:" ZY_MAKER_MAIL_ADDRESS},
            CreateShell);
} // namespace

ZY_EXPORT Vst2::AEffect* VSTPluginMain(Vst2::DispatcherFunction host)
{
    if (!host || host(nullptr, Vst2::audioMasterVersion, 0, 0, nullptr, 0) == 0)
        return nullptr;
    return ZyGuard("VST Plugin main", [&]() -> Vst2::AEffect* {
        const ZyInstanceHold hold; // Until the adapter has its own.
        std::shared_ptr<ZyAudioPlugin> plugin = CreateShell();
        return plugin ? Vst2::ZyAudioPluginVSTAdapter::Create(host, std::move(plugin), zyProductIdentity) : nullptr;
    });
}

ZY_EXPORT Steinberg::IPluginFactory* PLUGIN_API GetPluginFactory()
{
    factory.addRef();
    return &factory;
}

ZY_EXPORT bool ModuleEntry(void*) { return true; }
ZY_EXPORT bool ModuleExit() { return true; }
ZY_EXPORT bool InitDll() { return true; }
ZY_EXPORT bool ExitDll() { return true; }

ZY_EXPORT ZyModule* ZyLibraryDLLInitialize(const ZyLibraryArguments& arguments)
{
    return ZyLibrary::ShakeHands(arguments);
}

/// For the programs of developers, such as our own host.
ZY_EXPORT void ZyListenToErrors(ZyErrorSink listener) { ZySetErrorSink(listener); }
