/*
 * Sorts presses for a dial: right restores the default, left starts a drag unless the press asks
 * for typing, and the base class does the rest.
 */
#include "gui/values/ZyRotator.h"

ZyRotator::ZyRotator(ZyString name, std::unique_ptr<ZyValue> value)
    : ZyControlValueDragged(std::move(name), ZyControlType::Rotator, std::move(value))
{
    // Runs before the body of a derived constructor, so ZyKnob can replace it with 100.
    GetPlacement().ratio.x = 0;
}

bool ZyRotator::OnPress(const ZyMouseEvent& event)
{
    if (event.IsRight())
        ResetToDefault();
    else if (event.IsLeft() && !WantsTextEntry(event.position, event.HasShift()))
        BeginDrag(event);
    return !event.IsMiddle(); // Held before or after, that one makes a drag finer.
}

void ZyRotator::GetHelpText(ZyHelpDescription& help) const
{
    ZyControlValue::GetHelpText(help);
    help.SetControl("Knob", "Knob is an alternative to trackers, which simulates physical knobs.");
    AddFullDragHelp(help, false);
}
