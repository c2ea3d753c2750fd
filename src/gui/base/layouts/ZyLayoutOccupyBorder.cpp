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
    const ZyStyle& style = owner.GetStyle();
    const ZyPoint start = ZyPoint{area.x1, area.y1} + style.Scale(m_low);
    ZyPoint end = ZyPoint{area.x2, area.y2} - style.Scale(m_high);
    if (m_largestWidth)
        end.x = std::min(end.x, start.x + style.ScaleX(*m_largestWidth) - 1);
    return {start.x, start.y, std::max(end.x, start.x), std::max(end.y, start.y)};
}

void ZyLayoutOccupyBorder::ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer)
{
    const ZySize borders = owner.GetStyle().Scale(m_low) + owner.GetStyle().Scale(m_high);
    sizes.used = sizes.used + borders;
    sizes.need = ZyMax(sizes.need - borders, {0, borders.y});
    sizes.spareLow = sizes.spareHigh = {0, 0};
}
