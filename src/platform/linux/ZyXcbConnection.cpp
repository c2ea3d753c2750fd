#include "platform/linux/ZyXcbConnection.h"

#include <algorithm>
#include <stdexcept>

#include <poll.h>

namespace
{
xcb_screen_t* FindScreen(xcb_connection_t* connection, int number)
{
    auto screens = xcb_setup_roots_iterator(xcb_get_setup(connection));
    for (; number > 0 && screens.rem > 1; --number)
        xcb_screen_next(&screens);
    return screens.data;
}
} // namespace

ZyXcbConnection::ZyXcbConnection()
{
    int screenNumber = 0;
    m_connection = xcb_connect(nullptr, &screenNumber);
    try
    {
        if (xcb_connection_has_error(m_connection))
            throw std::runtime_error("The display could not be opened.");
        m_screen = FindScreen(m_connection, screenNumber);
        m_pixelFormat = {*xcb_get_setup(m_connection), *m_screen};
    }
    catch (...)
    {
        xcb_disconnect(m_connection);
        throw;
    }
}

ZyXcbConnection::~ZyXcbConnection() { xcb_disconnect(m_connection); }

xcb_atom_t ZyXcbConnection::GetAtom(const std::string& name) const
{
    const auto known = m_atoms.find(name);
    if (known != m_atoms.end())
        return known->second;
    const auto request = xcb_intern_atom(m_connection, 0, static_cast<std::uint16_t>(name.size()), name.data());
    const ZyXcbPointer<xcb_intern_atom_reply_t> reply(xcb_intern_atom_reply(m_connection, request, nullptr));
    return reply ? m_atoms[name] = reply->atom : XCB_NONE;
}

std::string ZyXcbConnection::GetAtomName(xcb_atom_t atom) const
{
    const ZyXcbPointer<xcb_get_atom_name_reply_t> reply(
        xcb_get_atom_name_reply(m_connection, xcb_get_atom_name(m_connection, atom), nullptr));
    if (!reply)
        return {};
    return {xcb_get_atom_name_name(reply.get()), static_cast<std::size_t>(xcb_get_atom_name_name_length(reply.get()))};
}

ZyXcbEvent ZyXcbConnection::PollEvent()
{
    if (m_waiting.empty())
        return ZyXcbEvent(xcb_poll_for_event(m_connection));
    ZyXcbEvent event = std::move(m_waiting.front());
    m_waiting.pop_front();
    return event;
}

ZyXcbEvent ZyXcbConnection::WaitForEvent(const std::function<bool(const xcb_generic_event_t&)>& fits,
                                         std::chrono::steady_clock::time_point end)
{
    xcb_flush(m_connection);
    while (!xcb_connection_has_error(m_connection))
    {
        while (ZyXcbEvent event{xcb_poll_for_event(m_connection)})
        {
            if (fits(*event))
                return event;
            m_waiting.push_back(std::move(event));
        }
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - std::chrono::steady_clock::now());
        pollfd wait{GetDescriptor(), POLLIN, 0};
        if (left.count() <= 0 || poll(&wait, 1, static_cast<int>(left.count())) == 0)
            break;
    }
    return nullptr;
}

void ZyXcbConnection::WaitForDisplay() const
{
    const auto request = xcb_get_input_focus(m_connection);
    ZyXcbPointer<xcb_get_input_focus_reply_t>(xcb_get_input_focus_reply(m_connection, request, nullptr));
}

bool ZyXcbConnection::HasFailed(xcb_void_cookie_t request) const
{
    const ZyXcbPointer<xcb_generic_error_t> error(xcb_request_check(m_connection, request));
    return error || xcb_connection_has_error(m_connection);
}

bool ZyXcbConnection::Has(xcb_extension_t& extension) const
{
    const auto* data = xcb_get_extension_data(m_connection, &extension);
    return data && data->present;
}

std::vector<std::uint32_t> ZyXcbConnection::Property::GetNumbers() const
{
    std::vector<std::uint32_t> numbers(format == 32 ? data.size() / 4 : 0);
    std::copy_n(data.data(), numbers.size() * 4, reinterpret_cast<char*>(numbers.data()));
    return numbers;
}

ZyXcbConnection::Property ZyXcbConnection::ReadProperty(xcb_window_t window, const std::string& name,
                                                        bool isDeleted) const
{
    constexpr std::uint32_t everything = 0x1FFFFFFF; // In units of four bytes.
    const auto request =
        xcb_get_property(m_connection, isDeleted, window, GetAtom(name), XCB_GET_PROPERTY_TYPE_ANY, 0, everything);
    const ZyXcbPointer<xcb_get_property_reply_t> reply(xcb_get_property_reply(m_connection, request, nullptr));
    if (!reply)
        return {};
    const auto* data = static_cast<const char*>(xcb_get_property_value(reply.get()));
    return {reply->type, reply->format, {data, static_cast<std::size_t>(xcb_get_property_value_length(reply.get()))}};
}

void ZyXcbConnection::WriteProperty(xcb_window_t window, const std::string& name, const std::string& type,
                                    const std::vector<std::uint32_t>& numbers)
{
    xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, window, GetAtom(name), GetAtom(type), 32,
                        static_cast<std::uint32_t>(numbers.size()), numbers.data());
}

void ZyXcbConnection::WriteText(xcb_window_t window, const std::string& name, const std::string& type,
                                const std::string& text)
{
    xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, window, GetAtom(name), GetAtom(type), 8,
                        static_cast<std::uint32_t>(text.size()), text.data());
}

void ZyXcbConnection::SendMessage(xcb_window_t target, xcb_window_t window, const std::string& type,
                                  const std::vector<std::uint32_t>& numbers, std::uint32_t eventMask)
{
    xcb_client_message_event_t message{};
    message.response_type = XCB_CLIENT_MESSAGE;
    message.format = 32;
    message.window = window;
    message.type = GetAtom(type);
    std::ranges::copy(numbers, message.data.data32);
    xcb_send_event(m_connection, 0, target, eventMask, reinterpret_cast<const char*>(&message));
}
