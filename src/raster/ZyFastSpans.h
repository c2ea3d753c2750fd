#pragma once

#include "raster/ZySpanOp.h"

#include <array>
#include <span>

/// Alphablend and source-over with vector instructions, for what is drawn most. The results are those of the plain
/// operations.
namespace ZyFastSpans
{
/// Alphablend in one colour.
void PaintSamples(ZyColor* pixels, std::ptrdiff_t width, ZyColor color, const ZyLineSamples& samples);

/// Alphablend in one colour. Returns false, without painting, on processors that are too old.
bool Fill(ZyColor* pixels, std::size_t count, ZyColor color);

/// Alphablend in one colour at a share of its alpha below 1, rounded.
void FillFinely(ZyColor* pixels, std::size_t count, ZyColor color, float share);

/// The coverages of eight neighbouring pixels, from 0 to 255.
using TileRow = std::array<int, 8>;

/// Alphablend in one colour, into rows that are so many pixels apart. Returns false, without painting, on processors
/// that are too old.
bool CoverTile(ZyColor* pixels, std::size_t width, ZyColor color, std::span<const TileRow> rows);

/// Source-over onto opaque pixels, from the start on. Returns how many were painted: it ends at others, and at the last
/// few.
std::size_t Composite(ZyColor* pixels, std::size_t count, const ZyColor* source, std::uint8_t opacity);
} // namespace ZyFastSpans
