// Moving, sizing and collapsing windows with the mouse.

#include "PlainStyle.h"
#include "TestWindow.h"
#include "gui/base/layouts/ZyLayoutBuilding.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "io/ZyXMLItem.h"
#include "support/DoubledStyle.h"
#include "support/Elastic.h"

#include <random>

namespace
{
struct BorderedWindow final : ZyWindow
{
    using ZyWindow::HitTestBorder;
    using ZyWindow::ZyWindow;
};

/// A window of 400 by 300 at 100, 100 with an edge of 30 pixels around its content.
struct Frame
{
    explicit Frame(ZyVector2DT<bool> grows = {true, true})
    {
        window.SetStyle(&style);
        window.SetSavesState(false);
        Elastic& content = window.AddChild<Elastic>();
        content.grows = grows;
        content.SetMinimalClientSize({140, 40});
        content.GetPlacement().border = {30, 30};
        window.SetOverlayControl(&content);
        window.SetSize({400, 300});
        window.ShowModeless(nullptr);
        window.SetRect(ZyRect::FromSize(100, 100, 400, window.GetSize().y));
    }

    void Drag(ZyPoint from, ZyPoint to) const
    {
        const ZyPoint origin = window.GetPosition();
        screen.desktop->MoveMouse(origin.x + from.x, origin.y + from.y);
        screen.desktop->PressButton(ZyNativeEvent::LeftButton);
        screen.desktop->MoveMouse(origin.x + to.x, origin.y + to.y);
        screen.desktop->ReleaseButton(ZyNativeEvent::LeftButton);
    }

    void DoubleClickCaption()
    {
        ZyNativeEvent event{.type = ZyNativeEvent::Type::ButtonDown, .x = 200, .y = 10};
        event.button = ZyNativeEvent::LeftButton;
        event.isDoubleClick = true;
        window.OfferEvent(event);
        event.type = ZyNativeEvent::Type::ButtonUp;
        event.isDoubleClick = false;
        window.OfferEvent(event);
    }

    ZyRect GetRect() const { return ZyMove(window.GetBounds(), window.GetPosition()); }

    TestDesktop screen;
    PlainStyle style;
    BorderedWindow window{"frame"};
};

/// A row that breaks where the window is too narrow, and something below it.
struct BreakingRow : TestDesktop
{
    BreakingRow()
    {
        auto& row = ZyAddRow<ZyControl>(window);
        auto& grid = row.AddLayout<ZyLayoutGrid>(3);
        grid.SetRowBreak(1);
        for (int column = 0; column < 3; ++column)
        {
            auto& cell = row.AddChild<Elastic>();
            cell.least = {100, 30};
            grid.AddControl(cell);
            last = &cell;
        }
        auto& next = ZyAddRow<Elastic>(window);
        next.least = {10, 10};
        below = &next;
        Open();
    }

    const ZyControl *last = nullptr, *below = nullptr;
};
} // namespace

GUI_TEST(Frame, BordersAreWiderAtTheCorners)
{
    Frame frame;
    constexpr struct
    {
        ZyPoint point;
        int edges;
    } cases[] = {{{3, 150}, 1}, {{397, 150}, 2}, {{390, 150}, 0},  {{200, 3}, 4}, {{200, 297}, 8},
                 {{20, 20}, 5}, {{20, 150}, 0},  {{390, 290}, 10}, {{380, 3}, 6}, {{200, 150}, 0}};
    for (const auto& [point, edges] : cases)
        EXPECT_EQ(frame.window.HitTestBorder(point), edges) << point.x << ", " << point.y;
    frame.window.Maximize();
    EXPECT_EQ(frame.window.HitTestBorder({3, 150}), 0);
}

GUI_TEST(Frame, DraggedEdgesMoveAndTheOthersStay)
{
    constexpr struct
    {
        ZyPoint from, to;
        ZyRect rect;
    } cases[] = {{{398, 150}, {450, 10}, {100, 100, 549, 399}}, {{2, 150}, {-48, 150}, {52, 100, 499, 399}},
                 {{2, 150}, {390, 150}, {300, 100, 499, 399}},  {{398, 298}, {20, 20}, {100, 100, 299, 219}},
                 {{2, 2}, {-10, 20}, {90, 120, 499, 399}},      {{200, 10}, {250, 5}, {150, 95, 549, 394}}};
    for (const auto& [from, to, rect] : cases)
    {
        Frame frame;
        frame.Drag(from, to);
        const ZyRect result = frame.GetRect();
        EXPECT_TRUE(result == rect) << from.x << ", " << from.y << ": " << result.x1 << ", " << result.y1 << ", "
                                    << result.x2 << ", " << result.y2;
        EXPECT_FALSE(frame.window.IsDragging());
    }
}

GUI_TEST(Frame, AnyPlaceMayDragAWindow)
{
    Frame frame;
    frame.Drag({200, 35}, {210, 45});
    EXPECT_EQ(frame.window.GetPosition(), ZyPoint(100, 100));
    frame.window.SetDraggedByCaption(false);
    frame.Drag({200, 35}, {210, 45});
    EXPECT_EQ(frame.window.GetPosition(), ZyPoint(110, 110));
    frame.Drag({200, 150}, {210, 160});
    EXPECT_EQ(frame.window.GetPosition(), ZyPoint(120, 120));
    EXPECT_FALSE(frame.window.GetChildren().front()->HasCapture());
    EXPECT_FALSE(frame.window.GetChildren().front()->GetDrawState().isPressed);
}

GUI_TEST(Frame, NothingIsClickedWhileTheWindowIsSized)
{
    Frame frame;
    ZyControl& content = *frame.window.GetChildren().front();
    int clicks = 0;
    content.OnRightClick.Connect(content, [&clicks] { ++clicks; });
    frame.screen.Move(frame.window, {398, 298});
    frame.screen.Press();
    frame.screen.Click(frame.window, {70, 70}, ZyMouseButton::Right);
    EXPECT_EQ(clicks, 0);
    frame.screen.Release();
    frame.screen.Click(frame.window, {70, 70}, ZyMouseButton::Right);
    EXPECT_EQ(clicks, 1);
}

GUI_TEST(Frame, HeightThatFollowsFromTheContentCannotBeDragged)
{
    Frame frame({true, false});
    const int height = frame.window.GetSize().y;
    EXPECT_EQ(frame.window.HitTestBorder({200, 1}), 0);
    frame.Drag({398, height / 2}, {450, 200});
    EXPECT_EQ(frame.window.GetSize(), ZySize(450, height));
}

GUI_TEST(Frame, DesktopSizesAWindowOnlyAsTheUserMay)
{
    constexpr int none = std::numeric_limits<int>::max();
    for (const bool grows : {true, false})
    {
        Frame frame({true, grows});
        const auto getLimits = [&] {
            return static_cast<ZyMemoryDesktop::Window*>(frame.window.GetNativeWindow())->GetSizeLimits();
        };
        const int height = frame.window.GetSize().y;
        EXPECT_EQ(getLimits(), (ZyNativeWindow::SizeLimits{200, 120, none, grows ? none : height}));
        frame.window.SetResizable(false);
        frame.window.SetRect(frame.GetRect());
        EXPECT_EQ(getLimits(), (ZyNativeWindow::SizeLimits{400, height, 400, height}));
    }
}

GUI_TEST(Frame, CaptionMaximizesOrCollapses)
{
    Frame frame;
    const ZyRect before = frame.GetRect();
    frame.DoubleClickCaption();
    EXPECT_EQ(frame.window.GetSize(), ZySize(1920, 1080));
    frame.window.Maximize();
    frame.Drag({200, 10}, {300, 30});
    EXPECT_EQ(frame.window.GetPosition(), ZyPoint(0, 0));
    frame.DoubleClickCaption();
    EXPECT_EQ(frame.GetRect(), before);

    frame.window.SetCaptionButtons(ZyControl::CloseButton);
    frame.DoubleClickCaption();
    EXPECT_EQ(frame.GetRect(), before);

    frame.window.SetCollapsable(true);
    frame.DoubleClickCaption();
    EXPECT_EQ(frame.window.GetNativeWindow()->GetBounds().height, 20);
    frame.DoubleClickCaption();
    EXPECT_EQ(frame.GetRect(), before);
}

GUI_TEST(Frame, DragEndsWhenTheMouseIsTakenAway)
{
    Frame frame;
    for (const bool isMaximized : {false, true})
    {
        frame.screen.desktop->MoveMouse(300, 110);
        frame.screen.desktop->PressButton(ZyNativeEvent::LeftButton);
        EXPECT_TRUE(frame.window.IsDragging());
        if (isMaximized)
            frame.window.Maximize();
        else
            frame.window.OfferEvent({.type = ZyNativeEvent::Type::CaptureLost});
        const ZyRect before = frame.GetRect();
        frame.screen.desktop->MoveMouse(350, 150);
        frame.screen.desktop->ReleaseButton(ZyNativeEvent::LeftButton);
        EXPECT_FALSE(frame.window.IsDragging());
        EXPECT_EQ(frame.GetRect(), before);
    }
}

GUI_TEST(Frame, WindowStaysOnTheScreen)
{
    Frame frame;
    frame.window.MoveToFitScreen({1800, -20});
    EXPECT_EQ(frame.window.GetPosition(), ZyPoint(1520, 0));
    frame.window.SetSize({2500, 300});
    frame.window.MoveToFitScreen({100, 1000});
    EXPECT_EQ(frame.window.GetPosition(), ZyPoint(0, 780));
}

GUI_TEST(Frame, ContentHigherThanTheScreenScrollsBetweenCaptionAndButtons)
{
    PlainStyle style;
    TestDesktop ui;
    ui.window.SetStyle(&style);
    ui.window.SetCaption("High");
    for (int row = 0; row < 40; ++row)
        ZyAddRow<ZyControl>(ui.window, ZyString::FromInteger(row)).SetMinimalClientSize({100, 50});
    auto& buttons = ui.window.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom);
    ui.window.MoveLastLayoutTo(0);
    buttons.SetStaysInView(true);
    auto& button = ui.window.AddChild<ZyControl>("button");
    button.SetMinimalClientSize({100, 30});
    buttons.AddControl(button);
    ui.Open();
    EXPECT_EQ(ui.window.GetPosition().y, 0);
    EXPECT_EQ(ui.window.GetSize().y, 1080);
    EXPECT_EQ(ui.window.GetContentView().y1, 20);
    EXPECT_EQ(ui.window.GetContentView().y2, 1049);

    const auto getRow = [&](std::size_t index) -> ZyControl& { return *ui.window.GetChildren()[index]; };
    const auto expectButton = [&] {
        EXPECT_EQ(button.GetWindowPosition().y, 1050);
        EXPECT_EQ(button.GetVisibleRect(), button.GetBounds());
    };
    EXPECT_EQ(getRow(0).GetWindowPosition().y, 20);
    expectButton();
    ui.Wheel(ui.window, -3);
    EXPECT_EQ(getRow(0).GetWindowPosition().y, 20 - 3 * 16);
    EXPECT_EQ(getRow(0).GetVisibleRect(), ZyRect(0, 48, 99, 49));
    ui.Wheel(ui.window, -1000);
    EXPECT_EQ(getRow(39).GetWindowPosition().y, 1000);
    expectButton();

    for (const auto key : {ZyKeyDown, ZyKeyUp})
        for (int step = 0; step < 41; ++step)
        {
            ui.Key(key);
            const ZyControl& focused = *ui.window.GetFocusControl();
            EXPECT_EQ(focused.GetVisibleRect(), focused.GetBounds()) << focused.GetName().ToUTF8();
        }

    for (std::size_t row = 0; row < 30; ++row)
        getRow(row).Show(false);
    ui.window.MeasureAgain();
    EXPECT_TRUE(ui.window.GetContentView().IsEmpty());
    EXPECT_EQ(getRow(30).GetWindowPosition().y, 20);
    EXPECT_EQ(ui.window.GetSize().y, 20 + 10 * 50 + 30);
}

GUI_TEST(Frame, RowsThatBreakInASmallerWindowPushDownWhatFollows)
{
    const BreakingRow ui;
    for (const int width : {150, 400, 150})
    {
        ui.window.GetNativeWindow()->SetBounds({0, 0, width, 300}); // Whatever it asks for.
        EXPECT_GE(ui.below->GetWindowPosition().y, ui.last->GetWindowPosition().y + ui.last->GetSize().y) << width;
    }
}

GUI_TEST(Frame, KeepsTheSizeThatTheDesktopGivesWhereRowsBreak)
{
    BreakingRow ui;
    ui.window.SetRect(ZyRect::FromSize(0, 0, 400, 60));
    const ZyNativeRect wanted = ui.window.GetNativeWindow()->GetBounds();
    ui.window.OfferEvent({.type = ZyNativeEvent::Type::Bounds, .rect = {0, 0, 150, 60}}); // Late: an older one.
    EXPECT_EQ(ui.window.GetSize(), (ZySize{150, 60}));
    EXPECT_EQ(ui.window.GetNativeWindow()->GetBounds(), wanted) << "It would go to and fro between both.";
}

GUI_TEST(Frame, ContentWiderThanTheScreenGetsTheScreensWidth)
{
    TestDesktop ui;
    auto& row = ui.window.AddLayout<ZyLayoutClient>(ZyAxis::X);
    for (int column = 0; column < 3; ++column)
    {
        auto& control = ui.window.AddChild<Elastic>();
        control.least = {1000, 100};
        control.GetPlacement().ratio.x = 100;
        row.AddControl(control);
    }
    ui.Open();
    const ZyControl& last = *ui.window.GetChildren()[2];
    for (const int height : {100, 2000}) // The second one adds a scroll bar.
    {
        static_cast<Elastic&>(*ui.window.GetChildren()[0]).least.y = height;
        ui.window.MeasureAgain();
        EXPECT_EQ(ui.window.GetPosition().x, 0);
        EXPECT_EQ(ui.window.GetSize().x, 1920);
        EXPECT_EQ(last.GetVisibleRect().x2, last.GetBounds().x2);
    }
}

GUI_TEST(Frame, EmbeddedWindowAsksItsHostForAnotherSize)
{
    TestDesktop screen;
    PlainStyle style;
    BorderedWindow window("editor", ZyWindow::Kind::Embedded);
    window.SetStyle(&style);
    window.SetSavesState(false);
    window.SetSize({400, 300});
    std::vector<ZySize> wishes;
    window.OnSizeWanted.Connect(window, [&](const ZyOnSizeWantedParams& params) { wishes.push_back(params.size); });
    window.AddChild<Elastic>().SetSize({10, 10});
    window.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top).AddControl(*window.GetChildren().front());
    window.ShowEmbedded(1);
    EXPECT_EQ(window.HitTestBorder({3, 150}), 0);
    window.SetRect(ZyRect::FromSize(5, 5, 500, 40));
    EXPECT_EQ(wishes, std::vector{ZySize(500, 40)});
    EXPECT_EQ(window.GetSize().x, 400);
    window.TakeHostSize({500, 40});
    EXPECT_EQ(window.GetSize(), ZySize(500, 40));
    EXPECT_EQ(wishes.size(), 1u);
    window.Maximize();
    EXPECT_FALSE(window.IsMaximized());
}

GUI_TEST(Frame, BordersCanBeWiderAndMovingCanBeForbidden)
{
    Frame frame;
    frame.window.SetMovable(false);
    frame.Drag({200, 10}, {250, 50});
    EXPECT_EQ(frame.GetRect(), ZyRect(100, 100, 499, 399));
    frame.window.SetBorderWidth(12);
    frame.Drag({390, 150}, {450, 150});
    EXPECT_EQ(frame.GetRect(), ZyRect(100, 100, 549, 399));
}

GUI_TEST(Frame, RestoringBringsBackAMinimizedWindow)
{
    Frame frame;
    frame.window.Minimize();
    ASSERT_TRUE(frame.window.GetNativeWindow()->IsMinimized());
    frame.window.Restore();
    EXPECT_FALSE(frame.window.GetNativeWindow()->IsMinimized());
}

GUI_TEST(Frame, CollapsedWindowOpensToBeMaximizedAndRestored)
{
    Frame frame;
    frame.window.SetCollapsed(true);
    frame.window.Maximize();
    EXPECT_EQ(frame.GetRect(), frame.window.GetWorkArea());
    frame.window.SetCollapsed(true);
    frame.window.Restore();
    EXPECT_EQ(frame.GetRect(), ZyRect(100, 100, 499, 399));
}

GUI_TEST(Frame, DraggedBorderStopsAtTheMaximalSize)
{
    Frame frame;
    frame.window.SetMaximalSize({450, 1000});
    frame.Drag({397, 297}, {600, 500});
    EXPECT_EQ(frame.window.GetSize(), ZySize(450, 500));
}

GUI_TEST(Frame, ControlMayKeepItsSizeInPlaceOfTheStyles)
{
    TestDesktop ui;
    auto &own = ZyAddRow<ZyControl>(ui.window), &usual = ZyAddRow<ZyControl>(ui.window);
    own.SetUsesStyleSize(false);
    for (ZyControl* control : {&own, &usual})
    {
        control->SetControlType(ZyControlType::Button);
        control->GetPlacement().ratio = {0, 0};
        control->SetSize({150, 50});
    }
    ui.Open();
    EXPECT_EQ(own.GetSize(), ZySize(150, 50));
    EXPECT_EQ(usual.GetSize(), usual.GetStyle().GetDefaultControlSize(usual));
}

GUI_TEST(Frame, WindowMayOpenAtItsOwnPlaceAndCloseWithAPressBesideIt)
{
    TestDesktop ui;
    ui.window.SetPosition({30, 40});
    ui.window.SetCentersOnScreen(false);
    ui.window.SetClosesOnFocusLoss(true);
    ui.Open();
    EXPECT_EQ(ui.window.GetPosition(), ZyPoint(30, 40));
    ui.window.OfferEvent({.type = ZyNativeEvent::Type::ButtonDown, .x = -5, .y = -5});
    EXPECT_FALSE(ui.window.IsOpen());
}

GUI_TEST(Frame, GoesOnShowingAsMuchWhenTheStyleGetsAnotherSize)
{
    TestDesktop ui;
    ui.Show<Elastic>().SetMinimalClientSize({200, 100});
    const auto getRect = [&ui] { return ZyMove(ui.window.GetBounds(), ui.window.GetPosition()); };
    const ZyRect chosen = ZyRect::FromSize(1500, 700, 301, 251), huge = ZyRect::FromSize(100, 100, 1501, 801);
    ui.window.SetRect(chosen);
    {
        const DoubledStyleScope doubled;
        EXPECT_EQ(getRect(), ZyRect::FromSize(1920 - 602, 1080 - 502, 602, 502)) << "all of it on the screen";
    }
    EXPECT_EQ(getRect(), chosen);
    ui.window.Close();
    {
        const DoubledStyleScope doubled;
        ui.window.ShowModeless(nullptr);
        EXPECT_TRUE(ui.window.GetWorkArea().Contains(ZyPoint{getRect().x2, getRect().y2}));
        ui.window.Close();
    }
    ui.window.ShowModeless(nullptr);
    EXPECT_EQ(getRect(), chosen);
    ui.window.SetRect(huge);
    {
        const DoubledStyleScope doubled;
        EXPECT_EQ(getRect(), ui.window.GetWorkArea());
    }
    EXPECT_EQ(getRect(), huge);

    ui.window.SetRect(chosen);
    ui.window.Maximize();
    {
        const DoubledStyleScope doubled;
        ui.window.Restore();
        EXPECT_EQ(getRect(), ZyRect::FromSize(1920 - 602, 1080 - 502, 602, 502));
    }

    ui.window.SetRect(ZyRect::FromSize(100, 100, 1, 1));
    const ZySize least = ui.window.GetSize();
    {
        const DoubledStyleScope doubled;
        EXPECT_EQ(ui.window.GetSize(), ui.window.GetMinimalSize()) << "no larger than it has to be";
    }
    EXPECT_EQ(ui.window.GetSize(), least);
}

GUI_TEST(Frame, PlacesNothingWhileSomeControlsStillHaveTheFormerStyle)
{
    struct Hasty final : Elastic
    {
        explicit Hasty(int& count) : heard(count) {}
        void OnStyleChanged() override
        {
            ++heard;
            Relayout(); // Such as a list whose scroll bar comes or goes.
        }
        void UpdatePlacement() override
        {
            EXPECT_EQ(heard % 2, 0);
            Elastic::UpdatePlacement();
        }
        int& heard;
    };
    TestDesktop ui;
    int heard = 0;
    for (int row = 0; row < 2; ++row)
        ZyAddRow<Hasty>(ui.window, heard).least = {50, 50};
    ui.Open();
    const DoubledStyleScope doubled;
    EXPECT_EQ(heard, 4);
}

GUI_TEST(Frame, StaysInTheCentreWhateverSizeTheStyleGets)
{
    TestDesktop ui;
    ui.window.SetMinimalClientSize({600, 500});
    const auto expectCentre = [&ui] {
        const ZyRect area = ui.window.GetWorkArea(), rect = ZyMove(ui.window.GetBounds(), ui.window.GetPosition());
        EXPECT_NEAR(rect.x1 - area.x1, area.x2 - rect.x2, 2);
        EXPECT_NEAR(rect.y1 - area.y1, area.y2 - rect.y2, 2);
    };
    {
        const DoubledStyleScope doubled;
        ui.Open();
        expectCentre();
    }
    expectCentre();
    const DoubledStyleScope doubled;
    expectCentre();
}

GUI_TEST(Frame, ReturnsToItsPlaceFromALargeStyleInWhichItOpened)
{
    TestDesktop ui;
    ui.window.SetMinimalClientSize({600, 500});
    ui.Open();
    ui.window.SetRect(ZyMove(ui.window.GetBounds(), {1300, 560}));
    ZyXMLItem state("ControlState");
    ui.window.StoreState(state);
    ZyWindow later("later");
    {
        const DoubledStyleScope doubled;
        later.SetSavesState(false);
        later.SetMinimalClientSize({600, 500});
        later.LoadState(state);
        later.ShowModeless(nullptr);
        EXPECT_LT(later.GetPosition().x, 1300);
    }
    EXPECT_EQ(later.GetPosition(), ui.window.GetPosition());
}

GUI_TEST(Frame, StaysWhereItsUserHasSizedIt)
{
    TestDesktop ui;
    const auto& content = ui.Show<Elastic>();
    ui.window.SetRect(ZyRect::FromSize(809, 414, 300, 250)); // The screen's centre.
    ui.Move(content);
    ui.Press();
    {
        const DoubledStyleScope doubled; // Such as by a slider of the window.
    }
    ui.Release();
    ui.Drag(ui.window, {298, 125}, {400, 125});
    ASSERT_EQ(ui.window.GetSize(), ZySize(400, 250));
    {
        const DoubledStyleScope doubled;
        EXPECT_EQ(ui.window.GetPosition(), ZyPoint(809, 414));
    }

    ui.window.SetRect(ZyRect::FromSize(1500, 700, 300, 250));
    const DoubledStyleScope doubled;
    ui.Drag(ui.window, {1, 250}, {100, 250});
    ZyXMLItem state;
    ui.window.StoreState(state);
    EXPECT_EQ(state.GetAttributeInt("windowposx"), 1920 - 600 + 100);
    EXPECT_EQ(state.GetAttributeInt("windowposy"), 1080 - 500);
}

GUI_TEST(Frame, ComesBackInItsSizeWhateverTheStyleDoesWhileItIsMaximized)
{
    TestDesktop ui;
    ui.Show<Elastic>().SetMinimalClientSize({200, 100});
    std::mt19937 random;
    for (const ZyRect& chosen : {ZyRect::FromSize(1500, 700, 301, 251), ZyRect::FromSize(100, 100, 1501, 801)})
        for (int sequence = 0; sequence < 100; ++sequence)
        {
            ui.window.SetRect(chosen);
            std::optional<DoubledStyleScope> doubled;
            for (int step = 0; step < 6; ++step)
                if (const auto action = random() % 3; action == 0)
                    ui.window.Maximize();
                else if (action == 1)
                    ui.window.Restore();
                else if (doubled)
                    doubled.reset();
                else
                    doubled.emplace();
            doubled.reset();
            ui.window.Restore();
            ASSERT_EQ(ZyMove(ui.window.GetBounds(), ui.window.GetPosition()), chosen) << sequence;
        }
}

GUI_TEST(Frame, LaysOutItsContentAgainWhenItIsRestored)
{
    TestDesktop ui;
    const auto& content = ui.Show<Elastic>();
    ui.window.SetRect(ZyRect::FromSize(100, 100, 300, 200));
    const ZyRect before = content.GetBounds();
    ui.window.Maximize();
    EXPECT_GT(content.GetSize().x, before.GetWidth());
    ui.window.Restore();
    EXPECT_EQ(content.GetBounds(), before);
}
