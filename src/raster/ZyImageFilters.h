#pragma once

#include "raster/ZyPixelView.h"

/// Change whole pictures in place. All but Smooth leave alpha as it is.
namespace ZyRaster
{
/// Inside the clip rectangle only. Contrast 255 and brightness 0 change nothing; contrast 0 is grey.
void AdjustContrastBrightness(const ZyPixelView& image, int contrast, int brightness);

/// Multiplies the saturation, then adds to it.
void AdjustSaturation(const ZyPixelView& image, int addend, float factor);

/// Gives the picture the colour's hue, as strongly as the colour's alpha says.
void ColorizeHue(const ZyPixelView& image, ZyColor color);

/// As ColorizeHue, and takes the colour's saturation too.
void ColorizeHueSaturation(const ZyPixelView& image, ZyColor color);

/// Blends each pixel but the outermost with its four neighbours; a strength of 1 leaves only them.
void Smooth(const ZyPixelView& image, float strength);

/// Multiplies a stretch of a row by a colour, as strongly as its alpha says, and sets the pixels' alpha. The ends may
/// come in either order.
void ModulateRowRun(const ZyPixelView& image, int x1, int y, int x2, ZyColor color, std::uint8_t alpha);
void ModulateColumnRun(const ZyPixelView& image, int x, int y1, int y2, ZyColor color, std::uint8_t alpha);
} // namespace ZyRaster
