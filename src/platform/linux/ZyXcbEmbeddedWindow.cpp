#include "platform/linux/ZyXcbEmbeddedWindow.h"

#include <algorithm>
#include <span>
#include <utility>

using namespace std::chrono_literals;

namespace
{
constexpr auto attemptInterval = 20ms;
constexpr int mostAttempts = 10s / attemptInterval; ///< A host may be that busy with a project.
constexpr std::uint32_t withdrawn = 0, iconic = 3;  ///< The host has hidden its window, or the window manager has.
constexpr auto answerTime = 2s;                     ///< For a host that sizes its window after the editor.
} // namespace

ZyXcbEmbeddedWindow::ZyXcbEmbeddedWindow(ZyXcbDesktop& desktop, const Options& options, ZyNativeWindowHandler& handler)
    : ZyXcbWindow(desktop, options, handler), m_host(static_cast<xcb_window_t>(options.hostWindow))
{
    if (!Embed())
        m_embedAgain.Start(attemptInterval);
}

ZyXcbEmbeddedWindow::~ZyXcbEmbeddedWindow() { HoldKeyboard(Keys::None); }

bool ZyXcbEmbeddedWindow::Embed()
{
    if (!Create(m_host))
        return false;
    m_connection.WriteProperty(m_window, "_XEMBED_INFO", "_XEMBED_INFO", {0, 1});
    m_hostLook = {.host = GetHostSize()};
    AnnounceToFiles();
    SetTitle(m_options.title);
    if (IsVisible())
        Map();
    return true;
}

/// The host's window may come later still, but the user must not look at an empty one meanwhile.
void ZyXcbEmbeddedWindow::AwaitHostWindow()
{
    if (Embed())
        return m_embedAgain.Stop();
    if (++m_failedAttempts != mostAttempts)
        return;
    m_embedAgain.Start(1s);
    Tell(ZyNativeEvent::Type::HostMissing);
}

void ZyXcbEmbeddedWindow::Map()
{
    ZyXcbWindow::Map();
    WatchAncestors();
}

void ZyXcbEmbeddedWindow::WatchAncestors()
{
    m_ancestors = FindAncestors(m_window);
    if (m_ancestors.empty()) // A host may take it out of one of its windows before it puts it into another.
        return;
    const std::uint32_t changes = XCB_EVENT_MASK_PROPERTY_CHANGE;
    xcb_change_window_attributes(m_connection, FindUserTimeWindow(), XCB_CW_EVENT_MASK, &changes);
    const std::uint32_t events = changes | XCB_EVENT_MASK_STRUCTURE_NOTIFY | XCB_EVENT_MASK_FOCUS_CHANGE;
    for (const xcb_window_t ancestor : m_ancestors)
        xcb_change_window_attributes(m_connection, ancestor, XCB_CW_EVENT_MASK, &events);
}

/// A window manager activates only the host's window, and takes its time.
void ZyXcbEmbeddedWindow::Activate()
{
    m_keyboard.Expect();
    ShareKeyboard();
    ZyXcbWindow::Activate();
}

void ZyXcbEmbeddedWindow::SetBounds(const ZyNativeRect& bounds)
{
    ZyXcbWindow::SetBounds(bounds);
    m_requestedSize.reset();
    if (m_seen && m_followed < *m_seen + answerTime && ZyClock::Now() < m_followed + answerTime)
    {
        // While it opens, the host may tell a size before it is known what its window makes of that. So look again.
        // Later the window may only be late.
        m_hostLook.isFirst = true;
        m_hostLook.isGuess = false;
        m_awaitHostSize.Start(attemptInterval);
    }
}

ZyNativeRect ZyXcbEmbeddedWindow::GetBounds() const
{
    const auto request = xcb_translate_coordinates(m_connection, m_window, m_connection.GetRoot(), 0, 0);
    const ZyXcbPointer<xcb_translate_coordinates_reply_t> position(
        xcb_translate_coordinates_reply(m_connection, request, nullptr));
    return position ? ZyNativeRect{position->dst_x, position->dst_y, m_bounds.width, m_bounds.height} : m_bounds;
}

/// A host's window stands for the editor only once that is seen in it.
void ZyXcbEmbeddedWindow::AnnounceToFiles()
{
    ZyXcbWindow::AnnounceToFiles();
    if (m_acceptsFiles && m_seen)
        m_desktop.GetDropTarget().ActFor(FindTopLevel(), m_window);
}

ZyHostKeyboard::Owner ZyXcbEmbeddedWindow::GetKeyboardOwner() const
{
    using Owner = ZyHostKeyboard::Owner;
    const xcb_window_t focus = GetFocus();
    if (focus == m_window)
        return Owner::Editor;
    if (!m_keyboard.MayTake())
        return Owner::Other; // On a slow display, the rest takes time.
    if (!IsInHost(focus) || GetMapState(m_window) != XCB_MAP_STATE_VIEWABLE)
        return Owner::Other;
    if (m_desktop.Find(focus))
        return Owner::Neighbour;
    return IsMouseBeside() ? Owner::HostAtMouse : Owner::Host;
}

/// In the host's window.
bool ZyXcbEmbeddedWindow::IsMouseBeside() const
{
    const xcb_window_t pointed = m_desktop.FindWindowAtMouse();
    return pointed != m_window && IsInHost(pointed);
}

void ZyXcbEmbeddedWindow::HoldKeyboard(Keys keys)
{
    m_keyboard.Meet(IsHostDeaf());
    MoveKeyboard(m_keyboard.Want(keys, GetFocus() == m_window));
    if (LeavesKeyboardToHost() && m_desktop.IsCapturing(*this))
        m_desktop.Capture(this); // A drag that began while somebody typed here goes on to hear the keys.
}

/// Returns whether it stays where it is.
bool ZyXcbEmbeddedWindow::ShareKeyboard()
{
    const auto step = m_keyboard.Follow(GetKeyboardOwner());
    MoveKeyboard(step);
    return step == ZyHostKeyboard::Step::None;
}

void ZyXcbEmbeddedWindow::MoveKeyboard(ZyHostKeyboard::Step step)
{
    using Step = ZyHostKeyboard::Step;
    SelectKeys();
    if (step == Step::Take)
    {
        const xcb_window_t focus = GetFocus();
        if (focus != m_window)
            m_previousFocus = m_desktop.Find(focus) ? FindTopLevel() : focus; // Another editor would go on typing.
        // Audacity 4 hears keys only while Qt takes a window of its own for the active one. That is the one around the
        // editor if the keyboard passes it on its way here, but none if it comes from there.
        if (const xcb_window_t host = FindTopLevel(); focus != host && std::ranges::count(m_ancestors, focus) > 0)
        {
            xcb_set_input_focus(m_connection, XCB_INPUT_FOCUS_PARENT, host, XCB_CURRENT_TIME);
            SetFocus(m_window, XCB_CURRENT_TIME);
        }
        MoveFocus(m_window);
    }
    else if (step == Step::GiveBack && m_previousFocus != XCB_NONE)
        MoveFocus(std::exchange(m_previousFocus, XCB_NONE));
    else if (step == Step::Ask)
    {
        constexpr std::uint32_t requestFocus = 3;
        m_connection.SendMessage(m_host, m_host, "_XEMBED", {m_desktop.GetTime(), requestFocus, 0, 0, 0});
        xcb_flush(m_connection);
    }
}

/// As of the user's last input. The display refuses that if the keyboard has moved since, as when a window manager
/// gives it to the host because of the same click. Between the host and this window the input counts all the same.
void ZyXcbEmbeddedWindow::MoveFocus(xcb_window_t window) const
{
    SetFocus(window, m_desktop.GetTime());
    if (GetFocus() != window && HasHostFocus())
        SetFocus(window, XCB_CURRENT_TIME);
}

/// GTK and Qt keep the time of the user's last input in a window inside their own where the window manager reads that.
xcb_window_t ZyXcbEmbeddedWindow::FindUserTimeWindow() const
{
    const xcb_window_t host = FindTopLevel();
    const auto inner = m_connection.ReadProperty(host, "_NET_WM_USER_TIME_WINDOW").GetNumbers();
    return inner.empty() ? host : inner.front();
}

/// Under GNOME a click on Ardour's own bar above the editor moves no keyboard, and the display tells only Ardour of it.
/// But that notes the time of each input. Unless it is a key that came from here, it was the click, or the wheel.
void ZyXcbEmbeddedWindow::HandleHostInput(xcb_window_t noted)
{
    const auto time = m_connection.ReadProperty(noted, userTime).GetNumbers();
    const bool isNew = !time.empty() && static_cast<std::int32_t>(time.front() - m_desktop.GetTime()) > 0;
    if (isNew && GetFocus() == m_window && IsMouseBeside())
        HoldKeyboard(Keys::None);
}

/// GTK 3, as in Audacity, selects no key events for its windows, and hears none that is sent to them. The window
/// manager may have met the host's window only after the editor opened, so this is asked anew each time.
bool ZyXcbEmbeddedWindow::IsHostDeaf() const
{
    // KWin selects key events for each window that it manages. What GTK itself selects shows in a window without a
    // picture inside its own. Qt also names one there, which has a picture and tells nothing.
    auto attributes = GetAttributes(FindUserTimeWindow());
    if (!attributes || attributes->_class != XCB_WINDOW_CLASS_INPUT_ONLY)
        attributes = GetAttributes(FindTopLevel());
    return attributes && !(attributes->all_event_masks & XCB_EVENT_MASK_KEY_PRESS);
}

/// While the host's window has the keyboard, the display gives each key to the window below the mouse that selects it.
/// That must not be this one where the host would never get the key back.
void ZyXcbEmbeddedWindow::SelectKeys() const
{
    const auto own = GetAttributes(m_window);
    if (!own)
        return;
    constexpr std::uint32_t keys = XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE;
    const std::uint32_t events = LeavesKeyboardToHost() ? own->your_event_mask & ~keys : own->your_event_mask | keys;
    xcb_change_window_attributes(m_connection, m_window, XCB_CW_EVENT_MASK, &events);
    xcb_flush(m_connection);
}

void ZyXcbEmbeddedWindow::HandleFocusChange(bool isGained)
{
    if (ShareKeyboard())
        TellOfFocus(isGained);
}

void ZyXcbEmbeddedWindow::TellOfFocus(bool isGained)
{
    ZyNativeEvent change{ZyNativeEvent::Type::Focus};
    change.isGained = isGained;
    change.isForHost = !isGained && !m_keyboard.IsWanted();
    Tell(change);
}

void ZyXcbEmbeddedWindow::PassKeyToHost(const xcb_key_press_event_t& event) const
{
    const xcb_window_t focus = GetFocus();
    const bool isHosts = !m_desktop.Find(focus) && HasHostFocus(); // The key came only because the mouse is here.
    const xcb_window_t owner = isHosts ? focus : m_previousFocus;
    const auto target = owner > XCB_INPUT_FOCUS_POINTER_ROOT ? owner : m_host;
    xcb_key_press_event_t copy = event;
    copy.event = target;
    copy.child = XCB_NONE;
    xcb_send_event(m_connection, 1, target, XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE,
                   reinterpret_cast<const char*>(&copy));
    xcb_flush(m_connection);
}

/// The window that the window manager knows: the outermost one may be its own frame.
xcb_window_t ZyXcbEmbeddedWindow::FindTopLevel() const
{
    const auto ancestors = FindAncestors(m_window);
    const auto managed = std::ranges::find_if(ancestors, [this](xcb_window_t window) {
        return m_connection.ReadProperty(window, "WM_STATE").type != XCB_NONE;
    });
    return managed != ancestors.end() ? *managed : ancestors.empty() ? m_window : ancestors.back();
}

void ZyXcbEmbeddedWindow::HandleStructureEvent(const xcb_generic_event_t& event, xcb_window_t changed)
{
    const std::uint8_t type = ZyGetEventType(event);
    if (type == XCB_PROPERTY_NOTIFY &&
        reinterpret_cast<const xcb_property_notify_event_t&>(event).atom == m_connection.GetAtom(userTime))
        return HandleHostInput(changed);
    if (type == XCB_CONFIGURE_NOTIFY && changed == m_window)
        m_requestedSize.reset();
    const bool isAround = std::ranges::find(m_ancestors, changed) != m_ancestors.end();
    if (type == XCB_REPARENT_NOTIFY && (isAround || changed == m_window))
        WatchAncestors();
    if (!isAround)
        ZyXcbWindow::HandleStructureEvent(event, changed);
    else if (type == XCB_FOCUS_IN)
    {
        if (ShareKeyboard() && GetFocus() != m_window) // After a dialog, the editor has expected it back.
            TellOfFocus(false);
    }
    else if (type != XCB_CONFIGURE_NOTIFY)
        HandleViewableChange();
    else if (changed == m_host)
        m_awaitHostSize.Start(attemptInterval);
}

/// A window manager may hide the host's whole window, which keeps its state then. What hides without one is the host;
/// its window may lose the state a little later. Qt, as in Qtractor, hides what lies in a minimized window, too, and
/// shows it again only after that. Under GNOME such a window only has the state, also on another workspace.
bool ZyXcbEmbeddedWindow::IsHiddenByHost() const
{
    bool isInnerHidden = false;
    for (const xcb_window_t window : FindAncestors(m_window))
    {
        const bool isMapped = GetMapState(window) != XCB_MAP_STATE_UNMAPPED;
        if (const auto state = m_connection.ReadProperty(window, "WM_STATE").GetNumbers(); !state.empty())
            return isMapped && state.front() != iconic ? isInnerHidden && m_sight != ZyNativeEvent::Type::Hide
                                                       : state.front() == withdrawn;
        isInnerHidden = isInnerHidden || !isMapped;
    }
    return true;
}

void ZyXcbEmbeddedWindow::HandleSight()
{
    m_keyboard.Meet(IsHostDeaf());
    ShareKeyboard();
    AnnounceToFiles();
    FollowHostSize();
}

ZyXcbEmbeddedWindow::Size ZyXcbEmbeddedWindow::GetHostSize() const
{
    const auto request = xcb_get_geometry(m_connection, m_host);
    const ZyXcbPointer<xcb_get_geometry_reply_t> geometry(xcb_get_geometry_reply(m_connection, request, nullptr));
    return geometry ? Size{geometry->width, geometry->height} : m_hostLook.host;
}

/// Qt keeps a hidden window in each of its own, as under GNOME.
bool ZyXcbEmbeddedWindow::IsAloneInHost() const
{
    const auto request = xcb_query_tree(m_connection, m_host);
    const ZyXcbPointer<xcb_query_tree_reply_t> tree(xcb_query_tree_reply(m_connection, request, nullptr));
    if (!tree)
        return false;
    const std::span children(xcb_query_tree_children(tree.get()), tree->children_len);
    return std::ranges::none_of(children, [this](xcb_window_t child) {
        return child != m_window && GetMapState(child) != XCB_MAP_STATE_UNMAPPED;
    });
}

bool ZyXcbEmbeddedWindow::IsMouseHeld() const { return m_desktop.GetMouse().modifiers & ZyNativeEvent::AnyButton; }

/// Not while the user drags its frame: the host would answer with a size of its own, which may end the drag.
void ZyXcbEmbeddedWindow::FollowSettledHostSize()
{
    if (IsMouseHeld())
    {
        m_isHostDragged = !m_wasPressed; // It may still be the click that has opened the editor.
        return;
    }
    m_awaitHostSize.Stop();
    FollowHostSize();
}

// A VST 2.4 host has no way to tell that the user, or a project, gave its window another size.
void ZyXcbEmbeddedWindow::FollowHostSize()
{
    if (!m_seen)
        return;
    m_compositorTime = 250ms;
    m_awaitCompositor.Start(m_compositorTime);
    const Size size = m_requestedSize.value_or(Size{m_bounds.width, m_bounds.height});
    const bool isAnswer =
        !std::exchange(m_isHostDragged, false) && ZyClock::Now() < std::max(m_followed, *m_seen) + answerTime;
    m_hostLook = m_hostLook.Follow(GetHostSize(), size, {m_limits.minimalWidth, m_limits.minimalHeight}, isAnswer);
    if (m_hostLook.isGuess)
        m_awaitHostSize.Start(answerTime); // Also when it is looked at earlier.
    if (m_hostLook.size == size || !IsAloneInHost())
        return;
    m_followed = ZyClock::Now();
    m_wasPressed = IsMouseHeld();
    m_requestedSize = m_hostLook.size;
    const std::int32_t values[]{m_hostLook.size.width, m_hostLook.size.height};
    xcb_configure_window(m_connection, m_window, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, values);
    xcb_flush(m_connection);
}

/// GNOME may miss what is painted while the host's window appears or changes its size, and go on showing what was there
/// before. The display tells it of a copy, too, even of the picture onto itself. Nothing tells when it has caught up.
void ZyXcbEmbeddedWindow::ShowAgain()
{
    xcb_copy_area(m_connection, m_window, m_window, m_desktop.GetGraphicsContext(), 0, 0, 0, 0,
                  static_cast<std::uint16_t>(m_bounds.width), static_cast<std::uint16_t>(m_bounds.height));
    xcb_flush(m_connection);
    m_compositorTime *= 2;
    m_awaitCompositor.Start(m_compositorTime);
    if (m_compositorTime > 10s)
        m_awaitCompositor.Stop();
}
