#include "platform/linux/ZyXcbPictureQueue.h"

#include "platform/linux/ZyXcbPictureSender.h"

#include <algorithm>

#include <xcb/xcbext.h>

void ZyXcbPictureQueue::Add(ZyXcbPictureSender& sender)
{
    if (std::ranges::count(m_waiting, &sender) == 0)
        m_waiting.push_back(&sender);
    if (!m_source)
        m_source.emplace(m_connection.GetDescriptor(), [this] { return SendNext(); });
    SendNext();
}

/// False while the display is still taking the last picture.
bool ZyXcbPictureQueue::HasAnswered()
{
    if (!m_answer)
        return true;
    void* reply = nullptr;
    if (!xcb_poll_for_reply(m_connection, m_answer->sequence, &reply, nullptr))
        return false;
    std::free(reply);
    m_answer.reset();
    return true;
}

/// False when there is nothing to send, or not yet.
bool ZyXcbPictureQueue::SendNext()
{
    if (xcb_connection_has_error(m_connection))
        m_source.reset();
    if (!m_source || !HasAnswered() || m_waiting.empty())
        return false;
    ZyXcbPictureSender& next = *m_waiting.front();
    m_waiting.pop_front();
    next.Send();
    m_answer = xcb_get_input_focus(m_connection);
    xcb_flush(m_connection);
    return true;
}
