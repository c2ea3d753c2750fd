#pragma once

#include "core/ZyRect.h"

/// Lets one routine serve rows and columns.
enum class ZyAxis
{
    X,
    Y
};

constexpr ZyAxis ZyOtherAxis(ZyAxis axis) { return axis == ZyAxis::X ? ZyAxis::Y : ZyAxis::X; }

template <typename T>
constexpr T& ZyAt(ZyVector2DT<T>& vector, ZyAxis axis)
{
    return axis == ZyAxis::X ? vector.x : vector.y;
}

template <typename T>
constexpr const T& ZyAt(const ZyVector2DT<T>& vector, ZyAxis axis)
{
    return axis == ZyAxis::X ? vector.x : vector.y;
}

/// The axes that one of both names.
constexpr ZyVector2DT<bool> ZyEitherAxis(ZyVector2DT<bool> a, ZyVector2DT<bool> b) { return {a.x || b.x, a.y || b.y}; }

constexpr int& ZyStart(ZyRect& rect, ZyAxis axis) { return axis == ZyAxis::X ? rect.x1 : rect.y1; }
constexpr int& ZyEnd(ZyRect& rect, ZyAxis axis) { return axis == ZyAxis::X ? rect.x2 : rect.y2; }
constexpr int ZyStart(const ZyRect& rect, ZyAxis axis) { return axis == ZyAxis::X ? rect.x1 : rect.y1; }
constexpr int ZyEnd(const ZyRect& rect, ZyAxis axis) { return axis == ZyAxis::X ? rect.x2 : rect.y2; }
constexpr int ZyLength(const ZyRect& rect, ZyAxis axis) { return ZyEnd(rect, axis) - ZyStart(rect, axis) + 1; }
