#include "platform/linux/ZyXcbDesktop.h"

#include "platform/ZyKey.h"
#include "platform/linux/ZyXcbEmbeddedWindow.h"
#include "platform/linux/ZyXcbTopLevelWindow.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <ranges>
#include <utility>

#include <xcb/randr.h>
#include <xcb/xcbext.h>
#include <xcb/xinput.h>

using namespace std::chrono_literals;

namespace
{
constexpr xcb_timestamp_t doubleClickTime = 400;
constexpr int doubleClickDistance = 4;

template <typename Event>
const Event& As(const xcb_generic_event_t& event)
{
    return reinterpret_cast<const Event&>(event);
}

std::uint8_t GetModifiers(std::uint16_t state)
{
    static constexpr std::pair<std::uint16_t, ZyNativeEvent::Modifier> bits[]{
        {XCB_BUTTON_MASK_1, ZyNativeEvent::LeftButton},
        {XCB_BUTTON_MASK_2, ZyNativeEvent::MiddleButton},
        {XCB_BUTTON_MASK_3, ZyNativeEvent::RightButton},
        {XCB_MOD_MASK_CONTROL, ZyNativeEvent::Control},
        {XCB_MOD_MASK_1, ZyNativeEvent::Alt},
        {XCB_MOD_MASK_SHIFT, ZyNativeEvent::Shift},
    };
    std::uint8_t modifiers = 0;
    for (const auto& [bit, modifier] : bits)
        if (state & bit)
            modifiers |= modifier;
    return modifiers;
}

std::uint8_t GetButton(xcb_button_t number)
{
    switch (number)
    {
    case 1:
        return ZyNativeEvent::LeftButton;
    case 2:
        return ZyNativeEvent::MiddleButton;
    case 3:
        return ZyNativeEvent::RightButton;
    }
    return 0;
}
} // namespace

std::unique_ptr<ZyDesktop> ZyDesktop::Open() { return std::make_unique<ZyXcbDesktop>(); }

ZyXcbDesktop::ZyXcbDesktop()
    : m_keyboard(m_connection),
      m_cursors(m_connection),
      m_clipboard(m_connection),
      m_dropTarget(m_connection, m_clipboard,
                   [this](xcb_window_t window, int x, int y, auto files) {
                       return TellOfFiles(window, x, y, std::move(files));
                   }),
      m_graphicsContext(xcb_generate_id(m_connection)),
      m_grabAgain([this] { UpdateGrabs(); }),
      m_awaitReturn([this] { LeaveIfGone(); })
{
    const std::uint32_t exposures = 0;
    xcb_create_gc(m_connection, m_graphicsContext, m_connection.GetRoot(), XCB_GC_GRAPHICS_EXPOSURES, &exposures);
    m_source.emplace(m_connection.GetDescriptor(), [this] { return HandleNextEvent(); });
}

ZyXcbDesktop::~ZyXcbDesktop() { xcb_free_gc(m_connection, m_graphicsContext); }

std::unique_ptr<ZyNativeWindow> ZyXcbDesktop::CreateWindow(const ZyNativeWindow::Options& options,
                                                           ZyNativeWindowHandler& handler)
{
    if (options.kind == ZyNativeWindow::Kind::Embedded)
        return std::make_unique<ZyXcbEmbeddedWindow>(*this, options, handler);
    return std::make_unique<ZyXcbTopLevelWindow>(*this, options, handler);
}

void ZyXcbDesktop::Add(ZyXcbWindow& window)
{
    m_windows[static_cast<xcb_window_t>(window.GetHandle())] = &window;
    m_lastPress.openedSince.push_back(window.GetHandle());
}

void ZyXcbDesktop::Remove(ZyXcbWindow& window)
{
    Release(window);
    m_windows.erase(static_cast<xcb_window_t>(window.GetHandle()));
}

bool ZyXcbDesktop::TellOfFiles(xcb_window_t window, int x, int y, std::vector<std::string> files)
{
    ZyXcbWindow* target = Find(window);
    if (!target)
        return false;
    const auto bounds = target->GetBounds();
    ZyNativeEvent event{files.empty() ? ZyNativeEvent::Type::DragFiles : ZyNativeEvent::Type::DropFiles};
    event.x = x - bounds.x;
    event.y = y - bounds.y;
    event.files = std::move(files);
    return target->Tell(event);
}

ZyXcbWindow* ZyXcbDesktop::Find(xcb_window_t window) const
{
    const auto found = m_windows.find(window);
    return found != m_windows.end() ? found->second : nullptr;
}

bool ZyXcbDesktop::HasWindowManager()
{
    const auto check = m_connection.ReadProperty(m_connection.GetRoot(), "_NET_SUPPORTING_WM_CHECK").GetNumbers();
    return !check.empty() && m_connection.ReadProperty(check.front(), "_NET_SUPPORTING_WM_CHECK").type != XCB_NONE;
}

void ZyXcbDesktop::AddPopup(ZyXcbWindow& popup)
{
    std::erase(m_popups, &popup);
    m_popups.push_back(&popup);
    UpdateGrabs();
}

void ZyXcbDesktop::Release(ZyXcbWindow& window)
{
    const bool wasPopup = std::erase(m_popups, &window) > 0;
    const bool wasCapturing = IsCapturing(window);
    if (wasCapturing)
        m_capture = nullptr;
    if (wasPopup || wasCapturing)
        UpdateGrabs();
}

void ZyXcbDesktop::Capture(ZyXcbWindow* window)
{
    m_capture = window;
    UpdateGrabs();
}

void ZyXcbDesktop::EndCapture()
{
    ZyXcbWindow* window = std::exchange(m_capture, nullptr);
    if (!window)
        return;
    UpdateGrabs();
    window->Tell(ZyNativeEvent::Type::CaptureLost);
}

// The display refuses while another program still holds the mouse, as a host does until its button is released.
void ZyXcbDesktop::UpdateGrabs()
{
    m_grabAgain.Stop();
    const auto* popup = m_popups.empty() ? nullptr : m_popups.back();
    const auto* holder = m_capture ? m_capture : popup;
    const auto* typist = !popup && m_capture && m_capture->LeavesKeyboardToHost() ? m_capture : popup;
    if (!holder)
        xcb_ungrab_pointer(m_connection, XCB_CURRENT_TIME);
    if (!typist)
        xcb_ungrab_keyboard(m_connection, XCB_CURRENT_TIME);
    bool isRefused = false;
    if (holder)
    {
        constexpr std::uint16_t events = XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE |
                                         XCB_EVENT_MASK_POINTER_MOTION | XCB_EVENT_MASK_LEAVE_WINDOW;
        const auto request =
            xcb_grab_pointer(m_connection, 1, static_cast<xcb_window_t>(holder->GetHandle()), events,
                             XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC, XCB_NONE, XCB_NONE, XCB_CURRENT_TIME);
        const ZyXcbPointer<xcb_grab_pointer_reply_t> reply(xcb_grab_pointer_reply(m_connection, request, nullptr));
        isRefused = !reply || reply->status != XCB_GRAB_STATUS_SUCCESS;
    }
    if (typist)
    {
        const auto request = xcb_grab_keyboard(m_connection, 1, static_cast<xcb_window_t>(typist->GetHandle()),
                                               XCB_CURRENT_TIME, XCB_GRAB_MODE_ASYNC, XCB_GRAB_MODE_ASYNC);
        const ZyXcbPointer<xcb_grab_keyboard_reply_t> reply(xcb_grab_keyboard_reply(m_connection, request, nullptr));
        isRefused = isRefused || !reply || reply->status != XCB_GRAB_STATUS_SUCCESS;
    }
    if (isRefused)
        m_grabAgain.Start(20ms);
    xcb_flush(m_connection);
}

bool ZyXcbDesktop::HandleNextEvent()
{
    // Sending may read events as well, which the descriptor then no longer shows.
    xcb_flush(m_connection);
    ZyXcbEvent event = m_connection.PollEvent();
    if (!event)
    {
        if (IsLost())
            HandleLostDisplay();
        return false;
    }
    SkipToNewestMove(event);
    Dispatch(*event);
    return true;
}

void ZyXcbDesktop::HandleLostDisplay()
{
    m_source.reset();
    const auto windows = m_windows;
    for (const auto& [id, window] : windows)
        if (Find(id))
            window->Tell(ZyNativeEvent::Type::Lost);
}

void ZyXcbDesktop::SkipToNewestMove(ZyXcbEvent& event)
{
    const auto isMove = [](const ZyXcbEvent& candidate) { return ZyGetEventType(*candidate) == XCB_MOTION_NOTIFY; };
    const auto getMove = [](const ZyXcbEvent& move) { return As<xcb_motion_notify_event_t>(*move); };
    m_skippedMoves.clear();
    while (isMove(event))
    {
        ZyXcbEvent next = m_connection.PollEvent();
        if (next && (!isMove(next) || getMove(next).event != getMove(event).event))
            m_connection.ReturnEvent(std::exchange(next, nullptr));
        if (!next)
            break;
        m_skippedMoves.emplace_back(getMove(event).root_x, getMove(event).root_y);
        event = std::move(next);
    }
    for (auto& [x, y] : m_skippedMoves)
    {
        x -= getMove(event).root_x;
        y -= getMove(event).root_y;
    }
}

void ZyXcbDesktop::Dispatch(const xcb_generic_event_t& event)
{
    const std::uint8_t type = ZyGetEventType(event);
    switch (type)
    {
    case 0: // An error: a request came too late, mostly because the host had destroyed its window.
        return;
    case XCB_BUTTON_PRESS:
    case XCB_BUTTON_RELEASE:
        return HandleButton(As<xcb_button_press_event_t>(event), type == XCB_BUTTON_PRESS);
    case XCB_MOTION_NOTIFY:
        return HandleMove(As<xcb_motion_notify_event_t>(event));
    case XCB_ENTER_NOTIFY:
        return m_awaitReturn.Stop();
    case XCB_LEAVE_NOTIFY:
        return HandleLeave(As<xcb_leave_notify_event_t>(event));
    case XCB_KEY_PRESS:
    case XCB_KEY_RELEASE:
        return HandleKey(As<xcb_key_press_event_t>(event), type == XCB_KEY_PRESS);
    case XCB_KEYMAP_NOTIFY:
        return HandleKeyStates(As<xcb_keymap_notify_event_t>(event));
    case XCB_FOCUS_IN:
    case XCB_FOCUS_OUT:
        return HandleFocus(event, type == XCB_FOCUS_IN);
    case XCB_EXPOSE:
        return HandleExpose(As<xcb_expose_event_t>(event));
    case XCB_CLIENT_MESSAGE:
        return HandleMessage(As<xcb_client_message_event_t>(event));
    default:
        if (!m_keyboard.HandleLayoutChange(event) && !m_clipboard.HandleEvent(event))
            HandleChange(event);
    }
}

ZyXcbWindow* ZyXcbDesktop::FindMouseTarget(xcb_window_t below) const
{
    ZyXcbWindow* window = Find(below);
    if (m_capture)
        return m_capture;
    const bool isMenu = window && window->GetKind() == ZyNativeWindow::Kind::Popup;
    return m_popups.empty() || isMenu ? window : m_popups.back();
}

namespace
{
/// The event may come from another window than the target. During a drag it may also be older than the target's last
/// move, so that only its place on the screen fits the bounds that the target knows.
template <typename MouseEvent>
ZyNativeEvent MakeEvent(ZyNativeEvent::Type type, const MouseEvent& source, const ZyXcbWindow& target)
{
    ZyNativeEvent event{type};
    event.x = source.event_x;
    event.y = source.event_y;
    if (target.GetHandle() != source.event || target.GetKind() != ZyNativeWindow::Kind::Embedded)
    {
        const auto bounds = target.GetBounds();
        event.x = source.root_x - bounds.x;
        event.y = source.root_y - bounds.y;
    }
    event.modifiers = GetModifiers(source.state);
    return event;
}

bool IsButtonHeld(std::uint16_t state) { return state & (XCB_BUTTON_MASK_1 | XCB_BUTTON_MASK_2 | XCB_BUTTON_MASK_3); }
} // namespace

/// While nobody drags a window, each event of the mouse tells where it is.
template <typename MouseEvent>
void ZyXcbDesktop::NotePlace(const MouseEvent& event)
{
    if (ZyXcbWindow* window = Find(event.event); window && !IsButtonHeld(event.state))
        window->HandlePlace(event.root_x - event.event_x, event.root_y - event.event_y);
}

bool ZyXcbDesktop::IsSecondHalf(const Press& press) const
{
    return press.button == m_lastPress.button && press.time - m_lastPress.time <= doubleClickTime &&
           std::abs(press.x - m_lastPress.x) <= doubleClickDistance &&
           std::abs(press.y - m_lastPress.y) <= doubleClickDistance;
}

void ZyXcbDesktop::NoteInput(xcb_timestamp_t time)
{
    m_time = time;
    m_lastInput = ZyClock::Now();
}

void ZyXcbDesktop::HandleButton(const xcb_button_press_event_t& event, bool isPress)
{
    NoteInput(event.time);
    NotePlace(event);
    ZyXcbWindow* target = FindMouseTarget(event.event);
    if (!target)
        return;
    if (event.detail == XCB_BUTTON_INDEX_4 || event.detail == XCB_BUTTON_INDEX_5)
    {
        ZyNativeEvent wheel = MakeEvent(ZyNativeEvent::Type::Wheel, event, *target);
        wheel.wheel = event.detail == XCB_BUTTON_INDEX_4 ? 120 : -120;
        if (isPress)
            target->Tell(wheel);
        return;
    }
    using Type = ZyNativeEvent::Type;
    ZyNativeEvent change = MakeEvent(isPress ? Type::ButtonDown : Type::ButtonUp, event, *target);
    change.button = GetButton(event.detail);
    if (change.button == 0)
        return;
    if (!isPress)
        change.modifiers &= static_cast<std::uint8_t>(~change.button);
    else
    {
        change.modifiers |= change.button;
        m_keyboard.ForgetDeadKey();
        const Press press{target->GetHandle(), change.button, event.time, event.root_x, event.root_y, {}};
        const bool isSecondHalf = IsSecondHalf(press);
        // What the first half has opened may lie below the mouse, but the second is not meant for that.
        const bool isLost = isSecondHalf && std::ranges::count(m_lastPress.openedSince, event.event) > 0;
        change.isDoubleClick = isSecondHalf && press.window == m_lastPress.window;
        m_lastPress = isLost || change.isDoubleClick ? Press{} : press;
        if (isLost)
            return;
    }
    target->Tell(change);
}

void ZyXcbDesktop::HandleMove(const xcb_motion_notify_event_t& event)
{
    NotePlace(event);
    const xcb_window_t previous = m_hovered;
    ZyXcbWindow* target = FindMouseTarget(event.event);
    m_hovered = target ? static_cast<xcb_window_t>(target->GetHandle()) : XCB_NONE;
    if (auto* left = Find(previous); left && left != target)
        left->Tell(MakeEvent(ZyNativeEvent::Type::MouseLeave, event, *left));
    if (auto* hovered = Find(m_hovered)) // It may be gone by now.
        hovered->Tell(MakeEvent(ZyNativeEvent::Type::MouseMove, event, *hovered));
}

// A menu and whoever has captured the mouse go on hearing of it outside. openbox, i3 and xfwm4 take the mouse for a
// moment at each press, and xfwm4 at each notch of the wheel as well, to see whether it is meant for them.
void ZyXcbDesktop::HandleLeave(const xcb_leave_notify_event_t& event)
{
    ZyXcbWindow* left = Find(event.event);
    const bool isStillDragged = IsButtonHeld(event.state) && event.mode != XCB_NOTIFY_MODE_UNGRAB;
    if (!left || isStillDragged || event.event != m_hovered || left == FindMouseTarget(XCB_NONE))
        return;
    if (event.mode == XCB_NOTIFY_MODE_GRAB && m_popups.empty())
        return m_awaitReturn.Start(100ms);
    m_hovered = XCB_NONE;
    left->Tell(MakeEvent(ZyNativeEvent::Type::MouseLeave, event, *left));
}

/// Nothing tells when the mouse is free again, but not back.
void ZyXcbDesktop::LeaveIfGone()
{
    if (m_hovered == FindWindowAtMouse())
        return;
    m_awaitReturn.Stop();
    if (ZyXcbWindow* left = Find(std::exchange(m_hovered, XCB_NONE)))
        left->Tell(ZyNativeEvent::Type::MouseLeave);
}

xcb_window_t ZyXcbDesktop::FindWindowAtMouse() const
{
    xcb_window_t window = m_connection.GetRoot();
    while (true)
    {
        const ZyXcbPointer<xcb_query_pointer_reply_t> mouse(
            xcb_query_pointer_reply(m_connection, xcb_query_pointer(m_connection, window), nullptr));
        if (!mouse || mouse->child == XCB_NONE)
            return window;
        window = mouse->child;
    }
}

/// On Wayland a menu hears of no click beside our windows: there the host, or the dialog, only loses the keyboard. What
/// a closed dialog has lost says nothing: the menu that had opened it may be back by now.
void ZyXcbDesktop::HandleFocus(const xcb_generic_event_t& event, bool isGained)
{
    const auto& change = As<xcb_focus_in_event_t>(event);
    m_isKeyReturned = isGained && change.mode == XCB_NOTIFY_MODE_UNGRAB;
    if (change.mode == XCB_NOTIFY_MODE_GRAB || change.mode == XCB_NOTIFY_MODE_UNGRAB)
        return;
    const bool isKeyboard = change.detail < XCB_NOTIFY_DETAIL_POINTER; // Not only the mouse, in the window below it.
    if (!isGained && isKeyboard)
        m_keyboard.ForgetDeadKey();
    if (ZyXcbWindow* window = Find(change.event); window && isKeyboard)
        window->HandleFocusChange(isGained);
    else if (isGained && isKeyboard)
        HandleStructureEvent(event, change.event);
    const ZyXcbWindow* newest = m_popups.empty() ? nullptr : m_popups.back();
    if (isGained || !newest || change.event != newest->FindTopLevel() || newest->HasHostFocus())
        return;
    const auto popups = m_popups;
    for (ZyXcbWindow* popup : popups | std::views::reverse)
        if (std::ranges::find(m_popups, popup) != m_popups.end())
            popup->Tell(ZyNativeEvent::Type::Focus);
}

namespace
{
/// By another program, not by the keyboard.
bool IsSent(const xcb_key_press_event_t& event) { return event.response_type & 0x80; }

std::uint8_t GetModifierOfKey(std::uint32_t key)
{
    switch (key)
    {
    case ZyKeyShift:
        return ZyNativeEvent::Shift;
    case ZyKeyControl:
        return ZyNativeEvent::Control;
    case ZyKeyAlt:
        return ZyNativeEvent::Alt;
    }
    return 0;
}
} // namespace

/// Comes whenever a window gets the keyboard or the mouse: keys may have been pressed or let go in another program. One
/// that only listens, such as for shortcuts, lets us have the press after this.
void ZyXcbDesktop::HandleKeyStates(const xcb_keymap_notify_event_t& event)
{
    constexpr std::uint32_t firstCode = 8, codeCount = 256;
    const auto isHeld = [&event](std::uint32_t code) {
        return (event.keys[(code - firstCode) / 8] & 1 << code % 8) != 0;
    };
    const bool isPressToCome = std::exchange(m_isKeyReturned, false);
    for (std::uint32_t code = firstCode; code < codeCount; ++code)
        if (!isHeld(code) || !isPressToCome)
            m_heldKeys.Follow(code, isHeld(code));
}

void ZyXcbDesktop::HandleKey(const xcb_key_press_event_t& event, bool isPress)
{
    NoteInput(event.time);
    const auto id = m_popups.empty() ? event.event : static_cast<xcb_window_t>(m_popups.back()->GetHandle());
    const auto tell = [&](const ZyNativeEvent& change) { return Find(id) && Find(id)->Tell(change); };
    if (!Find(id))
        return;

    using Type = ZyNativeEvent::Type;
    ZyNativeEvent change = MakeEvent(isPress ? Type::KeyDown : Type::KeyUp, event, *Find(id));
    change.key = m_keyboard.GetKey(event);
    using Change = ZyHeldKeys::Change;
    const Change step = isPress && IsSent(event) ? Change::Press : m_heldKeys.GetChange(event.detail, isPress);
    change.isRepeat = step == Change::Repeat;
    const auto ownModifier = GetModifierOfKey(change.key);
    change.modifiers =
        static_cast<std::uint8_t>(isPress ? change.modifiers | ownModifier : change.modifiers & ~ownModifier);
    const bool wasComposing = m_keyboard.IsComposing();
    const std::u32string characters = isPress ? m_keyboard.TakeCharacters(event) : std::u32string();
    // A host would offer a dead key to us again, as a character of its own.
    const bool isComposing = isPress && m_keyboard.IsComposing();
    change.dropsDeadKey = isPress && wasComposing && !isComposing && characters.empty();
    const bool isWanted = m_heldKeys.Tell(event.detail, step, [&] {
        bool isKeyWanted = tell(change) || isComposing;
        change.type = Type::Character;
        for (const char32_t character : characters)
        {
            change.character = character;
            isKeyWanted |= tell(change);
        }
        return isKeyWanted;
    });

    // A host that sends us its keys must not get them back.
    if (auto* window = Find(id); window && !isWanted && !IsSent(event))
        window->PassKeyToHost(event);
}

void ZyXcbDesktop::HandleExpose(const xcb_expose_event_t& event)
{
    ZyNativeEvent change{ZyNativeEvent::Type::Expose};
    change.rect = {event.x, event.y, event.width, event.height};
    if (auto* window = Find(event.window))
        window->Tell(change);
}

void ZyXcbDesktop::HandleMessage(const xcb_client_message_event_t& message)
{
    const bool isClosing = message.type == m_connection.GetAtom("WM_PROTOCOLS") &&
                           message.data.data32[0] == m_connection.GetAtom("WM_DELETE_WINDOW");
    if (!isClosing)
    {
        m_dropTarget.HandleMessage(message);
        return;
    }
    NoteInput(message.data.data32[1]); // The window manager refuses what the user wished before that.
    if (auto* window = Find(message.window))
        window->Tell(ZyNativeEvent::Type::Close);
}

/// What a window manager or a host did to a window.
void ZyXcbDesktop::HandleChange(const xcb_generic_event_t& event)
{
    static constexpr std::uint8_t types[]{XCB_DESTROY_NOTIFY, XCB_UNMAP_NOTIFY, XCB_MAP_NOTIFY, XCB_REPARENT_NOTIFY,
                                          XCB_CONFIGURE_NOTIFY};
    if (std::ranges::find(types, ZyGetEventType(event)) != std::end(types))
        HandleStructureEvent(event, As<xcb_map_notify_event_t>(event).window); // All of them have it at this place.
    else if (const auto& change = As<xcb_property_notify_event_t>(event);
             ZyGetEventType(event) == XCB_PROPERTY_NOTIFY &&
             (change.atom == m_connection.GetAtom("WM_STATE") ||
              change.atom == m_connection.GetAtom(ZyXcbWindow::userTime)))
        HandleStructureEvent(event, change.window);
}

void ZyXcbDesktop::HandleStructureEvent(const xcb_generic_event_t& event, xcb_window_t changed)
{
    const auto windows = m_windows;
    for (const auto& [id, window] : windows)
        if (Find(id))
            window->HandleStructureEvent(event, changed);
}

std::vector<ZyNativeRect> ZyXcbDesktop::GetScreens() const
{
    std::vector<ZyNativeRect> screens;
    ZyXcbPointer<xcb_randr_get_monitors_reply_t> reply;
    if (m_connection.Has(xcb_randr_id))
        reply.reset(xcb_randr_get_monitors_reply(
            m_connection, xcb_randr_get_monitors(m_connection, m_connection.GetRoot(), 1), nullptr));
    if (reply)
        for (auto monitor = xcb_randr_get_monitors_monitors_iterator(reply.get()); monitor.rem;
             xcb_randr_monitor_info_next(&monitor))
        {
            const auto& info = *monitor.data;
            screens.insert(info.primary ? screens.begin() : screens.end(), {info.x, info.y, info.width, info.height});
        }
    const auto& whole = m_connection.GetScreen();
    if (screens.empty())
        screens.push_back({0, 0, whole.width_in_pixels, whole.height_in_pixels});
    return screens;
}

namespace
{
/// 0 inside of it.
double GetDistance(const ZyNativeRect& screen, int x, int y)
{
    const int dx = std::max({screen.x - x, x - (screen.x + screen.width - 1), 0});
    const int dy = std::max({screen.y - y, y - (screen.y + screen.height - 1), 0});
    return std::hypot(dx, dy);
}

std::vector<ZyNativeRect> ToRects(const std::vector<std::uint32_t>& numbers)
{
    std::vector<ZyNativeRect> rects;
    for (auto rect = numbers.begin(); numbers.end() - rect >= 4; rect += 4)
        rects.push_back({static_cast<int>(rect[0]), static_cast<int>(rect[1]), static_cast<int>(rect[2]),
                         static_cast<int>(rect[3])});
    return rects;
}

/// What takes that part of the screen's width or height, such as a half, is no panel of its.
ZyNativeRect RemovePanels(const ZyNativeRect& screen, const ZyNativeRect& area, int part)
{
    const auto getPanel = [part](int size, int length) { return size > 0 && size < length / part ? size : 0; };
    const int left = getPanel(area.x - screen.x, screen.width), top = getPanel(area.y - screen.y, screen.height);
    const int right = getPanel(screen.x + screen.width - area.x - area.width, screen.width);
    const int bottom = getPanel(screen.y + screen.height - area.y - area.height, screen.height);
    return {screen.x + left, screen.y + top, screen.width - left - right, screen.height - top - bottom};
}
} // namespace

/// GNOME tells what panels leave of each screen. Others only tell what they leave of all together: there, a panel of a
/// screen that begins farther in seems to take much of this one.
ZyNativeRect ZyXcbDesktop::GetWorkArea(int x, int y) const
{
    const auto read = [this](const std::string& property) {
        return ToRects(m_connection.ReadProperty(m_connection.GetRoot(), property).GetNumbers());
    };
    const auto screens = GetScreens();
    const auto screen = std::ranges::min(screens, {}, [=](const auto& one) { return GetDistance(one, x, y); });
    if (screens.size() > 1)
        for (const ZyNativeRect& area : read("_GTK_WORKAREAS_D0"))
            if (GetDistance(screen, area.x, area.y) == 0)
                return RemovePanels(screen, area, 2);
    const auto areas = read("_NET_WORKAREA");
    if (areas.empty())
        return screen;
    // After a change of the scale, KWin 6.7 tells an area in other pixels: it ends far from both edges.
    const auto& area = areas.front();
    const bool reachesEdge =
        area.x + area.width >= screen.x + screen.width || area.y + area.height >= screen.y + screen.height;
    return RemovePanels(screen, area, screens.size() == 1 && reachesEdge ? 2 : 10);
}

ZyNativeRect ZyXcbDesktop::GetPrimaryWorkArea() const
{
    const auto primary = GetScreens().front();
    return GetWorkArea(primary.x, primary.y);
}

ZyNativeEvent ZyXcbDesktop::GetMouse() const
{
    const auto request = xcb_query_pointer(m_connection, m_connection.GetRoot());
    const ZyXcbPointer<xcb_query_pointer_reply_t> reply(xcb_query_pointer_reply(m_connection, request, nullptr));
    ZyNativeEvent mouse{ZyNativeEvent::Type::MouseMove};
    if (reply)
    {
        mouse.x = reply->root_x;
        mouse.y = reply->root_y;
        mouse.modifiers = GetModifiers(reply->mask);
    }
    return mouse;
}

void ZyXcbDesktop::SetMousePosition(int x, int y)
{
    xcb_warp_pointer(m_connection, XCB_NONE, m_connection.GetRoot(), 0, 0, 0, 0, static_cast<std::int16_t>(x),
                     static_cast<std::int16_t>(y));
    xcb_flush(m_connection);
}

/// Without a window, the place counts from the pointer.
bool ZyXcbDesktop::HoldMouse()
{
    if (!TellsMouseMoves())
        return false;
    xcb_warp_pointer(m_connection, XCB_NONE, XCB_NONE, 0, 0, 0, 0, 0, 0);
    xcb_flush(m_connection);
    return true;
}

/// Wayland would hold any other mouse for good. The display's own pointer has the axes of what has moved it last. Asked
/// for by hand, since many desktops lack the library.
bool ZyXcbDesktop::TellsMouseMoves() const
{
    static xcb_extension_t input{"XInputExtension", 0};
    if (!m_connection.Has(input))
        return true;
    const xcb_protocol_request_t kind{1, &input, XCB_INPUT_XI_QUERY_DEVICE, 0};
    xcb_input_xi_query_device_request_t request{0, 0, 0, XCB_INPUT_DEVICE_ALL_MASTER, {}};
    std::array<iovec, 3> parts{{{}, {}, {&request, sizeof request}}}; // The library uses the first two.
    const unsigned number = xcb_send_request(m_connection, XCB_REQUEST_CHECKED, &parts[2], &kind);
    const ZyXcbPointer<void> reply(xcb_wait_for_reply(m_connection, number, nullptr));
    if (!reply)
        return true;
    const auto* pointer = reinterpret_cast<const xcb_input_xi_device_info_t*>(
        static_cast<const xcb_input_xi_query_device_reply_t*>(reply.get()) + 1);
    const auto* part = reinterpret_cast<const std::uint32_t*>(pointer + 1) + (pointer->name_len + 3) / 4;
    for (int i = 0; i < pointer->num_classes; ++i)
    {
        const auto* axis = reinterpret_cast<const xcb_input_valuator_class_t*>(part);
        if (axis->type == XCB_INPUT_DEVICE_CLASS_TYPE_VALUATOR)
            return axis->mode == XCB_INPUT_VALUATOR_MODE_RELATIVE;
        part += axis->len;
    }
    return true;
}

std::optional<std::string> ZyXcbDesktop::ReadClipboard(const std::string& format) { return m_clipboard.Read(format); }

void ZyXcbDesktop::WriteClipboard(const std::string& format, std::string data)
{
    m_clipboard.Write(format, std::move(data));
}
