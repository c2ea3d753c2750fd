// What an envelope graph does to its envelope.

#include "modulation/editor/ZyEnvelopeGraph.h"

#include "graphs/ZyGraphEditor.h"

#include <ranges>
#include <utility>

namespace
{
using Point = ZyEnvelope::Point;

bool IsErasable(const Point& point) { return !point.Has(ZyEnvelope::FixedX | ZyEnvelope::FixedY | ZyEnvelope::Locked); }

// In pixels.
constexpr int penReach = 3;
constexpr double halfColumn = 0.5;
constexpr double strokeTolerance = 2; ///< No less, or a trembling hand would leave a crowd of points.

bool IsAnyButtonHeld(const ZyGraphEditor* editor)
{
    using enum ZyMouseButton;
    return editor && (editor->IsPressed(Left) || editor->IsPressed(Middle) || editor->IsPressed(Right));
}
} // namespace

void ZyEnvelopeGraph::SetEnvelope(std::shared_ptr<ZyEnvelope> envelope)
{
    m_envelope = envelope ? std::move(envelope) : std::make_shared<ZyEnvelope>();
    m_seenAssignments = -1; // It is another one, however often it was assigned.
    Refresh();
}

void ZyEnvelopeGraph::NotifyChanged()
{
    Refresh();
    m_isChangeWaiting = true;
    if (notifiesImmediately || !IsAnyButtonHeld(GetEditor()))
        PostWaitingChange();
}

void ZyEnvelopeGraph::PostWaitingChange()
{
    if (std::exchange(m_isChangeWaiting, false))
        OnChange.Post({this});
}

void ZyEnvelopeGraph::Refresh()
{
    if (m_envelope->assignments.IsNewTo(m_seenAssignments))
    {
        m_drag.reset();
        m_isBrokenOff = true;
    }
    if (ZyGraphEditor* const editor = GetEditor())
        editor->Invalidate();
}

ZyGraphRanges ZyEnvelopeGraph::GetRanges() const
{
    return {{m_envelope->minX, m_envelope->maxX}, {m_envelope->minY, m_envelope->maxY}};
}

const ZyAxisRenderer* ZyEnvelopeGraph::GetLabels(Side side)
{
    const int units = side == Side::Below  ? m_envelope->overrideUnitsX
                      : side == Side::Left ? m_envelope->overrideUnitsY
                                           : 0;
    if (units < 3 || units > 100)
        return nullptr;
    ZyAxisRendererIntegers& labels = side == Side::Below ? m_units.x : m_units.y;
    labels.SetKeepsStepsEven(true); // Points snap to the grid between them.
    labels.BuildLabels(1, units, 1);
    return &labels;
}

ZyEnvelopeHandles ZyEnvelopeGraph::GetHandles() const
{
    return {*m_envelope, GetMapping(*GetEditor()), GetEditor()->GetStyle()};
}

double ZyEnvelopeGraph::Snap(ZyAxis axis, double pixel) const
{
    const ZyGraphMapping mapping = GetMapping(*GetEditor());
    const double value = (axis == ZyAxis::X ? mapping.x : mapping.y).ToValue(pixel);
    if (!(axis == ZyAxis::X ? m_envelope->snapsToGridX : m_envelope->snapsToGridY))
        return value;
    const ZyGraphRange range = ZyAt(GetRanges(), axis);
    return range.GetValueAt(GetEditor()->Snap(axis, range.GetShareOf(value)));
}

ZyEnvelopeHandles::Index ZyEnvelopeGraph::InsertPointAt(ZyPoint pixel)
{
    const auto index = InsertPoint({Snap(ZyAxis::X, pixel.x), Snap(ZyAxis::Y, pixel.y)});
    if (index)
        NotifyChanged();
    return index;
}

ZyEnvelopeHandles::Index ZyEnvelopeGraph::InsertPoint(ZyPointF value)
{
    auto& points = GetPoints();
    if (points.size() >= maxPointCount)
        return std::nullopt;
    Point point{.x = GetRanges().x.Clamp(value.x), .y = value.y};
    const auto place = std::ranges::upper_bound(points, point.x, {}, &Point::x);
    const auto index = static_cast<std::size_t>(place - points.begin());
    if (!points.empty())
    {
        const Point& neighbour = points[index > 0 ? index - 1 : 0];
        point.type = neighbour.type;
        point.smoothingType = neighbour.smoothingType;
        point.flags = neighbour.flags & (ZyEnvelope::LockSides | ZyEnvelope::Proportional);
    }
    points.insert(place, point);
    const Indices found = NormalizeAndFind({index});
    return found.empty() ? std::nullopt : std::optional(found.front());
}

bool ZyEnvelopeGraph::DeletePointAt(ZyPoint pixel)
{
    const auto index = GetHandles().FindPoint(pixel);
    if (GetPoints().size() <= minPointCount || !index || !IsErasable(GetPoints()[*index]))
        return false;
    DeletePoints({*index});
    return true;
}

void ZyEnvelopeGraph::DrawPoints(ZyPoint pixel, ZyPoint previous)
{
    const ZyPoint moved = pixel - previous;
    const int columns = std::max(1, std::abs(moved.x));
    bool hasDrawn = false;
    for (int column = 1; column <= columns; ++column) // The mouse may have skipped some.
    {
        const int x = previous.x + moved.x * column / columns;
        if (!IsInPlot(x))
            continue;
        DrawPoint({Snap(ZyAxis::X, x), Snap(ZyAxis::Y, previous.y + static_cast<double>(moved.y) * column / columns)});
        hasDrawn = true;
    }
    if (hasDrawn)
        NotifyChanged();
}

bool ZyEnvelopeGraph::IsInPlot(int column) const
{
    const ZyRect& plot = GetEditor()->GetPlotRect();
    return plot.x1 <= column && column <= plot.x2;
}

/// The pen is one column wide, but reaches further where the stroke has not been yet. On the grid it is at the nearest
/// line, and so are all points.
bool ZyEnvelopeGraph::IsUnderPen(const Point& point, double pen) const
{
    const ZyGraphScale scale = GetMapping(*GetEditor()).x;
    const double pixel = scale.ToPixel(Snap(ZyAxis::X, scale.ToPixel(point.x)));
    const bool isDrawn = pixel >= scale.ToPixel(m_stroke.begin()->first) - halfColumn &&
                         pixel <= scale.ToPixel(m_stroke.rbegin()->first) + halfColumn;
    // The nearest line may be out of view.
    const bool isAtPen = std::abs(scale.ToPixel(point.x) - scale.ToPixel(pen)) <= halfColumn;
    return (isAtPen || IsInPlot(ZyRoundPixel(scale.ToPixel(point.x)))) &&
           std::abs(pixel - scale.ToPixel(pen)) <= (isDrawn ? halfColumn : penReach);
}

/// Draws one column: what lies under the pen goes or follows it, and the points beside it go where they can.
void ZyEnvelopeGraph::DrawPoint(ZyPointF place)
{
    const ZyPointF pen{GetRanges().x.Clamp(place.x), GetRanges().y.Clamp(place.y)};
    const ZyGraphScale scale = GetMapping(*GetEditor()).x;
    const auto isInColumn = [&](double x) { return std::abs(scale.ToPixel(x) - scale.ToPixel(pen.x)) <= halfColumn; };
    // There may be several, if the view was zoomed out meanwhile.
    const bool wasDrawn = std::erase_if(m_stroke, [&](const auto& drawn) { return isInColumn(drawn.first); }) > 0;
    const auto drawn = m_stroke.emplace(pen.x, pen.y).first;

    auto& points = GetPoints();
    if (!m_envelope->snapsToGridX)
        std::erase_if(points, [&](const Point& point) {
            return IsErasable(point) && point.x != pen.x && IsUnderPen(point, pen.x);
        });
    bool hasFixedPoint = false;
    for (Point& point : points)
        if (IsUnderPen(point, pen.x))
        {
            point.y = point.Has(ZyEnvelope::FixedY) ? point.y : pen.y;
            hasFixedPoint |= !IsErasable(point);
        }
    const auto doubles = std::ranges::unique(points, {}, [](const Point& point) { return ZyPointF{point.x, point.y}; });
    points.erase(doubles.begin(), doubles.end());

    const bool hasPoint = std::ranges::any_of(points, isInColumn, &Point::x);
    if (hasFixedPoint) // It mostly takes the place of a new one.
        FitCurveAt(pen.x);
    else if (!hasPoint)
        InsertPoint(pen);
    if (drawn != m_stroke.begin())
        FitCurveAt(std::prev(drawn)->first);
    if (std::next(drawn) != m_stroke.end())
        FitCurveAt(std::next(drawn)->first);
    if (m_envelope->snapsToGridX && hasPoint && !wasDrawn)
        m_stroke.erase(drawn); // What was on the grid before stays there.
}

/// Leaves a point at a place of the stroke only if the curve would miss the stroke without it.
void ZyEnvelopeGraph::FitCurveAt(double x)
{
    auto& points = GetPoints();
    auto next = std::ranges::lower_bound(points, x, {}, &Point::x);
    if (next != points.end() && next->x == x)
    {
        // Beyond its ends the curve is flat, and that of Smooth2 also depends on points further away.
        if (!IsErasable(*next) || next == points.begin() || next == points.end() - 1 ||
            next->type == ZyEnvelope::PointType::Smooth2)
            return;
        next = points.erase(next);
    }
    constexpr double endless = std::numeric_limits<double>::infinity();
    const double left = next == points.begin() ? -endless : std::prev(next)->x;
    const double right = next == points.end() ? endless : next->x;
    const ZyEnvelopeComputer curve(*m_envelope);
    const ZyGraphMapping mapping = GetMapping(*GetEditor());
    const double beside = mapping.x.ToValue(strokeTolerance) - mapping.x.ToValue(0);
    const auto isMet = [&](const auto& drawn) {
        const auto getMiss = [&](double at) {
            return mapping.y.ToPixel(curve.GetValueAt(std::clamp(at, left, right))) - mapping.y.ToPixel(drawn.second);
        };
        // A steep flank may pass beside it.
        return std::abs(getMiss(drawn.first)) <= strokeTolerance ||
               getMiss(drawn.first - beside) * getMiss(drawn.first + beside) < 0;
    };
    if (!std::all_of(m_stroke.upper_bound(left), m_stroke.lower_bound(right), isMet))
        InsertPoint({x, m_stroke.at(x)});
}

void ZyEnvelopeGraph::ErasePoints(ZyPoint pixel, int previousX)
{
    const ZyGraphScale scale = GetMapping(*GetEditor()).x;
    const int x = pixel.x, first = previousX < x ? previousX + 1 : previousX > x ? x - penReach : x;
    const int last = previousX > x ? previousX - 1 : x + penReach;
    const auto isErased = [&](const Point& point) {
        const int column = ZyTruncatePixel(scale.ToPixel(point.x));
        return IsErasable(point) && IsInPlot(column) && first <= column && column <= last;
    };
    if (std::erase_if(GetPoints(), isErased) > 0)
        NotifyChanged();
}

void ZyEnvelopeGraph::DeletePoints(const Indices& indices)
{
    auto& points = GetPoints();
    for (const std::size_t index : indices | std::views::reverse)
        if (index < points.size() && !points[index].Has(ZyEnvelope::FixedX | ZyEnvelope::FixedY))
            points.erase(points.begin() + static_cast<std::ptrdiff_t>(index));
    NotifyChanged();
}

ZyEnvelopeGraph::Indices ZyEnvelopeGraph::NormalizeAndFind(const Indices& indices)
{
    const Indices origins = m_envelope->Normalize();
    Indices found;
    for (std::size_t index = 0; index < origins.size(); ++index)
        if (std::ranges::binary_search(indices, origins[index]))
            found.push_back(index);
    return found;
}

ZyEnvelopeGraph::Indices ZyEnvelopeGraph::GetSelection() const
{
    Indices selection;
    for (std::size_t index = 0; index < GetPoints().size(); ++index)
        if (GetPoints()[index].Has(ZyEnvelope::Selected))
            selection.push_back(index);
    return selection;
}

const std::shared_ptr<ZyStepSequence>& ZyEnvelopeGraph::GetSteps()
{
    if (!m_steps)
    {
        m_steps = std::make_shared<ZyStepSequence>();
        m_steps->values.fill(0);
    }
    return m_steps;
}

bool ZyEnvelopeGraph::StoreToXml(ZyXMLItem& item) const
{
    m_envelope->StoreToXml(item);
    return true;
}

void ZyEnvelopeGraph::LoadFromXml(const ZyXMLItem& item)
{
    m_envelope->LoadFromXml(item);
    m_drag.reset();
    NotifyChanged();
}
