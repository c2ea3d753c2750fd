#include "raster/ZyBlits.h"

#include "raster/ZyBlend.h"
#include "raster/ZySpanOp.h"

#include <algorithm>
#include <bit>
#include <span>
#include <vector>

namespace
{
const ZySpanOp* FindOp(const ZyPixelView& target, ZyColorOp op)
{
    return target.isComposited && op == ZyColorOp::Alphablend ? &ZySpanOp::GetSourceOver() : ZySpanOp::Find(op);
}

/// The visible part of a blit that doesn't scale, and the source pixel at its top left corner.
struct Overlap
{
    ZyRect area;
    ZyPoint from;
};

Overlap FindOverlap(const ZyRect& visible, const ZyRect& destination, ZyPoint from, ZySize size)
{
    struct Clipped
    {
        int first, last, from;
    };
    const auto clip = [](int low, int high, int first, int last, int source, int length) {
        const std::int64_t shift = static_cast<std::int64_t>(source) - first;
        const std::int64_t begin = std::max({static_cast<std::int64_t>(low), static_cast<std::int64_t>(first), -shift});
        const std::int64_t end =
            std::min({static_cast<std::int64_t>(high), static_cast<std::int64_t>(last), length - 1 - shift});
        return begin <= end ? Clipped{static_cast<int>(begin), static_cast<int>(end), static_cast<int>(begin + shift)}
                            : Clipped{0, -1, 0};
    };
    const Clipped x = clip(visible.x1, visible.x2, destination.x1, destination.x2, from.x, size.x);
    const Clipped y = clip(visible.y1, visible.y2, destination.y1, destination.y2, from.y, size.y);
    return {{x.first, y.first, x.last, y.last}, {x.from, y.from}};
}

/// How far a pixel lies into its tile, when tiles are laid from a start on.
int GetPhase(std::int64_t pixel, std::int64_t start, int size) { return static_cast<int>((pixel - start) % size); }

/// Which place of the source each destination pixel shows, along one axis. It doesn't depend on what is visible.
class Axis
{
public:
    /// Scales so that both ends meet. Destination pixels that lie outside the source drop out.
    static Axis Scale(int first, int last, int sourceFirst, int sourceLast, int size)
    {
        Axis axis(first, last, sourceFirst);
        if (first > last || std::max(sourceFirst, 0) > std::min(sourceLast, size - 1))
            return Nothing();
        axis.m_step = last > first ? static_cast<float>(static_cast<std::int64_t>(sourceLast) - sourceFirst) /
                                         static_cast<float>(static_cast<std::int64_t>(last) - first)
                                   : 0;
        const float inverse = axis.m_step > 0 ? 1 / axis.m_step : 0;
        if (sourceFirst < 0)
        {
            axis.m_first -= static_cast<std::int64_t>(axis.m_start * inverse);
            axis.m_start = 0;
        }
        if (sourceLast >= size)
            axis.m_last =
                axis.m_first + static_cast<std::int64_t>((static_cast<float>(size - 1) - axis.m_start) * inverse);
        return axis;
    }

    /// Repeats the part of the source that exists.
    static Axis Tile(int first, int last, int sourceFirst, int sourceLast, int size)
    {
        Axis axis(first, last, static_cast<float>(std::max(sourceFirst, 0)));
        axis.m_tile = std::min(sourceLast, size - 1) - std::max(sourceFirst, 0) + 1;
        return axis.m_tile > 0 ? axis : Nothing();
    }

    std::int64_t GetFirst() const { return m_first; }
    std::int64_t GetLast() const { return m_last; }

    float GetPosition(std::int64_t pixel) const
    {
        return m_start + (m_tile > 0 ? static_cast<float>(GetPhase(pixel, m_first, m_tile))
                                     : static_cast<float>(pixel - m_first) * m_step);
    }

private:
    static Axis Nothing() { return {0, -1, 0}; }

    Axis(int first, int last, float start) : m_first(first), m_last(last), m_start(start) {}

    std::int64_t m_first;
    std::int64_t m_last;
    float m_start;
    float m_step = 0;
    int m_tile = 0; ///< 0 where the axis is scaled.
};

/// Two neighbouring source pixels and how much the second counts.
struct Place
{
    int index;
    int weight; ///< Of 255.

    Place(float position, int size)
        : index(std::clamp(static_cast<int>(position), 0, std::max(size - 2, 0))),
          weight(static_cast<int>(std::min(position - static_cast<float>(index), 1.0f) * 255))
    {}
};

/// Four neighbouring pixels; what a narrow source lacks is repeated.
struct Neighbours
{
    ZyColor upperLeft, upperRight, lowerLeft, lowerRight;

    Neighbours(const ZyImageView& source, int x, int y)
    {
        const ZyColor* upper = source.GetRow(y) + x;
        const ZyColor* lower = source.height > 1 ? upper + source.width : upper;
        const int right = source.width > 1 ? 1 : 0;
        upperLeft = upper[0];
        upperRight = upper[right];
        lowerLeft = lower[0];
        lowerRight = lower[right];
    }

    bool AreEqual() const
    {
        const auto differ = [this](ZyColor color) {
            return std::bit_cast<std::uint32_t>(color) ^ std::bit_cast<std::uint32_t>(upperLeft);
        };
        return (differ(upperRight) | differ(lowerLeft) | differ(lowerRight)) == 0;
    }
};

ZyColor Sample(const ZyImageView& source, Place x, Place y)
{
    const Neighbours pixels(source, x.index, y.index);
    const ZyColor first = pixels.upperLeft;
    const ZyColor upper = source.width > 1 ? ZyBlend(first, pixels.upperRight, x.weight) : first;
    const ZyColor lower = source.height > 1 ? ZyBlend(pixels.lowerLeft, pixels.lowerRight, x.weight) : first;
    return ZyBlend(upper, lower, y.weight);
}

/// For compositing: an even area keeps its exact colour, and transparent pixels lend none to their neighbours.
ZyColor SampleByAlpha(const ZyImageView& source, Place x, Place y)
{
    const Neighbours pixels(source, x.index, y.index);
    if (pixels.AreEqual())
        return pixels.upperLeft;
    std::uint32_t blue = 0, green = 0, red = 0, alpha = 0;
    const auto add = [&](ZyColor color, int across, int down) {
        const std::uint32_t weight = static_cast<std::uint32_t>(across * down * color.alpha);
        blue += color.blue * weight;
        green += color.green * weight;
        red += color.red * weight;
        alpha += weight;
    };
    add(pixels.upperLeft, 255 - x.weight, 255 - y.weight);
    add(pixels.upperRight, x.weight, 255 - y.weight);
    add(pixels.lowerLeft, 255 - x.weight, y.weight);
    add(pixels.lowerRight, x.weight, y.weight);
    if (alpha == 0)
        return {};

    const auto divide = [](std::uint32_t sum, std::uint32_t by) {
        return static_cast<std::uint8_t>((sum + by / 2) / by);
    };
    return {divide(blue, alpha), divide(green, alpha), divide(red, alpha), divide(alpha, 255 * 255)};
}

template <ZyColor (*sample)(const ZyImageView&, Place, Place)>
void SampleRow(const ZyImageView& source, std::span<const Place> columns, Place row, ZyColor* sampled)
{
    for (const Place column : columns)
        *sampled++ = sample(source, column, row);
}

void BlendSampled(const ZyPixelView& target, const Axis& columns, const Axis& rows, const ZyImageView& source,
                  std::uint8_t opacity, ZyColorOp op)
{
    const ZySpanOp* spanOp = FindOp(target, op);
    if (!spanOp)
        return;
    const auto sampleRow = spanOp == &ZySpanOp::GetSourceOver() ? SampleRow<SampleByAlpha> : SampleRow<Sample>;
    const ZyRect visible = target.GetVisible();
    const std::int64_t left = std::max<std::int64_t>(columns.GetFirst(), visible.x1);
    const std::int64_t right = std::min<std::int64_t>(columns.GetLast(), visible.x2);
    const std::int64_t bottom = std::min<std::int64_t>(rows.GetLast(), visible.y2);
    if (left > right)
        return;
    std::vector<Place> places;
    for (std::int64_t x = left; x <= right; ++x)
        places.emplace_back(columns.GetPosition(x), source.width);
    std::vector<ZyColor> sampled(places.size());
    for (std::int64_t y = std::max<std::int64_t>(rows.GetFirst(), visible.y1); y <= bottom; ++y)
    {
        sampleRow(source, places, Place(rows.GetPosition(y), source.height), sampled.data());
        spanOp->blend(target.GetRow(static_cast<int>(y)) + left, sampled.size(), sampled.data(), opacity);
    }
}
} // namespace

void ZyRaster::BitBlt(const ZyPixelView& target, const ZyRect& destination, const ZyImageView& source, ZyPoint from,
                      std::uint8_t opacity, ZyColorOp op)
{
    const ZySpanOp* spanOp = FindOp(target, op);
    if (!spanOp)
        return;
    const Overlap overlap = FindOverlap(target.GetVisible(), destination, from, {source.width, source.height});
    const std::size_t width = static_cast<std::size_t>(overlap.area.GetWidth());
    for (int y = overlap.area.y1; y <= overlap.area.y2; ++y)
    {
        ZyColor* pixels = target.GetRow(y) + overlap.area.x1;
        const ZyColor* image = source.GetRow(overlap.from.y + y - overlap.area.y1) + overlap.from.x;
        if (op == ZyColorOp::Copy)
            std::copy_n(image, width, pixels);
        else
            spanOp->blend(pixels, width, image, opacity);
    }
}

void ZyRaster::PatBlt(const ZyPixelView& target, const ZyRect& destination, const ZyImageView& source,
                      const ZyRect& part, std::uint8_t opacity, ZyColorOp op)
{
    const ZySpanOp* spanOp = FindOp(target, op);
    if (!spanOp)
        return;
    const ZyRect area = ZyIntersect(destination, target.GetVisible());
    const ZyRect tile = ZyIntersect(part, {0, 0, source.width - 1, source.height - 1});
    if (tile.IsEmpty())
        return;
    for (int y = area.y1; y <= area.y2; ++y)
    {
        const ZyColor* row = source.GetRow(tile.y1 + GetPhase(y, destination.y1, tile.GetHeight()));
        for (int x = area.x1; x <= area.x2;)
        {
            const int phase = GetPhase(x, destination.x1, tile.GetWidth());
            const int count = std::min(tile.GetWidth() - phase, area.x2 - x + 1);
            spanOp->blend(target.GetRow(y) + x, static_cast<std::size_t>(count), row + tile.x1 + phase, opacity);
            x += count;
        }
    }
}

void ZyRaster::StretchBlt(const ZyPixelView& target, const ZyRect& destination, const ZyImageView& source,
                          const ZyRect& part, std::uint8_t opacity, ZyColorOp op)
{
    BlendSampled(target, Axis::Scale(destination.x1, destination.x2, part.x1, part.x2, source.width),
                 Axis::Scale(destination.y1, destination.y2, part.y1, part.y2, source.height), source, opacity, op);
}

void ZyRaster::StretchBltH(const ZyPixelView& target, const ZyRect& destination, const ZyImageView& source,
                           const ZyRect& part, std::uint8_t opacity, ZyColorOp op)
{
    BlendSampled(target, Axis::Scale(destination.x1, destination.x2, part.x1, part.x2, source.width),
                 Axis::Tile(destination.y1, destination.y2, part.y1, part.y2, source.height), source, opacity, op);
}

void ZyRaster::StretchBltV(const ZyPixelView& target, const ZyRect& destination, const ZyImageView& source,
                           const ZyRect& part, std::uint8_t opacity, ZyColorOp op)
{
    BlendSampled(target, Axis::Tile(destination.x1, destination.x2, part.x1, part.x2, source.width),
                 Axis::Scale(destination.y1, destination.y2, part.y1, part.y2, source.height), source, opacity, op);
}

void ZyRaster::AlphaMask(const ZyPixelView& target, const ZyRect& destination, const ZyMaskView& mask, ZyPoint from,
                         ZyColor color, ZyColorOp op)
{
    const ZySpanOp* spanOp = ZySpanOp::Find(op);
    if (!spanOp)
        return;
    const Overlap overlap = FindOverlap(target.GetVisible(), destination, from, {mask.width, mask.height});
    const int left = overlap.from.x;
    const int right = left + overlap.area.GetWidth() - 1;
    const int bottom = overlap.from.y + overlap.area.GetHeight() - 1;
    const auto paint = [&](int y, int x1, int x2) {
        ZyColor* pixels = target.GetRow(overlap.area.y1 + y - overlap.from.y) + overlap.area.x1;
        if (x1 <= x2)
            spanOp->cover(pixels + (x1 - left), static_cast<std::size_t>(x2 - x1 + 1), color, mask.GetRow(y) + x1);
    };

    if (!mask.runs)
    {
        for (int y = overlap.from.y; y <= bottom; ++y)
            paint(y, left, right);
        return;
    }
    const auto isAbove = [](const ZyAlphaMaskRun& run, int y) { return run.y < y; };
    for (auto run = std::lower_bound(mask.runs->begin(), mask.runs->end(), overlap.from.y, isAbove);
         run != mask.runs->end() && run->y <= bottom; ++run)
        paint(run->y, std::max(run->x1, left), std::min(run->x2, right));
}
