#pragma once

#include "core/ZyColor.h"
#include "graphs/ZyGraphMapping.h"

#include <span>

class ZyBitmap;

/// What a waveform shows of a sample. All but the first leave its sign out.
enum class ZyWaveformScale
{
    Linear,
    Absolute,
    Square,
    Decibels90, ///< From 0 at -90 dB to 1 at 0 dB.
    Decibels120,
};

/// How samples become a picture.
struct ZyWaveformLook
{
    bool isVertical = false;    ///< Time runs upwards.
    ZyGraphRange values{-1, 1}; ///< Across the picture.
    ZyWaveformScale scale = ZyWaveformScale::Linear;
};

/// Draws one channel over the whole length of a picture. Pixels are replaced, and keep their coverage as alpha.
///
/// Throws when the picture is empty.
void ZyRenderWaveform(ZyBitmap& picture, std::span<const float> samples, const ZyWaveformLook& look, ZyColor color);
