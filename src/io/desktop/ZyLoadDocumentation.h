#pragma once

#include "core/text/ZyString.h"

/// The text that describes a feature: "NAME.txt" in the folder "Data/DocEffects" or "Data/Doc" of the maker's user
/// data, or else the one that is embedded from resources/doc. Empty when there is neither.
ZyString ZyLoadDocumentation(const ZyString& name) noexcept;

/// What the plug-in itself says of a feature that all have, under the name "PLUGIN-FEATURE", or else the text for all.
/// A file under either name comes before both embedded texts.
ZyString ZyLoadDocumentation(const ZyString& feature, const ZyString& plugin) noexcept;
