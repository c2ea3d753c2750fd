#pragma once

#include "presets/editor/ZyPresetPicture.h"

class ZyPresetManager;

/// Offers the presets of the top folder, "Add", "Edit" and "Close", and does what the user chooses. True when the
/// preset window is to open: after "Edit", and at once without a readable list. What fails throws.
bool ZyShowPresetMenu(ZyPresetManager& manager, const ZyPresetPicture& picture, ZyControl& owner);
