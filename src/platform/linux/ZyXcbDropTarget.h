#pragma once

#include "platform/linux/ZyXcbClipboard.h"

/// Takes files that the user drags from other programs.
class ZyXcbDropTarget
{
public:
    /// Tells one of our windows of files over a point of the screen: first of none, to ask whether it takes any there.
    using Tell = std::function<bool(xcb_window_t window, int x, int y, std::vector<std::string> files)>;

    ZyXcbDropTarget(ZyXcbConnection& connection, ZyXcbClipboard& clipboard, Tell tell)
        : m_connection(connection), m_clipboard(clipboard), m_tell(std::move(tell))
    {}

    /// Tells other programs that they may drop files on the window.
    void Announce(xcb_window_t window);

    /// Takes what is dropped on a host's window where it lies above ours, unless the host takes files itself: programs
    /// that drag look no deeper.
    void ActFor(xcb_window_t host, xcb_window_t window);
    void Forget(xcb_window_t window);

    /// False for messages that tell of nothing dragged.
    bool HandleMessage(const xcb_client_message_event_t& message);

private:
    bool BringsFiles(const xcb_client_message_event_t& enter);
    bool IsInside(xcb_window_t window) const;
    bool IsWanted(xcb_window_t window) const;
    void Answer(const xcb_client_message_event_t& message, const char* type, bool isWanted);

    ZyXcbConnection& m_connection;
    ZyXcbClipboard& m_clipboard;
    Tell m_tell;
    bool m_bringsFiles = false;
    int m_x = 0, m_y = 0;
    std::map<xcb_window_t, xcb_window_t> m_hosts; ///< With our windows that act for them.
};

/// The paths in a list of addresses, as programs drag and copy them. What is no file of this computer is left out.
std::vector<std::string> ZyReadFileAddresses(const std::string& addresses);
