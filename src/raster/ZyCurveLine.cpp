#include "raster/ZyShapes.h"
#include "raster/ZySpanOp.h"

#include <array>
#include <cmath>
#include <immintrin.h>
#include <vector>

namespace
{
constexpr int tileWidth = 8;

/// The line in four neighbouring columns. In each, its coverage falls from the column's point to nothing at one
/// pixel's distance from the line; the steeper that runs to a neighbour, the further up or down this is.
class FourColumns
{
public:
    /// The rows of the columns, with one more on either side.
    explicit FourColumns(const float* rows) : m_row(_mm_loadu_ps(rows + 1))
    {
        const __m128 before = _mm_loadu_ps(rows), after = _mm_loadu_ps(rows + 2);
        m_fallAbove = GetFall(m_row - _mm_min_ps(_mm_min_ps(before, after), m_row));
        m_fallBelow = GetFall(_mm_max_ps(_mm_max_ps(before, after), m_row) - m_row);
        m_overlap = _mm_min_ps(m_fallAbove * m_fallAbove, m_fallBelow * m_fallBelow);
    }

    __m128i GetCoverage(float row) const
    {
        const __m128 distance = _mm_max_ps((m_row - row) * m_fallAbove, (row - m_row) * m_fallBelow);
        // Where single lines meet they both paint, and on a flat curve that is everywhere.
        const __m128 cover = _mm_max_ps(1 - distance, _mm_setzero_ps());
        return _mm_cvttps_epi32(cover * (1 + m_overlap * distance) * 255);
    }

private:
    static __m128 GetFall(__m128 rise) { return 1 / _mm_sqrt_ps(1 + rise * rise); }

    __m128 m_row, m_fallAbove, m_fallBelow, m_overlap;
};

/// The rows from one before the first column to the end of the last tile, and one more. The ends of the curve go on.
std::vector<float> GatherRows(std::span<const double> rows, std::int64_t first, std::int64_t end)
{
    constexpr double farAway = 1 << 20;
    std::vector<float> gathered(std::size_t(end - first + tileWidth + 1));
    const std::int64_t from = std::max<std::int64_t>(first - 1, 0), to = std::min(end + 1, std::ssize(rows));
    const auto start = gathered.begin() + (from - first + 1);
    const auto rest = std::transform(rows.begin() + from, rows.begin() + to, start, [](double row) {
        return float(row > -farAway ? (row < farAway ? row : farAway) : -farAway);
    });
    gathered.front() = *start;
    std::fill(rest, gathered.end(), rest[-1]);
    return gathered;
}
} // namespace

/// A tile of a few columns is painted row by row, for as far as the line runs in it.
void ZyRaster::Curve(const ZyPixelView& target, int firstColumn, std::span<const double> rows, ZyColor color)
{
    const ZyRect visible = target.GetVisible();
    const std::int64_t first = std::max<std::int64_t>(0, std::int64_t(visible.x1) - firstColumn);
    const std::int64_t end = std::min(std::int64_t(rows.size()), std::int64_t(visible.x2) - firstColumn + 1);
    if (first >= end || visible.IsEmpty())
        return;

    const std::vector<float> gathered = GatherRows(rows, first, end);
    const auto cover = ZySpanOp::Find(ZyColorOp::Alphablend)->cover;
    for (std::int64_t tile = first; tile < end; tile += tileWidth)
    {
        const float* const around = &gathered[std::size_t(tile - first)];
        const FourColumns left(around), right(around + 4);
        float highest = around[0], lowest = around[0];
        for (int i = 1; i < tileWidth + 2; ++i)
        {
            highest = std::min(highest, around[i]);
            lowest = std::max(lowest, around[i]);
        }
        const auto width = std::size_t(std::min<std::int64_t>(tileWidth, end - tile));
        for (int y = std::max(int(highest), visible.y1); y <= std::min(int(lowest + 1), visible.y2); ++y)
        {
            const __m128i words = _mm_packs_epi32(left.GetCoverage(float(y)), right.GetCoverage(float(y)));
            std::array<std::uint8_t, tileWidth> coverage;
            _mm_storeu_si64(coverage.data(), _mm_packus_epi16(words, words));
            cover(target.GetRow(y) + firstColumn + tile, width, color, coverage.data());
        }
    }
}
