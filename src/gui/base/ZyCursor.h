#pragma once

#include "drawing/ZyBitmap.h"

/// A mouse pointer of our own.
struct ZyCursor
{
    ZyBitmap image;
    ZyPoint hotSpot{0, 0};             ///< The pixel that points.
    std::uint8_t alphaThreshold = 128; ///< Pixels below it are transparent.
};
