#pragma once

#include "io/ZyXMLItem.h"

#include <optional>

class ZyControl;
class ZyPresetManager;

/// The present settings as a preset, under a name that the user gives where the kind asks for one. The proposal counts
/// on from the presets that there are. Nothing when the user cancels.
std::optional<ZyXMLItem> ZyAskForNewPreset(const ZyPresetManager& manager, int presetCount, ZyControl& owner);
