/*
 * Steps a value up and down or lets the user pick it from a menu. The arrows and the keys go
 * through StepBy, the wheel through StepValue. The menu opens when the left button is released or
 * with Enter, in both cases only while HasSteps() holds. OnPress accepts a press under the same
 * condition, so that the release can follow.
 */
#include "gui/values/ZySwitcher.h"

#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyRepeaterButton.h"

ZySwitcher::ZySwitcher(ZyString name, std::unique_ptr<ZyValue> value)
    : ZyControlValue(std::move(name), ZyControlType::Switcher, std::move(value))
{
    AddArrow("Up", ZyStdIcon::Right, 1);
    AddArrow("Down", ZyStdIcon::Left, -1);
}

void ZySwitcher::AddArrow(ZyString name, ZyStdIcon icon, int steps)
{
    auto& arrow = AddChild<ZyRepeaterButton>(std::move(name), ZyContentData(icon).SetBorders({0, 0}));
    arrow.SetControlType(ZyControlType::NoBackground);
    // The arrows are no stops for the Tab key: the switcher itself takes the focus, and its Up and
    // Down keys do the same as they do.
    arrow.SetTabStop(false);
    arrow.SetUsesParentHelp(true);
    // The focus goes to the switcher, not to the arrow, so the keys work right after a click. The
    // step count is captured by value because the handler outlives this call.
    arrow.OnClick.Connect(*this, [this, steps] {
        SetFocus();
        StepBy(steps);
    });
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Right).AddControl(arrow);
}

/// The arrows stand beside the text.
int ZySwitcher::GetReadableWidth() const
{
    int width = ZyControlValue::GetReadableWidth();
    // Counts each child with one space: two arrows 16 wide and a space of 4 add 40 to the text's
    // width. A further child would widen it too.
    for (const auto& arrow : GetChildren())
        width += arrow->GetMinimalSize().x + GetStyle().GetMetric(ZyStyleMetric::DefLayoutSpace);
    return width;
}

void ZySwitcher::StepBy(int steps)
{
    Change(ZyLimit::Bottom, [steps](ZyValue& value) { return value.StepBy(steps); });
}

bool ZySwitcher::OnRelease(const ZyMouseEvent& event)
{
    // Moving off the control before the release cancels the click, so no menu opens.
    if (!event.IsLeft() || !HasSteps() || !GetClientRect().Contains(event.position))
        return false;
    ShowValueMenu();
    return true;
}

bool ZySwitcher::OnWheel(const ZyWheelEvent& event)
{
    StepValue(event.GetSteps());
    return true;
}

bool ZySwitcher::OnKeyDown(const ZyKeyEvent& event)
{
    // Enter without steps falls through to the last branch and is reported as not handled, like a
    // key that means nothing here.
    if (event.key == ZyKeyUp || event.key == ZyKeyDown)
        StepBy(event.key == ZyKeyUp ? 1 : -1);
    else if (event.key == ZyKeyEnter && HasSteps())
        ShowValueMenu();
    else
        return false;
    return true;
}

ZyStdCursor ZySwitcher::GetCursor(ZyPoint point, const ZyCursor*& own) const
{
    // The link cursor appears under the same condition under which OnPress takes a click.
    return HasSteps() ? ZyStdCursor::Link : ZyControlValue::GetCursor(point, own);
}

void ZySwitcher::GetHelpText(ZyHelpDescription& help) const
{
    ZyControlValue::GetHelpText(help);
    help.SetControl("Switcher",
                    "Switcher is an alternative to tracker or knob controls, but it has only a limited set of values.");
    help.AddItems({
        "<control>Left mouse button</control> shows a menu with list of all possible values. This function "
        "might be unavailable in certain cases when the number of possible values is too high.",
        "<control>Up</control> and <control>down</control> arrow keys, <control>buttons</control> in the "
        "control and <control>mouse-wheel</control> increase or decrease the value.",
    });
}
