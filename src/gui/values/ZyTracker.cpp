/*
 * Sets a value, or the two limits of an interval, from the pointer's place on a track. A plain
 * press measures the track, picks the limit and runs OnDrag at once, so a click without a move
 * already sets the value. Later moves use that same measurement. Ctrl or the middle button starts
 * the relative drag of the base class instead, and a press that asks for typing waits for
 * OnPlainRelease.
 */
#include "gui/values/ZyTracker.h"

#include "gui/base/ZyStyle.h"

#include <cmath>

namespace
{
// A wheel event of 2 steps thus moves the value by 8.
constexpr int stepsPerNotch = 4;
} // namespace

ZyTracker::ZyTracker(ZyString name, std::unique_ptr<ZyValue> value, std::unique_ptr<ZyValue> maxValue)
    : ZyControlValueDragged(std::move(name), ZyControlType::Tracker, std::move(value), std::move(maxValue))
{}

void ZyTracker::SetValueBox(bool hasValueBox)
{
    m_hasValueBox = hasValueBox;
    Relayout();
}

ZyValueSpan ZyTracker::GetValueSpan() const
{
    ZyValueSpan span = ZyControlValue::GetValueSpan();
    span.wantsValueButton = m_hasValueBox && !IsInterval();
    return span;
}

bool ZyTracker::IsOnValueText(ZyPoint point) const { return GetStyle().GetValueButtonRect(*this).Contains(point); }

ZyTracker::Track ZyTracker::MeasureTrack() const
{
    // The style only tells which value lies at a position. Two neighbouring positions give the
    // line through them, provided the mapping is straight there: with -0.05 at 0 and -0.04 at 1,
    // the length is 1 / 0.01 = 100, and the track starts 5 to the right of the control's left
    // edge.
    const double atEdge = GetStyle().PositionToValue(*this, 0);
    const double length = 1 / (GetStyle().PositionToValue(*this, 1) - atEdge);
    return {GetWindowPosition().x - static_cast<int>(std::lround(atEdge * length)),
            static_cast<int>(std::lround(length))};
}

bool ZyTracker::OnPress(const ZyMouseEvent& event)
{
    // Tested first, so that Ctrl or the middle button drags even when pressed on the value's text.
    if (event.IsMiddle() || event.HasControl())
        BeginDrag(event);
    else if (WantsTextEntry(event.position, event.HasShift()))
        return true; // The release opens it.
    else if (event.IsRight() && !IsInterval())
        ResetToDefault();
    else
    {
        // The track and the limit must be set before OnDrag reads them. Top is chosen for
        // intervals only, because the right button on a single value has been dealt with above.
        m_pressedTrack = MeasureTrack();
        m_heldLimit = event.IsRight() ? ZyLimit::Top : ZyLimit::Bottom;
        BeginHold();
        OnDrag(event);
    }
    return true;
}

bool ZyTracker::OnDrag(const ZyMouseEvent& event)
{
    if (!IsHeld() || IsDragging())
        return ZyControlValueDragged::OnDrag(event);
    // Moves still count as handled here, but no longer write the value.
    if (IsTakenBack())
        return true;
    // Adding the control's place cancels out its own movement: 210 + 45 and, after a shift by 10,
    // 220 + 35 are both 255. With a start of 205 and a length of 100 that is 0.5.
    const double way = GetWindowPosition().x + event.position.x - m_pressedTrack.start;
    const double position = way / m_pressedTrack.length;
    const bool isBottom = m_heldLimit == ZyLimit::Bottom;
    // Compared before the value is set, as setting it may change the limits. With limits 0.2 and
    // 0.6 and the bottom one held, a pointer at 0.7 passes the top, and the next move sets the top
    // limit. Being level with the other limit does not switch.
    const bool passesOther =
        IsInterval() && (isBottom ? position > GetNormalized(ZyLimit::Top) : position < GetNormalized(ZyLimit::Bottom));
    SetNormalizedValue(position, m_heldLimit);
    if (passesOther) // It goes on as that one, which stays where it is.
        m_heldLimit = isBottom ? ZyLimit::Top : ZyLimit::Bottom;
    return true;
}

void ZyTracker::OnPlainRelease(const ZyMouseEvent& event)
{
    // Asks again with the place and the Shift key of the release, not those of the press.
    if (!event.IsMiddle() && WantsTextEntry(event.position, event.HasShift()))
        EditValueAsText(event.IsRight() ? ZyLimit::Top : ZyLimit::Bottom);
}

bool ZyTracker::OnWheel(const ZyWheelEvent& event)
{
    StepValue(event.GetSteps() * stepsPerNotch, GetLimit(event));
    return true;
}

void ZyTracker::GetHelpText(ZyHelpDescription& help) const
{
    ZyControlValue::GetHelpText(help);
    help.SetControl(IsInterval() ? "Interval tracker" : "Tracker",
                    "Tracker (also known as slider) is an alternative to common knob control. However the tracker is "
                    "typically quite small, easy to use and capable of quite high precision and in most cases provides "
                    "immediate text or similar representation of value you are editing.");
    // The shared help describes one value. In an interval the right button moves the top limit
    // instead of restoring the default, so each button is explained.
    if (!IsInterval())
        return AddFullDragHelp(help, true);
    help.AddItems({
        "<control>Click/drag using left mouse button</control> to change the bottom limit.",
        "<control>Shift + left mouse button</control> lets you edit the bottom value as text.",
        "<control>Click/drag using right mouse button</control> to change the top limit.",
        "<control>Shift + right mouse button</control> lets you edit the top value as text.",
        "<control>Mouse wheel</control>, <control>arrow keys</control> and vertical drag using "
        "<control>middle mouse button</control> or using <control>left mouse button while holding "
        "Ctrl</control> modifies the bottom limit more accurately.",
        takeBackHelp,
        "<control>Home key</control> configures minimal possible value, conversely <control>End "
        "key</control> setups maximal one to the bottom limit. Hold <control>Alt key</control> to apply "
        "remarked tasks to the top limit.",
    });
}
