#pragma once

#include "plugin/ZyAudioPlugin.h"
#include "plugin/ZyProductIdentity.h"

#include <memory>

extern const ZyProductIdentity zyProductIdentity;

/// A new instance of this product for a host adapter, as the user's settings want it. A failure throws.
std::unique_ptr<ZyAudioPlugin> ZyCreatePluginShell();
