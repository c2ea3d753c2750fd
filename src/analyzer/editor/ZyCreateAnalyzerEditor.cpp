#include "analyzer/editor/ZyCreateAnalyzerEditor.h"

#include "analyzer/editor/ZyAnalyzerView.h"
#include "plugin/editor/ZyPluginEditor.h"

std::unique_ptr<ZyEditor> ZyCreateAnalyzerEditor(ZyQuorlithAudioEffectPlugin& analyzer,
                                                 std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin)
{
    const auto fill = [&analyzer](ZyControl& root, ZyTarvelonAudioEffectPlugin&) {
        auto& view = root.AddChild<ZyAnalyzerView>(analyzer);
        root.SetOverlayControl(&view);
        return &view;
    };
    return std::make_unique<ZyPluginEditor>(std::move(plugin), ZySize{800, 450}, fill);
}
