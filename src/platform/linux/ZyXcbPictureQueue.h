#pragma once

#include "platform/ZyEventSource.h"

#include <deque>
#include <optional>

#include <xcb/xcb.h>

class ZyXcbConnection;
class ZyXcbPictureSender;

/// The windows that have something to send. The connection may be a slow network, where whatever else is asked of the
/// display waits behind what was sent. So they take turns, and the next one sends when the last picture has arrived:
/// what is the newest then.
class ZyXcbPictureQueue
{
public:
    explicit ZyXcbPictureQueue(ZyXcbConnection& connection) : m_connection(connection) {}

    void Add(ZyXcbPictureSender& sender);
    void Remove(ZyXcbPictureSender& sender) { std::erase(m_waiting, &sender); }

private:
    bool HasAnswered();
    bool SendNext();

    ZyXcbConnection& m_connection;
    std::deque<ZyXcbPictureSender*> m_waiting;
    std::optional<xcb_get_input_focus_cookie_t> m_answer; ///< Comes when the display has taken the last picture.
    std::optional<ZyEventSource> m_source;                ///< Until the display is gone.
};
