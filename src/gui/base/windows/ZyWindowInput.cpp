// What the desktop tells a window, on its way to the controls.

#include "core/ZyGuardAndReport.h"
#include "core/files/ZyFile.h"
#include "gui/base/ZyCursor.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyNativeRects.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"

namespace
{
ZyNativeCursor ToNative(ZyStdCursor cursor)
{
    switch (cursor)
    {
    case ZyStdCursor::Wait:
        return ZyNativeCursor::Wait;
    case ZyStdCursor::Cross:
    case ZyStdCursor::Pen:
    case ZyStdCursor::Eraser:
    case ZyStdCursor::Selection:
        return ZyNativeCursor::Cross;
    case ZyStdCursor::IBeam:
        return ZyNativeCursor::Text;
    case ZyStdCursor::Link:
        return ZyNativeCursor::Link;
    case ZyStdCursor::No:
        return ZyNativeCursor::No;
    case ZyStdCursor::Move:
        return ZyNativeCursor::Move;
    case ZyStdCursor::Size:
        return ZyNativeCursor::ResizeAll;
    case ZyStdCursor::ArrowUD:
        return ZyNativeCursor::ResizeVertical;
    case ZyStdCursor::ArrowLR:
        return ZyNativeCursor::ResizeHorizontal;
    default:
        return ZyNativeCursor::Arrow;
    }
}
} // namespace

bool ZyWindow::HandleNativeEvent(const ZyNativeEvent& event)
{
    using Type = ZyNativeEvent::Type;
    const ZyControlHold hold(*this);
    ZyWindowSystem& system = ZyWindowSystem::Get();
    if (event.type == Type::ButtonDown)
        system.SetMouseHeld(true);
    const bool isWanted = ZyGuardAndReport("ZyWindow::HandleNativeEvent", [&] {
        switch (event.type)
        {
        case Type::MouseMove:
        case Type::ButtonDown:
        case Type::ButtonUp:
        case Type::Wheel:
            return HandleMouse(event);
        case Type::CaptureLost:
            LoseMouse();
            return true;
        case Type::MouseLeave:
            SendMouseLeave();
            return true;
        case Type::KeyDown:
        case Type::KeyUp:
        case Type::Character:
            return system.IsKeyboardEnabled() && HandleKey(event);
        case Type::Focus:
            HandleFocus(event);
            return true;
        case Type::Expose:
            if (!std::exchange(m_wasSeen, true))
                OnSeen();
            RequestPaint(ZyFromNative(event.rect));
            return true;
        case Type::Bounds:
            HandleBounds(event.rect);
            return true;
        case Type::Close:
            CloseOwnedWindows(Kind::Popup);
            if (FindShownPopup())
                Activate(); // What was typed into that dialog would be gone.
            else if (ConfirmLoss())
                Close(ZyModalValue::None);
            return true;
        case Type::Lost:
            Close(ZyModalValue::None);
            return true;
        case Type::Hide:
            // Menus would stay on the screen, dialogs wait with what was typed into them.
            m_isPaused = true;
            CloseOwnedWindows(Kind::Popup);
            return true;
        case Type::HideByHost:
            // Ardour only hides a closed editor: what it opened goes, the editor waits.
            m_isPaused = true;
            CloseOwnedWindows();
            EndTyping();
            HoldKeyboard(ZyNativeWindow::Keys::None);
            return true;
        case Type::Show:
            m_isPaused = false;
            Invalidate();
            return true;
        case Type::DragFiles:
            return FindFileTarget({event.x, event.y}) != nullptr;
        case Type::DropFiles:
            return HandleFiles(event);
        case Type::HostMissing:
            ShowError("The editor needs a window of X11, and the host has not made one yet. If the editor stays empty, "
                      "start the host with QT_QPA_PLATFORM=xcb or GDK_BACKEND=x11 in its environment.");
            return true;
        }
        return false;
    });
    // The release may have failed, or gone to somebody else.
    const bool tellsOfNoButton = (event.type == Type::MouseMove || event.type == Type::ButtonUp) &&
                                 (m_modifiers & ZySystemEvent::AnyButton) == 0;
    if (tellsOfNoButton && HoldsMouse())
        ZyGuardAndReport("ZyWindow::LoseMouse", [this] { LoseMouse(); });
    CaptureMouse(false); // Unless a press goes on.
    system.NoteRelease();
    return isWanted;
}

/// A press has one owner, which hears how it goes on and ends, whatever happens to the window meanwhile.
bool ZyWindow::HoldsMouse() const { return m_captureChild || m_pressedButton != ZyMouseButton::None || IsDragging(); }

void ZyWindow::LoseMouse()
{
    StopDragging();
    SendMouseLeave();
}

/// Whether the mouse reaches the controls while none of them is pressed. A press turns to the window, or away from it.
bool ZyWindow::AdmitMouse(const ZyNativeEvent& event)
{
    const bool isPress = event.type == ZyNativeEvent::Type::ButtonDown;
    if (FindShownPopup())
    {
        if (isPress)
            Activate();
        return false;
    }
    // A menu has the mouse wherever it is; a press beside it turns to another window.
    if (isPress && m_closesOnFocusLoss && !GetBounds().Contains({event.x, event.y}))
    {
        Close();
        return false;
    }
    if (!IsActive() && isPress)
        Activate();
    else if (!IsActive())
        return false;
    return event.type == ZyNativeEvent::Type::MouseMove || !ZyWindowSystem::Get().AreClicksGuarded();
}

bool ZyWindow::HandleMouse(const ZyNativeEvent& event)
{
    m_mouse = {event.x, event.y};
    m_modifiers = event.modifiers;
    m_isKeyLast = m_isKeyLast && event.type != ZyNativeEvent::Type::ButtonDown;
    m_isMouseResting = false;
    if (!ZyWindowSystem::Get().IsMouseEnabled() || !(HoldsMouse() || AdmitMouse(event)))
    {
        UpdateCursorAtMouse();
        return false;
    }

    const auto dispatch = [&](ZySystemEvent::Type type) {
        ZySystemEvent own = MakeEvent(type);
        own.button = static_cast<ZyMouseButton>(event.button);
        return DispatchEvent(own);
    };
    if (event.type == ZyNativeEvent::Type::MouseMove)
        return dispatch(ZySystemEvent::MouseMove);
    if (event.type == ZyNativeEvent::Type::Wheel)
        return HandleWheel(event.wheel);
    if (event.type == ZyNativeEvent::Type::ButtonUp)
        return dispatch(ZySystemEvent::ButtonUp);
    // A double click that nobody wants is one more press.
    return (event.isDoubleClick && dispatch(ZySystemEvent::DoubleClick)) || dispatch(ZySystemEvent::ButtonDown);
}

/// A turn of the wheel has one owner, whatever comes below the mouse meanwhile: whoever scrolls on to a knob must not
/// turn it as well.
bool ZyWindow::HandleWheel(int delta)
{
    constexpr std::chrono::milliseconds longestPause(300);
    constexpr int shake = 4; // Pixels that a hand on the wheel moves the mouse by.
    const ZyClock::Time last = std::exchange(m_lastWheelTime, ZyClock::Now());
    const ZyPoint way = m_mouse - m_wheelPoint;
    const bool isStill = std::abs(way.x) <= shake && std::abs(way.y) <= shake && !HoldsMouse();
    ZySystemEvent event = MakeEvent(ZySystemEvent::Wheel), move = MakeEvent(ZySystemEvent::MouseMove);
    event.wheel = delta;
    const ZyControlHold hold(m_wheelTarget.Get());
    const bool canGoOn =
        m_wheelTarget && m_wheelTarget->GetWindow() == this && m_wheelTarget->IsShowing() && m_wheelTarget->IsEnabled();
    if (isStill && m_lastWheelTime - last < longestPause && canGoOn && m_wheelTarget->HandleEvent(event))
    {
        DispatchEvent(move); // Something else may lie below the mouse now.
        return true;
    }
    m_wheelTarget = nullptr;
    m_wheelPoint = m_mouse;
    return DispatchEvent(event);
}

/// Enter, space and Escape choose, switch, open and close. Held a little long, they must not do it again, nor answer
/// the next window. Only a text takes them again and again, if they went down in it.
bool ZyWindow::IsHeldTooLong(const ZyNativeEvent& event)
{
    ZyWeakPointer<ZyControl>& target = ZyWindowSystem::Get().m_pressedKeyTarget;
    if (event.type == ZyNativeEvent::Type::KeyDown && !event.isRepeat)
        target = m_focusControl;
    const bool acts = event.key == ZyKeyEnter || event.key == ZyKeySpace || event.key == ZyKeyEscape;
    return event.isRepeat && acts && !(IsTyping() && target == m_focusControl);
}

bool ZyWindow::HandleKey(const ZyNativeEvent& event)
{
    m_mouse = {event.x, event.y};
    m_modifiers = event.modifiers;
    // awesome, dwm, and all desktops where the keyboard follows the mouse, may give it the keyboard. It only lets go of
    // what was pressed before.
    if (event.type != ZyNativeEvent::Type::KeyUp && FindShownPopup())
        return false;
    if (IsHeldTooLong(event))
        return false;
    if (event.dropsDeadKey && IsTyping()) // As elsewhere, it does nothing more: BackSpace takes back only the dead key.
        return true;
    const bool isCharacter = event.type == ZyNativeEvent::Type::Character;
    ZySystemEvent own = MakeEvent(isCharacter                                  ? ZySystemEvent::Character
                                  : event.type == ZyNativeEvent::Type::KeyDown ? ZySystemEvent::KeyDown
                                                                               : ZySystemEvent::KeyUp);
    own.key = isCharacter ? event.character : event.key;
    m_isKeyLast = true;
    const bool isHandled = DispatchEvent(own);
    if (isHandled && own.type == ZySystemEvent::KeyDown)
        MarkFocus(true);
    return isHandled;
}

void ZyWindow::HandleFocus(const ZyNativeEvent& change)
{
    const bool isGained = change.isGained;
    m_isActive = isGained;
    if (isGained && FindShownPopup())
        return Activate();
    UpdateCursorAtMouse();
    ZySystemEvent event = MakeEvent(ZySystemEvent::WindowFocus);
    event.gained = isGained;
    DispatchEvent(event);
    if (!isGained && IsEmbedded() && !FindShownPopup())
        MarkFocus(false); // The user works in the host now.
    if (change.isForHost)
        EndTyping(); // Ardour hands on the keys that it has no use for.
    // The release of a key that it holds goes to another program.
    if (const ZyControlHold hold(m_focusControl); m_focusControl)
        m_focusControl->OnWindowEvent(event);
    if (!isGained && m_closesOnFocusLoss && !FindShownPopup())
        Close();
}

ZyControl* ZyWindow::FindFileTarget(ZyPoint point)
{
    ZyControl* control = FindShownPopup() ? nullptr : &ControlFromPoint(point);
    while (control && !control->m_acceptsFiles)
        control = control->GetParent();
    return control;
}

bool ZyWindow::HandleFiles(const ZyNativeEvent& event)
{
    std::vector<ZyString> paths;
    for (const std::string& file : event.files)
        paths.push_back(ZyFile::FromNative(file));
    ZyControl* control = FindFileTarget({event.x, event.y});
    const ZyControlHold hold(control);
    return control && control->OnDropFiles(paths);
}

bool ZyWindow::PreviewEvent(ZyControl*, ZySystemEvent& event)
{
    const ZyKeyboardShortcut pressed{event.key, event.modifiers, false, true};
    switch (event.type)
    {
    case ZySystemEvent::MouseMove:
        return Drag(event.position);
    case ZySystemEvent::ButtonDown:
    case ZySystemEvent::DoubleClick:
        return IsDragging();
    case ZySystemEvent::ButtonUp:
        return event.IsLeft() && EndDrag(event.position);
    case ZySystemEvent::KeyDown:
        UpdateCursorAtMouse();
        if (!OnKeyboardShortcut.Post({{this}, pressed, event.position}))
            return false;
        // Help comes even for a key that one of the window's own shortcuts took.
        OfferHelp(event);
        return true;
    case ZySystemEvent::KeyUp:
        UpdateCursorAtMouse();
        return false;
    default:
        return false;
    }
}

bool ZyWindow::OnWindowEvent(ZySystemEvent& event)
{
    if (!event.IsButtonDown() || !event.IsLeft())
        return false;
    if (const std::uint8_t edges = HitTestBorder(event.position))
        BeginResize(edges);
    else if (IsMovable() && (!m_isDraggedByCaption || IsInCaption(event.position)))
        BeginMove(event.position);
    return IsDragging();
}

bool ZyWindow::OnCaptionDoubleClick()
{
    if (ZyControl::OnCaptionDoubleClick())
        return true;
    if ((GetCaptionButtons() & MaximizeButton) == 0)
        return false;
    IsMaximized() ? Restore() : Maximize();
    return true;
}

/// Nobody in the window has the keyboard then, but Tab goes on behind the field.
void ZyWindow::EndTyping()
{
    if (IsTyping())
        std::exchange(m_focusControl, nullptr)->Send(ZySystemEvent::FocusLost);
}

/// An editor stays open, so its user would go on typing into a field, and the host would not hear of space. The keys
/// are the host's again after Escape, an Enter that nobody wanted, and a press that moves the focus nowhere. True when
/// that ended typing.
bool ZyWindow::ShareKeys(const ZySystemEvent& event)
{
    const bool isKey = event.type == ZySystemEvent::KeyDown && (event.key == ZyKeyEscape || event.key == ZyKeyEnter);
    if (event.type == ZySystemEvent::KeyUp && event.key == m_sharingKey && m_isActive)
        HoldKeyboard(ZyNativeWindow::Keys::Some);
    if (!isKey && !event.IsButtonDown())
        return false;
    const bool isInField = IsTyping() && m_focusControl->m_captureChild; // One of its own buttons is pressed.
    if (isKey)
        m_sharingKey = event.key; // Audacity would close the editor for an Escape that is still held.
    else
        HoldKeyboard(isInField ? ZyNativeWindow::Keys::All : ZyNativeWindow::Keys::Some);
    if (m_closesOnEscape || isInField || !IsTyping())
        return false;
    EndTyping();
    return true;
}

/// For F1: shows the help of the control below the mouse; or of the one that has the keyboard, where the mouse is
/// elsewhere or has only rested since a key chose that one. True when there was a help to show it.
bool ZyWindow::OfferHelp(const ZySystemEvent& event)
{
    if (!m_hasHelpKey || event.type != ZySystemEvent::KeyDown || event.key != ZyKeyF1)
        return false;
    ZyControl* focused = HitTest(event.position) && !m_isMouseResting ? nullptr : m_focusControl;
    (focused ? *focused : ControlFromPoint(event.position)).ShowHelp();
    return ZyWindowSystem::Get().GetServices().showHelp != nullptr;
}

void ZyWindow::UpdateCursorAtMouse()
{
    if (!HitTest(m_mouse))
        return;
    const ZyControl& control = ControlFromPoint(m_mouse);
    ShowCursor(control, m_mouse - control.GetWindowPosition());
}

ZyStdCursor ZyWindow::GetCursor(ZyPoint point, const ZyCursor*&) const
{
    const std::uint8_t edges = HitTestBorder(point);
    const bool isX = (edges & (LeftEdge | RightEdge)) != 0, isY = (edges & (TopEdge | BottomEdge)) != 0;
    return isX && isY ? ZyStdCursor::Size
           : isX      ? ZyStdCursor::ArrowLR
           : isY      ? ZyStdCursor::ArrowUD
                      : ZyStdCursor::Arrow;
}

void ZyWindow::ShowCursor(const ZyControl& control, ZyPoint point)
{
    if (!m_native)
        return;
    const ZyCursor* own = nullptr;
    const auto global = ZyWindowSystem::Get().GetGlobalCursor();
    const ZyStdCursor cursor = global                       ? *global
                               : IsActive() || HoldsMouse() ? control.GetCursor(point, own)
                                                            : ZyStdCursor::Arrow;
    // Also where the style has a picture for it: under XWayland only a pointer that nobody sees can be fetched back.
    if (!own && cursor == ZyStdCursor::Hollow)
        return m_native->HideCursor();
    if (!own)
        own = GetStyle().GetStdCursor(cursor);
    if (own)
        m_native->SetCursor({own->image.GetRow(0), own->image.GetWidth(), own->image.GetHeight(), own->hotSpot.x,
                             own->hotSpot.y, own->alphaThreshold});
    else
        m_native->SetCursor(ToNative(cursor));
}
