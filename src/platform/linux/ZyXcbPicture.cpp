#include "platform/linux/ZyXcbPicture.h"

#include "platform/ZyProductName.h"

#include <algorithm>
#include <string>

#include <sys/mman.h>
#include <unistd.h>
#include <xcb/shm.h>

namespace
{
void CopyRows(std::uint32_t* target, std::size_t targetWidth, const std::uint32_t* source, std::size_t sourceWidth,
              std::size_t width, std::size_t height)
{
    for (; height > 0; --height, target += targetWidth, source += sourceWidth)
        std::copy_n(source, width, target);
}
} // namespace

void ZyXcbPicture::Show(xcb_window_t window, xcb_gcontext_t context, const std::uint32_t* pixels, int width, int height,
                        const ZyNativeRect& part)
{
    const auto rowLength = static_cast<std::size_t>(width);
    if (!Reserve(rowLength * static_cast<std::size_t>(height) * 4))
    {
        if (!m_sender)
            m_sender.emplace(m_connection, window, context);
        return m_sender->Show(pixels, width, height, part);
    }

    WaitUntilShown();
    const auto start = static_cast<std::size_t>(part.y) * rowLength + static_cast<std::size_t>(part.x);
    CopyRows(m_memory + start, rowLength, pixels + start, rowLength, static_cast<std::size_t>(part.width),
             static_cast<std::size_t>(part.height));
    xcb_shm_put_image(
        m_connection, window, context, static_cast<std::uint16_t>(width), static_cast<std::uint16_t>(height),
        static_cast<std::uint16_t>(part.x), static_cast<std::uint16_t>(part.y), static_cast<std::uint16_t>(part.width),
        static_cast<std::uint16_t>(part.height), static_cast<std::int16_t>(part.x), static_cast<std::int16_t>(part.y),
        m_connection.GetScreen().root_depth, XCB_IMAGE_FORMAT_Z_PIXMAP, 0, m_segment, 0);
    m_shown = xcb_get_input_focus(m_connection);
    xcb_flush(m_connection);
}

// By the next frame the answer has mostly arrived, so this seldom waits.
void ZyXcbPicture::WaitUntilShown()
{
    if (m_shown)
        ZyXcbPointer<xcb_get_input_focus_reply_t>(xcb_get_input_focus_reply(m_connection, *m_shown, nullptr));
    m_shown.reset();
}

bool ZyXcbPicture::Reserve(std::size_t size)
{
    if (m_canShare && size > m_size)
    {
        Release();
        m_canShare = Share(size);
    }
    return m_canShare;
}

bool ZyXcbPicture::Share(std::size_t size)
{
    if (!m_connection.Has(xcb_shm_id) || !m_connection.GetPixelFormat().IsOurs())
        return false;
    const int file = memfd_create((ZyGetProductName() + std::string(" picture")).c_str(), MFD_CLOEXEC);
    if (file < 0)
        return false;
    void* memory = MAP_FAILED;
    if (ftruncate(file, static_cast<off_t>(size)) == 0)
        memory = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED, file, 0);
    if (memory == MAP_FAILED)
    {
        close(file);
        return false;
    }
    m_segment = xcb_generate_id(m_connection);
    if (m_connection.HasFailed(xcb_shm_attach_fd_checked(m_connection, m_segment, file, 1))) // Closes the file.
    {
        munmap(memory, size);
        return false;
    }
    m_memory = static_cast<std::uint32_t*>(memory);
    m_size = size;
    return true;
}

void ZyXcbPicture::Release()
{
    if (!m_memory)
        return;
    WaitUntilShown();
    xcb_shm_detach(m_connection, m_segment);
    munmap(m_memory, m_size);
    m_memory = nullptr;
    m_size = 0;
}
