// Scroll bar, zoomer, scroller, viewer and splitter.

#include "Helpers.h"
#include "gui/base/ZyFindControl.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/controls/ZySplitter.h"
#include "gui/controls/ZyStatic.h"
#include "gui/controls/ZyViewer.h"
#include "gui/controls/ZyZoomer.h"
#include "support/DoubledStyle.h"

#include <malloc.h>

#include <cmath>

using testing::ElementsAre;

namespace
{
struct StyleWithArrows final : ZyStyle
{
    ZyScrollBarMeasures GetScrollBarMeasures(const ZyControl&) const override { return {10, 30}; }
};

/// A horizontal bar of 0 to 99 with a page of 10, and arrows at the ends of its track.
struct BarWithArrows
{
    explicit BarWithArrows(int track) : bar(ShowSized<ZyScrollBar>(ui, {track + 20, 12}, "bar", ZyAxis::X))
    {
        ui.window.SetStyle(&style);
        bar.SetRange(0, 99, 0, 10);
    }

    StyleWithArrows style;
    TestDesktop ui;
    ZyScrollBar& bar;
};

ZySplitterParts MakeParts(std::initializer_list<std::pair<double, int>> sizesAndMinima)
{
    ZySplitterParts parts;
    parts.SetBarSize(4);
    for (const auto& [size, minimum] : sizesAndMinima)
    {
        const int index = parts.GetCount();
        parts.SetCount(index + 1);
        parts.SetSize(index, size);
        parts.SetMinimum(index, minimum);
    }
    return parts;
}

std::vector<int> GetPixels(const ZySplitterParts& parts)
{
    std::vector<int> pixels;
    for (int index = 0; index < parts.GetCount(); ++index)
        pixels.push_back(parts.GetPixels(index));
    return pixels;
}

std::vector<ZyColor> GetPixels(const ZyControl& control)
{
    const Snapshot picture(control);
    std::vector<ZyColor> pixels;
    for (int y = 0; y < control.GetSize().y; ++y)
        for (int x = 0; x < control.GetSize().x; ++x)
            pixels.push_back(picture(x, y));
    return pixels;
}
} // namespace

GUI_TEST(ScrollBar, FitsPageAndPositionIntoItsRange)
{
    constexpr struct
    {
        int minimum, maximum, position, page;
        int fittedPosition, fittedPage;
        bool isEnabled;
    } cases[] = {{0, 99, 95, 10, 90, 10, true},
                 {0, 9, 5, 20, 0, 10, false},
                 {-10, 10, -50, 5, -10, 5, true},
                 {5, 2, 3, 4, 5, 0, false},
                 {INT32_MIN, INT32_MAX, INT32_MAX, 10, INT32_MAX - 9, 10, true}};
    ZyScrollBar bar;
    for (const auto& each : cases)
    {
        bar.SetRange(each.minimum, each.maximum, each.position, each.page);
        EXPECT_EQ(bar.GetScrollPosition(), each.fittedPosition);
        EXPECT_EQ(bar.GetPageSize(), each.fittedPage);
        EXPECT_EQ(bar.IsEnabled(), each.isEnabled);
    }

    bar.LoadFromXml(MakeItem({{"vertical", "0"}, {"mmin", "-10"}, {"mmax", "5"}, {"pagesize", "50"}}));
    EXPECT_EQ(bar.GetOrientation(), ZyAxis::X);
    bar.ToEnd();
    EXPECT_EQ(bar.GetScrollPosition(), -10);
    bar.LoadState(MakeItem({{"pos", "99"}, {"pagesize", "4"}}));
    EXPECT_EQ(GetStored(bar), "mmax=5 mmin=-10 pagesize=4 pos=2 ");
}

GUI_TEST(ScrollBar, FollowsKeysAndWheel)
{
    ZyScrollBar bar;
    bar.SetIncrease(3);
    const std::pair<std::uint32_t, int> steps[] = {{ZyKeyRight, 3},     {ZyKeyDown, 6}, {ZyKeyLeft, 3},
                                                   {ZyKeyPageDown, 13}, {ZyKeyUp, 10},  {ZyKeyEnd, 91},
                                                   {ZyKeyPageUp, 81},   {ZyKeyHome, 0}};
    for (const auto& [key, position] : steps)
    {
        EXPECT_TRUE(bar.PressKey(key));
        EXPECT_EQ(bar.GetScrollPosition(), position) << key;
    }
    bar.SetScrollPosition(50);
    bar.TurnWheel(240);
    EXPECT_EQ(bar.GetScrollPosition(), 44);
    bar.TurnWheel(-60);
    EXPECT_EQ(bar.GetScrollPosition(), 47);
    bar.SetOrientation(ZyAxis::X);
    bar.TurnWheel(120);
    EXPECT_EQ(bar.GetScrollPosition(), 50);
}

GUI_TEST(ScrollBar, ArrowsAndTrackStepOncePerClick)
{
    BarWithArrows test(100);
    auto& [style, ui, bar] = test;
    EXPECT_EQ(bar.GetThumb(), (ZyThumb{10, 39}));
    const Counter changes(bar.OnNotify);
    for (const auto& [x, position] : {std::pair{115, 1}, {100, 11}, {100, 21}, {5, 20}, {12, 10}})
    {
        ui.Drag(bar, {x, 5}, {x + 1, 6});
        EXPECT_EQ(bar.GetScrollPosition(), position) << x;
    }
    EXPECT_EQ(changes.count, 5);
}

GUI_TEST(ScrollBar, HeldArrowsAndTrackGoOn)
{
    BarWithArrows test(100);
    auto& [style, ui, bar] = test;
    ui.Move(bar, {115, 5});
    ui.Press();
    ui.Advance(1s);
    const int reached = bar.GetScrollPosition();
    EXPECT_GT(reached, 5);
    ui.Release();
    ui.Advance(1s);
    EXPECT_EQ(bar.GetScrollPosition(), reached);

    bar.ToStart();
    for (const int x : {80, 20}) // There and back, but no further than the mouse.
    {
        ui.Move(bar, {x, 5});
        ui.Press();
        ui.Advance(10s);
        EXPECT_LE(bar.GetThumb().start, x);
        EXPECT_GE(bar.GetThumb().end, x);
        ui.Release();
    }
}

GUI_TEST(ScrollBar, ThumbFollowsTheMouseFromAnyGripToBothEnds)
{
    BarWithArrows test(200);
    auto& [style, ui, bar] = test;
    ui.Drag(bar, {15, 5}, {65, 80});
    EXPECT_EQ(bar.GetScrollPosition(), 25);

    // A thumb that is longer than its page, on a range that doesn't begin at 0.
    bar.SetRange(1000, 1999, 1500, 5);
    const ZyPoint grip{bar.GetThumb().end, 5};
    ui.Drag(bar, grip, grip + ZyPoint{2, 0});
    EXPECT_EQ(bar.GetScrollPosition(), 1510);
    ui.Drag(bar, grip, {260, 5});
    EXPECT_EQ(bar.GetScrollPosition(), 1995);
    ui.Drag(bar, {bar.GetThumb().start, 5}, {-40, 5});
    EXPECT_EQ(bar.GetScrollPosition(), 1000);
}

GUI_TEST(Zoomer, ButtonsAndBarMoveTheView)
{
    TestDesktop ui;
    auto& zoomer = ShowSized<ZyZoomer>(ui, {300, 20}, "zoomer", ZyAxis::X);
    const auto &in = ZyFindControl(zoomer, "ZoomIn"), &out = ZyFindControl(zoomer, "ZoomOut");
    ZyScrollBar& bar = zoomer.GetScrollBar();
    double start = -1, end = -1;
    zoomer.BindView(start, end);
    const Counter changes(zoomer.OnNotify);
    EXPECT_LT(in.GetWindowPosition().x, out.GetWindowPosition().x);
    EXPECT_FALSE(out.IsEnabled());
    EXPECT_TRUE(bar.IsEnabled());

    ui.Click(in);
    EXPECT_NEAR(start, 0.1, 1e-12);
    EXPECT_NEAR(end, 0.9, 1e-12);
    EXPECT_EQ(bar.GetPageSize(), 858993458);
    EXPECT_EQ(bar.GetScrollPosition(), 107374182);
    ui.Wheel(bar, 1);
    EXPECT_EQ(end, 1);
    ui.Click(out);
    EXPECT_EQ(GetStored(zoomer), "mmax=1 mmin=0 pagesize=1 pos=0 ");
    EXPECT_FALSE(out.IsEnabled());
    EXPECT_EQ(changes.count, 3);

    for (int step = 0; step < 30; ++step)
        zoomer.ZoomInAt(0.25);
    EXPECT_FALSE(in.IsEnabled());
    EXPECT_NEAR(start, 0.225, 1e-12);
    EXPECT_NEAR(end, 0.325, 1e-12);
}

GUI_TEST(Zoomer, KeepsWhatItReadsInsideItsRange)
{
    ZyZoomer zoomer;
    zoomer.LoadFromXml(MakeItem({{"vertical", "0"}, {"pagesize", "0.5"}, {"position", "0.9"}}));
    EXPECT_EQ(zoomer.GetScrollBar().GetOrientation(), ZyAxis::X);
    EXPECT_EQ(zoomer.GetViewStart(), 0.5);
    for (const char* name : {"mmin", "mmax", "pos", "pagesize"})
        for (const char* number : {"inf", "nan", "1e999"})
        {
            zoomer.LoadState(MakeItem({{name, number}}));
            EXPECT_TRUE(std::isfinite(zoomer.GetViewEnd() + zoomer.GetFullEnd())) << name << number;
        }
    zoomer.LoadState(MakeItem({{"mmin", "3"}, {"mmax", "3"}, {"pos", "0.25"}, {"pagesize", "0.5"}}));
    EXPECT_EQ(GetStored(zoomer), "mmax=1 mmin=0 pagesize=0.5 pos=0.25 ");
    zoomer.LoadState(MakeItem({{"pos", "3"}, {"pagesize", "-1"}}));
    EXPECT_EQ(GetStored(zoomer), "mmax=1 mmin=0 pagesize=0.1 pos=0.9 ");
}

GUI_TEST(Scroller, MovesItsContentAndRestsWhenThatFits)
{
    TestDesktop ui;
    auto& scroller = ShowSized<ZyScroller>(ui, {200, 100}, "view", ZyScroller::Bars::Horizontal, ZyControlType::Empty);
    ZyContainer& container = scroller.GetContainer();
    ZyScrollBar& bar = scroller.GetScrollBar(ZyAxis::X);
    container.SetMinimalClientSize({300, 40});
    scroller.Refresh();
    EXPECT_EQ(GetStored(bar), "mmax=300 mmin=0 pagesize=200 pos=0 ");
    bar.SetScrollPosition(50, ZyNotify::Yes);
    ui.Settle();
    EXPECT_EQ(container.GetWindowPosition() - scroller.GetWindowPosition(), (ZyPoint{-50, 0}));

    container.SetMinimalClientSize({120, 40});
    scroller.Refresh();
    EXPECT_FALSE(bar.IsEnabled());
    EXPECT_EQ(bar.GetThumb(), ZyThumb());
    EXPECT_EQ(container.GetWindowPosition(), scroller.GetWindowPosition());
    EXPECT_EQ(container.GetSize().x, 200);
}

GUI_TEST(Scroller, GrowsWithItsContentWhereItHasNoBar)
{
    TestDesktop ui;
    auto& scroller = ui.Show<ZyScroller>("list");
    ZyContainer& container = scroller.GetContainer();
    container.SetMinimalClientSize({500, 2000});
    scroller.Refresh();
    EXPECT_GE(container.GetSize().x, 500);
    EXPECT_LT(scroller.GetSize().y, 500);
}

GUI_TEST(Scroller, ANotchOfTheWheelIsWorthTwiceAsMuchInAStyleTwiceAsLarge)
{
    TestDesktop ui;
    auto& scroller = ui.window.AddChild<ZyScroller>();
    scroller.GetContainer().SetMinimalClientSize({100, 2000});
    ui.Open();
    const auto getDistance = [&] {
        const int before = scroller.GetScrollBar(ZyAxis::Y).GetScrollPosition();
        ui.Wheel(scroller, -1);
        return scroller.GetScrollBar(ZyAxis::Y).GetScrollPosition() - before;
    };
    const int usual = getDistance();
    const DoubledStyleScope doubled;
    EXPECT_EQ(getDistance(), 2 * usual);
}

GUI_TEST(Scroller, ATurnOfTheWheelScrollsOnOverWhatItWouldTurn)
{
    struct Knob final : ZyControl
    {
        bool OnWheel(const ZyWheelEvent&) override { return ++turns > 0; }
        int turns = 0;
    };
    TestDesktop ui;
    auto& scroller = ui.window.AddChild<ZyScroller>();
    scroller.SetSize({200, 100});
    ZyAddRow<ZyPanel>(scroller.GetContainer()).SetMinimalClientSize({100, 60});
    Knob& knob = ZyAddRow<Knob>(scroller.GetContainer());
    knob.SetMinimalClientSize({100, 2000});
    ui.Open();
    for (int notch = 0; notch < 10; ++notch)
        ui.Wheel(scroller, {50, 50 + notch % 2}, -1); // No hand is quite still.
    EXPECT_EQ(knob.turns, 0);
    ui.Advance(1s);
    ui.Wheel(scroller, -1);
    EXPECT_EQ(knob.turns, 1);
}

GUI_TEST(Scroller, IsWideEnoughForContentThatItCannotScrollAcross)
{
    TestDesktop ui;
    auto& scroller = ui.window.AddChild<ZyScroller>();
    scroller.GetContainer().SetMinimalClientSize({300, 2000});
    ui.Open();
    EXPECT_EQ(scroller.GetLayoutRect().GetWidth(), 300);
    EXPECT_LT(scroller.GetSize().y, 200);
}

GUI_TEST(Scroller, ShowsTheControlThatTheKeysGoTo)
{
    TestDesktop ui;
    auto& scroller = ui.window.AddChild<ZyScroller>();
    scroller.SetSize({200, 100});
    for (int row = 0; row < 20; ++row)
        ZyAddRow<ZyButton>(ZyAddRow<ZyPanel>(scroller.GetContainer()), "", ZyString::FromInteger(row));
    ui.Open();
    for (const auto key : {ZyKeyTab, ZyKeyUp})
        for (int step = 0; step < 25; ++step)
        {
            ui.Key(key);
            const ZyControl& focused = *ui.window.GetFocusControl();
            EXPECT_EQ(focused.GetVisibleRect(), focused.GetBounds()) << step;
        }
}

GUI_TEST(Scroller, ScrollingShowsWhatAFreshLayoutWould)
{
    TestDesktop ui;
    auto& scroller = ui.window.AddChild<ZyScroller>();
    scroller.SetSize({200, 150});
    std::vector<ZyButton*> buttons;
    for (int row = 0; row < 50; ++row)
        buttons.push_back(
            &ZyAddRow<ZyButton>(ZyAddRow<ZyPanel>(scroller.GetContainer()), "", ZyString::FromInteger(row)));
    ui.Open();
    const auto getPlaces = [&buttons] {
        std::vector<std::pair<ZyPoint, ZyRect>> places;
        for (const ZyButton* button : buttons)
            places.emplace_back(button->ToScreen({0, 0}), button->GetVisibleRect());
        return places;
    };
    for (const int notches : {-1, -30, 2, -200, 200})
    {
        const ZyPoint before = buttons[20]->GetWindowPosition();
        buttons[1]->SetContentText(ZyString::FromInteger(notches));
        ui.Wheel(scroller, notches);
        EXPECT_NE(buttons[20]->GetWindowPosition(), before);
        const auto places = getPlaces();
        const auto pixels = GetPixels(scroller);
        scroller.Relayout();
        EXPECT_TRUE(getPlaces() == places) << notches;
        EXPECT_TRUE(GetPixels(scroller) == pixels) << notches;
    }
}

GUI_TEST(Viewer, AsksForRoomByItsTextAndScrollsWhatDoesNotFit)
{
    const auto makeText = [](int words) {
        ZyString text;
        while (words-- > 0)
            text += "word ";
        return text;
    };
    {
        TestDesktop ui;
        const auto& viewer = ui.Show<ZyViewer>("short", makeText(200), true);
        const ZySize size = viewer.GetStatic().GetSize();
        EXPECT_NEAR(static_cast<double>(size.x) / size.y, 16.0 / 9, 0.3);
        EXPECT_FALSE(viewer.GetScrollBar(ZyAxis::Y).IsEnabled());
    }
    TestDesktop ui;
    auto& viewer = ui.Show<ZyViewer>("long", makeText(3000), true);
    EXPECT_EQ(viewer.GetLayoutRect().GetWidth(), 960);
    EXPECT_EQ(viewer.GetLayoutRect().GetHeight(), 540);
    ui.Wheel(viewer, -2);
    EXPECT_EQ(viewer.GetContainer().GetOffset().y, -32);
    const int height = viewer.GetStatic().GetSize().y;
    ui.window.SetSize({1500, 600});
    EXPECT_LT(viewer.GetStatic().GetSize().y, height * 3 / 4);
}

GUI_TEST(Viewer, ShowsLongTextToItsEndInTheMemoryOfItsView)
{
    const auto countMemory = [] {
        const auto info = mallinfo2();
        return info.uordblks + info.hblkhd;
    };
    ZyString lines;
    for (int line = 0; line < 7000; ++line)
        lines += "Line " + ZyString::FromInteger(line) + "\n";
    TestDesktop ui;
    ui.window.SetSize({800, 450});
    const auto before = countMemory();
    auto& viewer = ui.Show<ZyViewer>("long", lines, false);
    const auto countInk = [&] {
        const auto pixels = GetPixels(viewer);
        return std::ranges::count_if(pixels, [](ZyColor pixel) { return pixel.red > 150; });
    };
    EXPECT_GT(countInk(), 500);
    viewer.GetScrollBar(ZyAxis::Y).ToEnd();
    ui.Settle();
    EXPECT_GT(countInk(), 500);
    constexpr std::size_t pictureOfWindow = 800 * 450 * sizeof(ZyColor);
    EXPECT_LT(countMemory() - before, 10 * pictureOfWindow);
}

GUI_TEST(Viewer, GivesTheAreaOfItsContentTheScreensProportions)
{
    /// Wraps without any loss.
    struct Strip final : ZyContentObject
    {
        Strip(int stripLength, bool canWrap) : length(stripLength), wraps(canWrap) {}
        void Draw(ZyDrawer&, const ZyRect&) const override {}
        ZySize ComputeSize(const ZyDrawStyle&) const override { return {length, 20}; }
        bool CanWrap() const override { return wraps; }
        ZySize Measure(const ZyDrawStyle&, int width) const override
        {
            return {width, wraps ? (length + width - 1) / std::max(width, 1) * 20 : 20};
        }
        int length;
        bool wraps;
    };
    // Half the screen is 960 by 540. A strip of 2000 takes 960 by 60 there, and 320 * 320 is 960 * 60 * 960 / 540.
    // What can't wrap keeps its width.
    for (const auto& [length, wraps, size] : {std::tuple{2000, true, ZySize{320, 140}},
                                              {700, true, {240, 60}},
                                              {50'000, true, {960, 540}},
                                              {700, false, {700, 40}}})
    {
        TestDesktop ui;
        const auto content = ZyContentData().SetObject(std::make_shared<Strip>(length, wraps)).SetBorders({0, 0});
        const ZyRect view = ui.Show<ZyViewer>("strip", content, true).GetLayoutRect();
        EXPECT_EQ(std::pair(view.GetWidth(), view.GetHeight()), std::pair(size.x, size.y));
    }
}

TEST(SplitterParts, ShareALength)
{
    const auto fit = [](ZySplitterParts parts, int length) {
        parts.Fit(length);
        return GetPixels(parts);
    };
    EXPECT_THAT(fit(MakeParts({{1, 1}, {1, 1}, {2, 1}}), 408), ElementsAre(100, 100, 200));
    EXPECT_THAT(fit(MakeParts({{100, 1}, {300, 1}}), 404), ElementsAre(100, 300));
    EXPECT_THAT(fit(MakeParts({{1, 1}, {1, 15}}), 24), ElementsAre(5, 15));
    EXPECT_THAT(fit(MakeParts({{1, 8}, {1, 15}}), 24), ElementsAre(10, 10));
    EXPECT_THAT(fit(MakeParts({{0, 30}, {100, 1}}), 206), ElementsAre(30, 172));
    EXPECT_THAT(fit(MakeParts({{1, 1}, {1, 1}}), -5), ElementsAre(1, 1));
}

TEST(SplitterParts, BarStopsAtTheMinimaOfItsNeighbours)
{
    for (const auto& [place, first] : {std::pair{150, 150}, {190, 169}, {5, 21}})
    {
        ZySplitterParts parts = MakeParts({{50, 1}, {100, 21}, {100, 31}});
        parts.DragBar(1, 54 + place);
        EXPECT_THAT(GetPixels(parts), ElementsAre(50, first, 200 - first));
    }
}

GUI_TEST(Splitter, CrossingMovesBothBarsAndCellsFollow)
{
    TestDesktop ui;
    auto& splitter = ui.window.AddChild<ZySplitter>();
    for (const char* name : {"a", "b", "c", "d", "too many"})
        splitter.AddChild<ZyPanel>(name);
    splitter.LoadFromXml(MakeItem({{"columns", "2"}, {"rows", "2"}, {"background", "1"}, {"caption", "Cells"}}));
    splitter.SetSize({300, 200});
    ui.Open();
    const ZyControl& last = ZyFindControl(splitter, "d");
    const ZyRect before = last.GetRectInParent();
    const ZyRect crossing = ZyIntersect(splitter.GetBarRect(ZyAxis::X, 0), splitter.GetBarRect(ZyAxis::Y, 0));
    EXPECT_EQ((ZyPoint{before.x1, before.y1}), (ZyPoint{crossing.x2 + 1, crossing.y2 + 1}));

    ui.Move(splitter, {crossing.x2, crossing.y2});
    EXPECT_EQ(ui.desktop->GetActiveWindow()->GetCursor(), ZyNativeCursor::ResizeAll);
    ui.Drag(splitter, {crossing.x2, crossing.y2}, {crossing.x2 - 40, crossing.y2 + 25});
    const ZyRect after = last.GetRectInParent();
    EXPECT_EQ((ZyPoint{after.x1, after.y1}), (ZyPoint{before.x1 - 40, before.y1 + 25}));

    ui.Drag(last, {20, 20}, {-30, -30});
    splitter.RemoveChild(ZyFindControl(splitter, "a"));
    splitter.Relayout();
    EXPECT_EQ(last.GetRectInParent(), after);
}

GUI_TEST(Splitter, HasRoomForMarginsAndFixedSizes)
{
    TestDesktop ui;
    auto& splitter = ui.window.AddChild<ZySplitter>();
    ui.window.SetOverlayControl(&splitter);
    ZyControl &fixed = splitter.AddChild<ZyPanel>(), &framed = splitter.AddChild<ZyPanel>();
    fixed.GetPlacement().ratio = {0, 0};
    fixed.SetSize({150, 60});
    framed.GetPlacement().border = {10, 40};
    framed.SetMinimalClientSize({50, 20});
    splitter.LoadFromXml(MakeItem({{"columns", "2"}}));
    ui.Open();
    EXPECT_LT(fixed.GetRectInParent().x2, splitter.GetBarRect(ZyAxis::X, 0).x1);
    EXPECT_GE(splitter.GetSize().y, 20 + 2 * 40);
    EXPECT_GE(framed.GetSize().x, 50);
    EXPECT_GE(framed.GetSize().y, 20);
}

GUI_TEST(Splitter, SurvivesDamagedDescriptionsAndStates)
{
    ZySplitter splitter;
    splitter.AddChild<ZyPanel>();
    splitter.LoadFromXml(MakeItem({{"columns", "0"}, {"rows", "2000000000"}}));
    EXPECT_EQ(splitter.GetParts(ZyAxis::X).GetCount(), 1);
    EXPECT_EQ(splitter.GetParts(ZyAxis::Y).GetCount(), 256);

    splitter.SetGridSize(3, 2);
    splitter.LoadState(MakeItem({{"columns0", "-5"}, {"columns1", "1e300"}, {"columns2", "33.25"}, {"row0", "none"}}));
    splitter.GetParts(ZyAxis::Y).SetSize(1, NAN);
    splitter.GetParts(ZyAxis::Y).SetSize(1, INFINITY);
    EXPECT_EQ(GetStored(splitter), "columns0=1 columns1=1000000 columns2=33.25 row0=1 row1=100 ");
}

GUI_TEST(ScrollBar, TurnedBarIsAsThinAsANewOne)
{
    TestDesktop ui;
    auto& bottom = ui.window.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom);
    auto& right = ui.window.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Right);
    auto& fresh = ui.window.AddChild<ZyScrollBar>("fresh", ZyAxis::X);
    auto& turned = ui.window.AddChild<ZyScrollBar>("turned", ZyAxis::Y);
    bottom.AddControl(fresh);
    right.AddControl(turned);
    ui.window.SetMinimalClientSize({200, 200});
    ui.Open();
    bottom.AddControl(turned);
    turned.SetOrientation(ZyAxis::X);
    EXPECT_EQ(turned.GetSize().y, fresh.GetSize().y);
}

GUI_TEST(Zoomer, WiderSpanMakesRoomAndRepaintsTheLinkedControl)
{
    TestDesktop ui;
    auto& zoomer = ZyAddRow<ZyZoomer>(ui.window, "zoomer", ZyAxis::X);
    auto& view = ZyAddRow<ZyButton>(ui.window);
    ui.Open();
    zoomer.SetLinkedControl(&view);
    zoomer.SetRange(0, 1, 0.75, 0.25);
    const Counter paintings(view.GetOnPainted());
    zoomer.SetSpan(0.5, ZyNotify::Yes);
    ui.Settle();
    EXPECT_EQ(zoomer.GetViewStart(), 0.5);
    EXPECT_EQ(paintings.count, 1);
}
