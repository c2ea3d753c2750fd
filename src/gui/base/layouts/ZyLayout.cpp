#include "gui/base/layouts/ZyLayout.h"

#include "core/ZyException.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"

#include <algorithm>

int ZyLayoutSizes::AddStrip(ZyAxis axis, int extent, int spacing)
{
    int& inside = ZyAt(need, axis);
    ZyAt(used, axis) += extent;
    inside -= extent;
    const int spare = std::max(0, std::min(-inside, spacing)); // The spacing may be below 0.
    inside = std::max(0, inside);
    return spare;
}

ZyLayout::~ZyLayout()
{
    while (!m_controls.empty())
        ZyLayout::Detach(*m_controls.front());
}

void ZyLayout::AddControl(ZyControl& control)
{
    Attach(control);
    ZyPlacement& placement = control.GetPlacement();
    placement.space = 0;
    placement.columns = placement.rows = 1;
}

void ZyLayout::Attach(ZyControl& control)
{
    if (control.m_layout)
        control.m_layout->Detach(control);
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
        if (const int border = ZyAt(m_defaultBorder, axis); border >= 0)
            ZyAt(control.GetPlacement().border, axis) = border;
    control.SetLayout(this);
    m_controls.push_back(&control);
}

void ZyLayout::Erase(const ZyControl& control)
{
    const auto found = std::ranges::find(m_controls, &control);
    if (found == m_controls.end())
        throw ZyException("Index out of range.");
    m_controls.erase(found);
}

void ZyLayout::Detach(ZyControl& control)
{
    Erase(control);
    control.SetLayout(nullptr);
}

void ZyLayout::MoveControl(ZyControl& control, std::size_t index)
{
    Erase(control);
    m_controls.insert(m_controls.begin() + static_cast<std::ptrdiff_t>(std::min(index, m_controls.size())), &control);
}

ZyRect ZyLayout::Arrange(ZyControl&, const ZyRect& area) { return area; }

void ZyLayout::ComputeSize(ZyControl&, ZyLayoutSizes&, SizeComputer) {}

int ZyLayout::GetSpacing() const { return m_controls.empty() ? 0 : GetSpacing(m_controls.front()->GetStyle()); }

int ZyLayout::GetSpacing(const ZyStyle& style) const
{
    const int scaled = m_unscaledSpace > 0 ? style.ScaleX(m_unscaledSpace) : m_unscaledSpace;
    return style.GetMetric(ZyStyleMetric::DefLayoutSpace) + m_space + scaled;
}

void ZyLayout::SetExtent(ZyControl& control, ZyAxis axis, int extent) { ZyAt(control.m_size, axis) = extent; }

int ZyLayout::MeasureExtent(const ZyControl& control, ZyAxis axis, SizeComputer measure)
{
    const int current = ZyAt(control.GetCurrentSize(), axis);
    const int minimal = ZyAt(control.GetMinimalSize(), axis);
    if (control.IsPlastic())
        return minimal;
    if (measure == SizeComputer::Current)
        return current;
    const bool isFixed = ZyAt(control.GetPlacement().ratio, axis) == 0;
    return isFixed ? std::max(minimal, current) : minimal;
}

int ZyLayout::GetMargin(const ZyControl& control, ZyAxis axis)
{
    return ZyAt(control.GetStyle().Scale(control.GetPlacement().border), axis);
}

int ZyLayout::GetSpaceBehind(const ZyControl& control, ZyAxis axis)
{
    const int space = control.GetPlacement().space;
    return ZyAt(control.GetStyle().Scale(ZySize{space, space}), axis);
}

int ZyLayout::Measure(const ZyControl& control, ZyAxis axis, SizeComputer measure)
{
    return MeasureExtent(control, axis, measure) + 2 * GetMargin(control, axis);
}

int ZyLayout::MeasurePlastic(const ZyControl& control, ZyAxis axis, int length)
{
    const int extent = control.ComputePlasticSizeWithBorders(axis, length - 2 * GetMargin(control, axis));
    return extent + 2 * GetMargin(control, ZyOtherAxis(axis));
}

void ZyLayout::PlaceInCell(ZyControl& control, const ZyRect& cell)
{
    const ZyPlacement& placement = control.GetPlacement();
    ZyPoint position = control.GetPosition();
    ZySize size = control.GetCurrentSize();
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
    {
        const int border = GetMargin(control, axis);
        int& extent = ZyAt(size, axis);
        int& start = ZyAt(position, axis);
        if (ZyAt(placement.ratio, axis) != 0 || control.IsPlastic())
        {
            start = ZyStart(cell, axis) + border;
            extent = ZyLength(cell, axis) - 2 * border;
        }
        else if (ZyIsAtStart(placement.alignment, axis))
            start = ZyStart(cell, axis) + border;
        else if (ZyIsAtEnd(placement.alignment, axis))
            start = ZyEnd(cell, axis) - border - extent;
        else
            start = ZyStart(cell, axis) + (ZyLength(cell, axis) - extent) / 2;
    }
    control.SetPlace(position, size);
}

int ZyTakeShare(int weight, int& free, int& weights)
{
    const int share = weights != 0 ? static_cast<int>(static_cast<long long>(weight) * free / weights) : 0;
    free -= share;
    weights -= weight;
    return share;
}
