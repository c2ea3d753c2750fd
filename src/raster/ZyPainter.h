#pragma once

#include "raster/ZyPixelView.h"
#include "raster/ZySpanOp.h"

#include <algorithm>

/// Paints the pieces of one shape: one colour, one operation, only inside the target's clip rectangle.
///
/// Coordinates may be any that a shape with 32-bit coordinates leads to.
class ZyPainter
{
public:
    ZyPainter(const ZyPixelView& target, ZyColor color, ZyColorOp op)
        : m_target(target), m_visible(target.GetVisible()), m_color(color), m_op(ZySpanOp::Find(op))
    {
        if (!m_op)
            m_visible = {};
    }

    /// For what rectangles are made of: there, Alphablend in an opaque colour gives exactly that colour.
    static ZyPainter ForRectangles(const ZyPixelView& target, ZyColor color, ZyColorOp op)
    {
        const bool replaces = op == ZyColorOp::Alphablend && color.alpha == 255;
        return {target, color, replaces ? ZyColorOp::Copy : op};
    }

    /// Where anything can be painted; empty where nothing can.
    const ZyRect& GetVisible() const { return m_visible; }

    void PaintPixel(std::int64_t x, std::int64_t y, std::uint8_t coverage) const
    {
        if (x >= m_visible.x1 && x <= m_visible.x2 && y >= m_visible.y1 && y <= m_visible.y2)
            m_op->paint(m_target.GetRow(static_cast<int>(y))[x], m_color, coverage);
    }

    /// Returns false, without painting, if not all of the line is visible.
    bool PaintSamples(const ZyLineSamples& samples) const
    {
        const auto isVisible = [this](std::int64_t x, std::int64_t y) {
            x >>= ZyLineSamples::places;
            y >>= ZyLineSamples::places;
            return x >= m_visible.x1 && x < m_visible.x2 && y >= m_visible.y1 && y < m_visible.y2;
        };
        const std::int64_t last = samples.count - 1;
        if (!isVisible(samples.x, samples.y) ||
            !isVisible(samples.x + samples.stepX * last, samples.y + samples.stepY * last))
            return false;
        m_op->paintSamples(m_target.GetRow(0), m_target.width, m_color, samples);
        return true;
    }

    /// Both ends are painted; nothing where x2 < x1. The share is that of the colour's alpha.
    void PaintRow(std::int64_t y, std::int64_t x1, std::int64_t x2, float share = 1) const
    {
        x1 = std::max<std::int64_t>(x1, m_visible.x1);
        x2 = std::min<std::int64_t>(x2, m_visible.x2);
        if (x1 <= x2 && y >= m_visible.y1 && y <= m_visible.y2)
            m_op->fill(m_target.GetRow(static_cast<int>(y)) + x1, static_cast<std::size_t>(x2 - x1 + 1), m_color,
                       share);
    }

    void PaintColumn(std::int64_t x, std::int64_t y1, std::int64_t y2) const
    {
        y1 = std::max<std::int64_t>(y1, m_visible.y1);
        y2 = std::min<std::int64_t>(y2, m_visible.y2);
        for (std::int64_t y = y1; y <= y2; ++y)
            PaintPixel(x, y, 255);
    }

private:
    ZyPixelView m_target;
    ZyRect m_visible;
    ZyColor m_color;
    const ZySpanOp* m_op;
};
