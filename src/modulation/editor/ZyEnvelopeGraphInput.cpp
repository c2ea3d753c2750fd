// An envelope graph's mouse and keys.

#include "graphs/ZyGraphEditor.h"
#include "modulation/editor/ZyEnvelopeGraph.h"
#include "modulation/editor/ZyEnvelopeGraphMenu.h"

#include <numeric>
#include <utility>

namespace
{
using Point = ZyEnvelope::Point;

constexpr double finePerPixel = 0.0001, curvaturePerPixel = 0.005, fineCurvaturePerPixel = 0.0005,
                 smoothingPerNotch = 0.05;

bool MovesSideways(const Point& point) { return !point.Has(ZyEnvelope::FixedX | ZyEnvelope::Locked); }
bool MovesUpAndDown(const Point& point) { return !point.Has(ZyEnvelope::FixedY | ZyEnvelope::Locked); }

/// -1 at one end, 1 at the other. Where both ends are the same, only the side counts.
double GetCurvatureAt(double value, double from, double to)
{
    return from == to ? (value > from ? 1 : -1) : 2 * (value - from) / (to - from) - 1;
}
} // namespace

/// What is locked lets the press through to what lies below it.
ZyEnvelopeGraph::Grip ZyEnvelopeGraph::FindGrip(ZyPoint pixel) const
{
    const ZyEnvelopeHandles handles = GetHandles();
    const auto isFree = [this](ZyEnvelopeHandles::Index index) {
        return index && !GetPoints()[*index].Has(ZyEnvelope::Locked);
    };
    if (const auto index = handles.FindPoint(pixel); isFree(index) && !GetPoints()[*index].IsFixed())
        return {Part::Point, *index};
    if (const auto index = handles.FindCurvatureCircle(pixel); isFree(index))
        return {Part::Curvature, *index};
    if (const auto index = handles.FindSmoothingHandle(pixel); isFree(index))
    {
        const bool isLeft = pixel.x < ZyTruncatePixel(handles.GetPoint(*index).x);
        return {isLeft ? Part::SmoothingLeft : Part::SmoothingRight, *index};
    }
    if (const auto index = handles.FindLine(pixel); isFree(index) && isFree(*index + 1))
        return {Part::Line, *index};
    return {};
}

bool ZyEnvelopeGraph::IsDragging() const
{
    if (!m_drag)
        return false;
    const std::size_t index = m_drag->index, count = GetPoints().size();
    switch (m_drag->part)
    {
    case Part::Space:
        return true;
    case Part::Point:
        return index < count;
    case Part::Curvature:
    case Part::Line:
        return index + 1 < count;
    default:
        return index < count && count > 1; // Alone, a point has no room to smooth.
    }
}

bool ZyEnvelopeGraph::OnPress(ZyGraphEditor& editor, const ZyMouseEvent& event)
{
    if (event.IsRight())
        m_isErasing = event.HasControl();
    m_stroke.clear(); // One that begins beside the plot goes on in it.
    Refresh();        // A band and its text go, even if nothing else changes.
    m_isBrokenOff = false;
    m_lastMouse = event.position;
    if (event.IsLeft() ? !editor.GetPlotRect().Contains(event.position) : event.IsRight() && !m_isErasing)
        return false;
    m_drag.reset();
    if (event.IsRight())
        ErasePoints(event.position, event.position.x);
    else if (event.IsMiddle() || event.HasControl() || m_envelope->isDrawingMode)
        DrawPoints(event.position, event.position);
    else
        BeginDrag(event);
    return true;
}

void ZyEnvelopeGraph::BeginDrag(const ZyMouseEvent& event)
{
    m_drag = FindGrip(event.position);
    if (m_drag->part == Part::Line)
        m_drag->lineStart = {GetPoints()[m_drag->index].y, GetPoints()[m_drag->index + 1].y};
    m_bandStart = m_bandEnd = GetMapping(*GetEditor()).ToValue(event.position);
    if (m_drag->part == Part::Space && !event.HasShift())
        SelectAll(false);
}

bool ZyEnvelopeGraph::OnDoublePress(ZyGraphEditor& editor, const ZyMouseEvent& event)
{
    // With Alt it zooms.
    if (!event.IsLeft() || event.HasAlt() || !editor.GetPlotRect().Contains(event.position))
        return false;
    m_drag.reset();
    m_isBrokenOff = false;
    m_lastMouse = event.position;
    if (DeletePointAt(event.position) || ResetHandleAt(event.position))
        return true;
    SelectAll(false);
    if (const auto index = InsertPointAt(event.position))
        m_drag = {Part::Point, *index};
    return true;
}

bool ZyEnvelopeGraph::ResetHandleAt(ZyPoint pixel)
{
    const ZyEnvelopeHandles handles = GetHandles();
    const auto getFree = [this](ZyEnvelopeHandles::Index index) {
        return index && !GetPoints()[*index].Has(ZyEnvelope::Locked) ? &GetPoints()[*index] : nullptr;
    };
    if (Point* const curved = getFree(handles.FindCurvatureCircle(pixel)))
        curved->cx = curved->c = 0;
    else if (Point* const smoothed = getFree(handles.FindSmoothingHandle(pixel)))
        smoothed->smoothX1 = smoothed->smoothX2 = 0;
    else
        return false;
    NotifyChanged();
    return true;
}

bool ZyEnvelopeGraph::OnMouseMove(ZyGraphEditor& editor, const ZyMouseEvent& event)
{
    if (m_isBrokenOff)
        return true;
    const bool leftDraws = m_envelope->isDrawingMode || event.HasControl();
    if (m_drag)
        Drag(event);
    else if (editor.IsPressed(ZyMouseButton::Middle) || (editor.IsPressed(ZyMouseButton::Left) && leftDraws))
        DrawPoints(event.position, m_lastMouse);
    else if (editor.IsPressed(ZyMouseButton::Right) && event.HasControl())
        ErasePoints(event.position, m_lastMouse.x);
    m_lastMouse = event.position;
    return true;
}

void ZyEnvelopeGraph::Drag(ZyMouseEvent event)
{
    if (!IsDragging())
        return;
    // As if the mouse had stayed with what it holds.
    event.position = event.position - m_drag->beside;
    m_lastMouse = m_lastMouse - m_drag->beside;
    switch (m_drag->part)
    {
    case Part::Space:
        m_bandEnd = GetMapping(*GetEditor()).ToValue(event.position);
        return Refresh();
    case Part::Point:
        DragPoints(event);
        break;
    case Part::Curvature:
        DragCurvature(event);
        break;
    case Part::Line:
        DragLine(event);
        break;
    case Part::SmoothingLeft:
    case Part::SmoothingRight:
        DragSmoothing(event);
        break;
    }
    m_envelope->Normalize();
    NotifyChanged();
}

/// How far a move with Shift goes, in values.
ZyPointF ZyEnvelopeGraph::GetFineShift(ZyPoint pixel) const
{
    const ZyPoint moved = pixel - m_lastMouse;
    return {moved.x * finePerPixel * GetRanges().x.GetSpan(), -moved.y * finePerPixel * GetRanges().y.GetSpan()};
}

/// After a fine move: what the mouse holds stays there when Shift is let go before the button.
void ZyEnvelopeGraph::KeepHeldAt(ZyPointF place, ZyPoint mouse)
{
    m_drag->beside = m_drag->beside + mouse - ZyPoint{ZyRoundPixel(place.x), ZyRoundPixel(place.y)};
}

/// Of points that lie on each other, only the outermost ones have room beside them.
void ZyEnvelopeGraph::PickFromPile(int direction)
{
    if (direction == 0 || !std::exchange(m_drag->isAtStart, false) || GetSelectionWith(m_drag->index).size() > 1)
        return;
    const ZyEnvelopeHandles handles = GetHandles();
    const ZyPointF grabbed = handles.GetPoint(m_drag->index);
    const std::size_t step(direction > 0 ? 1 : -1); // Before the first point it wraps around.
    for (std::size_t next = m_drag->index + step; next < GetPoints().size(); next += step)
    {
        const ZyPointF apart = handles.GetPoint(next) - grabbed;
        if (std::abs(apart.x) >= 1 || std::abs(apart.y) >= 1 || !MovesSideways(GetPoints()[next]))
            return;
        m_drag->index = next;
    }
}

void ZyEnvelopeGraph::DragPoints(const ZyMouseEvent& event)
{
    PickFromPile(event.position.x - m_lastMouse.x);
    const Point grabbed = GetPoints()[m_drag->index];
    const ZyPointF target = event.HasShift()
                                ? ZyPointF{grabbed.x, grabbed.y} + GetFineShift(event.position)
                                : ZyPointF{Snap(ZyAxis::X, event.position.x), Snap(ZyAxis::Y, event.position.y)};

    const Indices moving = GetSelectionWith(m_drag->index);
    const double shiftX = MovesSideways(grabbed) ? LimitShift(moving, target.x - grabbed.x) : 0;
    double shiftY = MovesUpAndDown(grabbed) ? target.y - grabbed.y : 0;
    for (const std::size_t index : moving) // Together they stop at the edge, or they would come back as a flat line.
        if (const Point& point = GetPoints()[index]; MovesUpAndDown(point))
            shiftY = GetRanges().y.Clamp(point.y + shiftY) - point.y;
    for (const std::size_t index : moving)
    {
        Point& point = GetPoints()[index];
        point.x += MovesSideways(point) ? shiftX : 0;
        point.y += MovesUpAndDown(point) ? shiftY : 0;
    }
    if (event.HasShift())
        KeepHeldAt(GetHandles().GetPoint(m_drag->index), event.position);
}

/// As much of a shift as takes none of the points past one that stays, or out of the range.
double ZyEnvelopeGraph::LimitShift(const Indices& moving, double shift) const
{
    const auto& points = GetPoints();
    const auto moves = [&](std::size_t index) {
        return std::ranges::binary_search(moving, index) && MovesSideways(points[index]);
    };
    const bool isToRight = shift > 0;
    double room = std::abs(shift);
    for (const std::size_t index : moving)
    {
        const std::size_t ahead = isToRight ? index + 1 : index - 1; // Before the first point it wraps around.
        if (!moves(index) || moves(ahead))
            continue;
        const double x = points[index].x, edge = isToRight ? m_envelope->maxX : m_envelope->minX;
        const bool isOutermost = ahead >= points.size();
        room = std::min(room,
                        isOutermost ? std::abs(edge - x) : std::abs(points[ahead].x - x) - ZyEnvelope::pointDistance);
    }
    return std::copysign(std::max(room, 0.0), shift);
}

void ZyEnvelopeGraph::DragCurvature(const ZyMouseEvent& event)
{
    Point &point = GetPoints()[m_drag->index], &next = GetPoints()[m_drag->index + 1];
    const ZyEnvelope::PointTypeInfo& info = ZyEnvelope::GetInfo(point.type);
    const ZyPointF value = GetMapping(*GetEditor()).ToValue(event.position);
    ZyPointF curvature{GetCurvatureAt(value.x, point.x, next.x), GetCurvatureAt(value.y, point.y, next.y)};
    if (info.isCurvatureRelative || event.HasShift())
    {
        // The curves of relative types bend the other way.
        const double perPixel =
            (event.HasShift() ? fineCurvaturePerPixel : curvaturePerPixel) * (info.isCurvatureRelative ? 1 : -1);
        const ZyPoint back = m_lastMouse - event.position;
        curvature = {point.cx + back.x * perPixel, point.c + (point.y < next.y ? -back.y : back.y) * perPixel};
    }
    if (info.isCurvatureXEditable)
        point.cx = std::clamp(curvature.x, -1.0, 1.0);
    if (info.isCurvatureEditable)
        point.c = std::clamp(curvature.y, -1.0, 1.0);
    if (const auto circle = GetHandles().GetCurvatureCircle(m_drag->index); circle && event.HasShift())
        KeepHeldAt({static_cast<double>(circle->x), static_cast<double>(circle->y)}, event.position);
}

/// Only the mouse's place counts, not its way there: at the start the line has its first shape again.
void ZyEnvelopeGraph::DragLine(const ZyMouseEvent& event)
{
    if (event.HasShift() || event.HasControl())
    {
        MoveLine(m_drag->shift + GetFineShift(event.position).y);
        const ZyGraphMapping mapping = GetMapping(*GetEditor());
        const double y = m_envelope->GetValueAt(mapping.x.ToValue(event.position.x));
        return KeepHeldAt({static_cast<double>(event.position.x), mapping.y.ToPixel(y)}, event.position);
    }
    MoveLine(0);
    // Beside the segment the curve would never reach the mouse, and the segment would run away.
    const ZyGraphRange segment{GetPoints()[m_drag->index].x, GetPoints()[m_drag->index + 1].x};
    const double x = segment.Clamp(Snap(ZyAxis::X, event.position.x)), y = Snap(ZyAxis::Y, event.position.y);
    double before = std::numeric_limits<double>::infinity(), distance = y - m_envelope->GetValueAt(x);
    constexpr int mostSteps = 100; // Where one end stays behind, each takes the curve only a part of the way.
    for (int step = 0; step < mostSteps && std::abs(distance) < std::abs(before); ++step)
    {
        MoveLine(m_drag->shift + distance);
        before = std::exchange(distance, y - m_envelope->GetValueAt(x));
    }
}

/// By so much from where it was at first. An end stops at the edge.
void ZyEnvelopeGraph::MoveLine(double shift)
{
    const ZyGraphRange range = GetRanges().y;
    const auto [low, high] = std::minmax(m_drag->lineStart[0], m_drag->lineStart[1]);
    m_drag->shift = std::clamp(shift, range.from - high, range.to - low);
    for (std::size_t i = 0; i < m_drag->lineStart.size(); ++i)
        if (Point& end = GetPoints()[m_drag->index + i]; MovesUpAndDown(end))
            end.y = range.Clamp(m_drag->lineStart[i] + m_drag->shift);
}

void ZyEnvelopeGraph::DragSmoothing(const ZyMouseEvent& event)
{
    Point& point = GetPoints()[m_drag->index];
    const bool isLeft = m_drag->part == Part::SmoothingLeft;
    double& own = isLeft || point.Has(ZyEnvelope::LockSides) ? point.smoothX1 : point.smoothX2;
    const auto [left, right] = m_envelope->GetSmoothingRange(m_drag->index);
    const ZyGraphRange reach{point.x, isLeft ? left : right};
    const ZyGraphScale scale = GetMapping(*GetEditor()).x;
    const double end =
        event.HasShift() ? reach.GetValueAt(own) + GetFineShift(event.position).x : scale.ToValue(event.position.x);
    own = std::clamp(reach.GetShareOf(end), 0.0, 1.0);
    if (point.Has(ZyEnvelope::LockSides))
        point.smoothX2 = own;
    if (event.HasShift())
        KeepHeldAt({scale.ToPixel(reach.GetValueAt(own)), static_cast<double>(event.position.y)}, event.position);
}

bool ZyEnvelopeGraph::OnRelease(ZyGraphEditor& editor, const ZyMouseEvent& event)
{
    PostWaitingChange();
    if (event.IsRight() && !m_isErasing && !event.HasShift() && !event.HasControl())
    {
        ShowMenu(editor, event.position);
        return true;
    }
    if (!event.IsLeft() || !m_drag)
        return false;
    if (m_drag->part == Part::Space)
        for (Point& point : GetPoints())
            point.Set(ZyEnvelope::Selected, IsInBand(point) || (event.HasShift() && point.Has(ZyEnvelope::Selected)));
    m_drag.reset();
    Refresh();
    return true;
}

void ZyEnvelopeGraph::OnCaptureLost(ZyGraphEditor&)
{
    m_drag.reset();
    PostWaitingChange();
}

bool ZyEnvelopeGraph::IsInBand(const Point& point) const
{
    return ZyGraphRange{m_bandStart.x, m_bandEnd.x}.Clamp(point.x) == point.x &&
           ZyGraphRange{m_bandStart.y, m_bandEnd.y}.Clamp(point.y) == point.y;
}

void ZyEnvelopeGraph::SelectAll(bool isSelected)
{
    for (Point& point : GetPoints())
        point.Set(ZyEnvelope::Selected, isSelected);
    Refresh();
}

/// A point that is selected stands for the whole selection.
ZyEnvelopeGraph::Indices ZyEnvelopeGraph::GetSelectionWith(std::size_t index) const
{
    return GetPoints()[index].Has(ZyEnvelope::Selected) ? GetSelection() : Indices{index};
}

ZyEnvelopeGraph::Indices ZyEnvelopeGraph::FindMenuTargets(ZyPoint pixel) const
{
    if (!m_envelope->isDrawingMode)
    {
        const ZyEnvelopeHandles handles = GetHandles();
        if (const auto index = handles.FindPoint(pixel))
            return GetSelectionWith(*index);
        for (const auto index : {handles.FindCurvatureCircle(pixel), handles.FindSmoothingHandle(pixel)})
            if (index)
                return {*index};
        if (const auto index = handles.FindLine(pixel))
            return {*index, *index + 1};
    }
    Indices targets = GetSelection();
    if (targets.empty())
    {
        targets.resize(GetPoints().size());
        std::iota(targets.begin(), targets.end(), 0);
    }
    return targets;
}

void ZyEnvelopeGraph::ShowMenu(ZyGraphEditor& editor, ZyPoint pixel)
{
    const bool isOnPoint = !m_envelope->isDrawingMode && GetHandles().FindPoint(pixel);
    ZyEnvelopeGraphMenu(editor, *this, pixel, FindMenuTargets(pixel), !isOnPoint).ExecuteMenu();
}

bool ZyEnvelopeGraph::OnWheel(ZyGraphEditor&, const ZyWheelEvent& event)
{
    const auto hit = GetHandles().FindSmoothingHandle(event.position);
    if (m_envelope->isDrawingMode || !hit)
        return false;
    const auto turn = [&](double amount) {
        return std::clamp(amount + smoothingPerNotch * event.GetSteps(), 0.0, 1.0);
    };
    for (const std::size_t index : GetSelectionWith(*hit))
    {
        Point& point = GetPoints()[index];
        point.smoothX1 = turn(point.smoothX1);
        point.smoothX2 = point.Has(ZyEnvelope::LockSides) ? point.smoothX1 : turn(point.smoothX2);
    }
    NotifyChanged();
    return true;
}

bool ZyEnvelopeGraph::OnKeyDown(ZyGraphEditor&, const ZyKeyEvent& event)
{
    if (event.key == 'A' && event.HasControl())
    {
        SelectAll(true);
        return true;
    }
    if (event.key != ZyKeyDelete || GetSelection().empty())
        return false;
    m_drag.reset();
    DeletePoints(GetSelection());
    return true;
}

std::optional<ZyStdCursor> ZyEnvelopeGraph::GetCursor(const ZyGraphEditor& editor, ZyPoint point) const
{
    const ZyInputEvent keys = editor.GetHeldKeys();
    if (!m_drag && keys.HasAlt())
        return std::nullopt;
    if (!m_drag && m_envelope->isDrawingMode)
        return ZyStdCursor::Pen;
    switch (m_drag ? m_drag->part : FindGrip(point).part)
    {
    case Part::Space:
        return !m_drag && keys.HasControl() ? ZyStdCursor::Pen : ZyStdCursor::Arrow;
    case Part::Point:
        return ZyStdCursor::Move;
    case Part::Curvature:
        return ZyStdCursor::Link;
    case Part::Line:
        return ZyStdCursor::ArrowUD;
    default:
        return ZyStdCursor::ArrowLR;
    }
}

void ZyEnvelopeGraph::GetHelpText(ZyHelpDescription& help) const
{
    help.AddItems(
        {"<control>Left mouse button</control> can be used to select points. Drag a <i>point</i> to move it, or the "
         "entire selection. Drag a <i>curvature circle</i> to set the tension, a <i>line</i> to move both of its end "
         "points, and a <i>smoothing controller</i> to set its size. Hold <control>Shift</control> to drag more "
         "accurately. Hold <control>Ctrl</control> to create a new point and remove any points above or below.",
         "<control>Left mouse button double click</control> can be used to create a new point. If there is a "
         "<i>point</i>, it will be removed instead. If there is a <i>curvature circle</i>, zero tension will be set. "
         "If there is a <i>smoothing controller</i>, zero size will be set.",
         "<control>Right mouse button</control> shows a context menu relevant to object under the cursor or the entire "
         "selection. Hold <control>Ctrl</control> to remove any points above or below.",
         "<control>Middle mouse button</control> drag creates a new point and removes any points above or below. It is "
         "equal to holding Ctrl and dragging using left mouse button.",
         "<control>Mouse wheel</control> over a point modifies its smoothing controller. If the point is selected, the "
         "entire selection is modified.",
         "<control>Ctrl+A</control> selects all points. <control>Delete</control> deletes all selected points."});
}
