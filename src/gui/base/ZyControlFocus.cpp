// Who gets the keyboard, and to whom it goes next.

#include "gui/base/ZyControl.h"
#include "gui/base/windows/ZyWindow.h"

#include <algorithm>

bool ZyControl::IsFocusControl() const
{
    const ZyWindow* window = GetWindow();
    return window && window->GetFocusControl() == this;
}

bool ZyControl::HasFocus() const
{
    const ZyWindow* window = GetWindow();
    const ZyControl* control = window ? window->GetFocusControl() : nullptr;
    while (control && control != this)
        control = control->m_parent;
    return control == this;
}

bool ZyControl::AcceptsFocus() const
{
    const ZyWindow* window = GetWindow();
    // A dialog picks its focus before it is shown.
    return m_isTabStop && m_receivesMouse && IsEnabled() && window && (IsShowing() || !window->IsOnScreen());
}

void ZyControl::SetFocus()
{
    const ZyControlHold hold(*this);
    if (IsWindow())
        m_window->Activate();
    if (!AcceptsFocus())
        return;
    ZyControl* previous = m_window->GetFocusControl();
    m_window->SetFocusControl(this); // Once more with every click: a host may have taken the keyboard back.
    if (previous == this)
        return;
    m_focusChild = nullptr;
    for (ZyControl* control = this; control->m_parent; control = control->m_parent)
        control->m_parent->m_focusChild = control;
    if (previous)
        previous->Send(ZySystemEvent::FocusLost);
    // Whoever lost the focus may have taken it back.
    if (IsFocusControl())
        Send(ZySystemEvent::FocusGained);
}

/// The next one in the order of a window's controls, parents before their children; behind the last comes the window.
ZyControl* ZyControl::GetNeighbour(bool isForward) const
{
    const auto getSibling = [isForward](const ZyControl& control) -> ZyControl* {
        const auto& siblings = control.m_parent->m_children;
        const auto own = std::ranges::find(siblings, &control, &std::unique_ptr<ZyControl>::get);
        if (isForward)
            return own + 1 == siblings.end() ? nullptr : own[1].get();
        return own == siblings.begin() ? nullptr : own[-1].get();
    };
    const auto getLast = [](const ZyControl* control) {
        while (!control->m_children.empty())
            control = control->m_children.back().get();
        return const_cast<ZyControl*>(control);
    };
    if (isForward && !m_children.empty())
        return m_children.front().get();
    if (!isForward && !m_parent)
        return getLast(this);
    for (const ZyControl* control = this; control->m_parent; control = control->m_parent)
    {
        ZyControl* sibling = getSibling(*control);
        if (!isForward)
            return sibling ? getLast(sibling) : control->m_parent;
        if (sibling)
            return sibling;
    }
    return GetWindow();
}

void ZyControl::MoveFocus(bool isForward)
{
    ZyControl* control = GetNeighbour(isForward);
    while (control && control != this && !control->AcceptsFocus())
        control = control->GetNeighbour(isForward);
    if (!control)
        return;
    const ZyControlHold hold(*control);
    control->SetFocus();
    for (ZyControl* outer = control->m_parent; outer; outer = outer->m_parent)
        outer->Reveal(*control);
}

/// Who can't be used any longer passes the keyboard on, or leaves it to the window.
void ZyControl::GiveUpFocus()
{
    if (!HasFocus())
        return;
    MoveFocus(true);
    if (!HasFocus())
        return;
    ZyControl& control = *m_window->GetFocusControl();
    m_window->SetFocusControl(nullptr);
    control.Send(ZySystemEvent::FocusLost);
}
