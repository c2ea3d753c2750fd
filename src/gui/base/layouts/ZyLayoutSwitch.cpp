#include "gui/base/layouts/ZyLayoutSwitch.h"

#include "gui/base/ZyControl.h"

#include <algorithm>

ZyControl* ZyLayoutSwitch::GetPage() const
{
    const auto page = std::ranges::find_if(GetControls(), &ZyControl::IsVisible);
    return page != GetControls().end() ? *page : nullptr;
}

ZyRect ZyLayoutSwitch::Arrange(ZyControl&, const ZyRect& area)
{
    ZyControl* page = GetPage();
    if (!page)
        return area;

    const ZySize size = page->GetCurrentSize(), ratio = page->GetPlacement().ratio;
    ZyRect cell = area, rest = area;
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
    {
        if (ZyAt(ratio, axis) != 0)
            continue;
        const int end = ZyStart(area, axis) + ZyAt(size, axis) + 2 * GetMargin(*page, axis);
        ZyStart(rest, axis) = std::min(ZyEnd(area, axis), end + GetSpacing() - 1);
        ZyEnd(cell, axis) = std::min(ZyEnd(area, axis), end - 1);
    }
    PlaceInCell(*page, cell);
    return ratio.x > 0 && ratio.y > 0 ? ZyRect() : rest;
}

void ZyLayoutSwitch::ComputeSize(ZyControl&, ZyLayoutSizes& sizes, SizeComputer measure)
{
    ZySize largest{0, 0};
    for (const ZyControl* control : GetControls())
        largest.y = std::max(largest.y, Measure(*control, ZyAxis::Y, measure));
    for (const ZyControl* control : GetControls())
        largest.x = std::max(largest.x, control->IsPlastic() ? MeasurePlastic(*control, ZyAxis::Y, largest.y)
                                                             : Measure(*control, ZyAxis::X, measure));
    sizes.spareLow = sizes.spareHigh = {0, 0};
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
    {
        const auto fillsRoom = [axis](const ZyControl* page) { return ZyAt(page->GetPlacement().ratio, axis) != 0; };
        const int extent = ZyAt(largest, axis), spacing = GetSpacing();
        if (std::ranges::any_of(GetControls(), fillsRoom))
            ZyAt(sizes.need, axis) = std::max(ZyAt(sizes.need, axis), extent);
        else // As in Arrange, the next layout begins behind the page.
            ZyAt(sizes.spareLow, axis) = sizes.AddStrip(axis, extent + spacing, spacing);
    }
}

ZyVector2DT<bool> ZyLayoutSwitch::GetAdaptSize() const
{
    ZyVector2DT<bool> axes{false, false};
    for (const ZyControl* control : GetControls())
        axes = ZyEitherAxis(axes, control->GetAdaptSize());
    return axes;
}
