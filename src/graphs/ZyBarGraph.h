#pragma once

#include "graphs/ZyGraph.h"
#include "gui/base/ZyOnItemParams.h"

#include <functional>
#include <span>

/// Values as bars side by side. The left mouse button sets a bar, the right one puts it back to the base.
///
/// Where there are more bars than pixels, several share a column.
class ZyBarGraph : public ZyGraph
{
public:
    /// Asked at every use, so that the number of bars may change at any time.
    std::function<std::span<float>()> getValues;
    ZyGraphRange range; ///< From the bottom of the plot to its top.
    double base = 0;    ///< Where the bars begin.

    ZyEvent<ZyOnItemParams<int>> OnChange; ///< Posted with the index of a bar that the mouse has set.

    void Draw(ZyGraphEditor& editor, ZyDrawer& drawer) override;
    bool OnPress(ZyGraphEditor& editor, const ZyMouseEvent& event) override;
    bool OnMouseMove(ZyGraphEditor& editor, const ZyMouseEvent& event) override;

protected:
    /// The mouse sets a bar.
    virtual void SetBar(std::size_t index, float value) { getValues()[index] = value; }

private:
    bool Edit(ZyGraphEditor& editor, ZyPoint pixel, bool resets);
    std::span<const float> GetValues() const { return getValues ? getValues() : std::span<float>(); }
    /// From bar numbers and values to distances from the bottom left corner of the plot.
    ZyGraphMapping MapBars(const ZyGraphEditor& editor, std::size_t count) const;

    std::optional<ZyPointF> m_reached; ///< Where the present stroke has come to, in bars and values.
};
