#pragma once

#include "platform/ZyNativeWindow.h"
#include "platform/linux/ZyXcbConnection.h"

struct xcb_cursor_context_t;

/// The pointers of the user's theme, and those made from pictures.
class ZyXcbCursors
{
public:
    explicit ZyXcbCursors(ZyXcbConnection& connection);
    ~ZyXcbCursors();
    ZyXcbCursors(const ZyXcbCursors&) = delete;
    ZyXcbCursors& operator=(const ZyXcbCursors&) = delete;

    xcb_cursor_t Get(ZyNativeCursor cursor);

    /// The same picture gives the same pointer.
    xcb_cursor_t Get(const ZyNativeCursorImage& image);

private:
    xcb_cursor_t Make(const ZyNativeCursorImage& image, const std::uint32_t* pixels);

    ZyXcbConnection& m_connection;
    xcb_cursor_context_t* m_context = nullptr;
    std::uint32_t m_pixelFormat;
    std::map<ZyNativeCursor, xcb_cursor_t> m_loaded;
    std::map<std::vector<std::uint32_t>, xcb_cursor_t> m_made; ///< By size, hot spot and pixels.
};
