#include "analyzer/editor/ZyCreatePluginShell.h"
#include "gallery/Gallery.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/editor/ZyPluginEditor.h"
#include "support/TestEffect.h"

#include <iostream>

namespace
{
class GalleryEffect final : public TestEffect
{
public:
    std::unique_ptr<ZyEditor> CreateEditor(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin) override
    {
        const auto fill = [](ZyControl& root, ZyTarvelonAudioEffectPlugin&) {
            FillGallery(root, [](const ZyString& line) { std::cout << line.ToUTF8() << std::endl; });
            return nullptr;
        };
        return std::make_unique<ZyPluginEditor>(std::move(plugin), ZySize{800, 450}, fill);
    }
};
} // namespace

constinit const ZyProductIdentity zyProductIdentity{"ZyTestEffect", "ZyTe"};

std::unique_ptr<ZyAudioPlugin> ZyCreatePluginShell()
{
    return std::make_unique<ZyTarvelonAudioEffectPlugin>(zyProductIdentity.name, std::make_unique<GalleryEffect>(),
                                                         ZyTarvelonAudioEffectPlugin::Options{});
}
