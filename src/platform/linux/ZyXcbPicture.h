#pragma once

#include "platform/ZyNativeWindow.h"
#include "platform/linux/ZyXcbPictureSender.h"

/// Brings a window's pixels to the display: through memory that both see, or over the connection where that fails or
/// the screen keeps its pixels in another form.
class ZyXcbPicture
{
public:
    explicit ZyXcbPicture(ZyXcbConnection& connection) : m_connection(connection) {}
    ~ZyXcbPicture() { Release(); }
    ZyXcbPicture(const ZyXcbPicture&) = delete;
    ZyXcbPicture& operator=(const ZyXcbPicture&) = delete;

    /// The part lies inside the picture. The pixels may change as soon as this returns.
    void Show(xcb_window_t window, xcb_gcontext_t context, const std::uint32_t* pixels, int width, int height,
              const ZyNativeRect& part);

private:
    bool Reserve(std::size_t size);
    bool Share(std::size_t size);
    void Release();
    void WaitUntilShown();

    ZyXcbConnection& m_connection;
    bool m_canShare = true;
    std::uint32_t m_segment = 0;
    std::uint32_t* m_memory = nullptr;
    std::size_t m_size = 0;
    std::optional<xcb_get_input_focus_cookie_t> m_shown; ///< Answered when the display has read the memory.
    std::optional<ZyXcbPictureSender> m_sender;          ///< Without shared memory.
};
