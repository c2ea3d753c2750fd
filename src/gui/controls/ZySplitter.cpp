#include "gui/controls/ZySplitter.h"

#include "core/ZyException.h"
#include "drawing/ZyDrawer.h"
#include "gui/base/ZyHelpDescription.h"
#include "gui/base/ZyStyle.h"
#include "gui/controls/ZyStandardAttributes.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"

namespace
{
constexpr ZyAxis bothAxes[] = {ZyAxis::X, ZyAxis::Y};

ZyString GetSizeAttribute(ZyAxis axis, int index)
{
    return (axis == ZyAxis::X ? "columns" : "row") + ZyString::FromInteger(index);
}
} // namespace

ZySplitter::ZySplitter(ZyString name, bool hasBackground) : ZyPanel(std::move(name))
{
    SetControlType(hasBackground ? ZyControlType::Panel : ZyControlType::NoBackground);
    GetMeasuring().countsFreeChildren = false;
    SetHelpContainer(true);
    SetGridSize(1, 1);
}

// The grid.

void ZySplitter::SetGridSize(int columns, int rows)
{
    constexpr int most = 256;
    m_parts.x.SetCount(std::clamp(columns, 1, most));
    m_parts.y.SetCount(std::clamp(rows, 1, most));
    std::erase_if(m_cells, [this](const Cell& cell) {
        return cell.index.x >= m_parts.x.GetCount() || cell.index.y >= m_parts.y.GetCount();
    });
    m_hotBars = {};
    Relayout();
}

void ZySplitter::SetControl(int column, int row, ZyControl* child)
{
    if (!ZyRect::FromSize(0, 0, m_parts.x.GetCount(), m_parts.y.GetCount()).Contains({column, row}))
        throw ZyException("Index out of range.");
    std::erase_if(m_cells, [&](const Cell& cell) {
        return cell.index == ZyPoint{column, row} || cell.control.Get() == child;
    });
    if (child)
    {
        m_cells.push_back({{column, row}, child});
        m_parts.x.SetSize(column, child->GetPlacement().ratio.x);
        m_parts.y.SetSize(row, child->GetPlacement().ratio.y);
    }
    InvalidateMinimalSize();
}

void ZySplitter::UpdateMinima()
{
    std::erase_if(m_cells, [this](const Cell& cell) { return !cell.control || cell.control->GetParent() != this; });
    m_parts.x.SetBarSize(GetStyle().GetMetric(ZyStyleMetric::VSplitterSize));
    m_parts.y.SetBarSize(GetStyle().GetMetric(ZyStyleMetric::HSplitterSize));
    for (const ZyAxis axis : bothAxes)
        for (int index = 0; index < GetParts(axis).GetCount(); ++index)
        {
            int need = 0;
            for (const Cell& cell : m_cells)
                if (ZyAt(cell.index, axis) == index)
                    need = std::max(need, ZyLayout::Measure(*cell.control, axis, ZyLayout::SizeComputer::Minimal));
            GetParts(axis).SetMinimum(index, need + 1);
        }
}

ZySize ZySplitter::ComputeMinimalSize()
{
    UpdateMinima();
    return {m_parts.x.GetMinimalLength(), m_parts.y.GetMinimalLength()};
}

ZyVector2DT<bool> ZySplitter::GetAdaptSize() const
{
    const auto wantsToGrow = [this](ZyAxis axis) {
        return std::ranges::any_of(m_cells, [axis](const Cell& cell) {
            return cell.control && cell.control->IsVisible() && ZyAt(cell.control->GetPlacement().ratio, axis) > 0;
        });
    };
    return {wantsToGrow(ZyAxis::X), wantsToGrow(ZyAxis::Y)};
}

void ZySplitter::UpdatePlacement()
{
    ZyPanel::UpdatePlacement();
    UpdateMinima();
    for (const ZyAxis axis : bothAxes)
        GetParts(axis).Fit(ZyLength(GetLayoutRect(), axis));
    const auto& [columns, rows] = m_parts;
    for (const auto& [index, control] : m_cells)
        ZyLayout::PlaceInCell(*control.Get(), ZyRect::FromSize(columns.GetStart(index.x), rows.GetStart(index.y),
                                                               columns.GetPixels(index.x), rows.GetPixels(index.y)));
}

// The bars.

ZyRect ZySplitter::GetBarRect(ZyAxis axis, int bar) const
{
    ZyRect rect = GetLayoutRect();
    ZyStart(rect, axis) += GetParts(axis).GetBarStart(bar);
    ZyEnd(rect, axis) = ZyStart(rect, axis) + GetParts(axis).GetBarSize() - 1;
    return rect;
}

ZySplitter::Bars ZySplitter::FindBars(ZyPoint point) const
{
    if (!GetLayoutRect().Contains(point))
        return {};
    return {m_parts.x.FindBar(ToGrid(point).x), m_parts.y.FindBar(ToGrid(point).y)};
}

void ZySplitter::SetHotBars(const Bars& bars)
{
    if (m_grab || bars == m_hotBars)
        return;
    InvalidateHotBars();
    m_hotBars = bars;
    InvalidateHotBars();
}

void ZySplitter::InvalidateHotBars()
{
    for (const ZyAxis axis : bothAxes)
        if (const auto bar = ZyAt(m_hotBars, axis))
            InvalidateRect(GetBarRect(axis, *bar));
}

void ZySplitter::Paint(ZyDrawer& drawer)
{
    ZyDrawState state = drawer.GetState();
    for (const ZyAxis axis : bothAxes)
        for (int bar = 0; bar + 1 < GetParts(axis).GetCount(); ++bar)
        {
            state.isHovered = ZyAt(m_hotBars, axis) == bar;
            drawer.SetState(state);
            GetStyle().DrawSplitter(drawer, GetBarRect(axis, bar), ZyOtherAxis(axis), state.isHovered && m_grab);
        }
}

// The mouse.

/// Sees the mouse leave a bar even where a child takes its moves.
bool ZySplitter::PreviewEvent(ZyControl*, ZySystemEvent& event)
{
    if (event.type == ZySystemEvent::MouseMove)
        SetHotBars(FindBars(ToMouseEvent(event).position));
    return false;
}

bool ZySplitter::OnPress(const ZyMouseEvent& event)
{
    SetHotBars(FindBars(event.position));
    if (!event.IsLeft() || m_hotBars == Bars{})
        return false;
    m_grab = ToGrid(event.position);
    for (const ZyAxis axis : bothAxes)
        if (const auto bar = ZyAt(m_hotBars, axis))
            ZyAt(*m_grab, axis) -= GetParts(axis).GetBarStart(*bar);
    InvalidateHotBars();
    return true;
}

bool ZySplitter::OnDrag(const ZyMouseEvent& event)
{
    if (!m_grab)
        return false;
    for (const ZyAxis axis : bothAxes)
        if (const auto bar = ZyAt(m_hotBars, axis))
            GetParts(axis).DragBar(*bar, ZyAt(ToGrid(event.position) - *m_grab, axis));
    Relayout();
    return true;
}

bool ZySplitter::OnRelease(const ZyMouseEvent& event)
{
    if (!event.IsLeft() || !m_grab)
        return false;
    EndDrag();
    SetHotBars(FindBars(event.position));
    return true;
}

void ZySplitter::EndDrag()
{
    m_grab.reset();
    SetHotBars({});
}

ZyStdCursor ZySplitter::GetCursor(ZyPoint point, const ZyCursor*& own) const
{
    const Bars bars = m_grab ? m_hotBars : FindBars(point);
    if (bars.x)
        return bars.y ? ZyStdCursor::Size : ZyStdCursor::ArrowLR;
    return bars.y ? ZyStdCursor::ArrowUD : ZyPanel::GetCursor(point, own);
}

// Help, descriptions and stored state.

void ZySplitter::GetHelpText(ZyHelpDescription& help) const
{
    ZyPanel::GetHelpText(help);
    help.SetControl("Splitter", "Splitter is typically used to subdivide an area between multiple editors. ");
    help.AddItems({"<control>Drag a separator</control> to resize a row or column.",
                   "<control>Drag a crossing of two separators</control> to resize all affected rows and columns."});
}

/// The children fill the cells row by row.
void ZySplitter::LoadFromXml(const ZyXMLItem& item)
{
    constexpr ZySplitterAttributes attributes;
    ZyPanel::LoadFromXml(item);
    if (item.HasAttribute(attributes.hasBackground))
        SetControlType(item.GetAttributeBool(attributes.hasBackground, true) ? ZyControlType::Control
                                                                             : ZyControlType::NoBackground);
    SetGridSize(item.GetAttributeInt(attributes.columns, 1), item.GetAttributeInt(attributes.rows, 1));
    const int columns = m_parts.x.GetCount(), cells = columns * m_parts.y.GetCount();
    const auto children = std::ssize(GetChildren()) - (GetCaptionPanel() ? 1 : 0);
    for (int cell = 0; cell < cells && cell < children; ++cell)
        SetControl(cell % columns, cell / columns, GetChildren()[static_cast<std::size_t>(cell)].get());
}

void ZySplitter::LoadState(const ZyXMLItem& state)
{
    ZyPanel::LoadState(state);
    for (const ZyAxis axis : bothAxes)
    {
        ZySplitterParts& parts = GetParts(axis);
        for (int index = 0; index < parts.GetCount(); ++index)
            parts.SetSize(index, ZyReadNumber(state, GetSizeAttribute(axis, index), parts.GetSize(index)));
    }
}

bool ZySplitter::StoreState(ZyXMLItem& state) const
{
    ZyPanel::StoreState(state);
    for (const ZyAxis axis : bothAxes)
        for (int index = 0; index < GetParts(axis).GetCount(); ++index)
            state.SetAttributeDouble(GetSizeAttribute(axis, index), GetParts(axis).GetSize(index));
    return true;
}
