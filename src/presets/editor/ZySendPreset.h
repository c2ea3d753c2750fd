#pragma once

class ZyControl;
class ZyPresetManager;

/// Asks the user who he is, and submits the present settings to the makers. Returns when he has been told how it went.
void ZySendPreset(const ZyPresetManager& manager, ZyControl& owner);
