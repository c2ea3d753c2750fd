#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

#include <xcb/xcb.h>

/// How a screen keeps its pixels: mostly as we do, but a remote desktop may have 16 bits, and a fine monitor 30.
class ZyXcbPixelFormat
{
public:
    ZyXcbPixelFormat() = default; ///< Ours.
    /// Throws std::runtime_error with a text to show for a screen that we can't draw on, such as one with a palette.
    ZyXcbPixelFormat(const xcb_setup_t& setup, const xcb_screen_t& screen);

    bool IsOurs() const { return *this == ZyXcbPixelFormat(); }
    /// In bytes, with the padding.
    std::size_t GetRowSize(std::size_t width) const { return (width * m_pixelSize + 3) / 4 * 4; }
    void ConvertRow(std::span<const std::uint32_t> pixels, std::uint8_t* row) const;

    friend bool operator==(const ZyXcbPixelFormat&, const ZyXcbPixelFormat&) = default;

private:
    std::size_t m_pixelSize = 4;
    std::uint32_t m_redMask = 0xFF0000, m_greenMask = 0xFF00, m_blueMask = 0xFF;
};
