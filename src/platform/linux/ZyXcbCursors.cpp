#include "platform/linux/ZyXcbCursors.h"

#include <algorithm>
#include <iterator>

#include <xcb/render.h>
#include <xcb/xcb_cursor.h>

namespace
{
const char* GetName(ZyNativeCursor cursor)
{
    switch (cursor)
    {
    case ZyNativeCursor::Arrow:
        return "left_ptr";
    case ZyNativeCursor::Wait:
        return "watch";
    case ZyNativeCursor::Cross:
        return "crosshair";
    case ZyNativeCursor::Text:
        return "xterm";
    case ZyNativeCursor::Link:
        return "hand2";
    case ZyNativeCursor::No:
        return "X_cursor";
    case ZyNativeCursor::Move:
    case ZyNativeCursor::ResizeAll:
        return "fleur";
    case ZyNativeCursor::ResizeVertical:
        return "sb_v_double_arrow";
    case ZyNativeCursor::ResizeHorizontal:
        return "sb_h_double_arrow";
    }
    return "left_ptr";
}

xcb_render_pictformat_t FindColorFormat(xcb_connection_t* connection)
{
    const auto request = xcb_render_query_pict_formats(connection);
    const ZyXcbPointer<xcb_render_query_pict_formats_reply_t> reply(
        xcb_render_query_pict_formats_reply(connection, request, nullptr));
    if (!reply)
        return XCB_NONE;
    for (auto format = xcb_render_query_pict_formats_formats_iterator(reply.get()); format.rem;
         xcb_render_pictforminfo_next(&format))
        if (format.data->depth == 32 && format.data->direct.alpha_shift == 24 && format.data->direct.red_shift == 16 &&
            format.data->direct.blue_shift == 0)
            return format.data->id;
    return XCB_NONE;
}

/// What tells one picture from another: size, hot spot and pixels, each transparent or opaque.
std::vector<std::uint32_t> Describe(const ZyNativeCursorImage& image)
{
    std::vector<std::uint32_t> description;
    for (const int number : {image.width, image.height, image.hotSpotX, image.hotSpotY})
        description.push_back(static_cast<std::uint32_t>(number));
    const auto* pixels = static_cast<const std::uint32_t*>(image.pixels);
    std::transform(pixels, pixels + static_cast<std::ptrdiff_t>(image.width) * image.height,
                   std::back_inserter(description),
                   [&](std::uint32_t pixel) { return pixel >> 24 < image.alphaThreshold ? 0 : pixel | 0xFF000000; });
    return description;
}
} // namespace

ZyXcbCursors::ZyXcbCursors(ZyXcbConnection& connection)
    : m_connection(connection),
      m_pixelFormat(connection.Has(xcb_render_id) ? FindColorFormat(connection) : std::uint32_t{XCB_NONE})
{
    auto screen = connection.GetScreen();
    if (xcb_cursor_context_new(connection, &screen, &m_context) < 0)
        m_context = nullptr;
}

ZyXcbCursors::~ZyXcbCursors()
{
    for (const auto& [name, cursor] : m_loaded)
        xcb_free_cursor(m_connection, cursor);
    for (const auto& [description, cursor] : m_made)
        xcb_free_cursor(m_connection, cursor);
    if (m_context)
        xcb_cursor_context_free(m_context);
}

xcb_cursor_t ZyXcbCursors::Get(ZyNativeCursor cursor)
{
    const auto known = m_loaded.find(cursor);
    if (known != m_loaded.end() || !m_context)
        return known != m_loaded.end() ? known->second : XCB_NONE;
    return m_loaded[cursor] = xcb_cursor_load_cursor(m_context, GetName(cursor));
}

xcb_cursor_t ZyXcbCursors::Get(const ZyNativeCursorImage& image)
{
    // Pictures come from style files, and a request that is too long ends the connection to the display.
    constexpr int longestSide = 512;
    const auto [shorter, longer] = std::minmax(image.width, image.height);
    if (m_pixelFormat == XCB_NONE || shorter < 1 || longer > longestSide)
        return Get(ZyNativeCursor::Arrow);
    const auto [entry, isNew] = m_made.try_emplace(Describe(image), XCB_NONE);
    if (isNew)
        entry->second = Make(image, entry->first.data() + entry->first.size() - image.width * image.height);
    return entry->second;
}

xcb_cursor_t ZyXcbCursors::Make(const ZyNativeCursorImage& image, const std::uint32_t* pixels)
{
    const auto width = static_cast<std::uint16_t>(image.width), height = static_cast<std::uint16_t>(image.height);
    const auto pixmap = xcb_generate_id(m_connection), context = xcb_generate_id(m_connection),
               picture = xcb_generate_id(m_connection), cursor = xcb_generate_id(m_connection);
    xcb_create_pixmap(m_connection, 32, pixmap, m_connection.GetRoot(), width, height);
    xcb_create_gc(m_connection, context, pixmap, 0, nullptr);
    xcb_put_image(m_connection, XCB_IMAGE_FORMAT_Z_PIXMAP, pixmap, context, width, height, 0, 0, 0, 32,
                  std::uint32_t{width} * height * 4, reinterpret_cast<const std::uint8_t*>(pixels));
    xcb_render_create_picture(m_connection, picture, pixmap, m_pixelFormat, 0, nullptr);
    xcb_render_create_cursor(m_connection, cursor, picture, static_cast<std::uint16_t>(image.hotSpotX),
                             static_cast<std::uint16_t>(image.hotSpotY));
    xcb_render_free_picture(m_connection, picture);
    xcb_free_gc(m_connection, context);
    xcb_free_pixmap(m_connection, pixmap);
    return cursor;
}
