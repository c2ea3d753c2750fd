// What an envelope graph does to its envelope.

#include "modulation/editor/ZyEnvelopeGraph.h"

#include "graphs/ZyGraphEditor.h"

#include <ranges>
#include <utility>

namespace
{
using Point = ZyEnvelope::Point;

bool IsErasable(const Point& point) { return !point.Has(ZyEnvelope::FixedX | ZyEnvelope::FixedY | ZyEnvelope::Locked); }

/// The pixels from one to another, both included.
struct Columns
{
    int first, last;

    bool Contains(double pixel) const { return ZyTruncatePixel(pixel) >= first && ZyTruncatePixel(pixel) <= last; }
};

constexpr int penReach = 3;

/// From behind the previous position to a little ahead of the present one.
Columns Sweep(int x, int previousX)
{
    return {previousX < x ? previousX + 1 : x - penReach, previousX > x ? previousX - 1 : x + penReach};
}

bool IsAnyButtonHeld(const ZyGraphEditor* editor)
{
    using enum ZyMouseButton;
    return editor && (editor->IsPressed(Left) || editor->IsPressed(Middle) || editor->IsPressed(Right));
}
} // namespace

void ZyEnvelopeGraph::SetEnvelope(std::shared_ptr<ZyEnvelope> envelope)
{
    m_envelope = envelope ? std::move(envelope) : std::make_shared<ZyEnvelope>();
    m_drag.reset();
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

double ZyEnvelopeGraph::Snap(ZyAxis axis, int pixel) const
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
    auto& points = GetPoints();
    if (points.size() >= maxPointCount)
        return std::nullopt;
    Point point{.x = GetRanges().x.Clamp(Snap(ZyAxis::X, pixel.x)), .y = Snap(ZyAxis::Y, pixel.y)};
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
    NotifyChanged();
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

void ZyEnvelopeGraph::DrawPoints(ZyPoint pixel, int previousX)
{
    const ZyGraphScale scale = GetMapping(*GetEditor()).x;
    Columns swept = Sweep(pixel.x, previousX);
    if (m_envelope->snapsToGridX)
        swept = {ZyTruncatePixel(scale.ToPixel(Snap(ZyAxis::X, swept.first))) - 1,
                 ZyTruncatePixel(scale.ToPixel(Snap(ZyAxis::X, swept.last))) + 1};
    const int left = ZyTruncatePixel(scale.ToPixel(m_envelope->minX));
    const int right = std::max(left, ZyTruncatePixel(scale.ToPixel(m_envelope->maxX)));
    swept = {std::clamp(swept.first, left, right), std::clamp(swept.last, left, right)};
    const auto isSwept = [&](const Point& point) { return swept.Contains(scale.ToPixel(point.x)); };

    auto& points = GetPoints();
    if (!m_envelope->snapsToGridX)
        std::erase_if(points, [&](const Point& point) { return isSwept(point) && IsErasable(point); });
    // What stays under the pen follows it, in place of a new point.
    const bool hasKeptPoint = std::ranges::any_of(points, isSwept);
    for (Point& point : points)
        if (isSwept(point) && !point.Has(ZyEnvelope::FixedY))
            point.y = Snap(ZyAxis::Y, pixel.y);
    m_envelope->Normalize();
    const auto doubles = std::ranges::unique(points, {}, [](const Point& point) { return ZyPointF{point.x, point.y}; });
    points.erase(doubles.begin(), doubles.end());

    if (const auto drawn = hasKeptPoint ? std::nullopt : InsertPointAt(pixel))
        ThinOut(*drawn, pixel, pixel.x - previousX);
    else
        NotifyChanged();
}

/// Removes the point behind the pen when it lies on a straight line.
void ZyEnvelopeGraph::ThinOut(std::size_t drawn, ZyPoint pixel, int direction)
{
    auto& points = GetPoints();
    if (direction == 0 || (direction > 0 ? drawn < 2 : drawn + 2 >= points.size()))
        return;
    const std::size_t last = direction > 0 ? drawn - 1 : drawn + 1, before = direction > 0 ? drawn - 2 : drawn + 2;
    const ZyEnvelopeHandles handles = GetHandles();
    const ZyPointF middle = handles.GetPoint(last), start = handles.GetPoint(before);
    const ZyGraphScale line{{start.x, static_cast<double>(pixel.x)}, {start.y, static_cast<double>(pixel.y)}};
    if (IsErasable(points[last]) && std::abs(line.ToPixel(middle.x) - middle.y) < 0.5)
        points.erase(points.begin() + static_cast<std::ptrdiff_t>(last));
}

void ZyEnvelopeGraph::ErasePoints(ZyPoint pixel, int previousX)
{
    const ZyGraphScale scale = GetMapping(*GetEditor()).x;
    const Columns swept = pixel.x == previousX ? Columns{pixel.x, pixel.x + penReach} : Sweep(pixel.x, previousX);
    const auto isErased = [&](const Point& point) {
        return IsErasable(point) && swept.Contains(scale.ToPixel(point.x));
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
