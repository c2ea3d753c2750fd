/*
 * Paints one picture of text in three blocks from top to bottom: two faces in six sizes,
 * synthesized styles with and without a shadow, and the combinations of vertical and horizontal
 * placement. PaintText fills the ground and gives the lower two blocks fixed positions, while the
 * blocks share one drawer and thereby its state.
 */
#include "Cards.h"
#include "drawing/ZyDrawerToZyBitmap.h"

namespace
{
constexpr ZyColor ground = ZyColor::FromRGB(0x15181A);
constexpr ZyColor light = ZyColor::FromRGB(0xE9E6E1, 230);
constexpr auto op = ZyColorOp::Alphablend;

void PaintFaces(ZyDrawerToZyBitmap& drawer)
{
    const ZyString sample = "Averaging 100 ms, Smoothness 4.0%, Filling -60.00 dB, 20 Hz to 20k, größte Lautheit: ½ LU";
    int y = 8;
    for (const char* faceName : {"DejaVu Sans", "DejaVu Sans Mono"})
        for (const int size : {10, 11, 12, 13, 14, 16})
        {
            const ZyFont font = LoadFont(faceName, size);
            drawer.AlignedTextOut(font, {8, y, 799, y + 30}, sample, ZyTextSingleLine, light, op);
            // Lines follow the font's own height. The styles start at row 224 regardless, so
            // taller or additional lines would run into them.
            y += font.GetLineHeight() + 1;
        }
}

void PaintPlacements(ZyDrawerToZyBitmap& drawer, int left, int top)
{
    const ZyFont font = LoadFont("DejaVu Sans", 12);
    const ZyString text = "Every track is seen beside all others, so that nothing hides.\nSecond paragraph.";
    int i = 0;
    // The casts give each list a single type, which a braced list in a range-based loop needs.
    for (const int down : {0, static_cast<int>(ZyTextMiddle), static_cast<int>(ZyTextBottom)})
        for (const int across :
             {0, static_cast<int>(ZyTextCenter), static_cast<int>(ZyTextRight), static_cast<int>(ZyTextJustify)})
        {
            // The inner loop has four values, so columns differ in horizontal and rows in vertical
            // placement: i = 6 is column 2, row 1, right and middle.
            const ZyRect box = ZyRect::FromSize(left + i % 4 * 196, top + i / 4 * 96, 188, 88);
            drawer.Rectangle(box, ZyColor::FromRGB(0x353940), op);
            drawer.AlignedTextOut(font, box, text, static_cast<std::uint8_t>(down | across), light, op);
            ++i;
        }
}

void PaintStyles(ZyDrawerToZyBitmap& drawer, int left, int top)
{
    const ZyRect paper = ZyRect::FromSize(left, top, 776, 56);
    drawer.FillRectangle(paper, ZyColor::FromRGB(0xFFFDF8), op);
    const auto paint = [&](int column, const char* text, bool isBold, bool isItalic, std::uint8_t shadowAlpha) {
        ZyFont font = LoadFont("DejaVu Sans", 16);
        // Changes the font itself, so each sample loads its own.
        font.SetSynthesizedStyle(isBold, isItalic);
        drawer.SetTextShadowAlpha(shadowAlpha);
        const ZyRect cell = ZyRect::FromSize(left + 8 + column * 155, top, 150, 28);
        drawer.AlignedTextOut(font, cell, text, ZyTextMiddle, ZyColor::FromRGB(0x0B0D0F), op);
        drawer.AlignedTextOut(font, ZyMove(cell, {0, 28}), text, ZyTextMiddle, ZyColor::FromRGB(0xCF58A5), op);
    };
    paint(0, "Plain", false, false, 0);
    paint(1, "Widened", true, false, 0);
    paint(2, "Slanted", false, true, 0);
    paint(3, "Both", true, true, 0);
    paint(4, "With a shadow", false, false, 120);
    // The shadow stays set in the drawer and would otherwise carry over to PaintPlacements, which
    // comes next.
    drawer.SetTextShadowAlpha(0);
}
} // namespace

ZyBitmap PaintText()
{
    ZyBitmap card(ZySize{800, 584});
    ZyDrawerToZyBitmap drawer(card);
    drawer.FillRectangle(card.GetBounds(), ground, ZyColorOp::Copy);
    PaintFaces(drawer);
    PaintStyles(drawer, 8, 224);
    PaintPlacements(drawer, 8, 288);
    return card;
}
