#pragma once

#include "platform/ZyNativeWindow.h"
#include "platform/linux/ZyXcbConnection.h"

/// Sends what has changed of a window's pixels over the connection, when it is its turn.
class ZyXcbPictureSender
{
public:
    ZyXcbPictureSender(ZyXcbConnection& connection, xcb_window_t window, xcb_gcontext_t context)
        : m_connection(connection), m_window(window), m_context(context)
    {}
    ~ZyXcbPictureSender();
    ZyXcbPictureSender(const ZyXcbPictureSender&) = delete;
    ZyXcbPictureSender& operator=(const ZyXcbPictureSender&) = delete;

    /// The part lies inside the picture.
    void Show(const std::uint32_t* pixels, int width, int height, const ZyNativeRect& part);
    void Send(); ///< For the queue.

private:
    struct Copy
    {
        std::size_t rowLength = 0, rowCount = 0;
        std::vector<std::uint32_t> pixels{};

        bool HasSize(std::size_t width, std::size_t height) const { return rowLength == width && rowCount == height; }
    };

    void FreePixmap();
    void CreatePixmap();
    void SendRow(std::size_t y, std::vector<std::uint8_t>& buffer);

    ZyXcbConnection& m_connection;
    const xcb_window_t m_window;
    const xcb_gcontext_t m_context;
    Copy m_newest, m_sent;
    xcb_pixmap_t m_pixmap = XCB_NONE; ///< Holds what was sent. The display fills the window from it.
};
