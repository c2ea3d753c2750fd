#include "core/ZyMultiversion.h"
#include "raster/ZyFastSpans.h"
#include "raster/ZyShapes.h"

#include <cmath>
#include <cstring>
#include <memory>
#include <vector>

namespace
{
using ZyFastSpans::TileRow;
constexpr std::size_t tileWidth = std::tuple_size_v<TileRow>;

/// The line in each of its columns. Coverage falls from the line's edges to nothing at one pixel's distance from them;
/// the steeper an edge runs to a neighbour, the further up or down this is. A line of one pixel is all edge.
struct Profile
{
    /// Takes the columns from the first to the end, and fills up the last tile.
    Profile(std::span<const double> curve, std::size_t first, std::size_t end, int lineWidth);

    std::vector<float> upper, lower;         ///< The rows of the edges, with one more on either side.
    std::vector<float> fallAbove, fallBelow; ///< For each row of distance.
};

ZY_MULTIVERSION void Narrow(std::span<const double> curve, float* rows)
{
    constexpr double farAway = 1 << 20;
    for (const double row : curve)
        *rows++ = static_cast<float>(row > -farAway ? (row < farAway ? row : farAway) : -farAway);
}

ZY_MULTIVERSION void ComputeFalls(const float* rows, float direction, std::span<float> falls)
{
    for (std::size_t i = 0; i < falls.size(); ++i)
    {
        const float before = (rows[i] - rows[i + 1]) * direction, after = (rows[i + 2] - rows[i + 1]) * direction;
        const float rise = std::max(std::max(before, after), 0.0f);
        falls[i] = 1 / std::sqrt(1 + rise * rise);
    }
}

/// The rows from the first to the end, with that many more on either side. Where the curve ends it goes on level.
std::vector<float> CopyRows(std::span<const double> curve, std::size_t first, std::size_t end, std::size_t margin)
{
    std::vector<float> rows(end - first + 2 * margin);
    const std::size_t from = first - std::min(first, margin), to = std::min(end + margin, curve.size());
    const auto start = rows.begin() + static_cast<std::ptrdiff_t>(from + margin - first),
               stop = start + static_cast<std::ptrdiff_t>(to - from);
    Narrow(curve.subspan(from, to - from), &*start);
    std::fill(rows.begin(), start, *start);
    std::fill(stop, rows.end(), stop[-1]);
    return rows;
}

/// Where a round pen reaches that follows the rows: -1 for its upper edge, 1 for the lower one.
std::vector<float> TraceEdge(const std::vector<float>& rows, std::size_t margin, float radius, float direction)
{
    std::vector<float> edge(rows.size() - 2 * margin + 2);
    const auto whole = static_cast<std::ptrdiff_t>(radius);
    for (std::size_t i = 0; i < edge.size(); ++i)
    {
        const float* const middle = &rows[i + margin - 1];
        float furthest = *middle * direction + radius;
        for (const std::ptrdiff_t side : {-1, 1})
        {
            for (std::ptrdiff_t step = 1; step <= whole; ++step)
                furthest = std::max(furthest, middle[side * step] * direction +
                                                  std::sqrt(radius * radius - static_cast<float>(step * step)));
            const float last = middle[side * whole], next = middle[side * (whole + 1)];
            furthest = std::max(furthest, (last + (next - last) * (radius - static_cast<float>(whole))) * direction);
        }
        edge[i] = furthest * direction;
    }
    return edge;
}

Profile::Profile(std::span<const double> curve, std::size_t first, std::size_t end, int lineWidth)
{
    const float radius = static_cast<float>(lineWidth - 1) / 2;
    const std::size_t margin = lineWidth > 1 ? static_cast<std::size_t>(radius) + 2 : 1;
    upper = CopyRows(curve, first, end, margin);
    lower = lineWidth > 1 ? TraceEdge(upper, margin, radius, 1) : upper;
    if (lineWidth > 1)
        upper = TraceEdge(upper, margin, radius, -1);
    for (std::vector<float>* rows : {&upper, &lower})
        rows->resize(rows->size() + tileWidth - 1, rows->back());
    fallAbove.resize(upper.size() - 2);
    fallBelow.resize(lower.size() - 2);
    ComputeFalls(upper.data(), -1, fallAbove);
    ComputeFalls(lower.data(), 1, fallBelow);
}

/// The pixels that the line may touch in the tile that begins with a column of the profile, at that x.
ZyRect GetTile(const Profile& profile, std::size_t column, int x)
{
    float highest = profile.upper[column], lowest = profile.lower[column];
    for (std::size_t i = column + 1; i < column + tileWidth + 2; ++i)
    {
        highest = std::min(highest, profile.upper[i]);
        lowest = std::max(lowest, profile.lower[i]);
    }
    return {x, static_cast<int>(std::floor(highest)), x + static_cast<int>(tileWidth) - 1,
            static_cast<int>(lowest + 1)};
}

/// All columns of a tile at once.
using Floats = float __attribute__((vector_size(tileWidth * sizeof(float))));
using Integers = int __attribute__((vector_size(tileWidth * sizeof(int))));

ZY_MULTIVERSION void Cover(const Profile& profile, std::size_t column, const ZyRect& tile, TileRow* coverage)
{
    Floats upper, lower, above, below;
    std::memcpy(&upper, &profile.upper[column + 1], sizeof upper);
    std::memcpy(&lower, &profile.lower[column + 1], sizeof lower);
    std::memcpy(&above, &profile.fallAbove[column], sizeof above);
    std::memcpy(&below, &profile.fallBelow[column], sizeof below);
    // Where single lines meet they both paint, and on a flat curve that is everywhere.
    const Floats overlap = above < below ? above * above : below * below;
    for (int y = tile.y1, last = tile.y2; y <= last; ++y)
    {
        const Floats fromUpper = (upper - static_cast<float>(y)) * above,
                     fromLower = (static_cast<float>(y) - lower) * below;
        const Floats outside = fromUpper > fromLower ? fromUpper : fromLower;
        const Floats distance = outside > 0 ? outside : 0;
        const Floats cover = distance < 1 ? (1 - distance) * (1 + overlap * distance) : 0;
        const Integers values = __builtin_convertvector(cover * 255, Integers);
        std::memcpy(coverage++, &values, sizeof values);
    }
}

void Paint(const ZyPixelView& target, const ZyRect& tile, ZyColor color, const TileRow* coverage)
{
    ZyColor* const pixels = target.GetRow(tile.y1) + tile.x1;
    const auto stride = static_cast<std::size_t>(target.width), width = static_cast<std::size_t>(tile.GetWidth());
    const auto height = static_cast<std::size_t>(tile.GetHeight());
    if (width == tileWidth && ZyFastSpans::CoverTile(pixels, stride, color, {coverage, height}))
        return;
    const ZySpanOp& blend = *ZySpanOp::Find(ZyColorOp::Alphablend);
    for (std::size_t y = 0; y < height; ++y)
        for (std::size_t x = 0; x < width; ++x)
            blend.paint(pixels[y * stride + x], color, static_cast<std::uint8_t>(coverage[y][x]));
}
} // namespace

/// A tile of a few columns is painted row by row, for as far as the line runs in it.
void ZyRaster::Curve(const ZyPixelView& target, int firstColumn, std::span<const double> rows, ZyColor color,
                     int lineWidth)
{
    ZyRect visible = target.GetVisible();
    visible.x1 = std::max(visible.x1, firstColumn);
    visible.x2 = static_cast<int>(std::min<std::int64_t>(visible.x2, firstColumn + std::ssize(rows) - 1));
    if (visible.IsEmpty())
        return;

    const auto first = static_cast<std::size_t>(static_cast<std::int64_t>(visible.x1) - firstColumn),
               count = static_cast<std::size_t>(visible.GetWidth());
    const Profile profile(rows, first, first + count, lineWidth);
    const auto coverage = std::make_unique_for_overwrite<TileRow[]>(static_cast<std::size_t>(visible.GetHeight()));
    for (std::size_t column = 0; column < count; column += tileWidth)
    {
        const ZyRect tile = ZyIntersect(GetTile(profile, column, visible.x1 + static_cast<int>(column)), visible);
        if (tile.IsEmpty())
            continue;
        Cover(profile, column, tile, coverage.get());
        Paint(target, tile, color, coverage.get());
    }
}
