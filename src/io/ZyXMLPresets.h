#pragma once

#include "io/ZyXMLItem.h"

// Preset lists hold "preset" elements, also inside of "Directory" elements. To keep them small, a preset can hold its
// own document as compressed text: then it has only the attributes "name" and "compressed".

/// Compresses all presets below the root and returns how many it changed. It stops at a preset without a name and
/// returns 0.
int CompressPresets(ZyXMLItem& root);

/// The folder's own presets, then those of each folder in it.
std::vector<ZyXMLItem*> CollectPresets(const ZyXMLItem& folder);
