#include "gui/controls/ZyScrollBar.h"

#include "core/ZyRoundHalfUp.h"
#include "gui/base/ZyStyle.h"
#include "gui/controls/ZyStandardAttributes.h"
#include "io/ZyXMLItem.h"

#include <utility>

ZyScrollBar::ZyScrollBar(ZyString name, ZyAxis along) : ZyControl(std::move(name))
{
    SetTabStop(false);
    SetHoverFeedback(true);
    SetUsesParentHelp(true);
    GetPlacement().alignment = ZyAlignment::Center;
    SetTypeAndRatios(along);
}

void ZyScrollBar::SetOrientation(ZyAxis along)
{
    const bool isTurned = along != GetOrientation();
    SetTypeAndRatios(along);
    if (!isTurned)
        return;
    ApplyDefaultSize();
    InvalidateMinimalSize();
}

void ZyScrollBar::SetTypeAndRatios(ZyAxis along)
{
    SetControlType(along == ZyAxis::X ? ZyControlType::HScrollBar : ZyControlType::VScrollBar);
    GetPlacement().ratio = along == ZyAxis::X ? ZySize{100, 0} : ZySize{0, 100};
}

// Range and position.

void ZyScrollBar::SetRange(int minimum, int maximum, int position, int pageSize, ZyNotify notify)
{
    FitRange(minimum, maximum, position, pageSize);
    m_hasThumb = m_pageSize < GetUnitCount();
    Enable(m_hasThumb);
    if (notify == ZyNotify::Yes)
        PostNotify();
}

void ZyScrollBar::Reset(ZyNotify notify)
{
    FitRange(0, 100, 0, 100);
    m_hasThumb = false;
    Enable(false);
    if (notify == ZyNotify::Yes)
        PostNotify();
}

void ZyScrollBar::FitRange(int minimum, int maximum, int position, int pageSize)
{
    const ZyThumb before = GetThumb();
    m_minimum = minimum;
    m_maximum = maximum;
    m_pageSize = static_cast<int>(std::max<std::int64_t>(0, std::min<std::int64_t>(pageSize, GetUnitCount())));
    m_position = LimitPosition(position);
    if (GetThumb() != before)
        Invalidate();
}

int ZyScrollBar::LimitPosition(std::int64_t position) const
{
    const std::int64_t last = std::int64_t{m_maximum} - m_pageSize + 1;
    return static_cast<int>(std::max<std::int64_t>(m_minimum, std::min({position, last, std::int64_t{INT32_MAX}})));
}

void ZyScrollBar::SetScrollPosition(std::int64_t position, ZyNotify notify)
{
    const int limited = LimitPosition(position);
    if (std::exchange(m_position, limited) == limited)
        return;
    Invalidate();
    if (notify == ZyNotify::Yes)
        PostNotify();
}

void ZyScrollBar::TurnWheel(int delta)
{
    constexpr double notch = ZyWheelEvent::notch;
    const double notches = std::abs(delta) < notch ? (delta > 0) - (delta < 0) : delta / notch;
    const std::int64_t distance = ZyRoundHalfUp(m_increase * notches);
    MoveBy(GetOrientation() == ZyAxis::X ? distance : -distance, ZyNotify::Yes);
}

bool ZyScrollBar::PressKey(std::uint32_t key)
{
    if (key == ZyKeyPageUp)
        PageUp();
    else if (key == ZyKeyPageDown)
        PageDown();
    else if (key == ZyKeyHome)
        ToStart();
    else if (key == ZyKeyEnd)
        ToEnd();
    else if (key == ZyKeyLeft || key == ZyKeyUp)
        LineBack();
    else if (key == ZyKeyRight || key == ZyKeyDown)
        LineForward();
    else
        return false;
    return true;
}

// The parts of the bar.

int ZyScrollBar::GetTrackLength() const
{
    return ZyAt(GetCurrentSize(), GetOrientation()) - 2 * GetStyle().GetScrollBarMeasures(*this).arrowLength;
}

ZyThumb ZyScrollBar::GetThumb() const
{
    if (!m_hasThumb)
        return {};
    const ZyScrollBarMeasures measures = GetStyle().GetScrollBarMeasures(*this);
    const double track = GetTrackLength(), units = static_cast<double>(GetUnitCount());
    double start = 0, end = track;
    if (units > 0)
    {
        const double before = static_cast<double>(m_position) - m_minimum;
        start = std::clamp(before / units, 0.0, 1.0) * track;
        end = std::clamp((before + m_pageSize) / units, 0.0, 1.0) * track;
    }
    // A thumb that is too short to be hit grows at both ends, but stays on the track.
    if (const double lacking = measures.minimalThumbLength - (end - start + 1); lacking > 0)
    {
        const double length = end - start + lacking;
        start = std::max(0.0, std::min(start - lacking / 2, track - length));
        end = std::min(start + length, track);
    }
    return {ZyRoundHalfUp(start) + measures.arrowLength, ZyRoundHalfUp(end) + measures.arrowLength};
}

ZyScrollBar::Part ZyScrollBar::FindPart(ZyPoint point) const
{
    const int pixel = ZyAt(point, GetOrientation()), arrow = GetStyle().GetScrollBarMeasures(*this).arrowLength;
    if (pixel < arrow)
        return Part::BackArrow;
    if (pixel > arrow + GetTrackLength())
        return Part::ForwardArrow;
    const ZyThumb thumb = GetThumb();
    return pixel < thumb.start ? Part::TrackBefore : pixel > thumb.end ? Part::TrackBehind : Part::Thumb;
}

// The mouse.

bool ZyScrollBar::OnPress(const ZyMouseEvent& event)
{
    if (!event.IsLeft())
        return false;
    m_mouse = event.position;
    m_pressedPart = FindPart(event.position);
    if (m_pressedPart == Part::Thumb)
        m_grab = Grab{ZyAt(event.position, GetOrientation()), m_position};
    else
    {
        MoveTowards(m_pressedPart);
        StartTimer(m_delay.Begin());
    }
    return true;
}

void ZyScrollBar::MoveTowards(Part part)
{
    switch (part)
    {
    case Part::BackArrow:
        return LineBack();
    case Part::TrackBefore:
        return PageUp();
    case Part::Thumb:
        return;
    case Part::TrackBehind:
        return PageDown();
    case Part::ForwardArrow:
        return LineForward();
    }
}

/// Only while the mouse is where it was pressed: a thumb that went past it must not turn back.
void ZyScrollBar::OnTimer()
{
    StartTimer(m_delay.Shorten());
    if (FindPart(m_mouse) == m_pressedPart)
        MoveTowards(m_pressedPart);
}

bool ZyScrollBar::OnDrag(const ZyMouseEvent& event)
{
    m_mouse = event.position;
    if (m_grab && GetTrackLength() > 0)
    {
        const int pixels = ZyAt(event.position, GetOrientation()) - m_grab->pixel;
        SetScrollPosition(m_grab->position + GetUnitCount() * pixels / GetTrackLength(), ZyNotify::Yes);
    }
    return IsPressed();
}

bool ZyScrollBar::OnRelease(const ZyMouseEvent& event)
{
    if (event.IsLeft())
        OnCaptureLost();
    return event.IsLeft();
}

void ZyScrollBar::OnCaptureLost()
{
    m_grab.reset();
    StopTimer();
}

bool ZyScrollBar::OnWheel(const ZyWheelEvent& event)
{
    TurnWheel(event.delta);
    return true;
}

ZyStdCursor ZyScrollBar::GetCursor(ZyPoint point, const ZyCursor*&) const
{
    const Part part = m_grab ? Part::Thumb : FindPart(point);
    if (part == Part::BackArrow || part == Part::ForwardArrow)
        return ZyStdCursor::Link;
    return part == Part::Thumb ? ZyStdCursor::Move : ZyStdCursor::Arrow;
}

// Descriptions and stored state.

void ZyScrollBar::LoadFromXml(const ZyXMLItem& item)
{
    constexpr ZyScrollBarAttributes attributes;
    ZyControl::LoadFromXml(item);
    SetTypeAndRatios(item.GetAttributeBool(attributes.isVertical, true) ? ZyAxis::Y : ZyAxis::X);
    m_minimum = item.GetAttributeInt(attributes.minimum, m_minimum);
    m_maximum = item.GetAttributeInt(attributes.maximum, m_maximum);
    m_pageSize = item.GetAttributeInt(attributes.pageSize, m_pageSize);
    m_increase = item.GetAttributeInt(attributes.increase, m_increase);
    m_position = item.GetAttributeInt(attributes.position, m_position);
}

void ZyScrollBar::LoadState(const ZyXMLItem& state)
{
    ZyControl::LoadState(state);
    SetRange(state.GetAttributeInt("mmin", m_minimum), state.GetAttributeInt("mmax", m_maximum),
             state.GetAttributeInt("pos", m_position), state.GetAttributeInt("pagesize", m_pageSize));
}

bool ZyScrollBar::StoreState(ZyXMLItem& state) const
{
    ZyControl::StoreState(state);
    state.SetAttributeInt("mmin", m_minimum);
    state.SetAttributeInt("mmax", m_maximum);
    state.SetAttributeInt("pos", m_position);
    state.SetAttributeInt("pagesize", m_pageSize);
    return true;
}
