// Who gets the keyboard, and to whom it goes next.

#include "gui/base/ZyControl.h"
#include "gui/base/windows/ZyWindow.h"

#include <algorithm>

bool ZyControl::IsFocusControl() const { return m_window && m_window->GetFocusControl() == this; }

bool ZyControl::IsFocusMarked() const { return IsFocusControl() && m_window->MarksFocus(); }

bool ZyControl::HasFocus() const { return m_window && Contains(m_window->GetFocusControl()); }

bool ZyControl::AcceptsFocus() const
{
    const bool isCutOff = m_isCollapsed && !IsWindow(); // Nobody would see what is typed.
    // A dialog picks its focus before it is shown.
    return m_isTabStop && m_receivesMouse && !isCutOff && IsEnabled() && m_window &&
           (IsShowing() || !m_window->IsOnScreen());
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

/// The next one in the order of a window's controls: parents before their children, the buttons of a caption before
/// what lies below it, and behind the last the window again.
ZyControl* ZyControl::GetNeighbour(bool isForward) const
{
    const auto list = [](const ZyControl& parent) {
        std::vector<ZyControl*> children;
        for (const auto& child : parent.m_children)
            children.insert(child.get() == parent.m_captionPanel ? children.begin() : children.end(), child.get());
        return children;
    };
    const auto getLast = [&list](const ZyControl* control) {
        while (!control->m_children.empty())
            control = list(*control).back();
        return const_cast<ZyControl*>(control);
    };
    if (isForward && !m_children.empty())
        return list(*this).front();
    if (!isForward && !m_parent)
        return getLast(this);
    for (const ZyControl* control = this; control->m_parent; control = control->m_parent)
    {
        const std::vector<ZyControl*> siblings = list(*control->m_parent);
        const auto own = std::ranges::find(siblings, control);
        if (!isForward)
            return own == siblings.begin() ? control->m_parent : getLast(own[-1]);
        if (own + 1 != siblings.end())
            return own[1];
    }
    return GetWindow();
}

void ZyControl::MoveFocus(bool isForward)
{
    // What is never painted may hold the keyboard, but nobody would see that the keys have led there.
    const auto isStop = [](const ZyControl& control) {
        return control.AcceptsFocus() && control.GetControlType() != ZyControlType::Empty;
    };
    ZyControl* start = this;
    while (m_window && !m_window->GetFocusControl() && start->m_focusChild) // It had the keyboard last.
        start = start->m_focusChild;
    ZyControl* control = start->GetNeighbour(isForward);
    while (control && control != start && !isStop(*control))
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
