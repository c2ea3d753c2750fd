#include "platform/linux/ZyXcbTopLevelWindow.h"

#include "platform/ZyProductName.h"
#include "platform/ZySystem.h"

#include <algorithm>
#include <span>
#include <stdexcept>
#include <utility>

using namespace std::chrono_literals;

namespace
{
constexpr std::uint32_t iconic = 3; ///< A state that a window manager gives to windows.
} // namespace

ZyXcbTopLevelWindow::ZyXcbTopLevelWindow(ZyXcbDesktop& desktop, const Options& options, ZyNativeWindowHandler& handler)
    : ZyXcbWindow(desktop, options, handler)
{
    if (!Create(m_connection.GetRoot()))
        throw std::runtime_error("The display refuses a window.");
    DescribeToWindowManager();
    SetTitle(options.title);
}

void ZyXcbTopLevelWindow::DescribeToWindowManager()
{
    const char* const type = IsPopup()                                           ? "_NET_WM_WINDOW_TYPE_POPUP_MENU"
                             : m_options.kind == Kind::Dialog || m_options.owner ? "_NET_WM_WINDOW_TYPE_DIALOG"
                                                                                 : "_NET_WM_WINDOW_TYPE_NORMAL";
    m_connection.WriteProperty(m_window, "_NET_WM_WINDOW_TYPE", "ATOM", {m_connection.GetAtom(type)});
    m_connection.WriteProperty(m_window, "WM_PROTOCOLS", "ATOM", {m_connection.GetAtom("WM_DELETE_WINDOW")});
    const std::string product = ZyGetProductName();
    m_connection.WriteText(m_window, "WM_CLASS", "STRING", product + '\0' + product + '\0');
    m_connection.WriteProperty(m_window, "_NET_WM_PID", "CARDINAL", {static_cast<std::uint32_t>(ZyGetProcessId())});
    m_connection.WriteText(m_window, "WM_CLIENT_MACHINE", "STRING", ZyGetMachineName()); // Where that number counts.

    constexpr std::uint32_t decorationsAreSet = 2;
    m_connection.WriteProperty(m_window, "_MOTIF_WM_HINTS", "_MOTIF_WM_HINTS", {decorationsAreSet, 0, 0, 0, 0});

    constexpr std::uint32_t inputIsSet = 1, takesKeyboard = 1;
    m_connection.WriteProperty(m_window, "WM_HINTS", "WM_HINTS", {inputIsSet, takesKeyboard, 0, 0, 0, 0, 0, 0, 0});
}

void ZyXcbTopLevelWindow::WriteSizeHints()
{
    constexpr std::uint32_t placedByUs = 1 | 2 | 4 | 8, minimumIsSet = 16, maximumIsSet = 32, gravityIsSet = 512;
    constexpr std::size_t width = 3, height = 4, minimalWidth = 5, minimalHeight = 6, maximalWidth = 7,
                          maximalHeight = 8;
    std::vector<std::uint32_t> sizeHints(18);
    sizeHints.front() = placedByUs | minimumIsSet | maximumIsSet | gravityIsSet;
    // Most window managers ask the window itself. But i3 reads this, and centres what has no position here. Told one,
    // it would put the window lower with each opening, by the height of a caption that it leaves out later.
    sizeHints[width] = static_cast<std::uint32_t>(m_bounds.width);
    sizeHints[height] = static_cast<std::uint32_t>(m_bounds.height);
    // A window that is too large for its screen is better squeezed than out of reach.
    const ZyNativeRect screen =
        m_desktop.GetWorkArea(m_bounds.x + m_bounds.width / 2, m_bounds.y + m_bounds.height / 2);
    sizeHints[minimalWidth] = static_cast<std::uint32_t>(std::max(std::min(m_limits.minimalWidth, screen.width), 1));
    sizeHints[minimalHeight] = static_cast<std::uint32_t>(std::max(std::min(m_limits.minimalHeight, screen.height), 1));
    constexpr int largestWindow = 32767;
    sizeHints[maximalWidth] = static_cast<std::uint32_t>(std::clamp(m_limits.maximalWidth, 1, largestWindow));
    sizeHints[maximalHeight] = static_cast<std::uint32_t>(std::clamp(m_limits.maximalHeight, 1, largestWindow));
    sizeHints.back() = XCB_GRAVITY_STATIC;
    m_connection.WriteProperty(m_window, "WM_NORMAL_HINTS", "WM_SIZE_HINTS", sizeHints);
}

void ZyXcbTopLevelWindow::Map()
{
    if (const ZyXcbWindow* const owner = GetOwner())
    {
        const xcb_window_t host = owner->FindTopLevel();
        m_connection.WriteProperty(m_window, "WM_TRANSIENT_FOR", "WINDOW", {host});
        if (const auto icon = m_connection.ReadProperty(host, "_NET_WM_ICON"); icon.type != XCB_NONE)
            m_connection.WriteProperty(m_window, "_NET_WM_ICON", "CARDINAL", icon.GetNumbers());
    }
    if (!IsPopup())
        WriteSizeHints();
    ZyXcbWindow::Map();
    if (!IsPopup())
        return;
    Raise(m_window);
    m_desktop.AddPopup(*this);
}

void ZyXcbTopLevelWindow::Hide()
{
    if (!IsVisible())
        return;
    ZyXcbWindow::Hide();
    xcb_unmap_notify_event_t message{}; // Tells the window manager, also about a minimized window.
    message.response_type = XCB_UNMAP_NOTIFY;
    message.event = m_connection.GetRoot();
    message.window = m_window;
    xcb_send_event(m_connection, 0, m_connection.GetRoot(), ZyXcbConnection::toWindowManager,
                   reinterpret_cast<const char*>(&message));
    xcb_flush(m_connection);
}

void ZyXcbTopLevelWindow::Activate()
{
    if (IsPopup())
    {
        Raise(m_window);
        if (IsVisible())
            m_desktop.AddPopup(*this); // The keys come here from now on.
    }
    else if (m_seen)
    {
        m_isWish = m_desktop.HasFreshInput();
        RequestFocus();
        m_awaitFocus.Start(100ms); // Ardour takes the keyboard with the same click, a little later.
    }
    else
    {
        m_needsFocus = true;
        HandleViewableChange(); // Fluxbox may show its frame after the window, which hears nothing of that.
    }
    m_desktop.EndCapture(); // What hears of it may destroy this window.
}

/// Most window managers give the keyboard to a window that opens. Asked for it all the same, i3 would end the full
/// screen of its owner.
void ZyXcbTopLevelWindow::HandleSight()
{
    if (std::exchange(m_needsFocus, false))
        m_awaitFocus.Start(50ms);
}

void ZyXcbTopLevelWindow::RequestMissingFocus()
{
    m_awaitFocus.Stop();
    const bool isIgnored = std::exchange(m_hasAskedAgain, false);
    // Otherwise the user may have turned to another program.
    if (!IsVisible() || HasNewerFocus() || (m_wasFocused && !HasOwnersFocus()))
        return;
    if (isIgnored)
        return ReopenIfBehind(GetFocus());
    m_desktop.RenewTime(); // The host may have taken it later than the user's last input.
    ShowTime();
    RequestFocus();
    m_hasAskedAgain = m_wasFocused && m_isWish;
    if (m_hasAskedAgain)
        m_awaitFocus.Start(300ms); // Time for a busy desktop.
}

bool ZyXcbTopLevelWindow::HasOwnersFocus() const
{
    const ZyXcbWindow* owner = GetOwner();
    while (owner && !owner->HasHostFocus())
        owner = owner->GetOwner();
    return owner;
}

/// sway and dwm only mark a window that asks for the keyboard, and leave it behind its owner. But they bring what opens
/// to the front. Where dialogs always stay above their owners, a late answer is no reason to open one anew.
void ZyXcbTopLevelWindow::ReopenIfBehind(xcb_window_t other)
{
    const ZyXcbPointer<xcb_query_tree_reply_t> tree(
        xcb_query_tree_reply(m_connection, xcb_query_tree(m_connection, m_connection.GetRoot()), nullptr));
    if (!tree)
        return;
    const std::span fromBehind(xcb_query_tree_children(tree.get()), tree->children_len);
    const auto find = [&](xcb_window_t window) {
        const auto ancestors = FindAncestors(window);
        return std::ranges::find(fromBehind, ancestors.empty() ? window : ancestors.back());
    };
    if (find(m_window) >= find(other))
        return;
    xcb_unmap_window(m_connection, m_window);
    Map();
}

/// When the user comes back from another program, GNOME gives the keyboard to a dialog only if that was used later than
/// its owner. It notes later clicks by itself, but not the opening. Told sooner, it might not give it any.
void ZyXcbTopLevelWindow::HandleFocusChange(bool isGained)
{
    if (isGained && !std::exchange(m_wasFocused, true))
    {
        m_connection.WriteProperty(m_window, userTime, "CARDINAL", {m_desktop.RenewTime()});
        xcb_flush(m_connection);
    }
    ZyXcbWindow::HandleFocusChange(isGained);
}

void ZyXcbTopLevelWindow::Minimize()
{
    m_connection.SendMessage(m_connection.GetRoot(), m_window, "WM_CHANGE_STATE", {iconic},
                             ZyXcbConnection::toWindowManager);
    xcb_flush(m_connection);
}

bool ZyXcbTopLevelWindow::IsMinimized() const
{
    const auto state = m_connection.ReadProperty(m_window, "WM_STATE").GetNumbers();
    return !state.empty() && state.front() == iconic;
}

void ZyXcbTopLevelWindow::SetSizeLimits(const SizeLimits& limits)
{
    if (std::exchange(m_limits, limits) != limits && !IsPopup())
        WriteSizeHints();
}

void ZyXcbTopLevelWindow::HandleStructureEvent(const xcb_generic_event_t& event, xcb_window_t changed)
{
    const bool isShown = changed == m_window && ZyGetEventType(event) == XCB_MAP_NOTIFY;
    if (isShown && !IsPopup() && !m_desktop.HasWindowManager())
        SetFocus(m_window, XCB_CURRENT_TIME);
    ZyXcbWindow::HandleStructureEvent(event, changed);
}

void ZyXcbTopLevelWindow::HandlePlace(int x, int y)
{
    const ZyNativeRect bounds{x, y, m_bounds.width, m_bounds.height};
    TakeBounds(bounds, bounds);
}

xcb_window_t ZyXcbTopLevelWindow::FindTopLevel() const
{
    const ZyXcbWindow* const owner = GetOwner();
    return IsPopup() && owner ? owner->FindTopLevel() : m_window;
}
