#include "gui/base/layouts/ZyLayoutOccupyBorder.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"

#include <algorithm>

void ZyLayoutOccupyBorder::AddControl(ZyControl&)
{
    throw ZyException(ZyFormat("Service \"{0}\" is not implemented.", "add control to occupy-space layout"),
                      ZyErrorCode::NotImplemented);
}

ZyRect ZyLayoutOccupyBorder::Arrange(ZyControl& owner, const ZyRect& area)
{
    const ZyPoint start{area.x1 + m_low.x, area.y1 + m_low.y};
    ZyPoint end{area.x2 - m_high.x, area.y2 - m_high.y};
    if (m_largestWidth)
        end.x = std::min(end.x, start.x + owner.GetStyle().ScaleX(*m_largestWidth) - 1);
    return {start.x, start.y, std::max(end.x, start.x), std::max(end.y, start.y)};
}

void ZyLayoutOccupyBorder::ComputeSize(ZyControl&, ZyLayoutSizes& sizes, SizeComputer)
{
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
    {
        const int borders = At(m_low, axis) + At(m_high, axis);
        At(sizes.used, axis) += borders;
        At(sizes.need, axis) = std::max(0, At(sizes.need, axis) - borders);
    }
    sizes.need.y = std::max(sizes.need.y, m_low.y + m_high.y);
    sizes.spareLow = sizes.spareHigh = {0, 0};
}
