#pragma once

#include "core/ZyColor.h"
#include "core/text/ZyUnitTexts.h"
#include "graphs/ZyAxisRenderer.h"

#include <functional>

class ZyDrawer;

/// What one axis of a graph editor spans, and how it shows that.
struct ZyGraphAxis
{
    ZyGraphRange range{}; ///< The values at the edges of the plot while it is not zoomed.
    std::function<ZyString(double value)> getText = FormatPercent;
    /// Must outlive its use. Without one, or zoomed in more than tenfold, labels stand at even distances.
    const ZyAxisRenderer* renderer = nullptr;
    bool isZoomable = true;
    bool hasLabels = true;
    bool hasGrid = true;
    int subdivisions = 4; ///< Steps of the grid from one label to the next.
};

/// Paints the labels of one axis beside a plot, and its grid across it.
class ZyGraphAxisPainter
{
public:
    static constexpr ZySize cell{60, 30}; ///< The least distances of evenly spaced labels.

    /// The labels go into the strip, which is as long as the plot and lies below, left or right of it.
    ZyGraphAxisPainter(ZyDrawer& drawer, const ZyRect& plot, ZyAxis direction, const ZyRect& strip);

    /// Returns the lines of the grid that come from a renderer, as shares of the range.
    std::vector<double> Paint(const ZyGraphAxis& axis, ZyGraphRange view) const;
    /// Along the edge of the plot, below or on the left.
    void PaintAxisLine() const;

private:
    void PaintLabels(const ZyAxisLayout& layout) const;
    std::vector<double> PaintGrid(const ZyAxisLayout& layout, int subdivisions) const;
    void PaintEvenLabels(const ZyGraphAxis& axis, ZyGraphRange values) const;
    void PaintEvenGrid(int subdivisions) const;
    int GetEvenPixel(int step, int stepCount) const;
    std::uint8_t GetSide() const;
    void PaintText(const ZyRect& rect, const ZyString& text, std::uint8_t placement) const;
    void PaintLine(int pixel, ZyColor color) const;

    ZyDrawer& m_drawer;
    ZyRect m_plot, m_strip;
    ZyAxis m_direction;
    ZyColor m_labelColor, m_majorColor, m_minorColor;
};
