#include "raster/ZyPainter.h"
#include "raster/ZyShapes.h"

#include <cmath>
#include <numeric>
#include <vector>

namespace
{
/// The rows of a column that are painted, counted from the first visible one: from the top to just before the end.
struct Extent
{
    int top = 0;
    int end = 0;
};

int Round(double row)
{
    constexpr double farAway = 1 << 30;
    const double shifted = std::clamp(row, -farAway, farAway) + 0.5;
    const int whole = int(shifted);
    return whole - (shifted < whole);
}

Extent Measure(double row, int baseline, const ZyRect& visible)
{
    if (!std::isfinite(row))
        return {};
    const int curve = Round(row), height = visible.GetHeight();
    return {std::clamp(std::min(curve, baseline) - visible.y1, 0, height),
            std::clamp(std::max(curve, baseline) + 1 - visible.y1, 0, height)};
}

/// For each row, the columns at which the painted parts begin and end, in turn.
class Outline
{
public:
    Outline(const std::vector<Extent>& columns, int height) : m_rows(std::size_t(height) + 2)
    {
        // Sums of steps up and down count the changes in each row; sums of these are where the rows begin.
        ForEachStep(columns, [&](std::size_t first, std::size_t end, int) {
            ++m_rows[first + 1];
            --m_rows[end + 1];
        });
        std::partial_sum(m_rows.begin(), m_rows.end(), m_rows.begin());
        std::partial_sum(m_rows.begin(), m_rows.end(), m_rows.begin());
        m_changes.resize(m_rows.back());
        std::vector<std::size_t> next = m_rows;
        ForEachStep(columns, [&](std::size_t first, std::size_t end, int column) {
            for (std::size_t row = first; row < end; ++row)
                m_changes[next[row]++] = column;
        });
    }

    std::span<const int> GetRow(int row) const
    {
        const std::size_t start = m_rows[std::size_t(row)];
        return std::span(m_changes).subspan(start, m_rows[std::size_t(row) + 1] - start);
    }

private:
    /// Calls act(first, end, column) with the rows in which a column is painted and the one before it is not, or the
    /// other way round. Where two columns have no row in common, some rows may come twice, which changes nothing.
    template <typename Act>
    static void ForEachStep(const std::vector<Extent>& columns, const Act& act)
    {
        Extent previous;
        int column = 0;
        const auto compare = [&](Extent next) {
            const auto step = [&](int from, int to) {
                act(std::size_t(std::min(from, to)), std::size_t(std::max(from, to)), column);
            };
            step(previous.top, next.top);
            step(previous.end, next.end);
            previous = next;
            ++column;
        };
        std::for_each(columns.begin(), columns.end(), compare);
        compare({});
    }

    std::vector<std::size_t> m_rows; ///< Where each row begins in the list of changes.
    std::vector<int> m_changes;
};
} // namespace

void ZyRaster::FillCurve(const ZyPixelView& target, int firstColumn, std::span<const double> rows, double baseline,
                         ZyColor color, ZyColorOp op)
{
    const ZyPainter painter = ZyPainter::ForRectangles(target, color, op);
    const ZyRect& visible = painter.GetVisible();
    const std::int64_t first = std::max<std::int64_t>(0, std::int64_t(visible.x1) - firstColumn);
    const std::int64_t end = std::min(std::int64_t(rows.size()), std::int64_t(visible.x2) - firstColumn + 1);
    if (first >= end || visible.IsEmpty() || !std::isfinite(baseline))
        return;

    std::vector<Extent> columns(std::size_t(end - first));
    std::transform(rows.begin() + first, rows.begin() + end, columns.begin(),
                   [&, base = Round(baseline)](double row) { return Measure(row, base, visible); });
    const Outline outline(columns, visible.GetHeight());
    const std::int64_t left = firstColumn + first;
    for (int y = 0; y < visible.GetHeight(); ++y)
    {
        const std::span<const int> changes = outline.GetRow(y);
        for (std::size_t i = 0; i < changes.size(); i += 2)
            painter.PaintRow(visible.y1 + y, left + changes[i], left + changes[i + 1] - 1);
    }
}
