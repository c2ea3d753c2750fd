#pragma once

#include "core/ZyRect.h"
#include "raster/ZyPixelView.h"

#include <cstddef>
#include <optional>
#include <span>
#include <vector>

class ZyBitmap;
class ZyStream;

/// How much a shape covers each pixel, from 0 to 255: a glyph, a built-in icon or the alpha of a picture.
class ZyAlphaMask
{
public:
    ZyAlphaMask() = default;
    /// Covers nothing yet. A width or height below 1 leaves it empty; what exceeds ZyBitmap::maxPixelCount throws.
    explicit ZyAlphaMask(ZySize size);

    int GetWidth() const { return m_size.x; }
    int GetHeight() const { return m_size.y; }
    ZySize GetSize() const { return m_size; }

    std::uint8_t* GetRow(int y)
    {
        return m_coverage.data() + static_cast<std::size_t>(y) * static_cast<std::size_t>(m_size.x);
    }
    const std::uint8_t* GetRow(int y) const
    {
        return m_coverage.data() + static_cast<std::size_t>(y) * static_cast<std::size_t>(m_size.x);
    }
    ZyMaskView GetView() const;

    /// From now on only what is covered now gets painted, in every operation: glyphs are made so.
    void BuildRuns();
    std::size_t GetByteCount() const
    {
        return m_coverage.size() + (m_runs ? m_runs->size() * sizeof(ZyAlphaMaskRun) : 0);
    }

    /// Reads a mask file from the stream's position on. When it throws, the mask stays as it was.
    void Load(ZyStream& stream);
    void LoadFromMemory(std::span<const std::byte> data);

    /// The colour, with the coverage as its alpha.
    ZyBitmap ToBitmap(ZyColor color) const;

    /// The shape of a window of this size, as the desktop takes it: 1 for each pixel that is covered at least that
    /// much.
    std::vector<std::uint8_t> CreateRegion(std::uint8_t threshold = 100) const;

private:
    std::vector<std::uint8_t> m_coverage;
    std::optional<std::vector<ZyAlphaMaskRun>> m_runs;
    ZySize m_size;
};
