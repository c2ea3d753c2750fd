#include "ModulationView.h"
#include "gallery/Pages.h"
#include "io/ZyConfigurationFile.h"
#include "module/ZyCreatePluginShell.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/editor/ZyPluginEditor.h"

#include <cstdlib>
#include <iostream>

namespace
{
/// Its editor has the effect's own controls, or the page of the gallery that ZY_GALLERY_PAGE names.
class GalleryEffect final : public ModulationEffect
{
public:
    std::unique_ptr<ZyEditor> CreateEditor(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin) override
    {
        return std::make_unique<ZyPluginEditor>(std::move(plugin), ZySize{800, 450},
                                                std::bind_front(&GalleryEffect::Fill, this));
    }

private:
    ZyEffectView* Fill(ZyControl& root, ZyTarvelonAudioEffectPlugin& plugin)
    {
        if (const char* const page = std::getenv("ZY_GALLERY_PAGE"))
        {
            GetGalleryPage(page).fill(root, [](const ZyString& line) { std::cout << line.ToUTF8() << std::endl; });
            return nullptr;
        }
        auto& view = root.AddChild<ModulationView>(*this, plugin);
        root.SetOverlayControl(&view);
        return &view;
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
