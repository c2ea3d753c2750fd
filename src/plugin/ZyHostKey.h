#pragma once

#include "platform/ZyNativeWindow.h"

#include <vector>

/// A key that the host hands on to an editor. Both plug-in formats number keys alike.
struct ZyHostKey
{
    char32_t character = 0; ///< 0 for keys that type nothing.
    int code = 0;           ///< The plug-in format's own.
    bool isDown = true;
};

/// What a window would have heard of the key, in order. The events have place and modifiers of `mouse`.
std::vector<ZyNativeEvent> ZyTranslateHostKey(const ZyHostKey& key, const ZyNativeEvent& mouse);

/// The same for a key's press and its release, also where Shift was let go first and the host tells 'A', then 'a'.
std::uint32_t ZyIdentifyHostKey(const ZyHostKey& key);
