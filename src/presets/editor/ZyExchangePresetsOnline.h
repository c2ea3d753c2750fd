#pragma once

#include <optional>

class ZyControl;
class ZyPresetList;

/// Runs the online exchange on a worker, behind a progress window. Returns how many presets came, or nothing when it
/// was cancelled. What fails throws, and so does a configuration that names no service.
std::optional<int> ZyExchangePresetsOnline(const ZyPresetList& list, ZyControl& owner);
