#pragma once

#include "io/ZyXMLItem.h"

#include <optional>

class ZyControl;
class ZyPresetManager;

/// Asks for the name of a preset or a folder until there is one. Nothing when the user cancels.
std::optional<ZyString> ZyAskForPresetName(const char* info, ZyString proposal, ZyControl& owner);

/// The present settings as a preset, under a name that the user gives where the kind asks for one. The proposal counts
/// on from the presets that there are. Nothing when the user cancels.
std::optional<ZyXMLItem> ZyAskForNewPreset(const ZyPresetManager& manager, int presetCount, ZyControl& owner);
