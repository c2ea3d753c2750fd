#pragma once

#include "core/ZyColor.h"
#include "raster/ZyColorOp.h"
#include "raster/ZyLineSamples.h"

#include <cstddef>

/// One colour operation on stretches of neighbouring pixels.
struct ZySpanOp
{
    void (*paint)(ZyColor& pixel, ZyColor color, std::uint8_t coverage);

    /// Paints a line, all of which must lie on pixels. The given one is at its origin, and so many are in a row.
    void (*paintSamples)(ZyColor* origin, std::ptrdiff_t width, ZyColor color, const ZyLineSamples& samples);

    /// Paints one colour at a share of its alpha, up to 1. Alphablend rounds smaller shares: many weak layers would
    /// darken otherwise.
    void (*fill)(ZyColor* pixels, std::size_t count, ZyColor color, float share);

    /// Paints one colour with a coverage for each pixel.
    void (*cover)(ZyColor* pixels, std::size_t count, ZyColor color, const std::uint8_t* coverage);

    /// Combines with the pixels of a picture.
    void (*blend)(ZyColor* pixels, std::size_t count, const ZyColor* source, std::uint8_t opacity);

    /// Null for None and for values without a name.
    static const ZySpanOp* Find(ZyColorOp op);

    /// Composites: a transparent colour changes nothing, an opaque one replaces, and alpha adds up.
    static const ZySpanOp& GetSourceOver();
};
