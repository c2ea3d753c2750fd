#pragma once

#include "raster/ZyPixelView.h"

#include <vector>

/// Pixels of a test's own, to draw into and to compare.
class Picture
{
public:
    Picture(int width, int height, ZyColor color = {}) : m_size{width, height}
    {
        m_pixels.assign(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), color);
    }

    ZyPixelView GetView() { return GetView({0, 0, m_size.x - 1, m_size.y - 1}); }
    ZyPixelView GetView(const ZyRect& clip) { return {m_pixels.data(), m_size.x, m_size.y, clip}; }
    ZyColor& At(int x, int y) { return GetView().GetRow(y)[x]; }

    /// The alpha bytes of a part of a row: what Copy in an opaque colour covered.
    std::vector<int> GetCoverage(int y, int x1, int x2)
    {
        std::vector<int> coverage;
        for (int x = x1; x <= x2; ++x)
            coverage.push_back(At(x, y).alpha);
        return coverage;
    }

    friend bool operator==(const Picture&, const Picture&) = default;

private:
    ZySize m_size;
    std::vector<ZyColor> m_pixels;
};
