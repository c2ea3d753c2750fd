#include "gui/base/ZyDescriptionReader.h"
#include "gui/base/ZyFindControl.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyMenu.h"
#include "gui/values/ZyKnob.h"
#include "gui/values/ZySwitcher.h"
#include "gui/values/ZyTracker.h"
#include "gui/values/ZyValueButton.h"
#include "gui/values/ZyValueMenu.h"
#include "gui/values/ZyVector2DEditor.h"
#include "io/ZyXMLItem.h"
#include "io/values/ZyCreateValue.h"
#include "io/values/ZyUnitValues.h"
#include "io/values/ZyValueList.h"
#include "support/Snapshot.h"
#include "support/TestDesktop.h"

namespace
{
constexpr int shift = ZySystemEvent::Shift, control = ZySystemEvent::Control, alt = ZySystemEvent::Alt;
constexpr ZyMouseButton left = ZyMouseButton::Left, middle = ZyMouseButton::Middle, right = ZyMouseButton::Right;

/// Each fine step is 1.
std::unique_ptr<ZyValue> MakeNumber(double& variable, double maximum = 1000)
{
    auto number = std::make_unique<ZyValueNumber<double>>(&variable, 0, maximum);
    number->SetIncrements(1, 10);
    return number;
}

ZyStringList Count(const ZyString& family, int count)
{
    ZyStringList items;
    for (int number = 1; number <= count; ++number)
        items.push_back(family + " " + ZyString::FromInteger(number));
    return items;
}

ZyStringList Join(std::initializer_list<ZyStringList> lists)
{
    ZyStringList items;
    for (const ZyStringList& list : lists)
        items.insert(items.end(), list.begin(), list.end());
    return items;
}

/// A value control in the middle of the screen. Its gestures are written down as "(" and ")".
template <typename Control>
struct Turning : TestDesktop
{
    template <typename... Values>
    explicit Turning(Values... values) : shown(Show<Control>("value", std::move(values)...))
    {
        shown.SetMinimalClientSize({200, 20});
        shown.InvalidateMinimalSize();
        shown.OnGestureBegin.Connect(shown, [this] { gestures += "("; });
        shown.OnGestureEnd.Connect(shown, [this] { gestures += ")"; });
        shown.OnNotify.Connect(shown, [this] { ++changes; });
        Move(shown, dial);
    }

    ZyPoint GetMouse() const { return {desktop->GetMouse().x, desktop->GetMouse().y}; }
    /// Like a mouse, from where the pointer is.
    void MoveUp(int pixels) const { MoveOnScreen(GetMouse() - ZyPoint{0, pixels}); }

    ZyPoint OnTrack(double position) const
    {
        int x = 0;
        while (shown.GetStyle().PositionToValue(shown, x) < position)
            ++x;
        return {x, 5};
    }

    void Enter(const ZyString& text) const
    {
        Type(text);
        Key(ZyKeyEnter);
    }

    static constexpr ZyPoint dial{5, 5};
    Control& shown;
    std::string gestures;
    int changes = 0;
};
} // namespace

GUI_TEST(Knob, DragIsOneGestureAndFineWithControlOrTheMiddleButton)
{
    double value = 500;
    Turning<ZyKnob> ui(MakeNumber(value));
    const ZyPoint start = ui.GetMouse();
    ui.Press();
    ui.MoveUp(3);
    EXPECT_EQ(value, 512);
    ui.Hold(control);
    ui.MoveUp(3);
    ui.Hold(0);
    EXPECT_EQ(value, 515);
    ui.Press(middle);
    ui.MoveUp(5);
    ui.Release(middle);
    ui.MoveUp(-2);
    EXPECT_EQ(value, 512);
    EXPECT_EQ(ui.gestures, "(");
    ui.Release();
    EXPECT_EQ(ui.gestures, "()");
    EXPECT_EQ(value, 512);
    EXPECT_EQ(ui.GetMouse(), start);
}

GUI_TEST(Knob, OnlyTheMiddleButtonJoinsInADrag)
{
    double value = 500;
    Turning<ZyKnob> ui(MakeNumber(value, 3000));
    ui.Press();
    ui.MoveUp(100);
    ui.Press(right);
    ui.Release(right);
    ui.MoveUp(100);
    ui.Release();
    EXPECT_EQ(value, 1300);
    EXPECT_EQ(ui.gestures, "()");

    ui.Press(middle);
    ui.Press();
    ui.MoveUp(5);
    EXPECT_EQ(value, 1305);
}

GUI_TEST(Tracker, ADragOfOneLimitKeepsTheOtherButtonOut)
{
    double low = 200, high = 800;
    Turning<ZyTracker> ui(MakeNumber(low), MakeNumber(high));
    ui.Move(ui.shown, ui.OnTrack(0.2));
    ui.Press();
    ui.Press(right);
    ui.Move(ui.shown, ui.OnTrack(0.4));
    ui.Release();
    ui.Release(right);
    EXPECT_NEAR(low, 400, 10);
    EXPECT_EQ(high, 800);
}

GUI_TEST(Knob, EscapeTakesTheDragBackAndItGoesOn)
{
    double value = 500;
    Turning<ZyKnob> ui(MakeNumber(value));
    ui.Press();
    ui.MoveUp(10);
    ui.Key(ZyKeyEscape);
    EXPECT_EQ(value, 500);
    ui.MoveUp(1);
    ui.Release();
    EXPECT_EQ(value, 504);
    EXPECT_TRUE(ui.window.IsOpen());
}

GUI_TEST(Knob, GestureEndsWhenTheDragIsBrokenOff)
{
    double value = 500;
    Turning<ZyKnob> ui(MakeNumber(value));
    ui.Press();
    ui.shown.Enable(false);
    EXPECT_EQ(ui.gestures, "()");
    ui.Release();
    ui.shown.Enable(true);
    ui.Press();
    ui.window.Close();
    EXPECT_EQ(ui.gestures, "()()");
}

GUI_TEST(Knob, AFineAndACoarseMouseTurnAWholeNumberAlike)
{
    int value = 0;
    Turning<ZyKnob> ui(std::make_unique<ZyValueNumber<int>>(&value, 0, 1000));
    ui.Hold(control);
    ui.Press();
    for (const int pixels : {1, -1, 5, -5, 100, -100})
    {
        for (int way = 0; way != 100; way += std::abs(pixels))
            ui.MoveUp(pixels);
        EXPECT_EQ(value, pixels > 0 ? 25 : 0) << pixels;
    }
    ui.MoveUp(2);
    EXPECT_EQ(value, 1);
}

GUI_TEST(Knob, DragNeverRunsOutOfScreen)
{
    double value = 0;
    Turning<ZyKnob> ui(MakeNumber(value, 100'000));
    ui.window.MoveToFitScreen({0, 0});
    ui.Move(ui.shown, ui.dial);
    ui.Press();
    for (int move = 0; move < 500; ++move)
    {
        ui.MoveUp(10);
        ASSERT_GE(ui.GetMouse().y, 0);
    }
    EXPECT_EQ(value, 20'000);
}

GUI_TEST(Knob, NeverJumpsWhereThePointerOnlySeemsToReturn)
{
    for (const bool isTabletMode : {false, true})
    {
        ZyWindowSystem::Get().SetTabletMode(isTabletMode);
        double value = 0;
        Turning<ZyKnob> ui(MakeNumber(value, 100'000));
        const ZyPoint start = ui.GetMouse();
        ui.Press();
        // Like a pen, from where it really is.
        for (int way = 7; way < 450; way += 7)
        {
            ui.MoveOnScreen(start - ZyPoint{0, way});
            ASSERT_EQ(value, 4 * way);
        }
        ui.Release();
        EXPECT_NE(ui.GetMouse(), start);
    }
    ZyWindowSystem::Get().SetTabletMode(false);
}

GUI_TEST(EndlessDrag, CountsMovesThatWereUnderWayBeforeTheWarp)
{
    TestDesktop ui;
    const auto& control = ui.Show<ZyControl>();
    ZyEndlessDrag drag(control, {0, 0});
    int way = drag.Follow({0, 2000}).y;
    const int home = ui.desktop->GetMouse().y - control.ToScreen({0, 0}).y;
    // Two late ones, then the pointer shows up a little beside where it was put.
    for (const int y : {2010, 2015, home + 2, home + 12})
        way += drag.Follow({0, y}).y;
    EXPECT_EQ(way, 2027);
}

// A busy program hears at once of a move there and back.
GUI_TEST(EndlessDrag, LeavesThePointerAloneDuringAClickThatTrembles)
{
    TestDesktop ui;
    const auto& control = ui.Show<ZyControl>();
    ui.Move(control);
    const ZyPoint mouse = control.GetMousePosition(), otherScreen{9000, 0};
    ZyEndlessDrag drag(control, otherScreen);
    EXPECT_EQ(drag.Follow(otherScreen), (ZyPoint{0, 0}));
    EXPECT_EQ(control.GetMousePosition(), mouse);
}

// Wayland would hold it for good.
GUI_TEST(Knob, LeavesAMouseAloneThatOnlyTellsWhereItIs)
{
    double value = 0;
    Turning<ZyKnob> ui(MakeNumber(value, 100'000));
    ui.desktop->SetMouseAbsolute(true);
    const ZyPoint start = ui.GetMouse(), end = start - ZyPoint{0, 450};
    ui.Press();
    ui.MoveOnScreen(end);
    EXPECT_EQ(ui.GetMouse(), end);
    ui.Release();
    EXPECT_EQ(ui.GetMouse(), end);
    EXPECT_EQ(value, 4 * 450);
}

// On Wayland, the desktop lets go of it outside.
GUI_TEST(EndlessDrag, KeepsThePointerInTheWindowHoweverQuickItIs)
{
    TestDesktop ui;
    const auto& control = ui.Show<ZyControl>();
    ui.window.SetRect(ZyRect::FromSize(500, 300, 450, 450));
    ui.Settle();
    for (const int speed : {10, 60})
    {
        ui.Move(control);
        ZyEndlessDrag drag(control, control.GetMousePosition());
        int way = 0;
        for (int move = 0; move < 100; ++move)
        {
            const ZyPoint mouse = control.GetMousePosition() - ZyPoint{speed, speed};
            ASSERT_TRUE(control.GetClientRect().Contains(mouse));
            ui.Move(control, mouse);
            way += drag.Follow(mouse).y;
            way += drag.Follow(control.GetMousePosition()).y; // What a display tells of a pointer that was put there.
        }
        EXPECT_EQ(way, -100 * speed);
    }
}

GUI_TEST(Knob, ThePointerReturnsToItWhenItHasMoved)
{
    double value = 500;
    Turning<ZyKnob> ui(MakeNumber(value));
    ui.Press();
    ui.MoveUp(10);
    ui.window.MoveToFitScreen({50, 300});
    ui.Settle();
    ui.MoveUp(10);
    ui.Release();
    EXPECT_EQ(value, 580);
    EXPECT_EQ(ui.GetMouse(), ui.shown.ToScreen(ui.dial));
}

GUI_TEST(Knob, WheelKeysAndRightButton)
{
    double value = 500;
    Turning<ZyKnob> ui(MakeNumber(value));
    ui.Wheel(ui.shown, 2);
    EXPECT_EQ(value, 502);
    const std::pair<ZyKey, double> keys[] = {
        {ZyKeyLeft, 501}, {ZyKeyUp, 502}, {ZyKeyEnd, 1000}, {ZyKeyRight, 1000}, {ZyKeyHome, 0}};
    for (const auto& [key, expected] : keys)
    {
        ui.Key(key);
        EXPECT_EQ(value, expected);
    }
    ui.Click(ui.shown, right);
    EXPECT_EQ(value, 500);
    EXPECT_EQ(ui.changes, 6);
    EXPECT_EQ(ui.gestures, "()()()()()()()");
}

GUI_TEST(Knob, TakesTypedValuesWithUnits)
{
    double hertz = 1000;
    Turning<ZyKnob> ui(std::make_unique<ZyValueFrequency>(&hertz));
    ui.Click(ui.shown);
    ui.Enter("2.5 kHz");
    EXPECT_EQ(hertz, 2500);
    EXPECT_EQ(ui.shown.GetContent().GetText(), ui.shown.GetValue()->GetText());
    EXPECT_EQ(ui.gestures, "()");

    ui.Hold(shift);
    ui.Click(ui.shown, ui.dial);
    ui.Hold(0);
    ui.Type("99");
    ui.Key(ZyKeyEscape);
    ui.Click(ui.shown);
    ui.Enter("loud");
    EXPECT_EQ(hertz, 2500);
    EXPECT_TRUE(ui.window.IsActive());
}

GUI_TEST(Knob, AnUnchangedTextLeavesWhatOthersHaveSetMeanwhile)
{
    double value = 500;
    Turning<ZyKnob> ui(MakeNumber(value));
    ui.Click(ui.shown);
    value = 750;
    ui.shown.Refresh();
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(ui.desktop->GetWindows().size(), 1u);
    EXPECT_EQ(value, 750);
}

GUI_TEST(Knob, MayBeDeletedWhileItsTextEntryIsOpen)
{
    double value = 500;
    Turning<ZyKnob> ui(MakeNumber(value));
    ui.Click(ui.shown);
    ASSERT_EQ(ui.desktop->GetWindows().size(), 2u);
    ui.window.DeleteChildren();
    ui.Enter("7");
    EXPECT_EQ(ui.desktop->GetWindows().size(), 1u);
    EXPECT_EQ(value, 500);
}

GUI_TEST(Knob, RefreshRepaintsOnlyWhatIsNew)
{
    double value = 500;
    Turning<ZyKnob> ui(MakeNumber(value));
    const auto refresh = [&] {
        const std::size_t before = ui.desktop->GetWindows().back()->GetPresentedPixelCount();
        ui.shown.Refresh();
        ui.Settle();
        return ui.desktop->GetWindows().back()->GetPresentedPixelCount() > before;
    };
    EXPECT_FALSE(refresh());
    value = 501;
    EXPECT_TRUE(refresh());
    EXPECT_EQ(ui.changes, 0);
}

GUI_TEST(Knob, ALabelWithoutRoomShowsItsEnds)
{
    double value = 0;
    Turning<ZyKnob> ui(MakeNumber(value));
    const auto show = [&](const ZyString& label) {
        ui.shown.SetLabel(label);
        ui.Settle();
        return Snapshot(ui.shown);
    };
    const ZyString middle(std::string(80, 'm')); // All labels are equally long.
    const Snapshot label = show("on" + middle + "on");
    EXPECT_FALSE(label == show("no" + middle + "on"));
    EXPECT_FALSE(label == show("on" + middle + "no"));
}

GUI_TEST(ValueButton, ANumberWithoutRoomKeepsItsFront)
{
    double value = 3;
    const ZyString middle(std::string(80, '0'));
    const ZyStringList texts{"1" + middle + "1", "2" + middle + "1", "1" + middle + "2", "0"};
    const ZyNumberText text{.format = [&texts](double index) { return texts[static_cast<std::size_t>(index)]; }};
    Turning<ZyValueButton> ui(std::make_unique<ZyValueNumber<double>>(&value, 0, 3, text));
    ui.shown.SetValueBarAlpha(0);
    const auto show = [&](double next) {
        value = next;
        ui.shown.Refresh();
        ui.Settle();
        return Snapshot(ui.shown);
    };
    const Snapshot shown = show(0);
    EXPECT_FALSE(shown == show(1));
    EXPECT_TRUE(shown == show(2));
}

GUI_TEST(Knob, WithoutAValueDoesNothing)
{
    Turning<ZyKnob> ui;
    ui.Drag(ui.shown, ui.dial, {5, -20});
    ui.Click(ui.shown);
    ui.Click(ui.shown, right);
    ui.Key(ZyKeyEnd);
    EXPECT_EQ(ui.changes, 0);
    EXPECT_EQ(ui.desktop->GetWindows().size(), 1u);
}

GUI_TEST(Tracker, FollowsThePointerOrAFineDrag)
{
    double value = 100;
    Turning<ZyTracker> ui(MakeNumber(value));
    ui.Move(ui.shown, ui.OnTrack(0.5));
    ui.Press();
    EXPECT_NEAR(value, 500, 10);
    ui.Move(ui.shown, {5000, 0});
    EXPECT_EQ(value, 1000);
    ui.Key(ZyKeyBackspace);
    ui.Move(ui.shown, ui.OnTrack(0.5));
    ui.Release();
    EXPECT_EQ(value, 100);
    EXPECT_EQ(ui.gestures, "()");

    ui.Drag(ui.shown, {50, 5}, {90, 2}, middle);
    EXPECT_EQ(value, 103);
    ui.Wheel(ui.shown, -2);
    EXPECT_EQ(value, 95);
    ui.Click(ui.shown, ui.dial, right);
    EXPECT_EQ(value, 100);
}

GUI_TEST(Tracker, IntervalKeepsItsLimitsInOrder)
{
    double bottom = 200, top = 400;
    Turning<ZyTracker> ui(MakeNumber(bottom), MakeNumber(top));
    ui.Click(ui.shown, ui.OnTrack(0.6), right);
    EXPECT_NEAR(top, 600, 10);
    ui.Hold(shift);
    ui.Click(ui.shown, right);
    ui.Hold(0);
    ui.Enter("750");
    EXPECT_EQ(top, 750);

    ui.Move(ui.shown, ui.OnTrack(0.9));
    ui.Press();
    EXPECT_EQ(bottom, 750);
    ui.Key(ZyKeyEscape);
    ui.Move(ui.shown, ui.OnTrack(0.8));
    ui.Release();
    EXPECT_EQ(std::pair(bottom, top), std::pair(200.0, 750.0));
    ui.Key(ZyKeyHome, alt);
    EXPECT_EQ(std::pair(bottom, top), std::pair(0.0, 200.0));
}

GUI_TEST(Tracker, ALimitDraggedPastTheOtherLeavesThatBehind)
{
    double bottom = 200, top = 400;
    Turning<ZyTracker> ui(MakeNumber(bottom), MakeNumber(top));
    ui.Move(ui.shown, ui.OnTrack(0.2));
    ui.Press();
    for (const auto& [from, to] : {std::pair(20, 90), {90, 10}})
        for (int place = from; place != to; place += to > from ? 1 : -1)
            ui.Move(ui.shown, ui.OnTrack(place / 100.0));
    ui.Release();
    EXPECT_NEAR(bottom, 110, 10);
    EXPECT_NEAR(top, 400, 10);
    ui.Wheel(ui.shown, 1000);
    EXPECT_EQ(bottom, top) << "and steps end there";
    EXPECT_NEAR(top, 400, 10);
}

GUI_TEST(Tracker, ReadsItsValuesAndStoresBothLimits)
{
    ZyXMLItem description("tracker"), state("state");
    description.AddSubItem("Value").SetAttributes({{"type", "int"}, {"max", "10"}, {"value", "2"}});
    description.AddSubItem("maxvalue").SetAttributes({{"type", "int"}, {"max", "10"}, {"value", "7"}});
    Turning<ZyTracker> ui;
    zyDescriptionReader.createValue = ZyCreateValue;
    ui.shown.LoadFromXml(description);
    EXPECT_EQ(ui.shown.GetContent().GetText(), "2 .. 7");
    ZyHelpDescription help;
    ui.shown.GetHelpText(help);
    EXPECT_EQ(help.controlName, "Interval tracker");

    ui.shown.SetNormalizedValue(0.9, ZyLimit::Top);
    EXPECT_TRUE(ui.shown.StoreState(state));
    ui.shown.ResetToDefault();
    ui.Settle();
    ui.changes = 0;
    ui.shown.LoadState(state);
    EXPECT_EQ(ui.shown.GetContent().GetText(), "2 .. 9");
    EXPECT_EQ(ui.changes, 1);
}

namespace
{
/// Does what a line of help speaks of, and sees whether it changes the value where the help has that line, and only
/// there.
template <typename Control>
void ExpectTrueHelp(const char* line, ZyMouseButton button, int modifiers, int itemCount = 1000)
{
    int value = 6;
    Turning<Control> ui(std::make_unique<ZyValueNumber<int>>(&value, 0, itemCount - 1));
    value = 5;
    ui.Hold(modifiers);
    ui.Drag(ui.shown, ui.dial, ui.dial - ZyPoint{0, 4}, button);
    ZyHelpDescription help;
    ui.shown.GetHelpText(help);
    const auto speaksOfIt = [line](const ZyString& text) { return text.Find(ZyString(line)).has_value(); };
    EXPECT_EQ(std::ranges::any_of(help.items, speaksOfIt), value != 5) << help.controlName.ToUTF8() << ": " << line;
}
} // namespace

GUI_TEST(ValueControls, HelpPromisesOnlyWhatTheyDo)
{
    for (const auto& [line, button, modifiers] : {std::tuple("middle mouse button", middle, 0),
                                                  {"left mouse button while holding Ctrl", left, control},
                                                  {"selects default value", right, 0}})
    {
        ExpectTrueHelp<ZyKnob>(line, button, modifiers);
        ExpectTrueHelp<ZyRotator>(line, button, modifiers);
        ExpectTrueHelp<ZyTracker>(line, button, modifiers);
        ExpectTrueHelp<ZyValueButton>(line, button, modifiers);
        ExpectTrueHelp<ZyValueButton>(line, button, modifiers, 9);
    }
}

GUI_TEST(ValueButton, OpensAMenuForFewItemsAndDragsMany)
{
    for (const int count : {19, 20})
    {
        int index = 0;
        Turning<ZyValueButton> ui(std::make_unique<ZyValueNumber<int>>(&index, 0, count - 1));
        ui.Drag(ui.shown, {5, 8}, {5, 5});
        EXPECT_EQ(index, count == 19 ? 0 : 3);
        EXPECT_EQ(ui.desktop->GetWindows().size(), count == 19 ? 2u : 1u);
    }
}

GUI_TEST(ValueButton, ClicksStepAroundAndADoubleClickAsksForText)
{
    int index = 0;
    Turning<ZyValueButton> ui(std::make_unique<ZyValueList>(&index, Count("Mode", 25)));
    ui.DoubleClick(ui.shown);
    ui.Enter("Mode 25");
    EXPECT_EQ(index, 24);
    EXPECT_EQ(ZyWindowSystem::GetWindows().size(), 1u) << "the dialog is not kept";
    ui.shown.SetClickStepsItems(true);
    ui.Click(ui.shown, left);
    EXPECT_EQ(index, 0);
    ui.Click(ui.shown, right);
    EXPECT_EQ(ui.shown.GetContent().GetText(), "Mode 25");
    ui.Hold(control);
    ui.Click(ui.shown, right);
    EXPECT_EQ(index, 0);
}

GUI_TEST(Switcher, StepsByArrowsKeysWheelAndMenu)
{
    int index = 0;
    Turning<ZySwitcher> ui(std::make_unique<ZyValueList>(&index, Count("Mode", 6)));
    ui.Click(ZyFindControl(ui.shown, "Up"));
    ui.Key(ZyKeyUp);
    ui.Wheel(ui.shown, 1);
    EXPECT_EQ(index, 3);
    ui.Click(ZyFindControl(ui.shown, "Down"));
    EXPECT_EQ(index, 2);
    ui.Click(ui.shown);
    ui.Key(ZyKeyEscape);
    EXPECT_EQ(index, 2);
    ui.Key(ZyKeyEnter);
    ui.Key(ZyKeyEnd);
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(ui.shown.GetContent().GetText(), "Mode 6");
    EXPECT_EQ(ui.changes, 5);
}

GUI_TEST(Switcher, OffersFamiliesInColumnsAndNoMenuForMillions)
{
    int index = 0;
    Turning<ZySwitcher> ui(std::make_unique<ZyValueList>(&index, Join({Count("Sine", 10), Count("Saw", 10)})));
    ui.Click(ui.shown);
    ZyWindow& menu = *ZyWindowSystem::GetActiveWindow();
    EXPECT_EQ(ZyFindControl(menu, "12").GetWindowPosition().y, ZyFindControl(menu, "2").GetWindowPosition().y);
    ui.Click(ZyFindControl(menu, "12"));
    EXPECT_EQ(ui.shown.GetContent().GetText(), "Saw 3");

    ui.shown.SetValue(std::make_unique<ZyValueNumber<int>>(&index, 0, 50'000'000));
    ui.Click(ui.shown);
    EXPECT_EQ(ui.desktop->GetWindows().size(), 1u);
}

GUI_TEST(Switcher, FamiliesThatAreTooLongForTheScreenGetThePlainMenu)
{
    int index = 0;
    Turning<ZySwitcher> ui(std::make_unique<ZyValueList>(&index, Join({Count("Sine", 200), Count("Saw", 10)})));
    ui.Click(ui.shown);
    const ZyWindow& menu = *ZyWindowSystem::GetActiveWindow();
    EXPECT_LE(menu.GetSize().y, menu.GetWorkArea().GetHeight());
    ui.Key(ZyKeyEnd);
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(ui.shown.GetContent().GetText(), "Saw 10");
}

GUI_TEST(Switcher, PlainMenuHasTheColumnsThatItsValueAsksFor)
{
    struct InThrees final : ZyValueList
    {
        using ZyValueList::ZyValueList;
        int GetSecondaryCount() const override { return 3; }
    };
    int index = 0;
    Turning<ZySwitcher> ui(std::make_unique<InThrees>(&index, Count("Sine", 6)));
    ui.Click(ui.shown);
    ui.Key(ZyKeyDown);
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(index, 3);
}

GUI_TEST(Switcher, MenusOpenOnThePresentItem)
{
    for (const ZyStringList& items :
         {Count("Mode", 6), Join({Count("Sine", 10), Count("Saw", 10)}), Count("Long", 2000)})
    {
        const int last = static_cast<int>(items.size()) - 1;
        int index = last;
        Turning<ZySwitcher> ui(std::make_unique<ZyValueList>(&index, items));
        ui.Key(ZyKeyEnter);
        const auto* menu = dynamic_cast<const ZyMenu*>(ZyWindowSystem::GetActiveWindow());
        EXPECT_FALSE(menu && menu->GetList().GetItemRect(last).IsEmpty()) << "it is out of view";
        ui.Key(ZyKeyEnter);
        EXPECT_EQ(index, last);
        EXPECT_EQ(ui.changes, 1);
    }
}

TEST(ValueMenu, FindsColumns)
{
    using Columns = std::vector<std::size_t>;
    const std::pair<ZyStringList, Columns> cases[] = {
        {Join({Count("Sine", 10), Count("Saw", 10), Count("Square", 10)}), {0, 10, 20}},
        {Join({Count("Sine", 10), Count("Saw", 9)}), {}},
        {Join({{"Alpha", "Gamma"}, Count("Beta", 23)}), {0, 1, 2}},
        {Join({Count("Beta", 20), {"One", "Two", "Three"}}), {0, 20}},
        {Count("1st", 30), {}},
        {Join({Count("A", 4), Count("B", 4), Count("C", 4), Count("D", 4), Count("E", 4)}), {}},
    };
    for (const auto& [items, columns] : cases)
        EXPECT_EQ(ZyFindItemColumns(items), columns) << items.back().ToUTF8();
}

GUI_TEST(VectorEditor, TurnsTowardsTheMouse)
{
    TestDesktop ui;
    ZyPointF vector;
    auto& editor = ui.Show<ZyVector2DEditor>("vector", &vector);
    const ZyRect& area = editor.GetClientRect();
    const ZyPoint center{(area.x1 + area.x2) / 2, (area.y1 + area.y2) / 2};
    ui.Drag(editor, center + ZyPoint{10, 0}, center + ZyPoint{300, 400});
    EXPECT_EQ(vector, (ZyPointF{0.6, 0.8}));
    editor.SetYUp(true);
    ui.Click(editor, center + ZyPoint{0, 10});
    ui.Click(editor, center + ZyPoint{10, 0}, right);
    EXPECT_EQ(vector, (ZyPointF{0, -1}));
    ui.Click(editor, center);
    EXPECT_EQ(vector, (ZyPointF{0, 0}));

    ZyPointF other{3, 4};
    editor.BindValue(&other);
    EXPECT_EQ(other, (ZyPointF{0.6, 0.8}));
    ui.Click(editor, center + ZyPoint{10, 0});
    EXPECT_EQ(other, (ZyPointF{1, 0}));
    EXPECT_EQ(vector, (ZyPointF{0, 0}));
}

GUI_TEST(VectorEditor, ReadsDirectionsFromAttributeAndState)
{
    const std::pair<const char*, ZyPointF> cases[] = {{"3,4", {0.6, 0.8}}, {"-3;4", {-0.6, 0.8}}, {"2", {1, 0}}};
    for (const auto& [text, direction] : cases)
    {
        ZyXMLItem item, state;
        item.SetAttribute("value", text);
        ZyVector2DEditor editor, later;
        editor.LoadFromXml(item);
        editor.StoreState(state);
        later.LoadState(state);
        EXPECT_NEAR(later.GetValue().x, direction.x, 1e-9) << text;
        EXPECT_NEAR(later.GetValue().y, direction.y, 1e-9) << text;
    }
}

GUI_TEST(ValueButton, OwnerMayForbidMenuAndTyping)
{
    int index = 0;
    Turning<ZyValueButton> ui(std::make_unique<ZyValueList>(&index, Count("Item", 3)));
    ui.shown.SetMenuEnabled(false);
    ui.shown.SetTextEntryEnabled(false);
    ui.DoubleClick(ui.shown);
    EXPECT_EQ(ZyWindowSystem::GetActiveWindow(), &ui.window);
    ui.shown.SetMenuEnabled(true);
    ui.Click(ui.shown);
    EXPECT_NE(ZyWindowSystem::GetActiveWindow(), &ui.window);
}
