#include "drawing/ZyBitmap.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "drawing/ZyAlphaMask.h"
#include "raster/ZyBlits.h"

#include <algorithm>
#include <utility>

void ZyBitmap::Create(ZySize size, bool isComposited)
{
    if (size.x < 1 || size.y < 1)
        return Clear();
    if (size == m_size)
    {
        m_isComposited = isComposited;
        return;
    }

    Clear();
    const auto pixelCount = static_cast<std::int64_t>(size.x) * size.y;
    if (pixelCount > maxPixelCount)
        throw ZyException(ZyTranslate("Could not create system bitmap with direct access."));
    m_pixels.resize(static_cast<std::size_t>(pixelCount));
    m_size = size;
    m_clip = GetBounds();
    m_isComposited = isComposited;
}

void ZyBitmap::Resize(ZySize size)
{
    if (size != m_size && size != ZySize{})
        *this = Resized(size);
}

ZyBitmap ZyBitmap::Resized(ZySize size) const
{
    if (size == m_size)
        return *this;
    ZyBitmap scaled(size, true);
    if (!scaled.IsEmpty() && !IsEmpty()) // Not with Copy, which would let transparent pixels lend their colour.
        ZyRaster::StretchBlt(scaled.GetView(), scaled.GetBounds(), GetView(), GetBounds(), 255, ZyColorOp::Alphablend);
    return scaled;
}

void ZyBitmap::FlipVertically()
{
    for (int y = 0; y < m_size.y / 2; ++y)
        std::swap_ranges(GetRow(y), GetRow(y) + m_size.x, GetRow(m_size.y - 1 - y));
}

ZyAlphaMask ZyBitmap::ExtractAlphaMask() const
{
    ZyAlphaMask mask(m_size);
    for (int y = 0; y < m_size.y; ++y)
        std::transform(GetRow(y), GetRow(y) + m_size.x, mask.GetRow(y), [](ZyColor pixel) { return pixel.alpha; });
    return mask;
}

void ZyBitmap::Swap(ZyBitmap& other) noexcept
{
    std::swap(m_pixels, other.m_pixels);
    std::swap(m_size, other.m_size);
    std::swap(m_clip, other.m_clip);
    std::swap(m_isComposited, other.m_isComposited);
}
