/*
 * Splits a row into a cell for the name and the remainder, which Arrange returns for the bar. Both
 * passes take the cell's width from Fit, but ComputeSize passes no room and so asks for 160 scaled
 * pixels at most.
 */
#include "analyzer/editor/ZyNameColumn.h"

#include "analyzer/editor/ZyLookControls.h"
#include "gui/base/ZyStyle.h"

#include <algorithm>

ZyNameColumn::ZyNameColumn(ZyTrackName& name) : m_name(name) { AddControl(name); }

int ZyNameColumn::GetTextWidth() const { return m_name.GetTextWidth(); }

/// The longest name fits, but for what the bars need.
int ZyNameColumn::Fit(const ZyControl& owner, int room) const
{
    constexpr int least = 100, always = 160;
    const ZyStyle& style = owner.GetStyle();
    // Unscaled, a longest name of 300 in an area of 1000 gets 250.
    return std::clamp(m_longest, style.ScaleX(least), std::max(style.ScaleX(always), room));
}

ZyRect ZyNameColumn::Arrange(ZyControl& owner, const ZyRect& area)
{
    ZyRect cell = area, rest = area;
    cell.x2 = cell.x1 + Fit(owner, area.GetWidth() / 4) - 1;
    rest.x1 = cell.x2 + 1 + GetSpacing();
    PlaceInCell(m_name, cell);
    return rest;
}

void ZyNameColumn::ComputeSize(ZyControl& owner, ZyLayoutSizes& sizes, SizeComputer measure)
{
    sizes.used.x += Fit(owner, 0) + GetSpacing();
    sizes.need.y = std::max(sizes.need.y, Measure(m_name, ZyAxis::Y, measure));
}
