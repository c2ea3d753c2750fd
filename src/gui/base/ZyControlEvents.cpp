// The way of events through a tree of controls: to the mouse or the keyboard focus, and back up.

#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/ZyWindow.h"
#include "gui/base/ZyWindowSystem.h"
#include "platform/ZyKey.h"

#include <algorithm>
#include <array>
#include <utility>

namespace
{
std::uint8_t GetButton(ZySystemEvent::Type type)
{
    constexpr std::array<std::uint8_t, 3> buttons{ZySystemEvent::LeftButton, ZySystemEvent::RightButton,
                                                  ZySystemEvent::MiddleButton};
    return buttons[type % 3u];
}

bool IsRelease(ZySystemEvent::Type type) { return type >= ZySystemEvent::LeftUp && type <= ZySystemEvent::MiddleUp; }

bool IsDoubleClick(ZySystemEvent::Type type)
{
    return type >= ZySystemEvent::LeftDouble && type <= ZySystemEvent::MiddleDouble;
}

bool TravelsDown(ZySystemEvent::Type type)
{
    return type <= ZySystemEvent::Wheel || (type >= ZySystemEvent::KeyDown && type <= ZySystemEvent::Character);
}
} // namespace

bool ZyControl::DispatchEvent(ZySystemEvent& event)
{
    if (!TravelsDown(event.type))
        return HandleEvent(event) || HandleUnhandledEvent(event);

    const std::weak_ptr<const void> life = GetLife();
    if (event.IsMouseEvent())
        UpdateHover(event.position);
    if (life.expired())
        return true;
    ZyControl* child = event.IsMouseEvent() ? ChildFromPoint(event.position) : m_focusChild;
    if (PreviewEvent(child, event))
        return true;
    if (event.IsMouseEvent() ? RouteMouseEvent(event, child) : RouteKeyboardEvent(event))
        return true;
    return HandleUnhandledEvent(event);
}

bool ZyControl::RouteMouseEvent(ZySystemEvent& event, ZyControl* child)
{
    if (m_captureChild)
        return m_captureChild->DispatchEvent(event);

    const bool isForChild =
        child && child->m_receivesMouse && child->IsEnabled() && child->IsShowing() && !HasCapture();
    if (isForChild && child->DispatchEvent(event))
        return true;
    const std::weak_ptr<const void> life = GetLife();
    const bool isHandled = HandleEvent(event);
    if (!isForChild && !life.expired())
        UpdateCursor(event.position - m_windowPosition);
    return isHandled;
}

bool ZyControl::RouteKeyboardEvent(ZySystemEvent& event)
{
    const bool isForChild = m_focusChild && m_window && m_window->GetFocusControl();
    return isForChild ? m_focusChild->DispatchEvent(event) : HandleEvent(event);
}

/// The control's own turn. A release without its press is none of its business. An event that ended the control is
/// handled: nobody above goes on with it.
bool ZyControl::HandleEvent(ZySystemEvent& event)
{
    if (IsRelease(event.type) && (m_pressedButtons & GetButton(event.type)) == 0)
        return false;
    const std::weak_ptr<const void> life = GetLife();
    TrackState(event);
    if (life.expired() || (event.IsButtonDown() && (m_pressedButtons & GetButton(event.type)) == 0))
        return true;
    const bool isHandled = OnEvent(event);
    if (life.expired())
        return true;
    FireClickEvents(event);
    return isHandled;
}

/// What is left of an event when nobody below wanted it: shortcuts, then the window.
bool ZyControl::HandleUnhandledEvent(ZySystemEvent& event)
{
    const ZyKeyboardShortcut pressed{event.key, event.modifiers};
    bool isHandled = false;
    if (event.type == ZySystemEvent::KeyDown)
        isHandled = OnKeyboardShortcut.Post({{this}, pressed, event.position});
    else if (event.type == ZySystemEvent::KeyUp)
        isHandled = OnKeyboardShortcut.Matches(pressed);

    if (IsWindow())
    {
        isHandled = isHandled || m_window->OfferToListeners(event);
        isHandled |= m_window->OfferHelp(event);
    }
    // A press on a window that can be dragged by its caption never falls through to what lies below the window.
    return isHandled || (event.IsButtonDown() && !m_isIndependent && m_window && m_window->IsDraggedByCaption());
}

void ZyControl::TrackState(const ZySystemEvent& event)
{
    if (event.IsButtonDown() || IsDoubleClick(event.type))
    {
        if (event.IsButtonDown() && IsWindow())
            SetFocus(); // Comes to the front, which frees the mouse.
        SetCapture();
        m_pressedButtons |= GetButton(event.type);
        InvalidateForFeedback();
        // Last, for whoever loses the keyboard may show a message, and so end the press, or destroy this control.
        if (event.IsButtonDown() && !IsWindow())
            SetFocus();
    }
    else if (event.type == ZySystemEvent::MouseEnter)
        InvalidateForFeedback();
    else if ((event.type == ZySystemEvent::FocusGained || event.type == ZySystemEvent::FocusLost) && !m_isPassive)
        Invalidate();
}

void ZyControl::FireClickEvents(const ZySystemEvent& event)
{
    const std::uint8_t button = GetButton(event.type);
    const auto post = [&](auto& left, auto& middle, auto& right) {
        const ZyPoint point = event.position - m_windowPosition;
        if (m_clientRect.Contains(point))
            (button == ZySystemEvent::LeftButton     ? left
             : button == ZySystemEvent::MiddleButton ? middle
                                                     : right)
                .Post({{this}, event.position});
    };
    if (IsRelease(event.type))
    {
        m_pressedButtons &= static_cast<std::uint8_t>(~button);
        ReleaseCapture();
        InvalidateForFeedback();
        post(OnClick, OnMiddleClick, OnRightClick);
    }
    else if (IsDoubleClick(event.type))
        post(OnDoubleClick, OnMiddleDoubleClick, OnRightDoubleClick);
    else if (event.type == ZySystemEvent::MouseLeave)
    {
        m_pressedButtons = 0;
        InvalidateForFeedback();
    }
}

void ZyControl::InvalidateForFeedback()
{
    if (m_hasHoverFeedback && !m_isPassive)
        Invalidate();
}

bool ZyControl::PreviewEvent(ZyControl*, ZySystemEvent&) { return false; }

bool ZyControl::OnWindowEvent(ZySystemEvent&) { return false; }

bool ZyControl::OnEvent(ZySystemEvent& event)
{
    if (event.type == ZySystemEvent::LeftDouble)
        return IsInCaption(event.position - m_windowPosition) && OnCaptionDoubleClick();
    const bool isKeyDown = event.type == ZySystemEvent::KeyDown;
    if (!isKeyDown && event.type != ZySystemEvent::KeyUp)
        return false;
    switch (event.key)
    {
    case ZyKeyTab:
    case ZyKeyLeft:
    case ZyKeyUp:
    case ZyKeyRight:
    case ZyKeyDown:
        if (isKeyDown)
            MoveFocus(event.key == ZyKeyTab ? !event.Has(ZySystemEvent::Shift)
                                            : event.key == ZyKeyRight || event.key == ZyKeyDown);
        return true;
    case ZyKeyEscape:
        if (ZyWindow* window = GetWindow(); window && window->ClosesOnEscape())
        {
            if (isKeyDown)
                window->CloseIfAllowed();
            return true;
        }
        return false;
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

bool ZyControl::OnDropFiles(const std::vector<ZyString>& paths) { return m_parent && m_parent->OnDropFiles(paths); }

bool ZyControl::Send(ZySystemEvent::Type type)
{
    ZySystemEvent event = m_window ? m_window->MakeEvent(type) : ZySystemEvent{type};
    return DispatchEvent(event);
}

// Who is below the mouse.

bool ZyControl::HitTest(ZyPoint point) const { return m_visibleRect.Contains(point - m_windowPosition); }

bool ZyControl::IsInCaption(ZyPoint point) const { return GetStyle().IsInCaption(*this, point); }

ZyControl* ZyControl::ChildFromPoint(ZyPoint point) const
{
    const auto found = std::ranges::find_if(
        m_children, [point](const auto& child) { return child->m_isVisible && child->HitTest(point); });
    return found != m_children.end() ? found->get() : nullptr;
}

ZyControl& ZyControl::ControlFromPoint(ZyPoint point)
{
    ZyControl* child = ChildFromPoint(point);
    return child ? child->ControlFromPoint(point) : *this;
}

/// Those who hear that the mouse comes or goes may destroy controls, this one included.
void ZyControl::UpdateHover(ZyPoint point)
{
    const ZyWindow* window = GetWindow();
    if (m_captureChild || HasCapture() || (window && window->IsDragging()))
        return;
    const std::weak_ptr<const void> life = GetLife();
    SetHoveredChild(ChildFromPoint(point));
    if (!life.expired() && !std::exchange(m_isHovered, true))
        Send(ZySystemEvent::MouseEnter);
}

void ZyControl::SetHoveredChild(ZyControl* child)
{
    ZyControl* left = std::exchange(m_hoveredChild, child);
    if (left && left != child)
        left->LeaveMouse();
}

/// The mouse went elsewhere: the deepest control hears of it first.
void ZyControl::LeaveMouse()
{
    const std::weak_ptr<const void> life = GetLife();
    m_captureChild = nullptr;
    const bool wasHovered = std::exchange(m_isHovered, false);
    SetHoveredChild(nullptr);
    if (wasHovered && !life.expired())
        Send(ZySystemEvent::MouseLeave);
}

/// Who can't be used any longer is no longer pressed either.
void ZyControl::LoseMouse()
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
    return m_isPassive && m_parent ? m_parent->GetCursor(point + m_windowPosition - m_parent->m_windowPosition, own)
                                   : ZyStdCursor::Arrow;
}

bool ZyControl::SetMousePosition(ZyPoint point) const
{
    const ZyWindow* window = GetWindow();
    ZyWindowSystem& system = ZyWindowSystem::Get();
    if (!window || !window->IsOnScreen() || system.IsTabletMode())
        return false;
    const ZyPoint onScreen = window->GetScreenPosition() + m_windowPosition + point;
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
        left->LeaveMouse(); // Last, for who hears of it may destroy this control.
}

void ZyControl::ReleaseCapture()
{
    for (ZyControl* control = m_parent; control; control = control->m_parent)
        control->m_captureChild = nullptr;
    if (ZyWindow* window = GetWindow())
        window->CaptureMouse(false);
}

bool ZyControl::HasCapture() const { return m_parent && m_parent->m_captureChild == this && !m_captureChild; }
