#pragma once

#include "support/TemporaryFolder.h"

#include <cstdlib>

/// While it lives, the user's settings, presets and styles are those of an empty folder.
struct TemporarySettings : TemporaryFolder
{
    TemporarySettings() { setenv("XDG_CONFIG_HOME", GetPath().c_str(), 1); }
    ~TemporarySettings() { unsetenv("XDG_CONFIG_HOME"); }
};
