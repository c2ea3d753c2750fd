#include "raster/ZyPainter.h"
#include "raster/ZyShapes.h"

#include <cmath>
#include <tuple>
#include <vector>

namespace
{
/// The rows that each column of the area covers; none where the bottom lies above the top.
struct Columns
{
    std::vector<int> tops;
    std::vector<int> bottoms;
};

int Round(double row)
{
    constexpr double farAway = 1 << 30;
    return int(std::floor(std::clamp(row, -farAway, farAway) + 0.5));
}

Columns MeasureColumns(std::span<const double> rows, double baseline)
{
    Columns columns{std::vector<int>(rows.size(), 0), std::vector<int>(rows.size(), -1)};
    for (std::size_t i = 0; i < rows.size(); ++i)
        if (std::isfinite(rows[i]))
            std::tie(columns.tops[i], columns.bottoms[i]) = std::minmax({Round(rows[i]), Round(baseline)});
    return columns;
}
} // namespace

void ZyRaster::FillCurve(const ZyPixelView& target, int firstColumn, std::span<const double> rows, double baseline,
                         ZyColor color, ZyColorOp op)
{
    const ZyPainter painter = ZyPainter::ForRectangles(target, color, op);
    const ZyRect& visible = painter.GetVisible();
    const std::int64_t first = std::max<std::int64_t>(0, std::int64_t(visible.x1) - firstColumn);
    const std::int64_t end =
        std::min<std::int64_t>(std::int64_t(rows.size()), std::int64_t(visible.x2) - firstColumn + 1);
    if (first >= end || !std::isfinite(baseline))
        return;

    const Columns columns = MeasureColumns(rows.subspan(std::size_t(first), std::size_t(end - first)), baseline);
    const int top = std::max(visible.y1, *std::min_element(columns.tops.begin(), columns.tops.end()));
    const int bottom = std::min(visible.y2, *std::max_element(columns.bottoms.begin(), columns.bottoms.end()));
    std::vector<std::uint8_t> is_inside(columns.tops.size());
    for (int y = top; y <= bottom; ++y)
    {
        for (std::size_t i = 0; i < is_inside.size(); ++i)
            is_inside[i] = columns.tops[i] <= y && columns.bottoms[i] >= y;
        for (auto run = is_inside.begin(); (run = std::find(run, is_inside.end(), 1)) != is_inside.end();)
        {
            const auto run_end = std::find(run, is_inside.end(), 0);
            const std::int64_t x = firstColumn + first + (run - is_inside.begin());
            painter.PaintRow(y, x, x + (run_end - run) - 1);
            run = run_end;
        }
    }
}
