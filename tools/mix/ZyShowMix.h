#pragma once

#include "audio/ZyTrackSource.h"

#include <span>

/// Loads the plug-in as a host does, plays each track through an instance of its own, in a loop and in real time, and
/// shows the first one's editor until the user closes it.
void ShowMix(std::span<const std::unique_ptr<ZyTrackSource>> tracks, const std::filesystem::path& bundle);
