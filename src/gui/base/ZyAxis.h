#pragma once

#include "core/ZyRect.h"

/// Lets one routine serve rows and columns.
enum class ZyAxis
{
    X,
    Y
};

constexpr ZyAxis Other(ZyAxis axis) { return axis == ZyAxis::X ? ZyAxis::Y : ZyAxis::X; }

template <typename T>
constexpr T& At(ZyVector2DT<T>& vector, ZyAxis axis)
{
    return axis == ZyAxis::X ? vector.x : vector.y;
}

template <typename T>
constexpr const T& At(const ZyVector2DT<T>& vector, ZyAxis axis)
{
    return axis == ZyAxis::X ? vector.x : vector.y;
}

/// The axes that one of both names.
constexpr ZyVector2DT<bool> Either(ZyVector2DT<bool> a, ZyVector2DT<bool> b) { return {a.x || b.x, a.y || b.y}; }

constexpr int& Start(ZyRect& rect, ZyAxis axis) { return axis == ZyAxis::X ? rect.x1 : rect.y1; }
constexpr int& End(ZyRect& rect, ZyAxis axis) { return axis == ZyAxis::X ? rect.x2 : rect.y2; }
constexpr int Start(const ZyRect& rect, ZyAxis axis) { return axis == ZyAxis::X ? rect.x1 : rect.y1; }
constexpr int End(const ZyRect& rect, ZyAxis axis) { return axis == ZyAxis::X ? rect.x2 : rect.y2; }
constexpr int Length(const ZyRect& rect, ZyAxis axis) { return End(rect, axis) - Start(rect, axis) + 1; }
