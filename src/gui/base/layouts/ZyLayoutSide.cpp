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
    At(minimal, GetAcross()) = control.ComputePlasticSizeWithBorders(Other(GetAcross()), length);
    control.SetMinimalSize(minimal);
}

ZyRect ZyLayoutSide::Arrange(ZyControl&, const ZyRect& area)
{
    const ZyAxis across = GetAcross(), along = Other(across);
    RefreshPlasticControl(Length(area, along));
    const int thickness = GetThickness(across, SizeComputer::Current);
    if (thickness <= 0)
        return area;

    ZyRect strip = area, rest = area;
    if (IsLowSide())
    {
        End(strip, across) = Start(area, across) + thickness - 1;
        Start(rest, across) += thickness + GetSpacing();
    }
    else
    {
        Start(strip, across) = End(area, across) - thickness + 1;
        End(rest, across) -= thickness + GetSpacing();
    }
    ArrangeStrip(along, strip, MeasureStrip(along, thickness, SizeComputer::Current));
    return rest;
}

void ZyLayoutSide::ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer measure)
{
    const ZyAxis across = GetAcross(), along = Other(across);
    if (measure == SizeComputer::Minimal)
        RefreshPlasticControl(At(owner.GetStyle().Scale(owner.GetMinimalClientSize()), along));
    const int thickness = GetThickness(across, measure);
    if (thickness <= 0)
        return;

    const Strip strip = MeasureStrip(along, thickness, measure);
    const int length = ComputeStripLength(along, strip.fixed + strip.plastic, strip.ratios, measure);
    const int spacing = GetSpacing();
    int& need = At(sizes.need, across);
    At(sizes.used, across) += thickness + spacing;
    need -= thickness + spacing;
    At(IsLowSide() ? sizes.spareLow : sizes.spareHigh, across) = std::max(0, std::min(-need, spacing));
    At(sizes.spareLow, along) = At(sizes.spareHigh, along) = 0;
    need = std::max(0, need);
    At(sizes.need, along) = std::max(At(sizes.need, along), length);
}

ZyVector2DT<bool> ZyLayoutSide::GetAdaptSize() const
{
    ZyVector2DT<bool> axes{false, false};
    const ZyAxis along = Other(GetAcross());
    At(axes, along) = WantsToGrow(along);
    return axes;
}
