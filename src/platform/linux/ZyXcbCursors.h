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

    /// The caller releases it with xcb_free_cursor; windows that show it go on doing so.
    xcb_cursor_t Make(const ZyNativeCursorImage& image);

private:
    ZyXcbConnection& m_connection;
    xcb_cursor_context_t* m_context = nullptr;
    std::map<ZyNativeCursor, xcb_cursor_t> m_loaded;
};
