#include "gui/base/layouts/ZyLayoutClient.h"

#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"

#include <algorithm>

ZyRect ZyLayoutClient::Arrange(ZyControl& owner, const ZyRect& area)
{
    const Strip strip = MeasureStrip(m_along, ZyLength(area, ZyOtherAxis(m_along)), SizeComputer::Current);
    ZyRect used = area;
    if (const auto count = static_cast<int>(std::ranges::count_if(GetControls(), &ZyControl::IsVisible));
        m_largestShare && count > 0)
    {
        const int largest = ZyAt(owner.GetStyle().Scale({*m_largestShare, *m_largestShare}), m_along);
        const int between = strip.fixed - GetSpacing();
        const int share = std::min(largest, (ZyLength(area, m_along) - between) / count);
        ZyEnd(used, m_along) = ZyStart(area, m_along) + between + count * share - 1;
    }
    ArrangeStrip(m_along, used, strip);
    return {};
}

void ZyLayoutClient::ComputeSize(ZyControl&, ZyLayoutSizes& sizes, SizeComputer measure)
{
    if (!HasVisibleControl())
        return;
    const ZyAxis across = ZyOtherAxis(m_along);
    const int thickness = GetThickness(across, measure);
    const Strip strip = MeasureStrip(m_along, thickness, measure);
    const int length =
        ComputeStripLength(m_along, strip.fixed + strip.plastic + strip.plasticWeighted, strip.ratios, measure);
    sizes.AddStrip(across, thickness + GetSpacing(), GetSpacing());
    ZyAt(sizes.need, m_along) = std::max(ZyAt(sizes.need, m_along), length);
    sizes.spareLow = sizes.spareHigh = {0, 0};
}

ZyVector2DT<bool> ZyLayoutClient::GetAdaptSize() const { return {WantsToGrow(ZyAxis::X), WantsToGrow(ZyAxis::Y)}; }
