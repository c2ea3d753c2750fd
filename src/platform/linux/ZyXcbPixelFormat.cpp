#include "platform/linux/ZyXcbPixelFormat.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <stdexcept>

namespace
{
const xcb_visualtype_t* FindRootVisual(const xcb_screen_t& screen)
{
    for (auto depths = xcb_screen_allowed_depths_iterator(&screen); depths.rem; xcb_depth_next(&depths))
        for (auto visuals = xcb_depth_visuals_iterator(depths.data); visuals.rem; xcb_visualtype_next(&visuals))
            if (visuals.data->visual_id == screen.root_visual)
                return visuals.data;
    return nullptr;
}

bool HasChannels(const xcb_visualtype_t& visual) { return visual.red_mask && visual.green_mask && visual.blue_mask; }

/// The lowest 8 bits of a number, as the same share of the bits of a mask.
std::uint32_t Spread(std::uint32_t channel, std::uint32_t mask)
{
    const int shift = std::countr_zero(mask);
    return ((channel & 0xFF) * (mask >> shift) + 0x7F) / 0xFF << shift;
}
} // namespace

ZyXcbPixelFormat::ZyXcbPixelFormat(const xcb_setup_t& setup, const xcb_screen_t& screen)
{
    const std::span formats(xcb_setup_pixmap_formats(&setup), setup.pixmap_formats_len);
    const auto format = std::ranges::find(formats, screen.root_depth, &xcb_format_t::depth);
    const xcb_visualtype_t* const visual = FindRootVisual(screen);
    if (format == formats.end() || format->bits_per_pixel < 16 || !visual || !HasChannels(*visual))
        throw std::runtime_error("The display shows too few colours.");
    m_pixelSize = format->bits_per_pixel / 8u;
    m_redMask = visual->red_mask;
    m_greenMask = visual->green_mask;
    m_blueMask = visual->blue_mask;
}

void ZyXcbPixelFormat::ConvertRow(std::span<const std::uint32_t> pixels, std::uint8_t* row) const
{
    if (IsOurs())
    {
        std::memcpy(row, pixels.data(), pixels.size_bytes());
        return;
    }
    for (const std::uint32_t pixel : pixels)
    {
        const std::uint32_t converted =
            Spread(pixel >> 16, m_redMask) | Spread(pixel >> 8, m_greenMask) | Spread(pixel, m_blueMask);
        for (std::size_t byte = 0; byte < m_pixelSize; ++byte)
            *row++ = static_cast<std::uint8_t>(converted >> 8 * byte);
    }
}
