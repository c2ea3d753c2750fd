/*
 * Builds the test plugin around a ModulationEffect and supplies the function that opens its
 * editor. FillEditor runs when the editor needs its content, and the environment decides between
 * the effect's view and a gallery page, which returns no view.
 */
#include "ModulationView.h"
#include "gallery/Pages.h"
#include "module/ZyCreatePluginShell.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/editor/ZyPluginEditor.h"

#include <cstdlib>
#include <iostream>

namespace
{
/// The effect's own controls, or the page of the gallery that ZY_GALLERY_PAGE names.
ZyEffectView* FillEditor(ZyControl& root, ZyTarvelonAudioEffectPlugin& plugin)
{
    if (const char* const page = std::getenv("ZY_GALLERY_PAGE"))
    {
        GetGalleryPage(page).fill(root, [](const ZyString& line) { std::cout << line.ToUTF8() << std::endl; });
        return nullptr;
    }
    // The cast is valid because ZyCreatePluginShell gives the plugin a ModulationEffect; another
    // effect there needs a change here.
    auto& view = root.AddChild<ModulationView>(static_cast<ModulationEffect&>(plugin.GetEffect()), plugin);
    root.SetOverlayControl(&view);
    return &view;
}

std::unique_ptr<ZyEditor> CreateEditor(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin)
{
    return std::make_unique<ZyPluginEditor>(std::move(plugin), ZySize{800, 450}, FillEditor);
}
} // namespace

constinit const ZyProductIdentity zyProductIdentity{"ZyTestEffect", "ZyTe"};

std::shared_ptr<ZyAudioPlugin> ZyCreatePluginShell()
{
    return ZyTarvelonAudioEffectPlugin::Create(zyProductIdentity, std::make_unique<ModulationEffect>(), CreateEditor);
}
