#pragma once

#include "core/ZyColor.h"
#include "graphs/ZyGraphMapping.h"

#include <span>

class ZyBitmap;

/// How samples become a picture.
struct ZyWaveformLook
{
    bool isVertical = false;           ///< Time runs upwards.
    ZyGraphRange values{-1, 1};        ///< Across the picture.
    double (*scale)(double) = nullptr; ///< Shows the size of a sample, such as in decibels, in place of itself.
};

/// Draws one channel over the whole length of a picture. Pixels are replaced, and keep their coverage as alpha.
///
/// Throws when the picture is empty.
void ZyRenderWaveform(ZyBitmap& picture, std::span<const float> samples, const ZyWaveformLook& look, ZyColor color);
