#pragma once

#include "core/text/ZyEnumNames.h"

/// Which channels the effect gets; the others pass it by, equally late. The numbers are stored.
enum class ZyChannelMode
{
    LeftRight = 0,
    Left = 1,
    Right = 2,
    Mid = 3,     ///< The middle signal alone.
    Side = 4,    ///< The side signal alone.
    MidSide = 5, ///< Middle and side signal as the two channels.
    LeftRightNegative = 6,
    Surround = 7,
};
inline constexpr auto zyChannelModeNames = ZyEnumNames::UpTo<ZyChannelMode::Surround>(
    u"Left + Right|Left|Right|Mono|Stereo|Mono + Stereo|Left + Right (neg)|Surround");
