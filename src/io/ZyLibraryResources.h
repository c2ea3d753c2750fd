#pragma once

#include "io/ZyResourcePack.h"

/// The pictures that are built into the library. Those of a pack file beside it, with its name and the extension
/// "zyrf", take the place of the ones that they name.
///
/// Loaded at the first call and kept from then on. Any thread.
const ZyResourcePack& ZyGetLibraryResources();

/// The same for a library of any name. A pack file that cannot be read counts as missing.
ZyResourcePack ZyLoadLibraryResources(const ZyString& library);
