#pragma once

#include "graphs/ZyAxisRenderer.h"
#include "gui/base/ZyControl.h"

/// The ticks and labels of one axis, to stand beside what they measure. It runs along its longer side.
class ZyStaticAxis final : public ZyControl
{
public:
    enum class Ticks
    {
        None,        ///< The labels stand as with AtEnd.
        NoneAtStart, ///< The labels stand as with AtStart.
        AtEnd,       ///< Along the bottom or the right edge.
        AtStart,     ///< Along the top or the left edge.
    };

    /// The renderer must outlive the axis.
    ZyStaticAxis(ZyString name, const ZyAxisRenderer& renderer, Ticks ticks = Ticks::AtEnd);

    void Paint(ZyDrawer& drawer) override;

private:
    ZyRect GetTick(ZyAxis axis, int pixel) const;

    const ZyAxisRenderer& m_renderer;
    Ticks m_ticks;
};
