#pragma once

class ZyControl;
class ZyPresetManager;

/// Asks for the author, and submits the present settings to the makers. Returns when the user knows how it went.
void ZySendPreset(const ZyPresetManager& manager, ZyControl& owner);
