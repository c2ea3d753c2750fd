#pragma once

#include <memory>

class ZyEditor;
class ZyQuorlithAudioEffectPlugin;
class ZyTarvelonAudioEffectPlugin;

/// The whole editor for a plug-in that holds the analyzer.
std::unique_ptr<ZyEditor> ZyCreateAnalyzerEditor(ZyQuorlithAudioEffectPlugin& analyzer,
                                                 std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin);
