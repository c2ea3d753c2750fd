#include "raster/ZyPainter.h"
#include "raster/ZyShapes.h"

#include <tuple>
#include <vector>

namespace
{
/// A side of a polygon that isn't level, from its upper end to its lower one.
struct Edge
{
    ZyPoint top;
    ZyPoint bottom;
    bool runsDown;  ///< In the order of the polygon's points.
    std::int64_t x; ///< Where it crosses the row that is painted.

    void Cross(std::int64_t row)
    {
        __extension__ using Wide = __int128;
        const std::int64_t width = static_cast<std::int64_t>(bottom.x) - top.x;
        x = top.x +
            static_cast<std::int64_t>(Wide(width) * (row - top.y) / (static_cast<std::int64_t>(bottom.y) - top.y));
    }

    double GetSlope() const
    {
        return (static_cast<double>(bottom.x) - top.x) / (static_cast<double>(bottom.y) - top.y);
    }
};

/// From top to bottom and from left to right; edges that leave one point are in the order of their next rows.
std::vector<Edge> SortEdges(std::span<const ZyPoint> points)
{
    std::vector<Edge> edges;
    ZyPoint previous = points.back();
    for (const ZyPoint& point : points)
    {
        if (previous.y < point.y)
            edges.push_back({previous, point, true, previous.x});
        else if (previous.y > point.y)
            edges.push_back({point, previous, false, point.x});
        previous = point;
    }
    std::stable_sort(edges.begin(), edges.end(), [](const Edge& a, const Edge& b) {
        return std::tuple(a.top.y, a.top.x, a.GetSlope()) < std::tuple(b.top.y, b.top.x, b.GetSlope());
    });
    return edges;
}

/// The edge at which the span that begins at an edge ends: the last of those that run the other way. Two that cross
/// there in opposite directions count as none.
std::size_t FindSpanEnd(const std::vector<Edge>& edges, std::size_t begin)
{
    const std::size_t last = edges.size() - 1;
    const bool runsDown = edges[begin].runsDown;
    std::size_t end = begin + 1;
    while (end < last)
    {
        if (end + 1 < last && edges[end].x == edges[end + 1].x && edges[end].runsDown != edges[end + 1].runsDown)
            end += 2;
        else if (edges[end].runsDown != runsDown)
            break;
        else
            ++end;
    }
    if (end <= last && edges[end].x != edges[end - 1].x)
        while (end < last && edges[end + 1].runsDown != runsDown)
            ++end;
    return std::min(end, last);
}

void PaintSpans(const ZyPainter& painter, std::int64_t row, const std::vector<Edge>& edges)
{
    std::int64_t unpainted = painter.GetVisible().x1;
    for (std::size_t begin = 0; begin < edges.size();)
    {
        const std::size_t end = FindSpanEnd(edges, begin);
        unpainted = std::max(unpainted, edges[begin].x);
        painter.PaintRow(row, unpainted, edges[end].x);
        unpainted = std::max(unpainted, edges[end].x + 1);
        begin = end + 1;
    }
}
} // namespace

void ZyRaster::FillPolygon(const ZyPixelView& target, std::span<const ZyPoint> points, ZyColor color, ZyColorOp op)
{
    const ZyPainter painter(target, color, op);
    if (points.empty() || painter.GetVisible().IsEmpty())
        return;

    const std::vector<Edge> edges = SortEdges(points);
    if (edges.empty())
        return;
    auto next = edges.begin();
    std::vector<Edge> crossed;
    // Edges that meet keep their order from row to row, so the walk begins at the top, or far above the picture.
    constexpr int farAbove = 4096;
    const int first = std::max(edges.front().top.y, -target.origin.y - farAbove);
    for (std::int64_t row = first; row <= painter.GetVisible().y2; ++row)
    {
        std::erase_if(crossed, [row](const Edge& edge) { return edge.bottom.y < row; });
        for (; next != edges.end() && next->top.y <= row; ++next)
            if (next->bottom.y >= row)
                crossed.push_back(*next);
        for (Edge& edge : crossed)
            edge.Cross(row);
        std::stable_sort(crossed.begin(), crossed.end(), [](const Edge& a, const Edge& b) { return a.x < b.x; });
        if (row >= painter.GetVisible().y1)
            PaintSpans(painter, row, crossed);
    }
}
