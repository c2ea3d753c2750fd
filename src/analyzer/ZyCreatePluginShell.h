#pragma once

#include "plugin/ZyAudioPlugin.h"

#include <memory>

/// A new instance of this product for a host adapter, as the user's settings want it. A failure throws.
std::unique_ptr<ZyAudioPlugin> ZyCreatePluginShell();
