#pragma once

#include "analyzer/ZyAnalyzerInterface.h"

#include <memory>

class ZyEditor;
class ZyQuorlithAudioEffectPlugin;
class ZyTarvelonAudioEffectPlugin;

/// The whole editor for a plug-in whose effect is the analyzer.
std::unique_ptr<ZyEditor> ZyCreateAnalyzerEditor(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin);

/// Only the analyzer's view, which fills what the layouts of a host's control leave. Any thread.
std::unique_ptr<ZyAnalyzerInterface::View> ZyCreateAnalyzerView(ZyQuorlithAudioEffectPlugin& analyzer,
                                                                ZyControl& parent);
