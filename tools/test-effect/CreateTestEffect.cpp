#include "ModulationEffect.h"
#include "analyzer/editor/ZyCreatePluginShell.h"
#include "gallery/Pages.h"
#include "io/ZyConfigurationFile.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/editor/ZyPluginEditor.h"

#include <cstdlib>
#include <iostream>

namespace
{
const ZyGalleryPage& GetWantedPage()
{
    const char* name = std::getenv("ZY_GALLERY_PAGE");
    return name ? GetGalleryPage(name) : GetGalleryPages().front();
}

class GalleryEffect final : public ModulationEffect
{
public:
    std::unique_ptr<ZyEditor> CreateEditor(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin) override
    {
        const auto fill = [](ZyControl& root, ZyTarvelonAudioEffectPlugin&) {
            GetWantedPage().fill(root, [](const ZyString& line) { std::cout << line.ToUTF8() << std::endl; });
            return nullptr;
        };
        return std::make_unique<ZyPluginEditor>(std::move(plugin), ZySize{800, 450}, fill);
    }
};
} // namespace

constinit const ZyProductIdentity zyProductIdentity{"ZyTestEffect", "ZyTe"};

std::unique_ptr<ZyAudioPlugin> ZyCreatePluginShell()
{
    ZySetOwnProductName(zyProductIdentity.name);
    return std::make_unique<ZyTarvelonAudioEffectPlugin>(zyProductIdentity.name, std::make_unique<GalleryEffect>(),
                                                         ZyTarvelonAudioEffectPlugin::Options{});
}
