#include "platform/linux/ZyXcbDropTarget.h"

#include <algorithm>
#include <charconv>

#include <unistd.h>

static std::string DecodeAddress(std::string_view address)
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

static bool IsThisComputer(std::string_view host)
{
    char name[256]{};
    gethostname(name, sizeof name - 1);
    return host.empty() || host == "localhost" || host == name;
}

std::vector<std::string> ZyReadFileAddresses(const std::string& addresses)
{
    constexpr std::string_view scheme = "file://";
    std::vector<std::string> paths;
    for (std::size_t start = 0; start < addresses.size();)
    {
        const auto end = std::min(addresses.find_first_of("\r\n", start), addresses.size());
        std::string_view line(addresses.data() + start, end - start);
        start = end + 1;
        if (!line.starts_with(scheme))
            continue;
        line.remove_prefix(scheme.size());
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

bool ZyXcbDropTarget::HandleMessage(const xcb_client_message_event_t& message)
{
    const auto isType = [&](const char* name) { return message.type == m_connection.GetAtom(name); };
    const auto& data = message.data.data32;
    if (isType("XdndEnter"))
        m_bringsFiles = BringsFiles(message);
    else if (isType("XdndPosition"))
    {
        m_x = static_cast<std::int16_t>(data[2] >> 16);
        m_y = static_cast<std::int16_t>(data[2]);
        Answer(message, "XdndStatus", m_bringsFiles);
    }
    else if (isType("XdndDrop"))
    {
        const auto addresses = m_bringsFiles ? m_clipboard.ReadDragged("text/uri-list", data[2]) : std::nullopt;
        auto files = ZyReadFileAddresses(addresses.value_or(""));
        Answer(message, "XdndFinished", !files.empty());
        if (!files.empty())
            m_drop(message.window, m_x, m_y, std::move(files));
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
