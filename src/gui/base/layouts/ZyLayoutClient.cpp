#include "gui/base/layouts/ZyLayoutClient.h"

#include <algorithm>

ZyRect ZyLayoutClient::Arrange(ZyControl&, const ZyRect& area)
{
    ArrangeStrip(m_along, area, MeasureStrip(m_along, Length(area, Other(m_along)), SizeComputer::Current));
    return {};
}

void ZyLayoutClient::ComputeSize(ZyControl&, ZyLayoutSizes& sizes, SizeComputer measure)
{
    if (!HasVisibleControl())
        return;
    const ZyAxis across = Other(m_along);
    const int thickness = GetThickness(across, measure);
    const Strip strip = MeasureStrip(m_along, thickness, measure);
    const int length =
        ComputeStripLength(m_along, strip.fixed + strip.plastic + strip.plasticWeighted, strip.ratios, measure);
    const int taken = thickness + GetSpacing();
    At(sizes.used, across) += taken;
    At(sizes.need, across) = std::max(0, At(sizes.need, across) - taken);
    At(sizes.need, m_along) = std::max(At(sizes.need, m_along), length);
    sizes.spareLow = sizes.spareHigh = {0, 0};
}

ZyVector2DT<bool> ZyLayoutClient::GetAdaptSize() const { return {WantsToGrow(ZyAxis::X), WantsToGrow(ZyAxis::Y)}; }
