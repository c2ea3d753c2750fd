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
    std::function<ZyString(double value)> getText = ZyFormatPercent;
    /// Takes its place in labels at even distances: with more decimals where neighbours would read the same, and
    /// without the unit where that has no room.
    std::function<ZyString(double value, int moreDecimals, bool hasUnit)> getLabel = {};
    /// Must outlive its use. Where less than two of its labels are in view, the lines of their grid get some. Without
    /// one, and zoomed in more than tenfold, labels stand at even distances.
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
    /// The least distances of evenly spaced labels, before the style scales them.
    static constexpr ZySize leastCell{60, 30};

    /// The labels go into the strip, which is as long as the plot and lies below, left or right of it.
    ZyGraphAxisPainter(ZyDrawer& drawer, const ZyRect& plot, ZyAxis direction, const ZyRect& strip);

    /// Returns the lines of the renderer's grid as shares of the range; none where the even one takes its place.
    std::vector<double> Paint(const ZyGraphAxis& axis, ZyGraphRange view) const;
    /// Along the edge of the plot, below or on the left.
    void PaintAxisLine() const;

private:
    struct GridLine
    {
        double position; ///< As a share of the range.
        int pixel;
        bool isMajor;
    };

    std::vector<ZyAxisLayout::Label> ListVisibleLabels(const ZyAxisLayout& layout) const;
    void PaintLabels(const std::vector<ZyAxisLayout::Label>& labels) const;
    static std::vector<GridLine> ListGrid(const ZyAxisLayout& layout, int subdivisions);
    ZyAxisLayout LabelGrid(const ZyGraphAxis& axis, const ZyAxisLayout& own, std::vector<GridLine> lines,
                           ZyGraphRange view) const;
    void PaintGrid(const std::vector<GridLine>& lines) const;
    void PaintEvenSteps(const ZyGraphAxis& axis, ZyGraphRange values) const;
    std::vector<ZyString> ListEvenLabels(const ZyGraphAxis& axis, ZyGraphRange values, int moreDecimals) const;
    static ZyString Format(const ZyGraphAxis& axis, double value, int moreDecimals, bool hasUnit);
    int MeasureWidest(const ZyGraphAxis& axis, ZyGraphRange values, int moreDecimals = 0) const;
    bool HaveRoom(const std::vector<ZyString>& evenLabels) const;
    void PaintEvenLabels(const std::vector<ZyString>& labels) const;
    void PaintEvenGrid(int stepCount, int subdivisions) const;
    int GetEvenPixel(int step, int stepCount) const;
    std::uint8_t GetSide() const;
    int Measure(const ZyString& text) const;
    void PaintText(const ZyRect& rect, const ZyString& text, std::uint8_t placement) const;
    void PaintLine(int pixel, ZyColor color) const;

    ZyDrawer& m_drawer;
    ZyRect m_plot, m_strip;
    ZySize m_cell;
    ZyAxis m_direction;
    ZyColor m_labelColor, m_majorColor, m_minorColor;
};
