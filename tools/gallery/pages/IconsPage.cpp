// Every icon, message picture and cursor of the style.

#include "gallery/Pages.h"
#include "gui/base/ZyContentData.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyCursor.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutClient.h"

namespace
{
// Also sets where the groups begin, since Paint counts its cells in multiples of it.
constexpr int columns = 14;

class PictureSheet final : public ZyControl
{
public:
    PictureSheet()
    {
        SetControlType(ZyControlType::NoBackground);
        // The sheet has nothing to operate, so the Tab key passes it by.
        SetTabStop(false);
    }

    // Six rows: four for the icons, one for the message pictures and one for the cursors. That has
    // room for 56 icons and 14 of each of the others, and more would run into the next group or
    // out of the sheet.
    ZySize ComputeMinimalSize() override { return {columns * GetCellSize().x, 6 * GetCellSize().y}; }

    void Paint(ZyDrawer& drawer) override
    {
        // Each loop ends at the last value of its enumeration that is drawn. A value added behind
        // Phone, Exclamation or Hollow stays out of the sheet until the loop's end is moved.
        for (int i = 0; i <= static_cast<int>(ZyStdIcon::Phone); ++i)
            ZyContentData(static_cast<ZyStdIcon>(i)).Draw(drawer, PaintCell(drawer, i, zyStdIconNames.GetName(i)));
        for (int i = 0; i <= static_cast<int>(ZyStdBitmap::Exclamation); ++i)
            ZyContentData(static_cast<ZyStdBitmap>(i))
                .Draw(drawer, PaintCell(drawer, 4 * columns + i, zyStdBitmapNames.GetName(i)));
        // A style may lack a cursor. Its cell then stays empty, without a name, and the others
        // keep their places.
        for (int i = 0; i <= static_cast<int>(ZyStdCursor::Hollow); ++i)
            if (const ZyCursor* cursor = GetStyle().GetStdCursor(static_cast<ZyStdCursor>(i)))
                PaintCursor(drawer, PaintCell(drawer, 5 * columns + i, zyStdCursorNames.GetName(i)), *cursor);
    }

private:
    // Measured by the widest message picture, so the cells grow with the style. A picture of 32
    // gives cells of 72 by 56, which leaves room for the name.
    ZySize GetCellSize() const
    {
        const int picture = GetStyle().GetMetric(ZyStyleMetric::MaxStdBitmapSizeX);
        return {picture * 9 / 4, picture * 7 / 4};
    }

    /// Gives the room that is left above the name.
    ZyRect PaintCell(ZyDrawer& drawer, int index, const ZyString& name) const
    {
        const ZySize size = GetCellSize();
        // Counts the cells row by row. With 14 columns and cells of 72 by 56, index 30 is column 2
        // of row 2 and starts at 144, 112. The 4 taken off the size leave a gap between
        // neighbours.
        ZyRect rect = ZyRect::FromSize(index % columns * size.x, index / columns * size.y, size.x - 4, size.y - 4);
        drawer.FillRoundRectangle(rect, 4, {255, 255, 255, 10}, ZyColorOp::Alphablend);
        const ZyRect label{rect.x1, rect.y2 - size.y / 4, rect.x2, rect.y2};
        drawer.AlignedTextOut(drawer.GetStdFont(ZyStdFont::Small), label, name, ZyTextCenter | ZyTextSingleLine,
                              drawer.GetStdColor(ZyStdColor::Shape), ZyColorOp::Alphablend);
        // Cuts off the strip with the name and 3 pixels more, so that the picture drawn into the
        // result does not touch the text.
        rect.y2 = label.y1 - 3;
        return rect;
    }

    /// On a dark and on a light ground, with the hard edges that it has on the desktop, and its hot spot in red.
    static void PaintCursor(ZyDrawer& drawer, const ZyRect& rect, const ZyCursor& cursor)
    {
        // Only the right half is filled with the light colour. The left half keeps the dark ground
        // of the cell.
        const int middle = (rect.x1 + rect.x2) / 2;
        drawer.FillRectangle({middle, rect.y1, rect.x2, rect.y2}, drawer.GetStdColor(ZyStdColor::Shape),
                             ZyColorOp::Copy);
        const ZyBitmap& image = cursor.image;
        // The middle of each half: a cell from 144 to 212 is split at 178, and the cursor is drawn
        // around 161 and around 195.
        for (const int center : {(rect.x1 + middle) / 2, (middle + rect.x2) / 2})
        {
            const ZyPoint corner{center - image.GetWidth() / 2, (rect.y1 + rect.y2 - image.GetHeight()) / 2};
            // Drawn pixel by pixel instead of blended: what reaches the cursor's alpha threshold
            // becomes fully opaque, and the rest is left out.
            for (int y = 0; y < image.GetHeight(); ++y)
                for (int x = 0; x < image.GetWidth(); ++x)
                    if (const ZyColor pixel = image.GetRow(y)[x]; pixel.alpha >= cursor.alphaThreshold)
                        drawer.SetPixel(corner + ZyPoint{x, y}, {pixel.blue, pixel.green, pixel.red, 255});
            // Drawn after the image, which would cover it otherwise.
            drawer.SetPixel(corner + cursor.hotSpot, drawer.GetStdColor(ZyStdColor::Red));
        }
    }
};
} // namespace

// The log goes unused, as the sheet reports nothing, but the parameter keeps the signature the
// same as that of the other pages.
void FillIconsPage(ZyControl& page, const ZyGalleryLog&)
{
    page.AddLayout<ZyLayoutClient>(ZyAxis::Y).AddControl(page.AddChild<PictureSheet>());
}
