#pragma once

#include "gui/base/layouts/ZyLayout.h"

/// The arithmetic of rows and columns: controls of fixed extent keep it, the others share the rest by their ratios.
class ZyLayoutSideBase : public ZyLayout
{
protected:
    /// What the visible controls of a row or column add up to.
    struct Strip
    {
        int ratios = 0;
        int fixed = 0;           ///< Fixed extents and all spacing, also that behind the last control.
        int plastic = 0;         ///< Extents that follow from the strip's thickness, of controls without a ratio.
        int plasticWeighted = 0; ///< The same of controls with a ratio.
    };

    bool HasVisibleControl() const;
    int GetThickness(ZyAxis across, SizeComputer measure) const;
    Strip MeasureStrip(ZyAxis along, int thickness, SizeComputer measure) const;
    void ArrangeStrip(ZyAxis along, const ZyRect& area, const Strip& strip) const;
    /// The length at which each control with a ratio gets at least its measured extent.
    int ComputeStripLength(ZyAxis along, int fixed, int ratios, SizeComputer measure) const;
    bool WantsToGrow(ZyAxis axis) const;
};
