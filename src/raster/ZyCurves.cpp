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
    const int whole = static_cast<int>(shifted);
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
    Outline(const std::vector<Extent>& columns, int height) : m_rows(static_cast<std::size_t>(height) + 2)
    {
        // Sums of steps up and down count the changes in each row; sums of these are where the rows begin.
        ForEachStep(columns, [&](std::size_t first, std::size_t end, int) {
            ++m_rows[first + 1];
            --m_rows[end + 1];
        });
        std::partial_sum(m_rows.begin(), m_rows.end(), m_rows.begin());
        std::partial_sum(m_rows.begin(), m_rows.end(), m_rows.begin());
        m_changes.resize(m_rows.back());
        std::vector<std::uint32_t> next = m_rows;
        ForEachStep(columns, [&](std::size_t first, std::size_t end, int column) {
            for (std::size_t row = first; row < end; ++row)
                m_changes[next[row]++] = column;
        });
    }

    std::span<const int> GetRow(int row) const
    {
        const std::size_t start = m_rows[static_cast<std::size_t>(row)];
        return std::span(m_changes).subspan(start, m_rows[static_cast<std::size_t>(row) + 1] - start);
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
                act(static_cast<std::size_t>(std::min(from, to)), static_cast<std::size_t>(std::max(from, to)), column);
            };
            step(previous.top, next.top);
            step(previous.end, next.end);
            previous = next;
            ++column;
        };
        std::for_each(columns.begin(), columns.end(), compare);
        compare({});
    }

    std::vector<std::uint32_t> m_rows; ///< Where each row begins in the list of changes.
    std::vector<int> m_changes;
};

/// What a row gets of an area's colour. Without a fade that is all of it.
class Shares
{
public:
    explicit Shares(const std::optional<ZyRowFade>& fade)
    {
        if (!fade)
            return;
        m_least = fade->least;
        m_weakest = fade->weakest;
        if (fade->strongest != fade->weakest)
            m_perRow = 1 / (fade->strongest - fade->weakest);
    }

    float GetShare(int row) const
    {
        const double distance = (row - m_weakest) * m_perRow;
        const auto left = static_cast<float>(distance > 0 ? std::min(distance, 1.0) : 0);
        return m_least + (1 - m_least) * left * left;
    }

private:
    float m_least = 1;
    double m_weakest = 0, m_perRow = 0;
};

class Area
{
public:
    Area(const ZyPainter& painter, int firstColumn, const ZyCurveArea& area, int baseline)
        : m_painter(painter),
          m_shares(area.fade),
          m_left(std::max<std::int64_t>(firstColumn, painter.GetVisible().x1)),
          m_outline(MeasureColumns(firstColumn, area.rows, baseline), painter.GetVisible().GetHeight())
    {}

    /// A visible one.
    void PaintRow(int y) const
    {
        const std::span<const int> changes = m_outline.GetRow(y - m_painter.GetVisible().y1);
        const float share = m_shares.GetShare(y);
        for (std::size_t i = 0; i < changes.size(); i += 2)
            m_painter.PaintRow(y, m_left + changes[i], m_left + changes[i + 1] - 1, share);
    }

private:
    std::vector<Extent> MeasureColumns(int firstColumn, std::span<const double> rows, int baseline) const
    {
        const ZyRect& visible = m_painter.GetVisible();
        const std::int64_t first = m_left - firstColumn;
        const std::int64_t end =
            std::min(static_cast<std::int64_t>(rows.size()), static_cast<std::int64_t>(visible.x2) - firstColumn + 1);
        std::vector<Extent> columns;
        for (std::int64_t column = first; column < end; ++column)
            columns.push_back(Measure(rows[static_cast<std::size_t>(column)], baseline, visible));
        return columns;
    }

    ZyPainter m_painter;
    Shares m_shares;
    std::int64_t m_left;
    Outline m_outline;
};
} // namespace

void ZyRaster::FillCurve(const ZyPixelView& target, int firstColumn, std::span<const double> rows, double baseline,
                         ZyColor color, ZyColorOp op)
{
    const ZyCurveArea area{rows, color};
    FillCurves(target, firstColumn, {&area, 1}, baseline, op);
}

void ZyRaster::FillCurves(const ZyPixelView& target, int firstColumn, std::span<const ZyCurveArea> areas,
                          double baseline, ZyColorOp op)
{
    if (!std::isfinite(baseline))
        return;
    std::vector<Area> prepared;
    prepared.reserve(areas.size());
    for (const ZyCurveArea& area : areas)
        prepared.emplace_back(area.fade ? ZyPainter(target, area.color, op)
                                        : ZyPainter::ForRectangles(target, area.color, op),
                              firstColumn, area, Round(baseline));
    const ZyRect visible = ZyPainter(target, {}, op).GetVisible();
    for (int y = visible.y1; y <= visible.y2; ++y)
        for (const Area& area : prepared)
            area.PaintRow(y);
}
