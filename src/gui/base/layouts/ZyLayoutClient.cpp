#include "gui/base/layouts/ZyLayoutClient.h"

#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"

#include <algorithm>

ZyRect ZyLayoutClient::Arrange(ZyControl& owner, const ZyRect& area)
{
    const Strip strip = MeasureStrip(m_along, Length(area, Other(m_along)), SizeComputer::Current);
    ZyRect used = area;
    if (m_largestShare)
    {
        const auto count = static_cast<int>(std::ranges::count_if(GetControls(), &ZyControl::IsVisible));
        const int largest = At(owner.GetStyle().Scale({*m_largestShare, *m_largestShare}), m_along);
        End(used, m_along) =
            std::min(End(area, m_along), Start(area, m_along) + strip.fixed - GetSpacing() + count * largest - 1);
    }
    ArrangeStrip(m_along, used, strip);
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
