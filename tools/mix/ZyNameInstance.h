#pragma once

#include "audio/ZyTrackSource.h"

#include <cstddef>
#include <span>

/// The state of an instance after the user has named it after its track.
std::vector<std::byte> ZyNameInstance(std::span<const std::byte> state, const ZyTrackSource& track);
