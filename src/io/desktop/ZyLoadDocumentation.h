#pragma once

#include "core/text/ZyString.h"

/// The text that describes a feature: "NAME.txt" in the folder "Data/Doc" of the maker's user data. Empty when there is
/// none or it cannot be read.
ZyString ZyLoadDocumentation(const ZyString& name) noexcept;
