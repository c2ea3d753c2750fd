#include "graphs/ZyGraphMarks.h"

#include "drawing/ZyDrawer.h"
#include "drawing/ZyFont.h"
#include "drawing/ZyTextLayouter.h"
#include "raster/ZyHsv.h"

namespace
{
/// Of a label, between its edge and the text.
int GetBorder(const ZyFont& font) { return font.GetLineHeight() / 4 + 1; }

ZyColor ToGray(ZyColor color)
{
    const std::uint8_t gray = ZyGetLuminance(color);
    return {gray, gray, gray, color.alpha};
}
} // namespace

ZyRect ZyPlaceValueLabel(const ZyRect& area, ZyPoint point, const ZyFont& font, const ZyString& text)
{
    constexpr int distance = 20; // Clears the mouse pointer.
    const ZySize size = ZyTextLayouter::MeasureText(font, text) + ZySize{2 * GetBorder(font), 2 * GetBorder(font)};
    ZyRect box = ZyRect::FromSize(std::max(point.x, area.x1) + distance, std::max(point.y - size.y / 2, area.y1 + 1),
                                  size.x, size.y);
    if (box.y2 >= area.y2)
    {
        box.y2 = area.y2 - 1;
        box.y1 = std::max(box.y2 - size.y - 1, area.y1 + 1);
    }
    if (box.x2 >= area.x2)
    {
        box.x2 = std::min(point.x, area.x2) - distance;
        box.x1 = box.x2 - size.x - 1;
    }
    return box;
}

void ZyDrawValueLabel(ZyDrawer& drawer, const ZyRect& box, const ZyFont& font, const ZyString& text, ZyColor color)
{
    drawer.FillRectangle(box, ToGray(color.Inverted()), ZyColorOp::Alphablend);
    drawer.Rectangle(box, color.Faded(128), ZyColorOp::Alphablend);
    drawer.AlignedTextOut(font, ZyShrink(box, GetBorder(font)), text, 0, color, ZyColorOp::Alphablend);
}

void ZyDrawSelectionRectangle(ZyDrawer& drawer, ZyPoint corner, ZyPoint opposite, ZyColor color)
{
    const ZyRect rect =
        ZyUnite(ZyRect::FromSize(corner.x, corner.y, 1, 1), ZyRect::FromSize(opposite.x, opposite.y, 1, 1));
    drawer.FillRectangle(rect, color.Faded(50), ZyColorOp::Alphablend);
    color.alpha = 255;
    drawer.Rectangle(rect, color, ZyColorOp::Alphablend);
}
