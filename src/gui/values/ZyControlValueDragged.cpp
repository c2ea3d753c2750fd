/*
 * Turns mouse, wheel and keys into the changes of the base class. A derived class starts with
 * BeginHold or BeginDrag, which opens one gesture that lasts until the release or the loss of the
 * mouse capture. Meanwhile m_hold keeps the positions from before and the steps made so far;
 * m_drag exists only together with it. Escape or Backspace goes back to those positions without
 * ending the hold.
 */
#include "gui/values/ZyControlValueDragged.h"

#include "gui/base/windows/ZyWindow.h"

#include <utility>

namespace
{
bool TakesBack(const ZyKeyEvent& event) { return event.key == ZyKeyEscape || event.key == ZyKeyBackspace; }
} // namespace

void ZyControlValueDragged::BeginHold()
{
    // Taken before the gesture begins, as its listeners may already change the value.
    m_hold = Hold{GetNormalized(ZyLimit::Bottom), GetNormalized(ZyLimit::Top)};
    BeginGesture();
}

void ZyControlValueDragged::BeginDrag(const ZyMouseEvent& press)
{
    m_drag.emplace(*this, press.position);
    BeginHold();
}

void ZyControlValueDragged::EndHold()
{
    // Cleared before the event fires, so its listeners find nothing held. A second call, such as
    // for a lost capture after the release, fires nothing.
    m_hold.reset();
    m_drag.reset();
    EndGesture();
}

/// A drag that steps the value goes on from there.
void ZyControlValueDragged::TakeBack()
{
    // Uses m_hold unchecked, so an override of CanTakeBack may agree only during a hold.
    m_hold->isTakenBack = true;
    // The value is back at its start, so the steps must be as well. Otherwise the next move would
    // count from the abandoned position.
    m_hold->steps = 0;
    const auto restore = [](ZyValue* value, double position) {
        if (value && value->GetNormalized() != position)
            value->SetNormalized(position);
    };
    // Both limits are written directly and only then refreshed. A Refresh in between could sort a
    // half restored interval and mix up its limits.
    restore(GetValue(ZyLimit::Bottom), m_hold->bottom);
    restore(GetValue(ZyLimit::Top), m_hold->top);
    Refresh();
    PostNotify();
}

bool ZyControlValueDragged::WantsTextEntry(ZyPoint point, bool hasShift) const
{
    return IsTextEntryEnabled() && (hasShift || IsOnValueText(point));
}

int ZyControlValueDragged::GetStepsPerPixel(const ZyMouseEvent& event) const
{
    return event.HasControl() || event.IsHeld(ZyMouseButton::Middle) ? 1 : 4;
}

ZyLimit ZyControlValueDragged::GetLimit(const ZyInputEvent& event) const
{
    return IsInterval() && event.HasAlt() ? ZyLimit::Top : ZyLimit::Bottom;
}

bool ZyControlValueDragged::OnDrag(const ZyMouseEvent& event)
{
    if (!m_drag)
        return false;
    // Moving up makes y smaller, hence the minus.
    const int upwards = -m_drag->Follow(event.position).y;
    // Adds to the steps so far, so that pressing Ctrl midway changes the pace without a jump. From
    // 8 steps, 3 pixels up lead to 20 at 4 steps per pixel, or to 11 with Ctrl.
    const int to = m_hold->steps + upwards * GetStepsPerPixel(event), from = std::exchange(m_hold->steps, to);
    if (from != to)
        ChangeUpToOther(GetLimit(event), [=](ZyValue& value) { return value.Drag(from, to); });
    return true;
}

bool ZyControlValueDragged::OnRelease(const ZyMouseEvent& event)
{
    if (IsHeld())
    {
        // Taken out of m_drag first, so that a move caused by returning the pointer finds no drag
        // to go on with.
        if (const std::optional<ZyEndlessDrag> drag = std::exchange(m_drag, std::nullopt))
            drag->ReturnPointer();
        EndHold();
    }
    else
        OnPlainRelease(event);
    return true;
}

void ZyControlValueDragged::OnPlainRelease(const ZyMouseEvent& event)
{
    if (event.IsLeft() && WantsTextEntry(event.position, event.HasShift()))
        EditValueAsText();
}

bool ZyControlValueDragged::OnWheel(const ZyWheelEvent& event)
{
    StepValue(event.GetSteps());
    return true;
}

bool ZyControlValueDragged::OnKeyDown(const ZyKeyEvent& event)
{
    // Home and End may pass the other limit, unlike the arrows: Alt and Home turn an interval from
    // 0.2 to 0.5 into 0 to 0.2.
    if (event.key == ZyKeyHome || event.key == ZyKeyEnd)
        SetNormalizedValue(event.key == ZyKeyEnd ? 1 : 0, GetLimit(event));
    else if (event.key == ZyKeyUp || event.key == ZyKeyRight)
        StepValue(1, GetLimit(event));
    else if (event.key == ZyKeyDown || event.key == ZyKeyLeft)
        StepValue(-1, GetLimit(event));
    else if (TakesBack(event) && CanTakeBack())
        TakeBack();
    else
        return false;
    return true;
}

bool ZyControlValueDragged::IsShiftHeld() const
{
    // A request for the cursor brings no event along, so the window makes one to tell the state of
    // Shift. Without a window it counts as released.
    const ZyWindow* window = GetWindow();
    return window && window->MakeEvent(ZySystemEvent::MouseMove).Has(ZySystemEvent::Shift);
}

ZyStdCursor ZyControlValueDragged::GetCursor(ZyPoint point, const ZyCursor*&) const
{
    if (m_drag && m_drag->HidesPointer())
        return ZyStdCursor::Hollow;
    return !IsHeld() && WantsTextEntry(point, IsShiftHeld()) ? ZyStdCursor::Link : GetRestingCursor();
}

void ZyControlValueDragged::AddDragHelp(ZyHelpDescription& help, bool hasMiddleDrag)
{
    help.AddItems({
        "<control>Click/drag using left mouse button</control> to change the value.",
        defaultHelp,
        hasMiddleDrag ? "<control>Mouse wheel</control>, <control>arrow keys</control> and vertical drag using "
                        "<control>middle mouse button</control> or using <control>left mouse button while holding "
                        "Ctrl</control> modifies the value more accurately."
                      : "<control>Mouse wheel</control>, <control>arrow keys</control> and vertical drag using "
                        "<control>left mouse button while holding Ctrl</control> modifies the value more accurately.",
        limitsHelp,
    });
}

void ZyControlValueDragged::AddFullDragHelp(ZyHelpDescription& help, bool hasMiddleDrag) const
{
    AddDragHelp(help, hasMiddleDrag);
    help.AddItems({takeBackHelp});
    // WantsTextEntry ignores Shift where text entry is off, so the help mustn't promise it.
    if (IsTextEntryEnabled())
        help.AddItems({"<control>Shift + left mouse button</control> lets you edit the value as text."});
}
