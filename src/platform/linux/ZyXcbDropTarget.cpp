#include "platform/linux/ZyXcbDropTarget.h"

#include "platform/ZySystem.h"

#include <algorithm>
#include <charconv>
#include <string_view>

namespace
{
std::string DecodeAddress(std::string_view address)
{
    std::string path;
    for (std::size_t i = 0; i < address.size(); ++i)
    {
        unsigned code = 0;
        const char* digits = address.data() + i + 1;
        if (address[i] == '%' && i + 2 < address.size() &&
            std::from_chars(digits, digits + 2, code, 16).ptr == digits + 2)
        {
            path += static_cast<char>(code);
            i += 2;
        }
        else
            path += address[i];
    }
    return path;
}

bool IsThisComputer(std::string_view host) { return host.empty() || host == "localhost" || host == ZyGetMachineName(); }
} // namespace

std::vector<std::string> ZyReadFileAddresses(const std::string& addresses)
{
    constexpr std::string_view scheme = "file:", hostMark = "//"; // "file:/a" leaves the host out altogether.
    std::vector<std::string> paths;
    for (std::size_t start = 0; start < addresses.size();)
    {
        const auto end = std::min(addresses.find_first_of("\r\n", start), addresses.size());
        std::string_view line(addresses.data() + start, end - start);
        start = end + 1;
        if (!line.starts_with(scheme))
            continue;
        line.remove_prefix(scheme.size());
        if (line.starts_with(hostMark))
            line.remove_prefix(hostMark.size());
        const auto pathStart = line.find('/');
        if (pathStart != line.npos && IsThisComputer(line.substr(0, pathStart)))
            paths.push_back(DecodeAddress(line.substr(pathStart)));
    }
    return paths;
}

void ZyXcbDropTarget::Announce(xcb_window_t window)
{
    constexpr std::uint32_t version = 5;
    m_connection.WriteProperty(window, "XdndAware", "ATOM", {version});
}

void ZyXcbDropTarget::ActFor(xcb_window_t host, xcb_window_t window)
{
    for (const char* name : {"XdndAware", "XdndProxy"})
        if (m_connection.ReadProperty(host, name).type != XCB_NONE)
            return;
    for (const xcb_window_t target : {window, host})
        m_connection.WriteProperty(target, "XdndProxy", "WINDOW", {window});
    xcb_flush(m_connection);
    m_hosts[host] = window;
}

void ZyXcbDropTarget::Forget(xcb_window_t window)
{
    std::erase_if(m_hosts, [&](const auto& entry) {
        if (entry.second == window)
            xcb_delete_property(m_connection, entry.first, m_connection.GetAtom("XdndProxy"));
        return entry.second == window;
    });
}

/// The mouse is in the window, and not only in its host's.
bool ZyXcbDropTarget::IsInside(xcb_window_t window) const
{
    const auto positionRequest = xcb_translate_coordinates(
        m_connection, m_connection.GetRoot(), window, static_cast<std::int16_t>(m_x), static_cast<std::int16_t>(m_y));
    const auto sizeRequest = xcb_get_geometry(m_connection, window);
    const ZyXcbPointer<xcb_translate_coordinates_reply_t> position(
        xcb_translate_coordinates_reply(m_connection, positionRequest, nullptr));
    const ZyXcbPointer<xcb_get_geometry_reply_t> size(xcb_get_geometry_reply(m_connection, sizeRequest, nullptr));
    return position && size && position->dst_x >= 0 && position->dst_y >= 0 && position->dst_x < size->width &&
           position->dst_y < size->height;
}

bool ZyXcbDropTarget::IsWanted(xcb_window_t window) const
{
    return m_bringsFiles && IsInside(window) && m_tell(window, m_x, m_y, {});
}

bool ZyXcbDropTarget::HandleMessage(const xcb_client_message_event_t& message)
{
    const auto isType = [&](const char* name) { return message.type == m_connection.GetAtom(name); };
    const auto& data = message.data.data32;
    const auto host = m_hosts.find(message.window);
    const xcb_window_t window = host != m_hosts.end() ? host->second : message.window;
    if (isType("XdndEnter"))
        m_bringsFiles = BringsFiles(message);
    else if (isType("XdndPosition"))
    {
        m_x = static_cast<std::int16_t>(data[2] >> 16);
        m_y = static_cast<std::int16_t>(data[2]);
        Answer(message, "XdndStatus", IsWanted(window));
    }
    else if (isType("XdndDrop"))
    {
        const auto addresses = IsWanted(window) ? m_clipboard.ReadDragged("text/uri-list", data[2]) : std::nullopt;
        auto files = ZyReadFileAddresses(addresses.value_or(""));
        Answer(message, "XdndFinished", !files.empty());
        if (!files.empty())
            m_tell(window, m_x, m_y, std::move(files));
    }
    else
        return isType("XdndLeave");
    return true;
}

bool ZyXcbDropTarget::BringsFiles(const xcb_client_message_event_t& enter)
{
    const auto& data = enter.data.data32;
    const bool hasMoreTypes = data[1] & 1;
    const auto types = hasMoreTypes ? m_connection.ReadProperty(data[0], "XdndTypeList").GetNumbers()
                                    : std::vector<std::uint32_t>(data + 2, data + 5);
    return std::ranges::find(types, m_connection.GetAtom("text/uri-list")) != types.end();
}

void ZyXcbDropTarget::Answer(const xcb_client_message_event_t& message, const char* type, bool isWanted)
{
    const auto source = message.data.data32[0];
    const std::uint32_t action = isWanted ? m_connection.GetAtom("XdndActionCopy") : XCB_NONE;
    const bool isFinished = type == std::string("XdndFinished");
    m_connection.SendMessage(source, source, type,
                             isFinished ? std::vector<std::uint32_t>{message.window, isWanted, action}
                                        : std::vector<std::uint32_t>{message.window, isWanted, 0, 0, action});
    xcb_flush(m_connection);
}
