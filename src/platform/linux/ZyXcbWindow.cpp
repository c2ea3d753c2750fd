#include "platform/linux/ZyXcbWindow.h"

#include <algorithm>
#include <utility>

#include <xcb/shape.h>

ZyXcbWindow::ZyXcbWindow(ZyXcbDesktop& desktop, const Options& options, ZyNativeWindowHandler& handler)
    : m_desktop(desktop),
      m_connection(desktop.GetConnection()),
      m_options(options),
      m_window(xcb_generate_id(m_connection)),
      m_bounds(options.bounds),
      m_handler(handler),
      m_picture(m_connection)
{
    m_desktop.Add(*this);
}

// The round trip makes sure that the host finds its own window empty when it goes on.
ZyXcbWindow::~ZyXcbWindow()
{
    m_desktop.Remove(*this);
    m_desktop.GetDropTarget().Forget(m_window);
    xcb_destroy_window(m_connection, m_window);
    m_connection.WaitForDisplay();
}

// A host's window may have other colours than the screen, so the child brings its own colour map and border.
bool ZyXcbWindow::Create(xcb_window_t parent)
{
    const auto& screen = m_connection.GetScreen();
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
    return !m_connection.HasFailed(request);
}

void ZyXcbWindow::Show()
{
    if (m_isVisible)
        return;
    m_isVisible = true;
    m_seen.reset();
    m_sight = ZyNativeEvent::Type::Show;
    Map();
}

void ZyXcbWindow::Map()
{
    xcb_map_window(m_connection, m_window);
    xcb_flush(m_connection);
}

void ZyXcbWindow::Hide()
{
    if (!m_isVisible)
        return;
    m_isVisible = false;
    xcb_unmap_window(m_connection, m_window);
    m_desktop.Release(*this);
    xcb_flush(m_connection);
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
}

void ZyXcbWindow::RequestFocus() const
{
    const xcb_window_t window = FindTopLevel();
    if (m_desktop.HasWindowManager())
    {
        constexpr std::uint32_t fromApplication = 1;
        m_connection.SendMessage(m_connection.GetRoot(), window, "_NET_ACTIVE_WINDOW",
                                 {fromApplication, m_desktop.GetTime(), 0}, ZyXcbConnection::toWindowManager);
        xcb_flush(m_connection);
    }
    else
    {
        Raise(window);
        SetFocus(window, XCB_CURRENT_TIME);
    }
}

void ZyXcbWindow::Activate()
{
    RequestFocus();
    m_desktop.EndCapture(); // What hears of it may destroy this window.
}

void ZyXcbWindow::Raise(xcb_window_t window) const
{
    const std::uint32_t above = XCB_STACK_MODE_ABOVE;
    xcb_configure_window(m_connection, window, XCB_CONFIG_WINDOW_STACK_MODE, &above);
    xcb_flush(m_connection);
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

void ZyXcbWindow::AnnounceToFiles()
{
    if (m_acceptsFiles)
        m_desktop.GetDropTarget().Announce(m_window);
}

xcb_window_t ZyXcbWindow::GetFocus() const
{
    const ZyXcbPointer<xcb_get_input_focus_reply_t> reply(
        xcb_get_input_focus_reply(m_connection, xcb_get_input_focus(m_connection), nullptr));
    return reply ? reply->focus : xcb_window_t{XCB_NONE};
}

bool ZyXcbWindow::HasNewerFocus() const
{
    const ZyXcbWindow* focused = m_desktop.Find(GetFocus());
    return focused && (!focused->m_seen || focused->m_seen >= m_seen);
}

void ZyXcbWindow::SetFocus(xcb_window_t window, xcb_timestamp_t time) const
{
    xcb_set_input_focus(m_connection, XCB_INPUT_FOCUS_PARENT, window, time);
    ShowTime();
    m_connection.WaitForDisplay(); // What the host does next comes after it.
}

void ZyXcbWindow::ShowTime() const { m_connection.WriteText(FindTopLevel(), "ZY_TIME", "STRING", ""); }

bool ZyXcbWindow::IsInHost(xcb_window_t window) const
{
    const xcb_window_t host = FindTopLevel();
    return window == host || std::ranges::count(FindAncestors(window), host) > 0;
}

void ZyXcbWindow::HandleFocusChange(bool isGained)
{
    ZyNativeEvent change{ZyNativeEvent::Type::Focus};
    change.isGained = isGained;
    Tell(change);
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

void ZyXcbWindow::HandleStructureEvent(const xcb_generic_event_t& event, xcb_window_t changed)
{
    if (changed != m_window)
        return;
    if (ZyGetEventType(event) == XCB_CONFIGURE_NOTIFY)
        HandleBoundsChange();
    else
        HandleViewableChange();
}

void ZyXcbWindow::HandleViewableChange()
{
    if (!m_isVisible)
        return;
    using Type = ZyNativeEvent::Type;
    const bool isSeen = GetMapState(m_window) == XCB_MAP_STATE_VIEWABLE;
    if (isSeen && !m_seen)
        m_seen = ZyClock::Now();
    if (isSeen)
        HandleSight();
    const Type sight = isSeen ? Type::Show : IsHiddenByHost() ? Type::HideByHost : Type::Hide;
    if (!m_seen || std::exchange(m_sight, sight) == sight)
        return;
    ZyXcbDesktop& desktop = m_desktop; // What hears of it may destroy this window.
    const bool losesCapture = !isSeen && desktop.IsCapturing(*this);
    Tell(sight);
    if (losesCapture)
        desktop.EndCapture();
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

void ZyXcbWindow::TakeBounds(const ZyNativeRect& bounds, const ZyNativeRect& onScreen)
{
    if (std::exchange(m_bounds, bounds) == bounds)
        return;
    ZyNativeEvent change{ZyNativeEvent::Type::Bounds};
    change.rect = onScreen;
    Tell(change);
}
