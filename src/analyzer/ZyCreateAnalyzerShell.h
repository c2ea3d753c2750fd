#pragma once

#include "plugin/ZyTarvelonAudioEffectPlugin.h"

/// A plug-in with a new analyzer, as the user's settings want it. A failure throws.
std::shared_ptr<ZyTarvelonAudioEffectPlugin>
ZyCreateAnalyzerShell(ZyString name, ZyTarvelonAudioEffectPlugin::EditorFactory createEditor = nullptr);
