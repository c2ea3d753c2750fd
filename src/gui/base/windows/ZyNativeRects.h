#pragma once

#include "core/ZyRect.h"
#include "platform/ZyNativeWindow.h"

/// The desktop's rectangles have a size, ours have last pixels.
constexpr ZyNativeRect ZyToNative(const ZyRect& rect) { return {rect.x1, rect.y1, rect.GetWidth(), rect.GetHeight()}; }

constexpr ZyRect ZyFromNative(const ZyNativeRect& rect)
{
    return ZyRect::FromSize(rect.x, rect.y, rect.width, rect.height);
}

constexpr ZySize ZyLimitTo(const ZyRect& area, ZySize size)
{
    return {std::min(size.x, area.GetWidth()), std::min(size.y, area.GetHeight())};
}

/// Brings a size from one scale to another.
constexpr ZySize ZyRescale(ZySize size, ZySize from, ZySize to)
{
    const auto rescale = [](std::int64_t length, int divisor, int factor) {
        return static_cast<int>((length * factor + divisor / 2) / divisor);
    };
    return {rescale(size.x, from.x, to.x), rescale(size.y, from.y, to.y)};
}

/// Moves a rectangle into an area. Where it is too large its left and top stay visible.
constexpr ZyRect ZyMoveInto(const ZyRect& rect, const ZyRect& area)
{
    const auto shift = [](int low, int high, int areaLow, int areaHigh) {
        return std::max(low - std::max(0, high - areaHigh), areaLow) - low;
    };
    return ZyMove(rect, {shift(rect.x1, rect.x2, area.x1, area.x2), shift(rect.y1, rect.y2, area.y1, area.y2)});
}
