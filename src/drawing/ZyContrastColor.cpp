/*
 * Paints a rectangle as two vertical gradients that meet in a contrast colour.
 */
#include "drawing/ZyContrastColor.h"

#include "drawing/ZyDrawerToZyBitmap.h"

void ZyFillRaised(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, ZyColor color, int step, ZyColorOp op)
{
    if (ZyIntersect(rect, drawer.GetClipRect()).IsEmpty())
        return;
    const ZyColor core = ZyMakeContrastColor(color, step);
    // Rows 0 to 9 split into 0 to 4 and 5 to 9, so none is painted twice.
    const int middle = (rect.y1 + rect.y2) / 2;
    drawer.FillRectangleGradient({rect.x1, rect.y1, rect.x2, middle}, color, core, false, op);
    drawer.FillRectangleGradient({rect.x1, middle + 1, rect.x2, rect.y2}, core, color, false, op);
}
