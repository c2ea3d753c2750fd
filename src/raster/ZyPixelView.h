#pragma once

#include "core/ZyColor.h"
#include "core/ZyRect.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

/// Pixels to read: rows from top to bottom without gaps. Owns nothing.
struct ZyImageView
{
    const ZyColor* pixels = nullptr;
    int width = 0;
    int height = 0;

    const ZyColor* GetRow(int y) const
    {
        return pixels + static_cast<std::size_t>(y) * static_cast<std::size_t>(width);
    }
};

/// Pixels to draw into, inside a clip rectangle. Owns nothing.
struct ZyPixelView
{
    ZyColor* pixels = nullptr;
    int width = 0;
    int height = 0;
    ZyRect clip{}; ///< From the first pixel on, wherever the origin is.
    /// Pictures that are blitted with Alphablend are composited: transparent pixels change nothing, opaque ones
    /// replace, and alpha adds up. Otherwise the target's alpha stays as it is.
    bool isComposited = false;
    ZyPoint origin{}; ///< The pixel at which the coordinates of shapes and pictures begin.

    ZyColor* GetRow(int y) const { return pixels + static_cast<std::ptrdiff_t>(y + origin.y) * width + origin.x; }
    /// The part of the clip rectangle that has pixels, from the origin on. Without any its width and height are 0.
    ZyRect GetVisible() const
    {
        const ZyRect visible = ZyIntersect(clip, {0, 0, width - 1, height - 1});
        return visible.IsEmpty() ? ZyRect() : ZyMove(visible, ZyPoint{} - origin);
    }
    operator ZyImageView() const { return {pixels, width, height}; }
};

/// A stretch of a mask's row; both columns belong to it.
struct ZyAlphaMaskRun
{
    int y = 0;
    int x1 = 0;
    int x2 = 0;

    friend constexpr bool operator==(const ZyAlphaMaskRun&, const ZyAlphaMaskRun&) = default;
};

/// How much of each pixel a shape covers, from 0 to 255: rows from top to bottom without gaps. Owns nothing.
struct ZyMaskView
{
    const std::uint8_t* coverage = nullptr;
    int width = 0;
    int height = 0;
    /// Where given, only these stretches are painted; they are ordered by row, then by column.
    std::optional<std::span<const ZyAlphaMaskRun>> runs{};

    const std::uint8_t* GetRow(int y) const
    {
        return coverage + static_cast<std::size_t>(y) * static_cast<std::size_t>(width);
    }
};
