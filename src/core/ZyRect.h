#pragma once

#include "core/ZyVector2D.h"

#include <algorithm>

/// A rectangle of pixels that includes its right and bottom edges. It is empty when x2 < x1 or y2 < y1.
struct ZyRect
{
    int x1 = 0;
    int y1 = 0;
    int x2 = -1;
    int y2 = -1;

    static constexpr ZyRect FromSize(int x, int y, int width, int height)
    {
        return {x, y, x + width - 1, y + height - 1};
    }

    constexpr bool IsEmpty() const { return x2 < x1 || y2 < y1; }
    constexpr int GetWidth() const { return x2 - x1 + 1; }
    constexpr int GetHeight() const { return y2 - y1 + 1; }
    constexpr bool Contains(ZyPoint point) const
    {
        return point.x >= x1 && point.x <= x2 && point.y >= y1 && point.y <= y2;
    }

    friend constexpr bool operator==(const ZyRect&, const ZyRect&) = default;
};

constexpr ZyRect ZyIntersect(const ZyRect& a, const ZyRect& b)
{
    return {std::max(a.x1, b.x1), std::max(a.y1, b.y1), std::min(a.x2, b.x2), std::min(a.y2, b.y2)};
}

/// The smallest rectangle that holds both; an empty one adds nothing.
constexpr ZyRect ZyUnite(const ZyRect& a, const ZyRect& b)
{
    if (a.IsEmpty() || b.IsEmpty())
        return a.IsEmpty() ? b : a;
    return {std::min(a.x1, b.x1), std::min(a.y1, b.y1), std::max(a.x2, b.x2), std::max(a.y2, b.y2)};
}

/// Without a margin on each side. A negative one makes it larger.
constexpr ZyRect ZyShrink(const ZyRect& rect, ZySize margin)
{
    return {rect.x1 + margin.x, rect.y1 + margin.y, rect.x2 - margin.x, rect.y2 - margin.y};
}
constexpr ZyRect ZyShrink(const ZyRect& rect, int margin) { return ZyShrink(rect, ZySize{margin, margin}); }

constexpr ZyRect ZyMove(const ZyRect& rect, ZyPoint by)
{
    return {rect.x1 + by.x, rect.y1 + by.y, rect.x2 + by.x, rect.y2 + by.y};
}
