#pragma once

#include <cstdint>

/// Key codes of events and shortcuts. Letters and digits are their capital ASCII characters.
enum ZyKey : std::uint32_t
{
    ZyKeyBackspace = 8,
    ZyKeyTab = 9,
    ZyKeyEnter = 13,
    ZyKeyEscape = 27,
    ZyKeySpace = 32,
    ZyKeyPageUp = 33,
    ZyKeyPageDown = 34,
    ZyKeyEnd = 35,
    ZyKeyHome = 36,
    ZyKeyLeft = 37,
    ZyKeyUp = 38,
    ZyKeyRight = 39,
    ZyKeyDown = 40,
    ZyKeyInsert = 45,
    ZyKeyDelete = 46,
    ZyKeyF1 = 112,
};
