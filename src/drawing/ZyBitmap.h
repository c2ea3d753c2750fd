#pragma once

#include "core/ZyRect.h"
#include "raster/ZyPixelView.h"

#include <cstddef>
#include <vector>

class ZyAlphaMask;
class ZyStream;
class ZyString;

/// A picture in memory, with the clip rectangle that limits painting into it. A value: copies share nothing.
class ZyBitmap
{
public:
    /// More pixels than this are refused, whoever asks.
    static constexpr std::int64_t maxPixelCount = static_cast<std::int64_t>(1) << 26;

    ZyBitmap() = default;
    explicit ZyBitmap(ZySize size, bool isComposited = false) { Create(size, isComposited); }
    ZyBitmap(const ZyBitmap&) = default;
    ZyBitmap(ZyBitmap&& other) noexcept { Swap(other); }
    ZyBitmap& operator=(ZyBitmap other) noexcept
    {
        Swap(other);
        return *this;
    }

    /// Makes it that size, all transparent black. A picture that has the size already keeps its pixels; a width or
    /// height below 1 leaves it empty, as does a failure. See ZyPixelView for what a composited one does.
    void Create(ZySize size, bool isComposited = false);
    void Clear() { *this = ZyBitmap(); }

    /// The same picture, whatever its clip rectangle.
    bool operator==(const ZyBitmap& other) const { return m_size == other.m_size && m_pixels == other.m_pixels; }

    bool IsEmpty() const { return m_pixels.empty(); }
    int GetWidth() const { return m_size.x; }
    int GetHeight() const { return m_size.y; }
    ZySize GetSize() const { return m_size; }
    ZyRect GetBounds() const { return {0, 0, m_size.x - 1, m_size.y - 1}; }

    const ZyRect& GetClipRect() const { return m_clip; }
    void SetClipRect(const ZyRect& rect) { m_clip = ZyIntersect(rect, GetBounds()); }

    /// Rows run from top to bottom without gaps.
    ZyColor* GetRow(int y)
    {
        return m_pixels.data() + static_cast<std::size_t>(y) * static_cast<std::size_t>(m_size.x);
    }
    const ZyColor* GetRow(int y) const
    {
        return m_pixels.data() + static_cast<std::size_t>(y) * static_cast<std::size_t>(m_size.x);
    }
    ZyPixelView GetView() { return {m_pixels.data(), m_size.x, m_size.y, m_clip, m_isComposited}; }
    ZyImageView GetView() const { return {m_pixels.data(), m_size.x, m_size.y}; }

    /// Scales the picture. The size 0 by 0 keeps it.
    void Resize(ZySize size);
    ZyBitmap Resized(ZySize size) const; ///< A scaled copy.
    void FlipVertically();
    /// The alpha of every pixel.
    ZyAlphaMask ExtractAlphaMask() const;

    /// The loaders read from the stream's position on. When they throw, the picture stays as it was.
    void LoadPNG(ZyStream& stream);
    void LoadTGA(ZyStream& stream, std::int64_t mostPixels = INT64_MAX); ///< A larger one throws.
    void SavePNG(ZyStream& stream) const;
    void SavePNG(const ZyString& path) const;

private:
    void Swap(ZyBitmap& other) noexcept;

    std::vector<ZyColor> m_pixels;
    ZySize m_size;
    ZyRect m_clip;
    bool m_isComposited = false;
};
