#include "platform/linux/ZyXcbPictureSender.h"

#include <algorithm>
#include <utility>

ZyXcbPictureSender::~ZyXcbPictureSender()
{
    m_connection.GetPictureQueue().Remove(*this);
    FreePixmap();
}

void ZyXcbPictureSender::Show(const std::uint32_t* pixels, int width, int height, const ZyNativeRect& part)
{
    const auto rowLength = static_cast<std::size_t>(width), rowCount = static_cast<std::size_t>(height);
    if (!m_newest.HasSize(rowLength, rowCount))
        m_newest = {rowLength, rowCount, std::vector<std::uint32_t>(rowLength * rowCount)};
    std::size_t start = static_cast<std::size_t>(part.y) * rowLength + static_cast<std::size_t>(part.x);
    for (int y = 0; y < part.height; ++y, start += rowLength)
        std::copy_n(pixels + start, part.width, &m_newest.pixels[start]);
    m_connection.GetPictureQueue().Add(*this);
}

void ZyXcbPictureSender::FreePixmap()
{
    if (m_pixmap != XCB_NONE)
        xcb_free_pixmap(m_connection, std::exchange(m_pixmap, XCB_NONE));
}

/// As large as the newest picture, and black.
void ZyXcbPictureSender::CreatePixmap()
{
    FreePixmap();
    m_sent = {m_newest.rowLength, m_newest.rowCount, std::vector<std::uint32_t>(m_newest.pixels.size())};
    const xcb_rectangle_t all{0, 0, static_cast<std::uint16_t>(m_sent.rowLength),
                              static_cast<std::uint16_t>(m_sent.rowCount)};
    m_pixmap = xcb_generate_id(m_connection);
    // Made for the root, as the window itself may still wait for the one of its host.
    xcb_create_pixmap(m_connection, m_connection.GetScreen().root_depth, m_pixmap, m_connection.GetRoot(), all.width,
                      all.height);
    xcb_poly_fill_rectangle(m_connection, m_pixmap, m_context, 1, &all);
}

void ZyXcbPictureSender::Send()
{
    if (!m_sent.HasSize(m_newest.rowLength, m_newest.rowCount))
        CreatePixmap();
    std::vector<std::uint8_t> row;
    for (std::size_t y = 0; y < m_sent.rowCount; ++y)
        SendRow(y, row);
    xcb_copy_area(m_connection, m_pixmap, m_window, m_context, 0, 0, 0, 0, static_cast<std::uint16_t>(m_sent.rowLength),
                  static_cast<std::uint16_t>(m_sent.rowCount));
}

/// From the first pixel that has changed to the last one.
void ZyXcbPictureSender::SendRow(std::size_t y, std::vector<std::uint8_t>& buffer)
{
    const std::uint32_t* const newest = &m_newest.pixels[y * m_newest.rowLength];
    std::uint32_t* const sent = &m_sent.pixels[y * m_sent.rowLength];
    std::size_t left = 0, right = m_sent.rowLength;
    while (left < right && newest[left] == sent[left])
        ++left;
    while (left < right && newest[right - 1] == sent[right - 1])
        --right;
    if (left == right)
        return;
    std::copy(newest + left, newest + right, sent + left);
    const ZyXcbPixelFormat& format = m_connection.GetPixelFormat();
    buffer.resize(format.GetRowSize(right - left));
    format.ConvertRow({newest + left, right - left}, buffer.data());
    xcb_put_image(m_connection, XCB_IMAGE_FORMAT_Z_PIXMAP, m_pixmap, m_context,
                  static_cast<std::uint16_t>(right - left), 1, static_cast<std::int16_t>(left),
                  static_cast<std::int16_t>(y), 0, m_connection.GetScreen().root_depth,
                  static_cast<std::uint32_t>(buffer.size()), buffer.data());
}
