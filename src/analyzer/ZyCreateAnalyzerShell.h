#pragma once

#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "plugin/ZyAudioPlugin.h"

/// A plug-in with a new analyzer, as the user's settings want it. A failure throws.
std::unique_ptr<ZyAudioPlugin> ZyCreateAnalyzerShell(ZyString name,
                                                     ZyQuorlithAudioEffectPlugin::EditorFactory createEditor = nullptr);
