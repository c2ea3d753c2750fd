#pragma once

#include "io/ZyXMLItem.h"

#include <optional>

struct ZyPresetMix
{
    ZyXMLItem settings;
    std::int64_t variety; ///< The number of candidates; its square for the folder "Randomizer Multi".
};

/// Crosses one to eight presets of a list into another one, all drawn with ZyRandomSeed.
///
/// The candidates are those in the top folders "Randomizer" (a few at a time) or "Randomizer Multi" (many), and without
/// these all of the list. Nothing when there are fewer than two. Throws when it draws a damaged preset.
std::optional<ZyPresetMix> ZyMixPresets(const ZyXMLItem& list);

/// Crosses other settings into these at random, element by element, and uses up those of the others' sub-items that
/// have a counterpart. Unless it is recursive, a sub-item is only kept or replaced as a whole; so is one with the
/// attribute "Count", together with the lists in it.
void ZyMergeSettings(ZyXMLItem& settings, ZyXMLItem& other, bool isRecursive = true);
