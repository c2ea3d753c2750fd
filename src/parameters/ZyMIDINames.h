#pragma once

#include "core/text/ZyStringList.h"

/// "All", then "1" to "16".
ZyStringList ZyListMIDIChannels();
/// The sources of a ZyController by their numbers, such as "1 - Modulation wheel".
ZyStringList ZyListMIDIControllers();
