#include "core/ZyException.h"
#include "drawing/ZyAlphaMask.h"
#include "drawing/ZyBitmap.h"
#include "drawing/ZyDrawerToZyBitmap.h"
#include "drawing/ZyFont.h"
#include "drawing/ZyStyleItems.h"

#include <gmock/gmock.h>

#include <array>

using testing::ElementsAre;

namespace
{
constexpr ZyColor white{255, 255, 255, 255};

/// Writes down how pictures arrive.
struct BlitRecorder : ZyDrawerToZyBitmap
{
    using ZyDrawerToZyBitmap::ZyDrawerToZyBitmap;

    void BitBlt(const ZyRect& destination, const ZyBitmap&, ZyPoint, std::uint8_t, ZyColorOp) override
    {
        copied.push_back(destination);
    }
    void StretchBlt(const ZyRect& destination, const ZyBitmap&, const ZyRect&, std::uint8_t, ZyColorOp) override
    {
        stretched.push_back(destination);
    }

    std::vector<ZyRect> copied, stretched;
};

bool AreEqual(const ZyBitmap& a, const ZyBitmap& b)
{
    for (int y = 0; y < a.GetHeight(); ++y)
        if (!std::equal(a.GetRow(y), a.GetRow(y) + a.GetWidth(), b.GetRow(y)))
            return false;
    return a.GetSize() == b.GetSize();
}

/// Every painting operation of a drawer, in a square of 60 pixels from the given point on.
void PaintEverything(ZyDrawerToZyBitmap& drawer, ZyPoint at)
{
    const auto op = ZyColorOp::Alphablend;
    const ZyColor color{40, 120, 240, 180};
    const auto rect = [at](int x, int y, int width, int height) {
        return ZyRect::FromSize(at.x + x, at.y + y, width, height);
    };
    const auto point = [at](int x, int y) { return ZyPoint{at.x + x, at.y + y}; };

    ZyBitmap picture(ZySize{5, 4});
    ZyDrawerToZyBitmap(picture).FillRectangleGradient({0, 0, 4, 3}, white, color, true, ZyColorOp::Copy);
    ZyFont font;
    font.LoadSystemFont("DejaVu Sans", false, false, false);
    font.SetSize(12);

    drawer.FillRectangle(rect(0, 0, 30, 30), color, op);
    drawer.Rectangle(rect(2, 2, 50, 40), color, op);
    drawer.RoundRectangle(rect(4, 4, 40, 40), 5, color, op);
    drawer.FillRoundRectangle(rect(20, 20, 30, 20), 5, color, op);
    drawer.Circle(point(30, 30), 20, color, op);
    drawer.FillCircle(point(40, 20), 9, color, op);
    drawer.MoveTo(point(1, 50));
    drawer.LineTo(point(50, 1), color, op);
    drawer.MoveToF({at.x + 1.5, at.y + 2.5});
    drawer.LineToF({at.x + 50.25, at.y + 33.75}, color, op);
    drawer.PolyLine(std::array{point(1, 1), point(20, 5), point(9, 40)}, color, op);
    drawer.LineTo(point(30, 55), color, op);
    drawer.FillPolygon(std::array{point(11, 1), point(50, 5), point(30, 50)}, color, op);
    drawer.FillCurve(at.x + 5, std::array{at.y + 10.0, at.y + 20.5, at.y + 12.0}, at.y + 40.0, color, op);
    drawer.Curve(at.x + 9, std::array{at.y + 6.5, at.y + 6.5, at.y + 50.25}, color, 1);
    drawer.BitBlt(rect(1, 1, 4, 4), picture, {1, 0}, 200, op);
    drawer.PatBlt(rect(8, 1, 14, 9), picture, {0, 0, 3, 2}, 200, op);
    drawer.StretchBlt(rect(1, 12, 20, 9), picture, picture.GetBounds(), 200, op);
    drawer.StretchBltH(rect(1, 24, 20, 9), picture, picture.GetBounds(), 200, op);
    drawer.StretchBltV(rect(1, 36, 20, 9), picture, picture.GetBounds(), 200, op);
    drawer.AlphaMask(rect(30, 30, 5, 4), picture.ExtractAlphaMask(), {}, color, op);
    drawer.AlignedTextOut(font, rect(3, 30, 50, 20), "Text", ZyTextCenter, color, op);
    drawer.SetPixel(point(59, 59), color);
}
} // namespace

TEST(Drawer, PaintsTheSameFromAnyOrigin)
{
    ZyBitmap direct(ZySize{80, 80});
    ZyDrawerToZyBitmap drawer(direct);
    drawer.SetClipRect({12, 9, 70, 66});
    PaintEverything(drawer, {11, 7});
    for (const ZyPoint origin : {ZyPoint{3, -2}, ZyPoint{30, 40}, ZyPoint{-40, -30}})
    {
        ZyBitmap moved(ZySize{80, 80});
        const ZyDrawerToZyBitmap outer(moved, {8, 9});
        ZyDrawerToZyBitmap part(outer, origin);
        part.SetClipRect(ZyMove({4, 0, 62, 57}, ZyPoint{} - origin));
        PaintEverything(part, ZyPoint{3, -2} - origin);
        EXPECT_TRUE(AreEqual(direct, moved)) << origin.y;
    }
}

TEST(StyleItems, HaveTheirNamesInOrder)
{
    EXPECT_EQ(zyStdIconNames.GetName(ZyStdIcon::Process), "process");
    EXPECT_EQ(zyStdIconNames.Find(u"phone"), static_cast<int>(ZyStdIcon::Phone));
    EXPECT_EQ(zyStdBitmapNames.Find(u"exclamation"), static_cast<int>(ZyStdBitmap::Exclamation));
    EXPECT_EQ(zyStdColorNames.Find(u"blue"), static_cast<int>(ZyStdColor::Blue));
    EXPECT_EQ(zyStdFontNames.Find(u"large4"), static_cast<int>(ZyStdFont::Large4));
    EXPECT_EQ(zyStyleMetricNames.Find(u"windowbordersizey"), static_cast<int>(ZyStyleMetric::WindowBorderSizeY));
    EXPECT_EQ(zyBitmapFillNames.Find(u"VPattern"), static_cast<int>(ZyBitmapFill::VPattern));
}

TEST(Drawer, PiecesMakeUpTheWhole)
{
    ZyBitmap whole(ZySize{60, 60}), pieces(ZySize{60, 60});
    ZyDrawerToZyBitmap drawer(whole), piecewise(pieces);
    PaintEverything(drawer, {0, 0});
    for (int y = 0; y < 60; y += 1 + y % 9)
        for (int x = 0; x < 60; x += 1 + x % 7)
        {
            const ZyClipScope clip(piecewise, {x, y, x + x % 7, y + y % 9});
            PaintEverything(piecewise, {0, 0});
        }
    EXPECT_TRUE(AreEqual(whole, pieces));
}

TEST(Drawer, SeesTheBitmapFromItsOrigin)
{
    ZyBitmap bitmap(ZySize{100, 100});
    bitmap.GetRow(5)[7] = white;
    const ZyDrawerToZyBitmap drawer(bitmap, {-10, -20});
    EXPECT_EQ(drawer.GetPixel({17, 25}), white);
    EXPECT_EQ(drawer.GetClipRect(), (ZyRect{10, 20, 109, 119}));
}

TEST(Drawer, ClipScopeNarrowsAndRestores)
{
    ZyBitmap bitmap(ZySize{10, 10});
    ZyDrawerToZyBitmap drawer(bitmap);
    {
        const ZyClipScope scope(drawer, {5, 5, 20, 20});
        EXPECT_EQ(drawer.GetClipRect(), (ZyRect{5, 5, 9, 9}));
        drawer.FillRectangle({0, 0, 9, 9}, white, ZyColorOp::Copy);
        EXPECT_EQ(drawer.GetPixel({4, 5}), ZyColor::FromRGB(0));
        EXPECT_TRUE(ZyClipScope(drawer, {0, 0, 4, 4}).IsEmpty());
    }
    EXPECT_EQ(drawer.GetPixel({4, 5}), ZyColor{});
    EXPECT_EQ(drawer.GetPixel({5, 5}), white);
}

TEST(Drawer, OnlyDrawnLinesMoveThePen)
{
    ZyBitmap bitmap(ZySize{10, 10});
    ZyDrawerToZyBitmap drawer(bitmap);
    drawer.MoveTo({1, 1});
    drawer.LineTo({9, 1}, white, ZyColorOp::None);
    drawer.PolyLine(std::array{ZyPoint{9, 1}, ZyPoint{9, 2}}, white, ZyColorOp::None);
    drawer.LineTo({1, 4}, white, ZyColorOp::Copy);
    drawer.MoveToF({3, 1});
    drawer.LineToF({9, 1}, white, ZyColorOp::None);
    drawer.LineToF({3, 4}, white, ZyColorOp::Copy);
    for (const int x : {1, 3})
        EXPECT_EQ(bitmap.GetRow(2)[x], white) << x;
}

TEST(Drawer, PicturesAreAlignedAndShrunk)
{
    ZyBitmap bitmap(ZySize{100, 100});
    const struct
    {
        int placement;
        ZyRect part, destination;
        bool isStretched;
    } cases[] = {
        {0, {0, 0, 199, 99}, {0, 25, 99, 74}, true},
        {0, {0, 0, 9, 19}, {45, 40, 54, 59}, false},
        {ZyBitmapLeft | ZyBitmapBottom, {0, 0, 9, 19}, {0, 80, 9, 99}, false},
        {ZyBitmapRight | ZyBitmapTop, {0, 0, 9, 19}, {90, 0, 99, 19}, false},
        {ZyBitmapFullWidth | ZyBitmapRight, {0, 0, 9, 19}, {0, 40, 99, 59}, true},
    };
    for (const auto& [placement, part, destination, isStretched] : cases)
    {
        BlitRecorder drawer(bitmap);
        drawer.BltAligned({0, 0, 99, 99}, bitmap, part, static_cast<std::uint8_t>(placement), 255,
                          ZyColorOp::Alphablend);
        EXPECT_THAT(isStretched ? drawer.stretched : drawer.copied, ElementsAre(destination)) << placement;
        EXPECT_EQ(drawer.stretched.size() + drawer.copied.size(), 1u);
    }
}

TEST(Drawer, FramedPictureKeepsItsCorners)
{
    ZyBitmap bitmap(ZySize{100, 100});
    BlitRecorder drawer(bitmap);
    drawer.DrawBitmapFramed({0, 0, 49, 39}, bitmap, {0, 0, 9, 9}, {{3, 2}}, 255, ZyColorOp::Alphablend);
    EXPECT_THAT(drawer.copied,
                ElementsAre(ZyRect{0, 0, 2, 1}, ZyRect{0, 38, 2, 39}, ZyRect{47, 0, 49, 1}, ZyRect{47, 38, 49, 39}));
    EXPECT_THAT(drawer.stretched, ElementsAre(ZyRect{3, 0, 46, 1}, ZyRect{3, 38, 46, 39}, ZyRect{0, 2, 2, 37},
                                              ZyRect{47, 2, 49, 37}, ZyRect{3, 2, 46, 37}));
    EXPECT_THROW(drawer.DrawBitmapLayout({}, bitmap, {}, static_cast<ZyBitmapFill>(4), 255, ZyColorOp::Copy),
                 ZyException);
}

TEST(Drawer, GradientKeepsItsPlaceWhenClipped)
{
    ZyBitmap bitmap(ZySize{256, 4});
    ZyDrawerToZyBitmap drawer(bitmap);
    drawer.SetClipRect({100, 0, 200, 3});
    drawer.FillRectangleGradient({0, 0, 255, 3}, {0, 0, 0, 255}, white, true, ZyColorOp::Copy);
    EXPECT_EQ(bitmap.GetRow(0)[128], (ZyColor{127, 127, 127, 254}));
    EXPECT_EQ(bitmap.GetRow(0)[99], ZyColor{});
    drawer.SetClipRect(bitmap.GetBounds());
    drawer.FillRectangleGradient({0, 0, 0, 3}, {0, 0, 0, 255}, white, false, ZyColorOp::Copy);
    EXPECT_EQ(bitmap.GetRow(1)[0].red, 255 * 85 >> 8);
    EXPECT_EQ(bitmap.GetRow(3)[0].red, 254);
}

TEST(TextOutput, ShadowLiesBelowTheText)
{
    ZyFont font;
    font.LoadSystemFont("DejaVu Sans", false, false, false);
    const auto paint = [&](std::uint8_t shadowAlpha, ZyColor color) {
        ZyBitmap bitmap(ZySize{30, 30});
        ZyDrawerToZyBitmap drawer(bitmap);
        drawer.SetTextShadowAlpha(shadowAlpha);
        drawer.AlignedTextOut(font, {2, 2, 29, 29}, "H", 0, color, ZyColorOp::Overlay);
        return bitmap;
    };
    const ZyColor color{10, 20, 30, 255};
    const ZyColor shadow{245, 235, 225, 100};

    font.SetSize(8);
    ASSERT_LE(font.GetLineHeight(), 10);
    EXPECT_TRUE(AreEqual(paint(100, color), paint(0, color)));

    font.SetSize(12);
    ZyBitmap expected(ZySize{30, 30});
    ZyDrawerToZyBitmap drawer(expected);
    drawer.AlignedTextOut(font, {3, 3, 30, 30}, "H", 0, shadow, ZyColorOp::Overlay);
    drawer.AlignedTextOut(font, {2, 2, 29, 29}, "H", 0, color, ZyColorOp::Overlay);
    EXPECT_TRUE(AreEqual(paint(100, color), expected));
    EXPECT_TRUE(AreEqual(paint(100, {10, 20, 30, 0}), ZyBitmap(ZySize{30, 30})));
}

TEST(TextOutput, PaintsLinesThatBeginInside)
{
    ZyFont font;
    font.LoadSystemFont("DejaVu Sans", false, false, false);
    font.SetSize(12);
    const auto countRows = [&](int height) {
        ZyBitmap bitmap(ZySize{30, 60});
        ZyDrawerToZyBitmap(bitmap).AlignedTextOut(font, {0, 0, 29, height - 1}, "H\nH\nH", 0, white, ZyColorOp::Copy);
        int rows = 0;
        for (int y = 0; y < 60; ++y)
            rows += std::any_of(bitmap.GetRow(y), bitmap.GetRow(y) + 30, [](ZyColor pixel) { return pixel.alpha > 0; });
        return rows;
    };
    EXPECT_EQ(countRows(15), 9);
    EXPECT_EQ(countRows(16), 18);
    EXPECT_EQ(countRows(31), 27);
}
