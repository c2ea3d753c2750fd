/*
 * Decides whether a press drags the value, steps through its items or opens a menu. OnPress acts
 * on the right button at once and starts drags, but leaves a button that is merely clicked to
 * OnPlainRelease. IsClicked separates both kinds, for the mouse as well as for the help.
 */
#include "gui/values/ZyValueButton.h"

namespace
{
// A value with 19 items still opens the menu; one with 20 is dragged.
constexpr int mostItemsOnClick = 19;
constexpr std::uint8_t barAlpha = 50;
} // namespace

ZyValueButton::ZyValueButton(ZyString name, std::unique_ptr<ZyValue> value)
    : ZyControlValueDragged(std::move(name), ZyControlType::Edit, std::move(value)),
      m_opensMenu(HasSteps() && GetValue()->GetItemCount() <= mostItemsOnClick)
{
    SetValueBarAlpha(barAlpha);
}

bool ZyValueButton::OnPress(const ZyMouseEvent& event)
{
    // With Ctrl held, the right button restores the default even where it otherwise steps back.
    if (event.IsRight())
        StepsItems(event) ? StepItem(-1) : ResetToDefault();
    else if (!IsClicked() && !WantsTextEntry(event.position, event.HasShift()))
        BeginDrag(event);
    return true;
}

bool ZyValueButton::OnDoublePress(const ZyMouseEvent& event)
{
    // Reported as not handled when the value cannot be typed.
    if (!event.IsLeft() || !IsTextEntryEnabled())
        return false;
    EditValueAsText();
    return true;
}

void ZyValueButton::OnPlainRelease(const ZyMouseEvent& event)
{
    // Stepping goes before the menu. Where both are possible, a plain click selects the next item
    // and one with Ctrl opens the menu. The right button has already acted in OnPress.
    if (event.IsLeft() && StepsItems(event))
        StepItem(1);
    else if (event.IsLeft() && m_opensMenu)
        ShowValueMenu();
    else
        ZyControlValueDragged::OnPlainRelease(event);
}

void ZyValueButton::GetHelpText(ZyHelpDescription& help) const
{
    ZyControlValue::GetHelpText(help);
    help.SetControl("Value button",
                    "Value button is an alternative to the tracker and its main advantage is that it is very small. In "
                    "some cases the button simply serves as a clickable item and a menu is shown when clicked. However "
                    "mouse wheel and other controls still do work.");
    if (m_clickStepsItems)
        help.AddItems({"<control>Left mouse button</control> selects the next value, and <control>right mouse "
                       "button</control> the previous one."});
    else if (m_opensMenu)
        help.AddItems(
            {"<control>Left mouse button</control> shows a menu with list of all possible values.", defaultHelp});
    // Such a button never starts a drag, so the help on dragging is left out.
    if (IsClicked())
        return help.AddItems(
            {"<control>Mouse wheel</control> and <control>arrow keys</control> modify the value.", limitsHelp});
    AddDragHelp(help, true);
    if (IsTextEntryEnabled())
        help.AddItems({"<control>Shift + left mouse button</control> or <control>double-click using left mouse "
                       "button</control> lets you edit the value as text."});
}
