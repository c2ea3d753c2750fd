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

/// The line in each of its columns. Coverage falls from the column's point to nothing at one pixel's distance from the
/// line; the steeper that runs to a neighbour, the further up or down this is.
struct Profile
{
    /// Takes the columns from the first to the end, and fills up the last tile.
    Profile(std::span<const double> curve, std::size_t first, std::size_t end);

    std::vector<float> rows;                 ///< With one more on either side.
    std::vector<float> fallAbove, fallBelow; ///< For each row of distance.
};

ZY_MULTIVERSION void Narrow(std::span<const double> curve, float* rows)
{
    constexpr double farAway = 1 << 20;
    for (const double row : curve)
        *rows++ = float(row > -farAway ? (row < farAway ? row : farAway) : -farAway);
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

Profile::Profile(std::span<const double> curve, std::size_t first, std::size_t end)
    : rows(end - first + tileWidth + 1), fallAbove(rows.size() - 2), fallBelow(fallAbove.size())
{
    // Where the curve ends it goes on level.
    Narrow(curve.subspan(first > 0 ? first - 1 : 0, 1), rows.data());
    const std::size_t count = std::min(end + 1, curve.size()) - first;
    Narrow(curve.subspan(first, count), &rows[1]);
    std::fill(rows.begin() + std::ptrdiff_t(count + 1), rows.end(), rows[count]);
    ComputeFalls(rows.data(), -1, fallAbove);
    ComputeFalls(rows.data(), 1, fallBelow);
}

/// The pixels that the line may touch in the tile that begins with a column of the profile, at that x.
ZyRect GetTile(const Profile& profile, std::size_t column, int x)
{
    const float* const around = &profile.rows[column];
    float highest = around[0], lowest = around[0];
    for (std::size_t i = 1; i < tileWidth + 2; ++i)
    {
        highest = std::min(highest, around[i]);
        lowest = std::max(lowest, around[i]);
    }
    return {x, int(highest), x + int(tileWidth) - 1, int(lowest + 1)};
}

/// All columns of a tile at once.
using Floats = float __attribute__((vector_size(tileWidth * sizeof(float)), aligned(4), may_alias));
using Integers = int __attribute__((vector_size(tileWidth * sizeof(int))));

ZY_MULTIVERSION void Cover(const Profile& profile, std::size_t column, const ZyRect& tile, TileRow* coverage)
{
    const Floats rows = *reinterpret_cast<const Floats*>(&profile.rows[column + 1]);
    const Floats above = *reinterpret_cast<const Floats*>(&profile.fallAbove[column]);
    const Floats below = *reinterpret_cast<const Floats*>(&profile.fallBelow[column]);
    // Where single lines meet they both paint, and on a flat curve that is everywhere.
    const Floats overlap = above < below ? above * above : below * below;
    for (int y = tile.y1, last = tile.y2; y <= last; ++y)
    {
        const Floats offset = float(y) - rows;
        const Floats distance = offset * (offset < 0 ? -above : below);
        const Floats cover = distance < 1 ? (1 - distance) * (1 + overlap * distance) : 0;
        const Integers values = __builtin_convertvector(cover * 255, Integers);
        std::memcpy(coverage++, &values, sizeof values);
    }
}

void Paint(const ZyPixelView& target, const ZyRect& tile, ZyColor color, const TileRow* coverage)
{
    ZyColor* const pixels = target.GetRow(tile.y1) + tile.x1;
    const auto stride = std::size_t(target.width), width = std::size_t(tile.GetWidth());
    const auto height = std::size_t(tile.GetHeight());
    if (width == tileWidth && ZyFastSpans::CoverTile(pixels, stride, color, {coverage, height}))
        return;
    const ZySpanOp& blend = *ZySpanOp::Find(ZyColorOp::Alphablend);
    for (std::size_t y = 0; y < height; ++y)
        for (std::size_t x = 0; x < width; ++x)
            blend.paint(pixels[y * stride + x], color, std::uint8_t(coverage[y][x]));
}
} // namespace

/// A tile of a few columns is painted row by row, for as far as the line runs in it.
void ZyRaster::Curve(const ZyPixelView& target, int firstColumn, std::span<const double> rows, ZyColor color)
{
    ZyRect visible = target.GetVisible();
    visible.x1 = std::max(visible.x1, firstColumn);
    visible.x2 = int(std::min<std::int64_t>(visible.x2, firstColumn + std::ssize(rows) - 1));
    if (visible.IsEmpty())
        return;

    const auto first = std::size_t(std::int64_t(visible.x1) - firstColumn), count = std::size_t(visible.GetWidth());
    const Profile profile(rows, first, first + count);
    const auto coverage = std::make_unique_for_overwrite<TileRow[]>(std::size_t(visible.GetHeight()));
    for (std::size_t column = 0; column < count; column += tileWidth)
    {
        const ZyRect tile = Intersect(GetTile(profile, column, visible.x1 + int(column)), visible);
        if (tile.IsEmpty())
            continue;
        Cover(profile, column, tile, coverage.get());
        Paint(target, tile, color, coverage.get());
    }
}
