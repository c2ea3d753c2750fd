#include "host/ZyHostWindow.h"

#include <xcb/xcb.h>

#include <array>
#include <cmath>
#include <cstdlib>
#include <memory>
#include <stdexcept>

#include <unistd.h>

namespace
{
template <typename Reply>
using Pointer = std::unique_ptr<Reply, decltype(&std::free)>;

xcb_atom_t GetAtom(xcb_connection_t* connection, const std::string& name)
{
    const auto request = xcb_intern_atom(connection, 0, static_cast<std::uint16_t>(name.size()), name.c_str());
    const Pointer<xcb_intern_atom_reply_t> reply(xcb_intern_atom_reply(connection, request, nullptr), std::free);
    return reply ? reply->atom : xcb_atom_t{XCB_ATOM_NONE};
}

std::string GetMachineName()
{
    std::array<char, 256> name{};
    gethostname(name.data(), name.size() - 1);
    return name.data();
}
} // namespace

bool ZyHostWindow::HasDisplay()
{
    xcb_connection_t* const connection = xcb_connect(nullptr, nullptr);
    const bool answers = !xcb_connection_has_error(connection);
    xcb_disconnect(connection);
    return answers;
}

ZyHostWindow::ZyHostWindow(const std::string& title, Size size, double scale)
    : m_connection(xcb_connect(nullptr, nullptr)), m_size(size), m_scale(scale)
{
    if (xcb_connection_has_error(m_connection))
    {
        xcb_disconnect(m_connection);
        throw std::runtime_error("There is no display for the editor.");
    }
    const xcb_screen_t& screen = *xcb_setup_roots_iterator(xcb_get_setup(m_connection)).data;
    m_window = xcb_generate_id(m_connection);
    constexpr std::uint32_t events =
        XCB_EVENT_MASK_STRUCTURE_NOTIFY | XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE;
    const std::uint32_t values[] = {screen.black_pixel, events};
    xcb_create_window(m_connection, XCB_COPY_FROM_PARENT, m_window, screen.root, 0, 0,
                      static_cast<std::uint16_t>(ToPixels(size.width)),
                      static_cast<std::uint16_t>(ToPixels(size.height)), 0, XCB_WINDOW_CLASS_INPUT_OUTPUT,
                      XCB_COPY_FROM_PARENT, XCB_CW_BACK_PIXEL | XCB_CW_EVENT_MASK, values);
    m_closeMessage = GetAtom(m_connection, "WM_DELETE_WINDOW");
    xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, m_window, GetAtom(m_connection, "WM_PROTOCOLS"),
                        XCB_ATOM_ATOM, 32, 1, &m_closeMessage);
    const xcb_atom_t utf8 = GetAtom(m_connection, "UTF8_STRING");
    WriteText(XCB_ATOM_WM_NAME, utf8, title);
    WriteText(GetAtom(m_connection, "_NET_WM_NAME"), utf8, title);
    WriteText(XCB_ATOM_WM_CLASS, XCB_ATOM_STRING, title + '\0' + title + '\0'); // Taskbars group windows by it.
    WriteText(XCB_ATOM_WM_CLIENT_MACHINE, XCB_ATOM_STRING, GetMachineName());
    const auto process = static_cast<std::uint32_t>(getpid());
    xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, m_window, GetAtom(m_connection, "_NET_WM_PID"),
                        XCB_ATOM_CARDINAL, 32, 1, &process);
    xcb_map_window(m_connection, m_window);
    xcb_flush(m_connection);
}

ZyHostWindow::~ZyHostWindow()
{
    xcb_destroy_window(m_connection, m_window);
    xcb_disconnect(m_connection);
}

void ZyHostWindow::WriteText(std::uint32_t name, std::uint32_t type, const std::string& text)
{
    xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, m_window, name, type, 8,
                        static_cast<std::uint32_t>(text.size()), text.data());
}

ZyHostWindow::Position ZyHostWindow::GetPosition() const
{
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(m_connection)).data->root;
    const auto request = xcb_translate_coordinates(m_connection, m_window, root, 0, 0);
    const Pointer<xcb_translate_coordinates_reply_t> reply(
        xcb_translate_coordinates_reply(m_connection, request, nullptr), std::free);
    return reply ? Position{reply->dst_x, reply->dst_y} : Position{};
}

std::uint32_t ZyHostWindow::FindEditor() const
{
    const auto request = xcb_query_tree(m_connection, m_window);
    const Pointer<xcb_query_tree_reply_t> tree(xcb_query_tree_reply(m_connection, request, nullptr), std::free);
    return tree && tree->children_len == 1 ? *xcb_query_tree_children(tree.get()) : xcb_window_t{XCB_NONE};
}

bool ZyHostWindow::IsFilled() const
{
    const xcb_window_t window = FindEditor();
    if (window == XCB_NONE)
        return false;
    const auto request = xcb_get_geometry(m_connection, window);
    const Pointer<xcb_get_geometry_reply_t> editor(xcb_get_geometry_reply(m_connection, request, nullptr), std::free);
    return editor && editor->x == 0 && editor->y == 0 && editor->width == ToPixels(m_size.width) &&
           editor->height == ToPixels(m_size.height);
}

int ZyHostWindow::ToPixels(int length) const { return static_cast<int>(std::lround(length * m_scale)); }

void ZyHostWindow::Raise()
{
    const std::uint32_t above = XCB_STACK_MODE_ABOVE;
    xcb_configure_window(m_connection, m_window, XCB_CONFIG_WINDOW_STACK_MODE, &above);
    xcb_flush(m_connection);
}

void ZyHostWindow::SetSize(Size size)
{
    m_size = size;
    const int values[] = {ToPixels(size.width), ToPixels(size.height)};
    xcb_configure_window(m_connection, m_window, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, values);
    xcb_flush(m_connection);
}

void ZyHostWindow::SetMinimalSize(Size size)
{
    constexpr std::int32_t minimumIsSet = 16;
    const std::int32_t hints[18]{minimumIsSet, 0, 0, 0, 0, ToPixels(size.width), ToPixels(size.height)};
    xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, m_window, XCB_ATOM_WM_NORMAL_HINTS, XCB_ATOM_WM_SIZE_HINTS,
                        32, std::size(hints), hints);
    xcb_flush(m_connection);
}

/// Until the user clicks on the editor, this window has the keyboard.
void ZyHostWindow::PassKeyOn(const xcb_key_press_event_t& event) const
{
    xcb_key_press_event_t copy = event;
    copy.event = FindEditor();
    copy.child = XCB_NONE;
    if (copy.event != XCB_NONE)
        xcb_send_event(m_connection, 0, copy.event, XCB_EVENT_MASK_NO_EVENT, reinterpret_cast<const char*>(&copy));
    xcb_flush(m_connection);
}

bool ZyHostWindow::IsLost() const { return xcb_connection_has_error(m_connection) != 0; }

void ZyHostWindow::Update()
{
    while (const Pointer<xcb_generic_event_t> event{xcb_poll_for_event(m_connection), std::free})
    {
        const auto type = event->response_type & 0x7F;
        if (type == XCB_CLIENT_MESSAGE)
            m_isClosed |= reinterpret_cast<xcb_client_message_event_t&>(*event).data.data32[0] == m_closeMessage;
        // A key that was sent comes from the editor, which has no use for it.
        if (event->response_type == XCB_KEY_PRESS || event->response_type == XCB_KEY_RELEASE)
            PassKeyOn(reinterpret_cast<xcb_key_press_event_t&>(*event));
        if (type != XCB_CONFIGURE_NOTIFY)
            continue;
        const auto& change = reinterpret_cast<xcb_configure_notify_event_t&>(*event);
        if (change.width == ToPixels(m_size.width) && change.height == ToPixels(m_size.height))
            continue;
        m_size = {static_cast<int>(change.width / m_scale), static_cast<int>(change.height / m_scale)};
        if (onSize)
            onSize(m_size);
    }
}
