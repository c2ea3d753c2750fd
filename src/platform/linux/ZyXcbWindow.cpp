#include "platform/linux/ZyXcbWindow.h"

#include "platform/ZyProductName.h"
#include "platform/ZySystem.h"

#include <algorithm>
#include <span>
#include <stdexcept>
#include <utility>

#include <xcb/shape.h>

using namespace std::chrono_literals;

static constexpr auto attemptInterval = 20ms;
static constexpr int mostAttempts = 10s / attemptInterval; ///< A host may be that busy with a project.
static constexpr auto answerTime = 2s;                     ///< For a host that sizes its window after the editor.
/// Who gets a message that is sent to the root window.
static constexpr std::uint32_t toWindowManager =
    XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY;
static constexpr std::uint32_t withdrawn = 0, iconic = 3; ///< States that a window manager gives to windows.

ZyXcbWindow::ZyXcbWindow(ZyXcbDesktop& desktop, const Options& options, ZyNativeWindowHandler& handler)
    : m_desktop(desktop),
      m_connection(desktop.GetConnection()),
      m_handler(handler),
      m_options(options),
      m_window(xcb_generate_id(m_connection)),
      m_bounds(options.bounds),
      m_picture(m_connection),
      m_createAgain([this] { AwaitHostWindow(); })
{
    if (!Create())
    {
        if (options.kind != Kind::Embedded)
            throw std::runtime_error("The display refuses a window.");
        m_createAgain.Start(attemptInterval);
    }
    m_desktop.Add(*this);
}

// The round trip makes sure that the host finds its own window empty when it goes on.
ZyXcbWindow::~ZyXcbWindow()
{
    HoldKeyboard(Keys::None);
    m_desktop.Remove(*this);
    m_desktop.GetDropTarget().Forget(m_window);
    xcb_destroy_window(m_connection, m_window);
    m_connection.WaitForDisplay();
}

/// The host's window may come later still, but the user must not look at an empty one meanwhile.
void ZyXcbWindow::AwaitHostWindow()
{
    if (Create())
        return m_createAgain.Stop();
    if (++m_failedAttempts != mostAttempts)
        return;
    m_createAgain.Start(1s);
    Tell(ZyNativeEvent::Type::HostMissing);
}

// A host's window may have other colours than the screen, so the child brings its own colour map and border.
bool ZyXcbWindow::Create()
{
    const auto& screen = m_connection.GetScreen();
    const bool isEmbedded = m_options.kind == Kind::Embedded;
    const xcb_window_t parent = isEmbedded ? static_cast<xcb_window_t>(m_options.hostWindow) : screen.root;
    constexpr std::uint32_t events =
        XCB_EVENT_MASK_EXPOSURE | XCB_EVENT_MASK_STRUCTURE_NOTIFY | XCB_EVENT_MASK_FOCUS_CHANGE |
        XCB_EVENT_MASK_BUTTON_PRESS | XCB_EVENT_MASK_BUTTON_RELEASE | XCB_EVENT_MASK_POINTER_MOTION |
        XCB_EVENT_MASK_ENTER_WINDOW | XCB_EVENT_MASK_LEAVE_WINDOW | XCB_EVENT_MASK_KEY_PRESS |
        XCB_EVENT_MASK_KEY_RELEASE | XCB_EVENT_MASK_KEYMAP_STATE;
    const std::uint32_t values[]{0,      XCB_GRAVITY_NORTH_WEST,  m_options.kind == Kind::Popup,
                                 events, screen.default_colormap, m_cursor};
    const auto request = xcb_create_window_checked(
        m_connection, screen.root_depth, m_window, parent, static_cast<std::int16_t>(m_bounds.x),
        static_cast<std::int16_t>(m_bounds.y), static_cast<std::uint16_t>(std::max(m_bounds.width, 1)),
        static_cast<std::uint16_t>(std::max(m_bounds.height, 1)), 0, XCB_WINDOW_CLASS_INPUT_OUTPUT, screen.root_visual,
        XCB_CW_BORDER_PIXEL | XCB_CW_BIT_GRAVITY | XCB_CW_OVERRIDE_REDIRECT | XCB_CW_EVENT_MASK | XCB_CW_COLORMAP |
            XCB_CW_CURSOR,
        values);
    if (m_connection.HasFailed(request))
        return false;
    if (isEmbedded)
    {
        m_connection.WriteProperty(m_window, "_XEMBED_INFO", "_XEMBED_INFO", {0, 1});
        m_hostLook = {.host = GetHostSize()};
    }
    else
        DescribeToWindowManager();
    AnnounceToFiles();
    SetTitle(m_options.title);
    if (m_isVisible)
        Map();
    return true;
}

void ZyXcbWindow::DescribeToWindowManager()
{
    const char* const type = m_options.kind == Kind::Popup                       ? "_NET_WM_WINDOW_TYPE_POPUP_MENU"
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

void ZyXcbWindow::WriteSizeHints()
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

void ZyXcbWindow::Show()
{
    if (m_isVisible)
        return;
    m_isVisible = true;
    m_wasSeen = false;
    m_sight = ZyNativeEvent::Type::Show;
    Map();
}

void ZyXcbWindow::Map()
{
    if (const auto* owner = static_cast<const ZyXcbWindow*>(m_options.owner))
    {
        const xcb_window_t host = owner->FindTopLevel();
        m_connection.WriteProperty(m_window, "WM_TRANSIENT_FOR", "WINDOW", {host});
        if (const auto icon = m_connection.ReadProperty(host, "_NET_WM_ICON"); icon.type != XCB_NONE)
            m_connection.WriteProperty(m_window, "_NET_WM_ICON", "CARDINAL", icon.GetNumbers());
    }
    if (m_options.kind < Kind::Popup)
        WriteSizeHints();
    xcb_map_window(m_connection, m_window);
    if (m_options.kind == Kind::Popup)
    {
        const std::uint32_t above = XCB_STACK_MODE_ABOVE;
        xcb_configure_window(m_connection, m_window, XCB_CONFIG_WINDOW_STACK_MODE, &above);
        m_desktop.AddPopup(*this);
    }
    else if (m_options.kind == Kind::Embedded)
        WatchAncestors();
    xcb_flush(m_connection);
}

void ZyXcbWindow::Hide()
{
    if (!m_isVisible)
        return;
    m_isVisible = false;
    xcb_unmap_window(m_connection, m_window);
    if (m_options.kind != Kind::Embedded) // Tells the window manager, also about a minimized window.
    {
        xcb_unmap_notify_event_t message{};
        message.response_type = XCB_UNMAP_NOTIFY;
        message.event = m_connection.GetRoot();
        message.window = m_window;
        xcb_send_event(m_connection, 0, m_connection.GetRoot(), toWindowManager,
                       reinterpret_cast<const char*>(&message));
    }
    m_desktop.Release(*this);
    xcb_flush(m_connection);
}

void ZyXcbWindow::Activate()
{
    const auto window = m_options.kind == Kind::Embedded ? FindTopLevel() : m_window;
    const std::uint32_t above = XCB_STACK_MODE_ABOVE;
    if (m_options.kind == Kind::Popup || !m_desktop.HasWindowManager())
        xcb_configure_window(m_connection, window, XCB_CONFIG_WINDOW_STACK_MODE, &above);
    if (m_options.kind != Kind::Popup && !m_desktop.HasWindowManager())
        SetFocus(window, XCB_CURRENT_TIME);
    else if (m_options.kind != Kind::Popup)
    {
        constexpr std::uint32_t fromApplication = 1;
        m_connection.SendMessage(m_connection.GetRoot(), window, "_NET_ACTIVE_WINDOW",
                                 {fromApplication, m_desktop.GetTime(), 0}, toWindowManager);
    }
    xcb_flush(m_connection);
    if (m_options.kind == Kind::Popup && m_isVisible)
        m_desktop.AddPopup(*this); // The keys come here from now on.
    if (m_options.kind == Kind::Embedded)
    {
        m_activated = std::chrono::steady_clock::now();
        m_awaitHostFocus.Start(attemptInterval);
    }
    m_desktop.EndCapture(); // What hears of it may destroy this window.
}

/// A window manager activates only the host's window, and takes its time.
void ZyXcbWindow::TakeKeyboardFromHost()
{
    if (std::chrono::steady_clock::now() > m_activated + 1s)
        return m_awaitHostFocus.Stop();
    if (!HasHostFocus())
        return;
    m_awaitHostFocus.Stop();
    if (LeavesKeyboardToHost())
        return;
    TakeFocus(true);
    SetFocus(m_window, XCB_CURRENT_TIME); // The user's last input is older than the host's focus, and counts no more.
}

xcb_window_t ZyXcbWindow::GetFocus() const
{
    const ZyXcbPointer<xcb_get_input_focus_reply_t> reply(
        xcb_get_input_focus_reply(m_connection, xcb_get_input_focus(m_connection), nullptr));
    return reply ? reply->focus : xcb_window_t{XCB_NONE};
}

void ZyXcbWindow::SetFocus(xcb_window_t window, xcb_timestamp_t time) const
{
    xcb_set_input_focus(m_connection, XCB_INPUT_FOCUS_PARENT, window, time);
    m_connection.WaitForDisplay(); // What the host does next comes after it.
}

void ZyXcbWindow::Minimize()
{
    m_connection.SendMessage(m_connection.GetRoot(), m_window, "WM_CHANGE_STATE", {iconic}, toWindowManager);
    xcb_flush(m_connection);
}

bool ZyXcbWindow::IsMinimized() const
{
    const auto state = m_connection.ReadProperty(m_window, "WM_STATE").GetNumbers();
    return !state.empty() && state.front() == iconic;
}

void ZyXcbWindow::SetTitle(const std::string& utf8)
{
    m_options.title = utf8;
    m_connection.WriteText(m_window, "_NET_WM_NAME", "UTF8_STRING", utf8);
    m_connection.WriteText(m_window, "WM_NAME", "UTF8_STRING", utf8);
    xcb_flush(m_connection);
}

void ZyXcbWindow::SetBounds(const ZyNativeRect& bounds)
{
    m_bounds = bounds;
    const std::uint32_t values[]{static_cast<std::uint32_t>(bounds.x), static_cast<std::uint32_t>(bounds.y),
                                 static_cast<std::uint32_t>(std::max(bounds.width, 1)),
                                 static_cast<std::uint32_t>(std::max(bounds.height, 1))};
    xcb_configure_window(m_connection, m_window,
                         XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y | XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT,
                         values);
    xcb_flush(m_connection);
    if (m_options.kind == Kind::Embedded && m_followed < m_seen + answerTime &&
        ZyClock::Now() < m_followed + answerTime)
    {
        // While it opens, the host may tell a size before it is known what its window makes of that. So look again.
        // Later the window may only be late.
        m_hostLook.isFirst = true;
        m_hostLook.isGuess = false;
        m_awaitHostSize.Start(attemptInterval);
    }
}

void ZyXcbWindow::SetSizeLimits(const SizeLimits& limits)
{
    if (std::exchange(m_limits, limits) != limits && m_options.kind < Kind::Popup)
        WriteSizeHints();
}

ZyNativeRect ZyXcbWindow::GetBounds() const
{
    if (m_options.kind != Kind::Embedded)
        return m_bounds;
    const auto request = xcb_translate_coordinates(m_connection, m_window, m_connection.GetRoot(), 0, 0);
    const ZyXcbPointer<xcb_translate_coordinates_reply_t> position(
        xcb_translate_coordinates_reply(m_connection, request, nullptr));
    return position ? ZyNativeRect{position->dst_x, position->dst_y, m_bounds.width, m_bounds.height} : m_bounds;
}

void ZyXcbWindow::Present(const void* pixels, int width, int height, const ZyNativeRect& part)
{
    const int left = std::max(part.x, 0), top = std::max(part.y, 0);
    const int right = std::min(part.x + part.width, width), bottom = std::min(part.y + part.height, height);
    if (left < right && top < bottom)
        m_picture.Show(m_window, m_desktop.GetGraphicsContext(), static_cast<const std::uint32_t*>(pixels), width,
                       height, {left, top, right - left, bottom - top});
}

void ZyXcbWindow::CaptureMouse(bool isOn)
{
    if (isOn != m_desktop.IsCapturing(*this))
        m_desktop.Capture(isOn ? this : nullptr);
}

void ZyXcbWindow::ShowCursor(xcb_cursor_t cursor)
{
    if (std::exchange(m_cursor, cursor) == cursor)
        return;
    xcb_change_window_attributes(m_connection, m_window, XCB_CW_CURSOR, &cursor);
    xcb_flush(m_connection);
}

void ZyXcbWindow::SetCursor(ZyNativeCursor cursor) { ShowCursor(m_desktop.GetCursors().Get(cursor)); }

void ZyXcbWindow::SetCursor(const ZyNativeCursorImage& image) { ShowCursor(m_desktop.GetCursors().Get(image)); }

void ZyXcbWindow::HideCursor()
{
    constexpr std::uint32_t transparent = 0;
    SetCursor({&transparent, 1, 1, 0, 0});
}

void ZyXcbWindow::SetShape(const std::vector<std::uint8_t>& shape)
{
    if (!m_connection.Has(xcb_shape_id))
        return;
    if (shape.empty())
    {
        xcb_shape_mask(m_connection, XCB_SHAPE_SO_SET, XCB_SHAPE_SK_BOUNDING, m_window, 0, 0, XCB_NONE);
        xcb_flush(m_connection);
        return;
    }
    std::vector<xcb_rectangle_t> runs;
    const int width = std::max(m_bounds.width, 1);
    const int height = std::min(m_bounds.height, static_cast<int>(shape.size()) / width);
    for (int y = 0; y < height; ++y)
    {
        const auto row = shape.begin() + static_cast<std::ptrdiff_t>(y) * width;
        const auto rowEnd = row + width;
        for (auto start = row; (start = std::find_if(start, rowEnd, [](auto pixel) { return pixel != 0; })) != rowEnd;)
        {
            const auto end = std::find(start, rowEnd, 0);
            runs.push_back({static_cast<std::int16_t>(start - row), static_cast<std::int16_t>(y),
                            static_cast<std::uint16_t>(end - start), 1});
            start = end;
        }
    }
    xcb_shape_rectangles(m_connection, XCB_SHAPE_SO_SET, XCB_SHAPE_SK_BOUNDING, XCB_CLIP_ORDERING_YX_BANDED, m_window,
                         0, 0, static_cast<std::uint32_t>(runs.size()), runs.data());
    xcb_flush(m_connection);
}

void ZyXcbWindow::AcceptFiles()
{
    m_acceptsFiles = true;
    AnnounceToFiles();
}

/// A host's window stands for the editor only once that is seen in it.
void ZyXcbWindow::AnnounceToFiles()
{
    if (!m_acceptsFiles)
        return;
    m_desktop.GetDropTarget().Announce(m_window);
    if (m_options.kind == Kind::Embedded && m_wasSeen)
        m_desktop.GetDropTarget().ActFor(FindTopLevel(), m_window);
}

void ZyXcbWindow::HoldKeyboard(Keys keys)
{
    m_wantedKeys = keys;
    const bool isHosts = LeavesKeyboardToHost();
    TakeFocus(keys != Keys::None && !isHosts);
    if (isHosts && m_desktop.IsCapturing(*this))
        m_desktop.Capture(this); // A drag that began while somebody typed here goes on to hear the keys.
}

/// Newer toolkits select no key events for their windows, and hear none that is sent to them. The window manager may
/// have met the host's window only after the editor opened, so this is asked anew each time.
bool ZyXcbWindow::LeavesKeyboardToHost() const
{
    if (m_options.kind != Kind::Embedded || m_wantedKeys == Keys::All)
        return false;
    const auto host = GetAttributes(FindTopLevel());
    return host && !(host->all_event_masks & XCB_EVENT_MASK_KEY_PRESS);
}

void ZyXcbWindow::TakeFocus(bool isOn)
{
    if (!isOn && !m_holdsKeyboard)
        return;
    m_holdsKeyboard = isOn;
    const xcb_window_t focus = GetFocus();
    if (isOn && focus != m_window)
    {
        m_previousFocus = focus;
        m_heldSince = std::chrono::steady_clock::now();
        m_isKeyboardRetaken = false;
        SetFocus(m_window, m_desktop.GetTime());
    }
    else if (!isOn)
    {
        const xcb_window_t previous = std::exchange(m_previousFocus, XCB_NONE);
        if (focus == m_window && previous != XCB_NONE)
            SetFocus(previous, XCB_CURRENT_TIME);
    }
}

/// The host's own window has the focus, and neither one of our dialogs nor another program.
bool ZyXcbWindow::HasHostFocus() const
{
    const xcb_window_t focus = GetFocus(), host = FindTopLevel();
    return focus == host || std::ranges::count(FindAncestors(focus), host) > 0;
}

// The click that gives us the keyboard also makes some hosts take it, a little later. Those who insist may still give
// it to a window inside theirs that asks for it.
void ZyXcbWindow::HandleFocusChange(const xcb_focus_in_event_t& event, bool isGained)
{
    if (event.detail >= XCB_NOTIFY_DETAIL_POINTER)
        return;
    if (m_holdsKeyboard && !isGained && std::chrono::steady_clock::now() < m_heldSince + 200ms && HasHostFocus())
    {
        if (!std::exchange(m_isKeyboardRetaken, true))
        {
            m_heldSince = std::chrono::steady_clock::now();
            return SetFocus(m_window, XCB_CURRENT_TIME);
        }
        constexpr std::uint32_t requestFocus = 3;
        const auto host = static_cast<xcb_window_t>(m_options.hostWindow);
        m_connection.SendMessage(host, host, "_XEMBED", {m_desktop.GetTime(), requestFocus, 0, 0, 0});
        xcb_flush(m_connection);
        return;
    }
    m_holdsKeyboard = m_holdsKeyboard && isGained;
    ZyNativeEvent change{ZyNativeEvent::Type::Focus};
    change.isGained = isGained;
    Tell(change);
}

void ZyXcbWindow::PassKeyToHost(const xcb_key_press_event_t& event) const
{
    const bool isWindow = m_previousFocus > XCB_INPUT_FOCUS_POINTER_ROOT;
    const auto target = isWindow ? m_previousFocus : static_cast<xcb_window_t>(m_options.hostWindow);
    xcb_key_press_event_t copy = event;
    copy.event = target;
    copy.child = XCB_NONE;
    xcb_send_event(m_connection, 1, target, XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE,
                   reinterpret_cast<const char*>(&copy));
    xcb_flush(m_connection);
}

std::vector<xcb_window_t> ZyXcbWindow::FindAncestors(xcb_window_t window) const
{
    std::vector<xcb_window_t> ancestors;
    for (; window != XCB_NONE && window != m_connection.GetRoot();)
    {
        const ZyXcbPointer<xcb_query_tree_reply_t> tree(
            xcb_query_tree_reply(m_connection, xcb_query_tree(m_connection, window), nullptr));
        window = tree ? tree->parent : XCB_NONE;
        if (window != XCB_NONE && window != m_connection.GetRoot())
            ancestors.push_back(window);
    }
    return ancestors;
}

/// The window that the window manager knows: the outermost one may be its own frame.
xcb_window_t ZyXcbWindow::FindTopLevel() const
{
    if (m_options.kind == Kind::Popup && m_options.owner)
        return static_cast<const ZyXcbWindow*>(m_options.owner)->FindTopLevel();
    if (m_options.kind != Kind::Embedded)
        return m_window;
    const auto ancestors = FindAncestors(m_window);
    const auto managed = std::ranges::find_if(ancestors, [this](xcb_window_t window) {
        return m_connection.ReadProperty(window, "WM_STATE").type != XCB_NONE;
    });
    return managed != ancestors.end() ? *managed : ancestors.empty() ? m_window : ancestors.back();
}

void ZyXcbWindow::WatchAncestors()
{
    m_ancestors = FindAncestors(m_window);
    const std::uint32_t events =
        XCB_EVENT_MASK_STRUCTURE_NOTIFY | XCB_EVENT_MASK_FOCUS_CHANGE | XCB_EVENT_MASK_PROPERTY_CHANGE;
    for (const xcb_window_t ancestor : m_ancestors)
        xcb_change_window_attributes(m_connection, ancestor, XCB_CW_EVENT_MASK, &events);
}

void ZyXcbWindow::HandleStructureEvent(const xcb_generic_event_t& event, xcb_window_t changed)
{
    const bool isOwn = changed == m_window;
    if (!isOwn && std::ranges::find(m_ancestors, changed) == m_ancestors.end())
        return;
    switch (ZyGetEventType(event))
    {
    case XCB_CONFIGURE_NOTIFY:
        if (isOwn)
            HandleBoundsChange();
        else if (changed == m_options.hostWindow)
            m_awaitHostSize.Start(attemptInterval);
        break;
    case XCB_REPARENT_NOTIFY:
        if (m_options.kind == Kind::Embedded)
            WatchAncestors();
        HandleViewableChange();
        break;
    case XCB_MAP_NOTIFY:
        if (isOwn && m_options.kind < Kind::Popup && !m_desktop.HasWindowManager())
            SetFocus(m_window, XCB_CURRENT_TIME);
        [[fallthrough]];
    case XCB_UNMAP_NOTIFY:
    case XCB_DESTROY_NOTIFY:
    case XCB_PROPERTY_NOTIFY:
        HandleViewableChange();
        break;
    }
}

ZyXcbPointer<xcb_get_window_attributes_reply_t> ZyXcbWindow::GetAttributes(xcb_window_t window) const
{
    const auto request = xcb_get_window_attributes(m_connection, window);
    return ZyXcbPointer<xcb_get_window_attributes_reply_t>(
        xcb_get_window_attributes_reply(m_connection, request, nullptr));
}

std::uint8_t ZyXcbWindow::GetMapState(xcb_window_t window) const
{
    const auto attributes = GetAttributes(window);
    return attributes ? attributes->map_state : std::uint8_t{XCB_MAP_STATE_UNMAPPED};
}

/// A window manager may hide the host's whole window, which keeps its state then. What hides without one is the host;
/// its window may lose the state a little later. Some hosts hide what lies in a minimized window, too, and show it
/// again only after that.
bool ZyXcbWindow::IsHiddenByHost() const
{
    if (m_options.kind != Kind::Embedded)
        return false;
    bool isInnerHidden = false;
    for (const xcb_window_t window : FindAncestors(m_window))
    {
        const bool isMapped = GetMapState(window) != XCB_MAP_STATE_UNMAPPED;
        if (const auto state = m_connection.ReadProperty(window, "WM_STATE").GetNumbers(); !state.empty())
            return isMapped ? isInnerHidden && m_sight != ZyNativeEvent::Type::Hide : state.front() == withdrawn;
        isInnerHidden = isInnerHidden || !isMapped;
    }
    return true;
}

void ZyXcbWindow::HandleViewableChange()
{
    if (!m_isVisible)
        return;
    using Type = ZyNativeEvent::Type;
    const bool isSeen = GetMapState(m_window) == XCB_MAP_STATE_VIEWABLE;
    if (isSeen && !std::exchange(m_wasSeen, true))
        m_seen = ZyClock::Now();
    if (isSeen && m_options.kind == Kind::Embedded)
    {
        AnnounceToFiles();
        FollowHostSize();
    }
    const Type sight = isSeen ? Type::Show : IsHiddenByHost() ? Type::HideByHost : Type::Hide;
    if (!m_wasSeen || std::exchange(m_sight, sight) == sight)
        return;
    ZyXcbDesktop& desktop = m_desktop; // What hears of it may destroy this window.
    const bool losesCapture = !isSeen && desktop.IsCapturing(*this);
    Tell(sight);
    if (losesCapture)
        desktop.EndCapture();
}

ZyXcbWindow::Size ZyXcbWindow::GetHostSize() const
{
    const auto request = xcb_get_geometry(m_connection, static_cast<xcb_window_t>(m_options.hostWindow));
    const ZyXcbPointer<xcb_get_geometry_reply_t> geometry(xcb_get_geometry_reply(m_connection, request, nullptr));
    return geometry ? Size{geometry->width, geometry->height} : m_hostLook.host;
}

/// Some toolkits keep hidden windows in each of their own.
bool ZyXcbWindow::IsAloneInHost() const
{
    const auto request = xcb_query_tree(m_connection, static_cast<xcb_window_t>(m_options.hostWindow));
    const ZyXcbPointer<xcb_query_tree_reply_t> tree(xcb_query_tree_reply(m_connection, request, nullptr));
    if (!tree)
        return false;
    const std::span children(xcb_query_tree_children(tree.get()), tree->children_len);
    return std::ranges::none_of(children, [this](xcb_window_t child) {
        return child != m_window && GetMapState(child) != XCB_MAP_STATE_UNMAPPED;
    });
}

bool ZyXcbWindow::IsMousePressed() const
{
    const ZyXcbPointer<xcb_query_pointer_reply_t> mouse(
        xcb_query_pointer_reply(m_connection, xcb_query_pointer(m_connection, m_connection.GetRoot()), nullptr));
    return mouse && mouse->mask & XCB_BUTTON_MASK_1;
}

/// Not while the user drags its frame: the host would answer with a size of its own, which may end the drag.
void ZyXcbWindow::FollowSettledHostSize()
{
    if (IsMousePressed())
    {
        m_isHostDragged = !m_wasPressed; // It may still be the click that has opened the editor.
        return;
    }
    m_awaitHostSize.Stop();
    FollowHostSize();
}

// A VST 2.4 host has no way to tell that the user, or a project, gave its window another size.
void ZyXcbWindow::FollowHostSize()
{
    if (!m_wasSeen)
        return;
    const Size size{m_bounds.width, m_bounds.height};
    const bool isAnswer =
        !std::exchange(m_isHostDragged, false) && ZyClock::Now() < std::max(m_followed, m_seen) + answerTime;
    m_hostLook = m_hostLook.Follow(GetHostSize(), size, {m_limits.minimalWidth, m_limits.minimalHeight}, isAnswer);
    if (m_hostLook.size == size || !IsAloneInHost())
        return;
    m_followed = ZyClock::Now();
    m_wasPressed = IsMousePressed();
    if (m_hostLook.isGuess)
        m_awaitHostSize.Start(answerTime);
    const std::int32_t values[]{m_hostLook.size.width, m_hostLook.size.height};
    xcb_configure_window(m_connection, m_window, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, values);
    xcb_flush(m_connection);
}

// Several changes may be under way, so only what the display says now counts.
void ZyXcbWindow::HandleBoundsChange()
{
    const auto geometryRequest = xcb_get_geometry(m_connection, m_window);
    const auto positionRequest = xcb_translate_coordinates(m_connection, m_window, m_connection.GetRoot(), 0, 0);
    const ZyXcbPointer<xcb_get_geometry_reply_t> geometry(
        xcb_get_geometry_reply(m_connection, geometryRequest, nullptr));
    const ZyXcbPointer<xcb_translate_coordinates_reply_t> position(
        xcb_translate_coordinates_reply(m_connection, positionRequest, nullptr));
    if (!geometry || !position)
        return;
    const bool isEmbedded = m_options.kind == Kind::Embedded;
    const ZyNativeRect bounds{isEmbedded ? geometry->x : position->dst_x, isEmbedded ? geometry->y : position->dst_y,
                              geometry->width, geometry->height};
    TakeBounds(bounds, {position->dst_x, position->dst_y, geometry->width, geometry->height});
}

void ZyXcbWindow::HandlePlace(int x, int y)
{
    const ZyNativeRect bounds{x, y, m_bounds.width, m_bounds.height};
    if (m_options.kind != Kind::Embedded)
        TakeBounds(bounds, bounds);
}

void ZyXcbWindow::TakeBounds(const ZyNativeRect& bounds, const ZyNativeRect& onScreen)
{
    if (std::exchange(m_bounds, bounds) == bounds)
        return;
    ZyNativeEvent change{ZyNativeEvent::Type::Bounds};
    change.rect = onScreen;
    Tell(change);
}
