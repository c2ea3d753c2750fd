#include "gui/base/layouts/ZyLayoutSideBase.h"

#include "gui/base/ZyControl.h"
#include "gui/base/layouts/ZyShareRoom.h"

#include <algorithm>

namespace
{
/// A collapsed control still takes its share of a row, but not of a column.
bool SharesFreeSpace(const ZyControl& control, ZyAxis along)
{
    return ZyAt(control.GetPlacement().ratio, along) != 0 && !(along == ZyAxis::Y && control.IsCollapsed());
}

/// For those that do, in their order.
std::vector<ZyShare> ShareRoom(const std::vector<ZyControl*>& controls, ZyAxis along, int room)
{
    std::vector<ZyShare> shares;
    for (const ZyControl* const control : controls)
        if (control->IsVisible() && SharesFreeSpace(*control, along))
        {
            const ZySize size = control->IsPlastic() ? control->GetCurrentSize() : control->GetMinimalSize();
            const int need = ZyAt(size, along) + 2 * ZyLayout::GetMargin(*control, along);
            shares.push_back({.ratio = ZyAt(control->GetPlacement().ratio, along), .least = need});
        }
    ZyShareScarceRoom(shares, room);
    return shares;
}
} // namespace

bool ZyLayoutSideBase::HasVisibleControl() const { return std::ranges::any_of(GetControls(), &ZyControl::IsVisible); }

int ZyLayoutSideBase::GetThickness(ZyAxis across, SizeComputer measure) const
{
    int thickness = 0;
    for (const ZyControl* control : GetControls())
        if (control->IsVisible())
            thickness = std::max(thickness, Measure(*control, across, measure));
    return thickness;
}

ZyLayoutSideBase::Strip ZyLayoutSideBase::MeasureStrip(ZyAxis along, int thickness, SizeComputer measure) const
{
    const ZyAxis across = ZyOtherAxis(along);
    const int spacing = GetSpacing();
    Strip strip;
    for (ZyControl* control : GetControls())
    {
        if (!control->IsVisible())
            continue;
        const ZyPlacement& placement = control->GetPlacement();
        const int ratio = ZyAt(placement.ratio, along);
        strip.fixed += GetSpaceBehind(*control, along) + spacing;
        if (control->IsPlastic())
        {
            const int extent = MeasurePlastic(*control, across, thickness);
            SetExtent(*control, along, extent - 2 * GetMargin(*control, along));
            (ratio != 0 ? strip.plasticWeighted : strip.plastic) += extent;
            strip.ratios += ratio;
        }
        else if (SharesFreeSpace(*control, along))
            strip.ratios += ratio;
        else
            strip.fixed += Measure(*control, along, measure);
    }
    return strip;
}

void ZyLayoutSideBase::ArrangeStrip(ZyAxis along, const ZyRect& area, const Strip& strip) const
{
    const int spacing = GetSpacing();
    const std::vector<ZyShare> shares =
        ShareRoom(GetControls(), along, std::max(0, ZyLength(area, along) - strip.fixed - strip.plastic + spacing));
    auto share = shares.begin();
    ZyRect cell = area;
    for (ZyControl* control : GetControls())
    {
        if (!control->IsVisible())
            continue;
        const int extent = SharesFreeSpace(*control, along)
                               ? (share++)->length
                               : ZyAt(control->GetCurrentSize(), along) + 2 * GetMargin(*control, along);
        ZyEnd(cell, along) = ZyStart(cell, along) + extent - 1;
        PlaceInCell(*control, cell);
        ZyStart(cell, along) += extent + spacing + GetSpaceBehind(*control, along);
    }
}

int ZyLayoutSideBase::ComputeStripLength(ZyAxis along, int fixed, int ratios, SizeComputer measure) const
{
    long long shared = 0;
    if (ratios > 0)
        for (const ZyControl* control : GetControls())
            if (control->IsVisible() && !control->IsPlastic() && SharesFreeSpace(*control, along))
                shared = std::max(shared, static_cast<long long>(Measure(*control, along, measure)) * ratios /
                                              ZyAt(control->GetPlacement().ratio, along));
    return std::max(0, static_cast<int>(fixed + shared) - GetSpacing());
}

bool ZyLayoutSideBase::WantsToGrow(ZyAxis axis) const
{
    return std::ranges::any_of(GetControls(), [axis](const ZyControl* control) {
        return control->IsVisible() && ZyAt(control->GetPlacement().ratio, axis) > 0 &&
               ZyAt(control->GetAdaptSize(), axis);
    });
}
