#include "soak/ZyScreen.h"

#include <cstdlib>
#include <memory>
#include <span>
#include <stdexcept>

#include <unistd.h>
#include <xcb/res.h>
#include <xcb/xtest.h>

namespace
{
/// Null when the display refuses, as it does for a window that has just gone.
template <typename Reply, typename Cookie>
auto Await(Reply* (*getReply)(xcb_connection_t*, Cookie, xcb_generic_error_t**), xcb_connection_t* connection,
           Cookie request)
{
    xcb_generic_error_t* refusal = nullptr;
    std::unique_ptr<Reply, decltype(&std::free)> reply(getReply(connection, request, &refusal), std::free);
    std::free(refusal);
    return reply;
}
} // namespace

#define ZY_ASK(request, ...) Await(request##_reply, m_connection, request(m_connection, __VA_ARGS__))

ZyScreen::ZyScreen() : m_connection(xcb_connect(nullptr, nullptr))
{
    if (xcb_connection_has_error(m_connection))
        throw std::runtime_error("The display does not answer.");
    m_root = xcb_setup_roots_iterator(xcb_get_setup(m_connection)).data->root;
}

ZyScreen::~ZyScreen() { xcb_disconnect(m_connection); }

std::vector<ZyScreen::Window> ZyScreen::GetWindows() const
{
    std::vector<Window> windows;
    CollectWindows(m_root, windows);
    return windows;
}

/// The window manager's frames have no name, not even an empty one.
void ZyScreen::CollectWindows(std::uint32_t parent, std::vector<Window>& windows) const
{
    const auto tree = ZY_ASK(xcb_query_tree, parent);
    if (!tree)
        return;
    for (const xcb_window_t id : std::span(xcb_query_tree_children(tree.get()), tree->children_len))
    {
        const auto attributes = ZY_ASK(xcb_get_window_attributes, id);
        const auto name = ZY_ASK(xcb_get_property, false, id, XCB_ATOM_WM_NAME, XCB_ATOM_ANY, 0, 64);
        const auto size = ZY_ASK(xcb_get_geometry, id);
        const auto place = ZY_ASK(xcb_translate_coordinates, id, m_root, 0, 0);
        if (!attributes || !name || !size || !place || attributes->map_state != XCB_MAP_STATE_VIEWABLE)
            continue;
        if (name->type == XCB_NONE)
        {
            CollectWindows(id, windows);
            continue;
        }
        std::string title(static_cast<const char*>(xcb_get_property_value(name.get())), name->value_len);
        if (title.empty())
            title = attributes->override_redirect ? popup : untitled;
        windows.push_back({id, title, place->dst_x, place->dst_y, size->width, size->height});
    }
}

long ZyScreen::CountResources() const
{
    const xcb_res_client_id_spec_t everyProcess{XCB_NONE, XCB_RES_CLIENT_ID_MASK_LOCAL_CLIENT_PID};
    const auto clients = ZY_ASK(xcb_res_query_client_ids, 1, &everyProcess);
    xcb_res_client_id_value_iterator_t client{};
    if (clients)
        client = xcb_res_query_client_ids_ids_iterator(clients.get());
    long count = 0;
    for (; client.rem > 0; xcb_res_client_id_value_next(&client))
    {
        if (static_cast<pid_t>(*xcb_res_client_id_value_value(client.data)) != getpid())
            continue;
        ++count;
        const auto& [identity, length] = *client.data;
        if (const auto owned = ZY_ASK(xcb_res_query_client_resources, identity.client))
            for (const auto& type : std::span(xcb_res_query_client_resources_types(owned.get()), owned->num_types))
                count += type.count;
    }
    if (count == 0) // Not even this connection.
        throw std::runtime_error("The display does not tell its resources.");
    return count;
}

void ZyScreen::Activate(const Window& window)
{
    const std::uint32_t above = XCB_STACK_MODE_ABOVE;
    xcb_configure_window(m_connection, window.id, XCB_CONFIG_WINDOW_STACK_MODE, &above);
    const auto focus = xcb_set_input_focus_checked(m_connection, XCB_INPUT_FOCUS_PARENT, window.id, XCB_CURRENT_TIME);
    std::free(xcb_request_check(m_connection, focus));
}

void ZyScreen::MoveMouse(int x, int y) { Fake(XCB_MOTION_NOTIFY, 0, x, y); }

void ZyScreen::SetButton(int button, bool isDown) { Fake(isDown ? XCB_BUTTON_PRESS : XCB_BUTTON_RELEASE, button); }

void ZyScreen::SetKey(ZyKeyCode key, bool isDown)
{
    Fake(isDown ? XCB_KEY_PRESS : XCB_KEY_RELEASE, static_cast<int>(key));
}

void ZyScreen::Fake(int type, int detail, int x, int y)
{
    const auto request =
        xcb_test_fake_input_checked(m_connection, static_cast<std::uint8_t>(type), static_cast<std::uint8_t>(detail), 0,
                                    m_root, static_cast<std::int16_t>(x), static_cast<std::int16_t>(y), 0);
    std::free(xcb_request_check(m_connection, request));
}
