// The way of events through a tree of controls: to the mouse or the keyboard focus, and back up.

#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"

#include <utility>

namespace
{
bool TravelsDown(const ZySystemEvent& event) { return event.type <= ZySystemEvent::Wheel || event.IsKeyboardEvent(); }
} // namespace

bool ZyControl::DispatchEvent(ZySystemEvent& event)
{
    const ZyControlHold hold(*this);
    if (!TravelsDown(event))
        return HandleEvent(event) || HandleUnhandledEvent(event);

    if (event.IsMouseEvent())
        UpdateHover(event.position);
    const ZyWeakPointer child(event.IsMouseEvent() ? ChildFromPoint(event.position) : m_focusChild);
    if (m_isDeleted || PreviewEvent(child.Get(), event))
        return true;
    if (event.IsMouseEvent() ? RouteMouseEvent(event, child.Get()) : RouteKeyboardEvent(event))
        return true;
    return HandleUnhandledEvent(event);
}

bool ZyControl::ForwardEvent(ZyControl& target, ZySystemEvent event) const
{
    if (m_window && target.m_window)
        event.position = event.position + m_window->GetScreenPosition() - target.m_window->GetScreenPosition();
    return target.DispatchEvent(event);
}

bool ZyControl::RouteMouseEvent(ZySystemEvent& event, ZyControl* child)
{
    if (m_captureChild)
        return m_captureChild->DispatchEvent(event);

    const bool isForChild = child && child->IsEnabled() && child->IsShowing() && !HasCapture();
    if (isForChild && child->DispatchEvent(event))
        return true;
    const bool isHandled = HandleEvent(event);
    if (!isForChild)
        UpdateCursor(event.position - GetWindowPosition());
    return isHandled;
}

bool ZyControl::RouteKeyboardEvent(ZySystemEvent& event)
{
    const bool isForChild = m_focusChild && m_window && m_window->GetFocusControl();
    return isForChild ? m_focusChild->DispatchEvent(event) : HandleEvent(event);
}

/// The control's own turn. A release without its press is none of its business, nor is another button while the user
/// holds one that it wanted. An event that ended the control is handled: nobody above goes on with it.
bool ZyControl::HandleEvent(ZySystemEvent& event)
{
    if (event.IsButtonUp() && !IsPressed(event.button))
        return false;
    const bool isPress = event.IsButtonDown() || event.IsDoubleClick();
    if (isPress && m_isPressWanted && event.button != m_pressedButton && event.IsHeld(m_pressedButton))
        return true;
    if (isPress)
        CancelPress();
    if (!m_isDeleted)
        TrackState(event);
    if (m_isDeleted || (isPress && !IsPressed(event.button)))
        return true;
    const bool isHandled = CallInputFunction(event);
    if (m_isDeleted)
        return true;
    FireClickEvents(event);
    if (isPress)
        m_isPressWanted = isHandled;
    if (event.IsDoubleClick() && !isHandled)
        ForgetPress(); // Who wants the press that it becomes is asked anew.
    return isHandled;
}

ZyMouseEvent ZyControl::ToMouseEvent(const ZySystemEvent& event) const
{
    return {{event.modifiers}, event.position - GetWindowPosition(), event.button};
}

ZyWheelEvent ZyControl::ToWheelEvent(const ZySystemEvent& event) const
{
    return {{event.modifiers}, event.position - GetWindowPosition(), event.wheel};
}

bool ZyControl::CallInputFunction(const ZySystemEvent& event)
{
    const ZyMouseEvent mouse = ToMouseEvent(event);
    const ZyKeyEvent key = ToKeyEvent(event);
    if (event.IsButtonDown())
        return OnPress(mouse);
    if (event.IsButtonUp())
        return OnRelease(mouse);
    if (event.IsDoubleClick())
        return (mouse.IsLeft() && IsInCaption(mouse.position) && OnCaptionDoubleClick()) || OnDoublePress(mouse);
    switch (event.type)
    {
    case ZySystemEvent::MouseMove:
        return HandleMouseMove(mouse);
    case ZySystemEvent::Wheel:
        if (!OnWheel(ToWheelEvent(event)))
            return false;
        if (m_window)
            m_window->m_wheelTarget = this;
        return true;
    case ZySystemEvent::KeyDown:
        return OnKeyDown(key) || HandleStandardKey(key);
    case ZySystemEvent::KeyUp:
        return OnKeyUp(key);
    case ZySystemEvent::Character:
        return OnCharacter({{event.modifiers}, static_cast<char32_t>(event.key)});
    case ZySystemEvent::MouseEnter:
        OnMouseEnter();
        return false;
    case ZySystemEvent::MouseLeave:
        OnMouseLeave();
        return false;
    case ZySystemEvent::FocusGained:
        OnFocusGained();
        return false;
    case ZySystemEvent::FocusLost:
        OnFocusLost();
        return false;
    case ZySystemEvent::Hidden:
        OnHidden();
        return false;
    default:
        return false;
    }
}

bool ZyControl::HandleMouseMove(ZyMouseEvent event)
{
    const bool isDrag = event.IsHeld(m_pressedButton);
    return (isDrag && OnDrag({event, event.position, m_pressedButton})) || OnMouseMove(event);
}

/// What is left of an event when nobody below wanted it: shortcuts, then the window.
bool ZyControl::HandleUnhandledEvent(ZySystemEvent& event)
{
    bool isHandled = event.type == ZySystemEvent::KeyDown &&
                     OnKeyboardShortcut.Post({{this}, {event.key, event.modifiers}, event.position});

    if (IsWindow())
    {
        isHandled = isHandled || m_window->OfferToListeners(event) || m_window->ShareKeys(event);
        isHandled |= m_window->OfferHelp(event);
    }
    // A press on a window that can be dragged by its caption never falls through to what lies below the window.
    return isHandled || (event.IsButtonDown() && !m_isIndependent && m_window && m_window->IsDraggedByCaption());
}

void ZyControl::TrackState(const ZySystemEvent& event)
{
    if (event.IsButtonDown() || event.IsDoubleClick())
    {
        if (event.IsButtonDown() && IsWindow())
            SetFocus(); // Comes to the front, which frees the mouse.
        SetCapture();
        m_pressedButton = event.button;
        InvalidateForFeedback();
        // Last, for whoever loses the keyboard may show a message, and so end the press.
        if (event.IsButtonDown() && !IsWindow())
        {
            if (m_isFocusedByClick && AcceptsFocus())
                SetFocus();
            else if (m_window)
                m_window->ShareKeys(event);
        }
        if (IsFocusControl())
            m_window->MarkFocus(false);
    }
    else if (event.IsButtonUp())
        ForgetPress();
    else if (event.type == ZySystemEvent::MouseEnter || event.type == ZySystemEvent::MouseLeave)
        InvalidateForFeedback();
    else if (event.type == ZySystemEvent::FocusGained || event.type == ZySystemEvent::FocusLost)
        Invalidate();
}

void ZyControl::FireClickEvents(const ZySystemEvent& event)
{
    const ZyMouseEvent mouse = ToMouseEvent(event);
    const auto post = [&](auto& left, auto& middle, auto& right) {
        if (m_clientRect.Contains(mouse.position))
            (mouse.IsLeft() ? left : mouse.IsMiddle() ? middle : right).Post({{this}, event.position});
    };
    if (event.IsButtonUp())
    {
        ReleaseCapture();
        if (m_postsMouseClicks || !mouse.IsLeft())
            post(OnClick, OnMiddleClick, OnRightClick);
    }
    else if (event.IsDoubleClick())
        post(OnDoubleClick, OnMiddleDoubleClick, OnRightDoubleClick);
}

void ZyControl::ForgetPress()
{
    m_pressedButton = ZyMouseButton::None;
    InvalidateForFeedback();
}

void ZyControl::CancelPress()
{
    if (m_pressedButton == ZyMouseButton::None)
        return;
    ForgetPress();
    OnCaptureLost();
}

void ZyControl::InvalidateForFeedback()
{
    if (m_hasHoverFeedback && !m_isPassive)
        Invalidate();
}

/// Who gives up a drag has not finished with the window, nor with the host's window around it.
bool ZyControl::HandleEscape()
{
    if (m_window && m_window->HoldsMouse())
    {
        m_window->LoseMouse();
        return true;
    }
    if (!m_window || !m_window->ClosesOnEscape())
        return false;
    m_window->CloseIfAllowed();
    return true;
}

/// The keys that mean the same for all controls.
bool ZyControl::HandleStandardKey(const ZyKeyEvent& event)
{
    switch (event.key)
    {
    case ZyKeyTab:
    case ZyKeyLeft:
    case ZyKeyUp:
    case ZyKeyRight:
    case ZyKeyDown:
        MoveFocus(event.key == ZyKeyTab ? !event.HasShift() : event.key == ZyKeyRight || event.key == ZyKeyDown);
        return true;
    case ZyKeyEscape:
        return HandleEscape();
    default:
        return false;
    }
}

bool ZyControl::OnCaptionDoubleClick()
{
    if (m_isCollapsable)
        SetCollapsed(!m_isCollapsed);
    return m_isCollapsable;
}

void ZyControl::SetAcceptsFiles(bool accepts)
{
    m_acceptsFiles = accepts;
    if (accepts && m_window)
        m_window->AcceptFiles();
}

bool ZyControl::OnDropFiles(const std::vector<ZyString>& paths) { return m_parent && m_parent->OnDropFiles(paths); }

bool ZyControl::Send(ZySystemEvent::Type type)
{
    ZySystemEvent event = m_window ? m_window->MakeEvent(type) : ZySystemEvent{type};
    return DispatchEvent(event);
}

// Who is below the mouse.

bool ZyControl::HitTest(ZyPoint point) const { return m_visibleRect.Contains(point - m_windowPosition); }

bool ZyControl::IsInCaption(ZyPoint point) const { return GetStyle().IsInCaption(*this, point); }

/// The first child at the point, unless one of two floats: then the later one is painted on top.
ZyControl* ZyControl::ChildFromPoint(ZyPoint point) const
{
    ZyControl* found = nullptr;
    for (const auto& child : m_children)
    {
        const bool mayCover = !found || child->m_isFloating || found->m_isFloating;
        if (mayCover && child->m_receivesMouse && child->m_isVisible && child->HitTest(point))
            found = child.get();
    }
    return found;
}

ZyControl& ZyControl::ControlFromPoint(ZyPoint point)
{
    if (HasCapture())
        return *this;
    ZyControl* child = m_captureChild ? m_captureChild : ChildFromPoint(point);
    return child ? child->ControlFromPoint(point) : *this;
}

void ZyControl::UpdateHover(ZyPoint point)
{
    if (m_captureChild || HasCapture() || (m_window && m_window->IsDragging()))
        return;
    SetHoveredChild(ChildFromPoint(point));
    if (!std::exchange(m_isHovered, true))
        Send(ZySystemEvent::MouseEnter);
}

void ZyControl::SetHoveredChild(ZyControl* child)
{
    ZyControl* left = std::exchange(m_hoveredChild, child);
    if (left && left != child)
        left->SendMouseLeave();
}

/// The mouse went elsewhere: the deepest control hears of it first.
void ZyControl::SendMouseLeave()
{
    const ZyControlHold hold(*this);
    m_captureChild = nullptr;
    const bool wasHovered = std::exchange(m_isHovered, false);
    SetHoveredChild(nullptr);
    CancelPress();
    if (wasHovered)
        Send(ZySystemEvent::MouseLeave);
}

/// A control that was hidden or disabled is neither hovered nor pressed any longer.
void ZyControl::GiveUpMouse()
{
    if (!m_parent || m_parent->m_hoveredChild != this)
        return;
    if (m_parent->m_captureChild == this)
        ReleaseCapture();
    m_parent->SetHoveredChild(nullptr);
}

void ZyControl::UpdateCursor(ZyPoint point)
{
    if (ZyWindow* window = GetWindow())
        window->ShowCursor(*this, point);
}

ZyStdCursor ZyControl::GetCursor(ZyPoint point, const ZyCursor*& own) const
{
    return m_isPassive && m_parent
               ? m_parent->GetCursor(point + GetWindowPosition() - m_parent->GetWindowPosition(), own)
               : ZyStdCursor::Arrow;
}

ZyInputEvent ZyControl::GetHeldKeys() const
{
    if (!m_window || !m_window->GetNativeWindow())
        return {};
    return {ZyWindowSystem::Get().GetDesktop().GetMouse().modifiers};
}

ZyPoint ZyControl::GetMousePosition() const
{
    if (!m_window || !m_window->GetNativeWindow())
        return {0, 0};
    const ZyNativeEvent mouse = ZyWindowSystem::Get().GetDesktop().GetMouse();
    const ZyNativeRect bounds = m_window->GetNativeWindow()->GetBounds();
    return ZyPoint{mouse.x - bounds.x, mouse.y - bounds.y} - GetWindowPosition();
}

bool ZyControl::SetMousePosition(ZyPoint point) const
{
    ZyWindowSystem& system = ZyWindowSystem::Get();
    if (!m_window || !m_window->IsOnScreen() || system.IsTabletMode())
        return false;
    const ZyPoint onScreen = ToScreen(point);
    system.GetDesktop().SetMousePosition(onScreen.x, onScreen.y);
    return true;
}

// Who gets the mouse whatever lies below it.

void ZyControl::SetCapture()
{
    for (ZyControl* holder = this; holder;)
        holder = std::exchange(holder->m_captureChild, nullptr);
    ZyControl* left = nullptr;
    for (ZyControl* control = this; control->m_parent; control = control->m_parent)
    {
        control->m_parent->m_captureChild = control;
        ZyControl* hovered = std::exchange(control->m_parent->m_hoveredChild, control);
        if (hovered && hovered != control)
            left = hovered;
    }
    if (ZyWindow* window = GetWindow())
        window->CaptureMouse(true);
    if (left)
        left->SendMouseLeave();
}

void ZyControl::ReleaseCapture()
{
    for (ZyControl* control = m_parent; control; control = control->m_parent)
        control->m_captureChild = nullptr;
    if (ZyWindow* window = GetWindow())
        window->CaptureMouse(false);
}

bool ZyControl::HasCapture() const { return m_parent && m_parent->m_captureChild == this && !m_captureChild; }
