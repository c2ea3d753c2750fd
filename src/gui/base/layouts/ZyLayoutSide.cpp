#include "gui/base/layouts/ZyLayoutSide.h"

#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"

#include <algorithm>

/// A strip of one plastic control is as thick as the control needs at the strip's length.
void ZyLayoutSide::RefreshPlasticControl(int length) const
{
    if (GetControls().size() != 1 || !GetControls().front()->IsPlastic() || !HasVisibleControl())
        return;
    ZyControl& control = *GetControls().front();
    ZySize minimal = control.GetMinimalSize();
    const ZyAxis along = ZyOtherAxis(GetAcross());
    ZyAt(minimal, GetAcross()) =
        control.ComputePlasticSizeWithBorders(along, std::max(0, length - 2 * GetMargin(control, along)));
    control.SetMinimalSize(minimal);
}

ZyRect ZyLayoutSide::Arrange(ZyControl&, const ZyRect& area)
{
    const ZyAxis across = GetAcross(), along = ZyOtherAxis(across);
    RefreshPlasticControl(ZyLength(area, along));
    const int thickness = GetThickness(across, SizeComputer::Current);
    if (thickness <= 0)
        return area;

    ZyRect strip = area, rest = area;
    if (IsLowSide())
    {
        ZyEnd(strip, across) = ZyStart(area, across) + thickness - 1;
        ZyStart(rest, across) += thickness + GetSpacing();
    }
    else
    {
        ZyStart(strip, across) = ZyEnd(area, across) - thickness + 1;
        ZyEnd(rest, across) -= thickness + GetSpacing();
    }
    ArrangeStrip(along, strip, MeasureStrip(along, thickness, SizeComputer::Current));
    return rest;
}

void ZyLayoutSide::ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer measure)
{
    const ZyAxis across = GetAcross(), along = ZyOtherAxis(across);
    if (measure == SizeComputer::Minimal)
        RefreshPlasticControl(ZyAt(owner.GetStyle().Scale(owner.GetMinimalClientSize()), along));
    // As in Arrange, however much less the controls could do with.
    const int thickness = GetThickness(across, SizeComputer::Current);
    if (thickness <= 0)
        return;

    const Strip strip = MeasureStrip(along, thickness, measure);
    const int length = ComputeStripLength(along, strip.fixed + strip.plastic, strip.ratios, measure);
    const int spacing = GetSpacing();
    ZyAt(IsLowSide() ? sizes.spareLow : sizes.spareHigh, across) = sizes.AddStrip(across, thickness + spacing, spacing);
    ZyAt(sizes.spareLow, along) = ZyAt(sizes.spareHigh, along) = 0;
    ZyAt(sizes.need, along) = std::max(ZyAt(sizes.need, along), length);
}

ZyVector2DT<bool> ZyLayoutSide::GetAdaptSize() const
{
    ZyVector2DT<bool> axes{false, false};
    const ZyAxis along = ZyOtherAxis(GetAcross());
    ZyAt(axes, along) = WantsToGrow(along);
    return axes;
}
