#pragma once

#include "plugin/ZyAudioPlugin.h"
#include "plugin/ZyProductIdentity.h"

#include <memory>

// Every plug-in defines these two. The module offers it to hosts.

extern const ZyProductIdentity zyProductIdentity;

/// A new instance for a host adapter, as the user's settings want it. A failure throws.
std::shared_ptr<ZyAudioPlugin> ZyCreatePluginShell();
