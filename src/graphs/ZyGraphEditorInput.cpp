// A graph editor's mouse and keys: first the gestures that zoom, then the graphs, then what is left.

#include "graphs/ZyGraphEditor.h"
#include "graphs/ZyGraphMarks.h"
#include "gui/controls/ZyZoomer.h"

#include <utility>

namespace
{
bool TakesInput(const ZyGraph* graph) { return graph->isEditable && graph->isVisible; }

bool IsArrow(std::uint32_t key) { return key == ZyKeyLeft || key == ZyKeyRight || key == ZyKeyUp || key == ZyKeyDown; }
} // namespace

template <typename Event>
bool ZyGraphEditor::OfferToGraphs(bool (ZyGraph::*handler)(ZyGraphEditor&, const Event&), const Event& event)
{
    // A handler may add or remove graphs.
    for (std::size_t i = 0; i < m_graphs.size() && !m_plot.IsEmpty(); ++i)
        if (TakesInput(m_graphs[i]) && (m_graphs[i]->*handler)(*this, event))
            return true;
    return false;
}

bool ZyGraphEditor::IsZoomGesture(const ZyMouseEvent& event) const
{
    return m_axes.x.isZoomable && m_axes.y.isZoomable && event.HasAlt() && m_plot.Contains(event.position);
}

bool ZyGraphEditor::OnPress(const ZyMouseEvent& event)
{
    PointAt(event.position); // In a window that wasn't active it has heard of no move.
    if (!event.IsLeft() || !IsZoomGesture(event))
        return OfferToGraphs(&ZyGraph::OnPress, event);
    m_drag = event.HasControl() ? Drag::Pan : Drag::Zoom;
    m_dragStart = m_dragEnd = ToShares(event.position);
    Invalidate();
    return true;
}

bool ZyGraphEditor::OnDoublePress(const ZyMouseEvent& event)
{
    PointAt(event.position);
    const bool zooms = IsZoomGesture(event) && !event.IsMiddle();
    if (zooms)
        ZoomAt(event.position, event.IsRight());
    return OfferToGraphs(&ZyGraph::OnDoublePress, event) || zooms;
}

bool ZyGraphEditor::OnMouseMove(const ZyMouseEvent& event)
{
    PointAt(event.position);
    if (m_drag == Drag::None)
        return OfferToGraphs(&ZyGraph::OnMouseMove, event);
    if (m_drag == Drag::Pan)
        Pan(event.position);
    const ZyPointF shares = ToShares(event.position);
    m_dragEnd = {m_view.x.Clamp(shares.x), m_view.y.Clamp(shares.y)};
    Invalidate();
    return true;
}

void ZyGraphEditor::OnMouseLeave()
{
    PointAt(std::nullopt);
    for (std::size_t i = 0; i < m_graphs.size(); ++i)
        m_graphs[i]->OnMouseLeave(*this);
}

bool ZyGraphEditor::OnRelease(const ZyMouseEvent& event)
{
    // One that was hidden or locked during its drag would go on with it later.
    for (std::size_t i = 0; i < m_graphs.size(); ++i)
        if (!TakesInput(m_graphs[i]))
            m_graphs[i]->OnCaptureLost(*this);
    if (!event.IsLeft() || std::exchange(m_drag, Drag::None) != Drag::Zoom)
        return OfferToGraphs(&ZyGraph::OnRelease, event);
    ZoomToDragged();
    Invalidate();
    return true;
}

void ZyGraphEditor::OnCaptureLost()
{
    m_drag = Drag::None;
    for (ZyGraph* graph : m_graphs)
        graph->OnCaptureLost(*this);
    Invalidate();
}

bool ZyGraphEditor::OnWheel(const ZyWheelEvent& event)
{
    if (!OfferToGraphs(&ZyGraph::OnWheel, event))
        ZoomAt(event.position, event.GetSteps() >= 0);
    return true;
}

bool ZyGraphEditor::OnKeyDown(const ZyKeyEvent& event)
{
    if (OfferToGraphs(&ZyGraph::OnKeyDown, event))
        return true;
    if (!IsArrow(event.key))
        return false;
    const ZyAxis axis = event.key == ZyKeyLeft || event.key == ZyKeyRight ? ZyAxis::X : ZyAxis::Y;
    const bool isBack = event.key == ZyKeyLeft || event.key == ZyKeyUp;
    if (GetAxis(axis).isZoomable)
        isBack ? ZyAt(m_zoomers, axis)->ScrollLineBack() : ZyAt(m_zoomers, axis)->ScrollLineForward();
    return true;
}

/// The digits choose ten zoom levels, in their order on the keyboard.
bool ZyGraphEditor::OnCharacter(const ZyCharacterEvent& event)
{
    const std::size_t level = std::u32string_view(U"1234567890").find(event.character);
    if (level == std::u32string_view::npos || (!m_axes.x.isZoomable && !m_axes.y.isZoomable))
        return false;
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
        if (GetAxis(axis).isZoomable)
            ZyAt(m_zoomers, axis)->SetZoomFactor(std::pow(0.75, level), ZyNotify::Yes);
    return true;
}

ZyStdCursor ZyGraphEditor::GetCursor(ZyPoint point, const ZyCursor*& own) const
{
    if (m_drag != Drag::None)
        return m_drag == Drag::Pan ? ZyStdCursor::Move : ZyStdCursor::Cross;
    for (const ZyGraph* graph : m_graphs)
        if (const auto cursor = TakesInput(graph) ? graph->GetCursor(*this, point) : std::nullopt)
            return *cursor;
    const ZyInputEvent keys = GetHeldKeys();
    if (keys.HasAlt() && (m_axes.x.isZoomable || m_axes.y.isZoomable))
        return keys.HasControl() ? ZyStdCursor::Move : ZyStdCursor::Cross;
    return ZyControl::GetCursor(point, own);
}

void ZyGraphEditor::ZoomAt(ZyPoint point, bool zoomsIn)
{
    const ZyPointF shares = ToShares(point);
    const ZyPointF inZoomers{shares.x, 1 - shares.y};
    const auto zoom = zoomsIn ? &ZyZoomer::ZoomInAt : &ZyZoomer::ZoomOutAt;
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
        if (GetAxis(axis).isZoomable)
            (ZyAt(m_zoomers, axis)->*zoom)(ZyAt(inZoomers, axis), ZyNotify::No);
    FollowZoomers();
}

/// What was under the mouse stays under it, as far as the view can move.
void ZyGraphEditor::Pan(ZyPoint point)
{
    const ZyPointF shift = m_dragStart - ToShares(point);
    m_zoomers.x->SetStart(m_zoomers.x->GetViewStart() + shift.x, ZyNotify::No);
    m_zoomers.y->SetStart(m_zoomers.y->GetViewStart() - shift.y, ZyNotify::No);
    FollowZoomers();
    m_dragStart = ToShares(point);
}

void ZyGraphEditor::ZoomToDragged()
{
    constexpr int slip = 4; ///< Less than that is a click with an unsteady hand.
    const ZyPoint size = ToPixel(m_dragEnd) - ToPixel(m_dragStart);
    const auto order = [](double a, double b) { return ZyGraphRange{std::min(a, b), std::max(a, b)}; };
    if (std::min(std::abs(size.x), std::abs(size.y)) > slip)
        SetView({order(m_dragStart.x, m_dragEnd.x), order(m_dragStart.y, m_dragEnd.y)});
}

/// Moves the read-out. Only what it covered and covers now is painted again.
void ZyGraphEditor::PointAt(std::optional<ZyPoint> point)
{
    m_mouse = point;
    Label readout;
    if (m_showsReadout && point && m_plot.Contains(*point))
    {
        readout.text = GetPointText(Map({m_axes.x.range, m_axes.y.range}).ToValue(*point));
        readout.box = ZyPlaceValueLabel(m_plot, *point, GetOwnFont(), readout.text);
    }
    if (readout.text == m_readout.text && readout.box == m_readout.box)
        return;
    InvalidateRect(ZyUnite(readout.box, m_readout.box));
    m_readout = std::move(readout);
}
