// Which controls are painted when something changes, and what the desktop then shows.

#include "drawing/ZyDrawer.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/windows/ZyWindow.h"
#include "support/MemoryDesktop.h"

#include "PlainStyle.h"

#include <stdexcept>

namespace
{
/// One colour, at a fixed place.
struct Patch : ZyControl
{
    Patch(const ZyRect& place, std::uint32_t rgb) : color(ZyColor::FromRGB(rgb))
    {
        SetPosition({place.x1, place.y1});
        SetSize({place.GetWidth(), place.GetHeight()});
    }

    void Paint(ZyDrawer& drawer) override
    {
        ++paintings;
        drawer.FillRectangle(GetBounds(), color, ZyColorOp::Copy);
    }

    ZyColor color;
    int paintings = 0;
};

struct Canvas
{
    Canvas()
    {
        window.SetStyle(&style);
        window.SetMinimalClientSize({100, 100});
    }

    void Show()
    {
        window.ShowModeless(nullptr);
        RunPosted();
    }

    std::uint32_t GetPixel(int x, int y) const
    {
        const auto& native = *static_cast<const ZyMemoryDesktop::Window*>(window.GetNativeWindow());
        return native.GetPixels()[static_cast<std::size_t>(y * 100 + x)] & 0xFFFFFF;
    }

    MemoryDesktop screen;
    PlainStyle style;
    ZyWindow window{"canvas", ZyWindow::Kind::Popup};
};

constexpr std::uint32_t red = 0xFF0000, green = 0x00FF00, blue = 0x0000FF;
} // namespace

GUI_TEST(Painting, WhatLiesOnTopStaysThere)
{
    Canvas canvas;
    auto& below = canvas.window.AddChild<Patch>(ZyRect{10, 10, 59, 59}, red);
    auto& inner = below.AddChild<Patch>(ZyRect{10, 10, 39, 39}, green);
    auto& above = canvas.window.AddChild<Patch>(ZyRect{30, 30, 39, 39}, blue);
    auto& aside = canvas.window.AddChild<Patch>(ZyRect{80, 80, 89, 89}, blue);
    canvas.Show();
    EXPECT_EQ(canvas.GetPixel(35, 35), blue);

    inner.color = ZyColor::FromRGB(0x123456);
    inner.Invalidate();
    const int redPaintings = below.paintings, asidePaintings = aside.paintings;
    RunPosted();
    EXPECT_EQ(canvas.GetPixel(25, 25), 0x123456u);
    EXPECT_EQ(canvas.GetPixel(35, 35), blue);
    EXPECT_EQ(canvas.GetPixel(12, 12), red);
    EXPECT_EQ(below.paintings, redPaintings);
    EXPECT_EQ(aside.paintings, asidePaintings);
    EXPECT_GT(above.paintings, 1);
}

GUI_TEST(Painting, FloatingControlStaysBelowWhatCameLater)
{
    Canvas canvas;
    auto& floating = canvas.window.AddChild<Patch>(ZyRect{10, 10, 59, 59}, red);
    floating.SetFloating(true);
    auto& later = canvas.window.AddChild<Patch>(ZyRect{0, 0, 99, 99}, green);
    canvas.window.AddLayout<ZyLayoutClient>(ZyAxis::Y).AddControl(later);
    canvas.Show();
    EXPECT_EQ(canvas.GetPixel(20, 20), green);
    floating.Invalidate();
    RunPosted();
    EXPECT_EQ(canvas.GetPixel(20, 20), green);
}

GUI_TEST(Painting, FloatingControlWithoutBackgroundShowsAllThatItLiesOn)
{
    Canvas canvas;
    auto& below = canvas.window.AddChild<Patch>(ZyRect{10, 10, 59, 59}, red);
    below.AddChild<Patch>(ZyRect{10, 10, 19, 19}, green);
    auto& glass = canvas.window.AddChild<ZyControl>();
    glass.SetControlType(ZyControlType::NoBackground);
    glass.SetFloating(true);
    glass.SetSize({100, 100});
    canvas.Show();
    for (int painting = 0; painting < 2; ++painting)
    {
        EXPECT_EQ(canvas.GetPixel(15, 15), red);
        EXPECT_EQ(canvas.GetPixel(25, 25), green);
        glass.Invalidate();
        RunPosted();
    }
}

GUI_TEST(Painting, TranslucentWindowLiesOnBlackEveryTime)
{
    struct Veil : ZyWindow
    {
        using ZyWindow::ZyWindow;
        void PaintBackground(ZyDrawer& drawer) override
        {
            ZyBitmap picture({1, 1});
            *picture.GetRow(0) = {200, 200, 200, 128};
            drawer.PatBlt(GetBounds(), picture, picture.GetBounds(), 255, ZyColorOp::Alphablend);
        }
    };
    MemoryDesktop screen;
    Veil window("veil");
    window.SetMinimalClientSize({100, 100});
    window.ShowModeless(nullptr);
    RunPosted();
    const auto& native = *static_cast<const ZyMemoryDesktop::Window*>(window.GetNativeWindow());
    EXPECT_EQ(native.GetPixels().front() & 0xFF, 100u);
    window.Invalidate();
    RunPosted();
    EXPECT_EQ(native.GetPixels().front() & 0xFF, 100u);
}

GUI_TEST(Painting, RemovedControlLeavesNoPicture)
{
    Canvas canvas;
    canvas.window.AddChild<Patch>(ZyRect{0, 0, 99, 99}, red);
    auto& above = canvas.window.AddChild<Patch>(ZyRect{10, 10, 19, 19}, green);
    canvas.Show();
    EXPECT_EQ(canvas.GetPixel(15, 15), green);
    canvas.window.RemoveChild(above);
    RunPosted();
    EXPECT_EQ(canvas.GetPixel(15, 15), red);
}

GUI_TEST(Painting, ControlThatShrinksOrMovesLeavesNoPicture)
{
    Canvas canvas;
    canvas.window.AddChild<Patch>(ZyRect{0, 0, 99, 99}, red);
    auto& knob = canvas.window.AddChild<Patch>(ZyRect{10, 10, 29, 29}, green);
    canvas.Show();
    knob.SetSize({10, 10});
    RunPosted();
    EXPECT_EQ(canvas.GetPixel(25, 25), red);
    EXPECT_EQ(canvas.GetPixel(15, 15), green);
    knob.SetPosition({50, 50});
    knob.Relayout();
    RunPosted();
    EXPECT_EQ(canvas.GetPixel(15, 15), red);
    EXPECT_EQ(canvas.GetPixel(55, 55), green);
}

GUI_TEST(Painting, WindowThatWasLargerForAMomentShowsItself)
{
    Canvas canvas;
    canvas.Show();
    auto& native = *static_cast<ZyMemoryDesktop::Window*>(canvas.window.GetNativeWindow());
    const std::size_t before = native.GetPresentedPixelCount();
    for (const int width : {300, 100})
        canvas.window.OfferEvent({.type = ZyNativeEvent::Type::Bounds, .rect = {0, 0, width, 100}});
    RunPosted();
    EXPECT_EQ(native.GetPresentedPixelCount() - before, 100u * 100u);
}

GUI_TEST(Painting, EmptyControlShowsWhatLiesBelow)
{
    Canvas canvas;
    auto& ground = canvas.window.AddChild<Patch>(ZyRect{0, 0, 99, 99}, red);
    ZyControl& empty = ground.AddChild<ZyControl>();
    empty.SetControlType(ZyControlType::Empty);
    empty.SetPosition({10, 10});
    empty.SetSize({50, 50});
    auto& patch = empty.AddChild<Patch>(ZyRect{5, 5, 9, 9}, green);
    canvas.Show();
    EXPECT_EQ(canvas.GetPixel(11, 11), red);
    EXPECT_EQ(canvas.GetPixel(15, 15), green);
    ground.color = ZyColor::FromRGB(blue);
    patch.color = ZyColor::FromRGB(red);
    empty.Invalidate();
    RunPosted();
    EXPECT_EQ(canvas.GetPixel(11, 11), blue);
    EXPECT_EQ(canvas.GetPixel(15, 15), red);
    EXPECT_EQ(canvas.GetPixel(5, 5), red);
}

GUI_TEST(Painting, ControlLargerThanAnyBitmapIsPaintedWhereItShows)
{
    /// Stripes of 10 pixels, whose colours count the rows and columns.
    struct Chessboard final : Patch
    {
        using Patch::Patch;
        void Paint(ZyDrawer& drawer) override
        {
            const ZyRect shown = drawer.GetClipRect();
            pixels += shown.GetWidth() * shown.GetHeight();
            for (int y = shown.y1 / 10; y <= shown.y2 / 10; ++y)
                for (int x = shown.x1 / 10; x <= shown.x2 / 10; ++x)
                    drawer.FillRectangle(ZyRect::FromSize(x * 10, y * 10, 10, 10),
                                         ZyColor::FromRGB(static_cast<std::uint32_t>(x << 12 | y)), ZyColorOp::Copy);
        }
        int pixels = 0;
    };
    /// Shows what lies below it.
    struct Glass final : Patch
    {
        using Patch::Patch;
        void PaintBackground(ZyDrawer&) override {}
        void Paint(ZyDrawer&) override {}
    };
    Canvas canvas;
    auto& view = canvas.window.AddChild<Patch>(ZyRect{0, 0, 49, 49}, blue);
    view.GetMeasuring().countsFreeChildren = false;
    auto& board = view.AddChild<Chessboard>(ZyRect{0, 0, 39999, 39999}, red);
    auto& glass = board.AddChild<Glass>(ZyRect{20'000, 30'000, 20'049, 30'049}, red);
    canvas.window.AddChild<Patch>(ZyRect{60, 0, 69, 9}, green);
    canvas.Show();
    EXPECT_EQ(canvas.GetPixel(35, 45), 3u << 12 | 4);
    for (const ZyPoint corner : {ZyPoint{20'000, 30'000}, {19'995, 30'010}, {39'950, 39'950}, {0, 0}})
    {
        board.pixels = 0;
        board.ScrollTo(ZyPoint{0, 0} - corner);
        RunPosted();
        EXPECT_EQ(board.pixels, 50 * 50);
        const auto expectBoard = [&] {
            for (const ZyPoint point : {ZyPoint{0, 0}, {49, 0}, {25, 49}})
            {
                const auto x = static_cast<std::uint32_t>(corner.x + point.x) / 10,
                           y = static_cast<std::uint32_t>(corner.y + point.y) / 10;
                EXPECT_EQ(canvas.GetPixel(point.x, point.y), x << 12 | y) << corner.x << ", " << point.x;
            }
        };
        expectBoard();
        glass.Invalidate();
        RunPosted();
        expectBoard();
    }
    EXPECT_EQ(canvas.GetPixel(60, 0), green);
}

GUI_TEST(Painting, WindowTooLargeForABitmapWaitsUntilItShrinks)
{
    Canvas canvas;
    auto& patch = canvas.window.AddChild<Patch>(ZyRect{0, 0, 9, 9}, red);
    canvas.window.SetMinimalClientSize({10'000, 10'000});
    canvas.Show();
    EXPECT_EQ(patch.paintings, 0);
    canvas.window.SetMinimalClientSize({100, 100});
    canvas.window.MeasureAgain();
    canvas.window.SetSize({100, 100});
    canvas.window.UpdateWindowLayout();
    RunPosted();
    ASSERT_EQ(canvas.window.GetCurrentSize(), ZySize(100, 100));
    ASSERT_EQ(patch.paintings, 1);
    EXPECT_EQ(canvas.GetPixel(0, 0), red);
}

GUI_TEST(Painting, FailingControlSpoilsNoOther)
{
    const ExpectedError cause("expected"), place("ZyControl::Paint");
    struct Failing final : Patch
    {
        using Patch::Patch;
        void Paint(ZyDrawer& drawer) override
        {
            if (std::exchange(fails, false))
                throw std::runtime_error("expected");
            Patch::Paint(drawer);
        }
        bool fails = true;
    };
    Canvas canvas;
    auto& failing = canvas.window.AddChild<Failing>(ZyRect{0, 0, 9, 9}, red);
    canvas.window.AddChild<Patch>(ZyRect{20, 0, 29, 9}, green);
    canvas.Show();
    EXPECT_EQ(canvas.GetPixel(20, 0), green);
    failing.Invalidate();
    RunPosted();
    EXPECT_EQ(canvas.GetPixel(0, 0), red);
}

GUI_TEST(Painting, ChangesAreNotLostWhileAControlIsHidden)
{
    Canvas canvas;
    auto& panel = canvas.window.AddChild<Patch>(ZyRect{0, 0, 49, 49}, red);
    auto& inner = panel.AddChild<Patch>(ZyRect{0, 0, 9, 9}, green);
    canvas.Show();
    inner.Invalidate();
    panel.Show(false);
    RunPosted();
    inner.color = ZyColor::FromRGB(blue);
    inner.Invalidate();
    EXPECT_NE(canvas.GetPixel(0, 0), green);
    panel.Show(true);
    RunPosted();
    EXPECT_EQ(canvas.GetPixel(0, 0), blue);
    inner.color = ZyColor::FromRGB(green);
    inner.Invalidate();
    RunPosted();
    EXPECT_EQ(canvas.GetPixel(0, 0), green);
}

GUI_TEST(Painting, ChangeDuringAPaintingShowsNextTime)
{
    struct Restless final : Patch
    {
        using Patch::Patch;
        void Paint(ZyDrawer& drawer) override
        {
            Patch::Paint(drawer);
            color = ZyColor::FromRGB(blue);
            if (paintings < 3)
                Invalidate();
        }
    };
    Canvas canvas;
    auto& restless = canvas.window.AddChild<Restless>(ZyRect{0, 0, 9, 9}, red);
    canvas.Show();
    for (int round = 0; round < 3; ++round)
        RunPosted();
    EXPECT_EQ(restless.paintings, 3);
    EXPECT_EQ(canvas.GetPixel(5, 5), blue);
}

GUI_TEST(Painting, RepaintingAtOnceLeavesNoQueue)
{
    Canvas canvas;
    auto& patch = canvas.window.AddChild<Patch>(ZyRect{0, 0, 9, 9}, red);
    int heard = 0;
    patch.GetOnPainted().Connect(canvas.window, [&] { ++heard; });
    canvas.Show();
    patch.paintings = heard = 0;
    for (int count = 0; count < 100; ++count)
        patch.Redraw();
    RunPosted();
    EXPECT_EQ(patch.paintings, 100);
    EXPECT_EQ(heard, 100);
}
