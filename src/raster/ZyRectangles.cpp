#include "raster/ZyPainter.h"
#include "raster/ZyShapes.h"

#include <algorithm>

void ZyRaster::FillRectangle(const ZyPixelView& target, const ZyRect& rect, ZyColor color, ZyColorOp op)
{
    const ZyPainter painter = ZyPainter::ForRectangles(target, color, op);
    const int last = std::min(rect.y2, painter.GetVisible().y2);
    for (int y = std::max(rect.y1, painter.GetVisible().y1); y <= last; ++y)
        painter.PaintRow(y, rect.x1, rect.x2);
}

void ZyRaster::Rectangle(const ZyPixelView& target, const ZyRect& rect, ZyColor color, ZyColorOp op)
{
    const ZyPainter painter(target, color, op);
    const auto [left, right] = std::minmax(rect.x1, rect.x2);
    painter.PaintRow(rect.y1, left, right);
    if (rect.y2 != rect.y1)
        painter.PaintRow(rect.y2, left, right);
    painter.PaintColumn(left, static_cast<std::int64_t>(rect.y1) + 1, static_cast<std::int64_t>(rect.y2) - 1);
    if (right != left)
        painter.PaintColumn(right, static_cast<std::int64_t>(rect.y1) + 1, static_cast<std::int64_t>(rect.y2) - 1);
}
