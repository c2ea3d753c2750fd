// The way of mouse and keys to the controls of a window.

#include "platform/ZyKey.h"

#include "core/ZyException.h"
#include "gui/base/ZyStyle.h"

#include "TestWindow.h"

#include <array>
#include <random>
#include <set>

namespace
{
constexpr std::uint8_t left = ZyNativeEvent::LeftButton, right = ZyNativeEvent::RightButton;

/// A text that says what its parent does.
struct Label final : ZyControl
{
    Label()
    {
        SetPassive(true);
        SetSize({10, 10});
    }
};
} // namespace

GUI_TEST(Routing, ReleaseClicksOnlyForItsOwnButton)
{
    TestWindow test;
    const ZyPoint inA = test.GetCentre(*test.a);
    test.screen.desktop->MoveMouse(inA.x, inA.y);
    test.screen.desktop->PressButton(right);
    test.screen.desktop->ReleaseButton(left);
    EXPECT_EQ(test.Take(), "a:enter ");
    EXPECT_FALSE(test.a->GetDrawState().isPressed);
    test.screen.desktop->ReleaseButton(right);
    EXPECT_EQ(test.Take(), "a:right ");
}

GUI_TEST(Routing, DisabledControlLeavesThePressToItsParent)
{
    TestWindow test;
    ZyControl& panel = *test.a->GetParent();
    panel.OnClick.Connect(test.window, [&] { test.log += "panel "; });
    panel.SetTabStop(true);
    test.a->Enable(false);
    test.screen.Click(test.GetCentre(*test.a));
    EXPECT_TRUE(panel.IsFocusControl());
    test.a->Enable(true);
    test.a->SetReceivesMouse(false);
    test.screen.Click(test.GetCentre(*test.a));
    EXPECT_EQ(test.Take().find("a:click"), std::string::npos);
}

GUI_TEST(Routing, ChildrenThatAreSwitchedOffLoseMouseAndKeyboard)
{
    TestWindow test;
    const ZyPoint inA = test.GetCentre(*test.a);
    test.screen.desktop->MoveMouse(inA.x, inA.y);
    test.screen.desktop->PressButton(left);
    ASSERT_TRUE(test.a->IsPressed() && test.a->IsFocusControl());
    test.a->GetParent()->EnableChildren(false);
    EXPECT_FALSE(test.a->IsPressed());
    EXPECT_FALSE(test.a->HasCapture());
    EXPECT_FALSE(test.a->IsFocusControl());
}

GUI_TEST(Routing, LostControlGivesTheMouseBack)
{
    TestWindow test;
    const ZyPoint inA = test.GetCentre(*test.a), inB = test.GetCentre(*test.b);
    test.screen.desktop->MoveMouse(inA.x, inA.y);
    test.screen.desktop->PressButton(left);
    EXPECT_TRUE(test.a->HasCapture());
    test.a->GetParent()->RemoveChild(*test.a);
    test.screen.desktop->ReleaseButton(left);
    test.Take();
    test.screen.Click(inB);
    EXPECT_EQ(test.Take(), "b:enter b:focus b:click ");
}

GUI_TEST(Routing, ControlThatCannotBeUsedAnyLongerIsNotClicked)
{
    const std::function<void(ZyControl&)> ways[] = {[](ZyControl& control) { control.Show(false); },
                                                    [](ZyControl& control) { control.Enable(false); },
                                                    [](ZyControl& control) { control.GetParent()->Enable(false); }};
    for (const auto& way : ways)
    {
        TestWindow test;
        const ZyPoint inA = test.GetCentre(*test.a);
        test.screen.desktop->MoveMouse(inA.x, inA.y);
        test.screen.desktop->PressButton(left);
        way(*test.a);
        EXPECT_FALSE(test.a->GetDrawState().isHovered);
        test.screen.desktop->MoveMouse(inA.x + 1, inA.y);
        test.screen.desktop->ReleaseButton(left);
        EXPECT_EQ(test.Take().find("a:click"), std::string::npos);
        test.a->GetParent()->Enable(true);
        test.screen.Click(test.GetCentre(*test.b));
        EXPECT_NE(test.Take().find("b:click"), std::string::npos);
    }
}

GUI_TEST(Routing, MessageOfAnEditThatLosesTheFocusEndsThePress)
{
    struct Edit final : ZyControl
    {
        void OnFocusLost() override
        {
            if (message.GetResult() != ZyModalValue::None)
                return;
            ZyGuiThread::Post([this] {
                desktop->ReleaseButton(left);
                message.Close(ZyModalValue::Ok);
            });
            message.ShowModal(this);
        }
        ZyWindow message{"message", ZyWindow::Kind::Dialog};
        ZyMemoryDesktop* desktop = nullptr;
    };
    TestWindow test;
    Edit& edit = test.window.AddChild<Edit>();
    edit.message.SetSavesState(false);
    edit.desktop = test.screen.desktop;
    edit.SetSize({10, 10});
    edit.SetFocus();
    const ZyPoint inA = test.GetCentre(*test.a);
    test.screen.desktop->MoveMouse(inA.x, inA.y);
    test.screen.desktop->PressButton(left);
    EXPECT_EQ(edit.message.GetResult(), ZyModalValue::Ok);
    EXPECT_FALSE(test.a->HasCapture());
    EXPECT_TRUE(test.a->IsFocusControl());
}

GUI_TEST(Routing, HiddenControlGetsNoKeys)
{
    TestWindow test;
    test.a->SetFocus();
    for (Probe* probe : {test.b, test.a})
        probe->Show(false);
    test.Take();
    test.screen.desktop->PressKey('X', 'x');
    EXPECT_EQ(test.Take(), "");
    test.b->Show(true);
    test.screen.desktop->PressKey(ZyKeyTab);
    test.screen.desktop->PressKey('X', 'x');
    EXPECT_EQ(test.Take(), "b:focus b:'x' ");
}

GUI_TEST(Routing, UnwantedDoubleClickIsOneMorePress)
{
    TestWindow test;
    const ZyPoint centre = test.GetCentre(*test.a) - test.window.GetPosition();
    ZyNativeEvent press{.type = ZyNativeEvent::Type::ButtonDown, .x = centre.x, .y = centre.y};
    press.button = left;
    press.isDoubleClick = true;
    test.window.OfferEvent(press);
    EXPECT_TRUE(test.a->GetDrawState().isPressed);
    press.type = ZyNativeEvent::Type::ButtonUp;
    test.window.OfferEvent(press);
    EXPECT_EQ(test.Take(), "a:enter a:double a:click ");
}

GUI_TEST(Routing, WheelTurnsInSteps)
{
    for (const auto& [delta, steps] : {std::pair{240, 2}, {-120, -1}, {119, 1}, {-1, -1}, {0, 0}, {359, 2}, {-359, -2}})
    {
        ZyWheelEvent event;
        event.delta = delta;
        EXPECT_EQ(event.GetSteps(), steps) << delta;
    }
}

GUI_TEST(Routing, HelpComesForTheControlBelowTheMouse)
{
    TestWindow test;
    std::string helped;
    auto& showHelp = ZyWindowSystem::Get().GetServices().showHelp;
    EXPECT_FALSE(test.screen.desktop->PressKey(ZyKeyF1));
    showHelp = [&](const ZyControl& control) { helped += control.GetName().ToUTF8(); };
    const ZyPoint inB = test.GetCentre(*test.b);
    test.screen.desktop->MoveMouse(inB.x, inB.y);
    EXPECT_TRUE(test.screen.desktop->PressKey(ZyKeyF1));
    EXPECT_EQ(helped, "b");
    test.window.SetHasHelpKey(false);
    EXPECT_FALSE(test.screen.desktop->PressKey(ZyKeyF1));
    test.window.SetHasHelpKey(true);

    // Also for a key that the window took, but not for one that the focused control wanted.
    const auto ignore = [] {};
    test.window.OnKeyboardShortcut.Connect({ZyKeyF1, 0, false, true}, test.window, ignore);
    EXPECT_TRUE(test.screen.desktop->PressKey(ZyKeyF1));
    EXPECT_EQ(helped, "bb");
    test.window.OnKeyboardShortcut = {};
    test.a->OnKeyboardShortcut.Connect({ZyKeyF1}, test.window, ignore);
    EXPECT_TRUE(test.screen.desktop->PressKey(ZyKeyF1));
    EXPECT_EQ(helped, "bb");
    showHelp = nullptr;
}

GUI_TEST(Routing, HelpIsOfferedWhereThereIsSome)
{
    ZyControl panel;
    EXPECT_FALSE(panel.HasHelp());
    ZyControl& inner = panel.AddChild<ZyControl>();
    inner.SetHelp("Turn it.");
    EXPECT_TRUE(panel.HasHelp());
    panel.SetHelpContainer(true);
    EXPECT_FALSE(panel.HasHelp());
    panel.SetHelp("All about it.");
    EXPECT_TRUE(panel.HasHelp());
}

GUI_TEST(Routing, DialogBeginsWithItsFirstVisibleControl)
{
    MemoryDesktop screen;
    for (const bool isChosen : {false, true})
    {
        ZyWindow dialog("dialog", ZyWindow::Kind::Dialog);
        dialog.SetSavesState(false);
        ZyControl &hidden = dialog.AddChild<ZyControl>(), &shown = dialog.AddChild<ZyControl>(),
                  &other = dialog.AddChild<ZyControl>();
        for (ZyControl* control : {&hidden, &shown, &other})
            control->SetSize({10, 10});
        hidden.Show(false);
        if (isChosen)
            other.SetFocus();
        dialog.ShowModeless(nullptr);
        EXPECT_EQ(dialog.GetFocusControl(), isChosen ? &other : &shown);
        hidden.SetFocus();
        EXPECT_FALSE(hidden.IsFocusControl());
    }
}

GUI_TEST(Routing, PointerTellsWhatLiesBelow)
{
    struct Link final : ZyControl
    {
        ZyStdCursor GetCursor(ZyPoint, const ZyCursor*&) const override { return ZyStdCursor::Link; }
    };
    MemoryDesktop screen;
    ZyWindow window("pointers", ZyWindow::Kind::Application);
    window.SetSavesState(false);
    window.SetMinimalClientSize({200, 100});
    ZyControl& link = window.AddChild<Link>();
    link.SetSize({50, 50});
    link.AddChild<Label>();
    ZyControl& plain = window.AddChild<ZyControl>();
    plain.SetPosition({100, 0});
    plain.SetSize({50, 50});
    window.ShowModeless(nullptr);
    const auto& native = static_cast<const ZyMemoryDesktop::Window&>(*window.GetNativeWindow());
    const auto point = [&](const ZyControl& control) {
        const ZyPoint at = window.GetPosition() + control.GetWindowPosition();
        screen.desktop->MoveMouse(at.x + 5, at.y + 5);
        return native.GetCursor();
    };
    EXPECT_EQ(point(link), ZyNativeCursor::Link);
    screen.desktop->PressButton(left);
    point(plain);
    screen.desktop->PressKey(ZyKeyControl);
    EXPECT_EQ(native.GetCursor(), ZyNativeCursor::Link) << "The drag goes on.";
    screen.desktop->ReleaseButton(left);
    EXPECT_EQ(point(plain), ZyNativeCursor::Arrow);
    ZyWindowSystem::Get().SetGlobalCursor(ZyStdCursor::Wait);
    EXPECT_EQ(point(plain), ZyNativeCursor::Wait);
    ZyWindowSystem::Get().SetGlobalCursor({});

    ZyWindow other("other");
    other.SetSavesState(false);
    other.SetPosition({1500, 900});
    other.ShowModeless(nullptr);
    EXPECT_EQ(point(link), ZyNativeCursor::Arrow);
}

GUI_TEST(Routing, TabletLeavesThePointerAlone)
{
    TestWindow test;
    EXPECT_TRUE(test.a->SetMousePosition({3, 4}));
    EXPECT_EQ(test.window.GetMousePosition(), test.a->GetWindowPosition() + ZyPoint(3, 4));
    ZyWindowSystem::Get().SetTabletMode(true);
    EXPECT_FALSE(test.a->SetMousePosition({5, 5}));
    ZyWindowSystem::Get().SetTabletMode(false);
    EXPECT_EQ(test.window.GetMousePosition(), test.a->GetWindowPosition() + ZyPoint(3, 4));
}

GUI_TEST(Routing, FilesGoToTheNearestControlThatTakesThem)
{
    struct Target final : ZyControl
    {
        bool OnDropFiles(const std::vector<ZyString>& paths) override
        {
            files = paths;
            return true;
        }
        std::vector<ZyString> files;
    };
    MemoryDesktop screen;
    ZyWindow window("target");
    window.SetSavesState(false);
    window.SetMinimalClientSize({100, 100});
    Target& target = window.AddChild<Target>();
    target.SetSize({50, 50});
    target.AddChild<Label>();
    window.ShowModeless(nullptr);
    const ZyPoint at = target.GetWindowPosition() + ZyPoint{2, 2};
    const ZyNativeEvent drop{.type = ZyNativeEvent::Type::DropFiles, .x = at.x, .y = at.y, .files = {"/a b.wav"}};
    const ZyNativeEvent drag{.type = ZyNativeEvent::Type::DragFiles, .x = at.x, .y = at.y};
    const ZyNativeEvent dragBeside{.type = ZyNativeEvent::Type::DragFiles, .x = at.x + 60, .y = at.y};
    const auto& native = static_cast<const ZyMemoryDesktop::Window&>(*window.GetNativeWindow());
    EXPECT_FALSE(native.AcceptsFiles() || window.OfferEvent(drag) || window.OfferEvent(drop));
    target.SetAcceptsFiles(true);
    EXPECT_TRUE(native.AcceptsFiles() && window.OfferEvent(drag) && window.OfferEvent(drop));
    EXPECT_FALSE(window.OfferEvent(dragBeside));
    EXPECT_EQ(target.files, std::vector<ZyString>{"/a b.wav"});
}

GUI_TEST(Routing, NamesLeadFromTheWindowDown)
{
    ZyControl main("main");
    EXPECT_EQ(main.AddChild<ZyControl>("panel").AddChild<ZyControl>("knob").GetQualifiedName(56), "main_panel_knob");
    EXPECT_EQ(main.GetChildren().front()->GetQualifiedName(3), "mai_pan");
}

namespace
{
/// Writes down the course of each press, and what else a control is told.
struct Recorder final : ZyControl
{
    Recorder() { SetMinimalClientSize({60, 40}); }

    bool Write(const std::string& what, const ZyMouseEvent& event)
    {
        log += what + (event.IsRight() ? "-right " : " ") + std::to_string(event.position.x) + "," +
               std::to_string(event.position.y) + " ";
        return true;
    }
    bool OnPress(const ZyMouseEvent& event) override { return Write("press", event); }
    bool OnDrag(const ZyMouseEvent& event) override { return Write("drag", event); }
    bool OnRelease(const ZyMouseEvent& event) override { return Write("release", event); }
    void OnCaptureLost() override { log += "lost "; }
    void OnStyleChanged() override { log += "style "; }
    void OnJoinWindow() override { log += GetWindow() ? "join " : "? "; }
    void OnLeaveWindow() override { log += GetWindow() ? "leave " : "? "; }
    std::string Take() { return std::exchange(log, {}); }

    std::string log;
};
} // namespace

GUI_TEST(Routing, DragCountsFromTheControlAndKeepsOtherButtonsOut)
{
    TestDesktop ui;
    Recorder& control = ui.Show<Recorder>();
    control.Take();
    ui.Move(control, {3, 4});
    ui.Press();
    ui.Press(ZyMouseButton::Right);
    ui.Release(ZyMouseButton::Right);
    ui.Move(control, {-300, 5});
    ui.Release();
    ui.Move(control, {6, 7});
    EXPECT_EQ(control.Take(), "press 3,4 drag -300,5 release -300,5 ");
}

GUI_TEST(Routing, OneButtonAtATimeWhateverTheHandDoes)
{
    /// Doesn't care for the middle button, so that another one may take its place.
    struct Pressed final : ZyControl
    {
        Pressed() { SetMinimalClientSize({60, 40}); }
        bool OnPress(const ZyMouseEvent& event) override
        {
            EXPECT_EQ(std::exchange(held, event.button), ZyMouseButton::None);
            return !event.IsMiddle();
        }
        bool OnDrag(const ZyMouseEvent& event) override
        {
            EXPECT_EQ(event.button, held);
            return true;
        }
        bool OnRelease(const ZyMouseEvent& event) override
        {
            EXPECT_EQ(std::exchange(held, ZyMouseButton::None), event.button);
            ++releases;
            return true;
        }
        void OnCaptureLost() override { EXPECT_EQ(std::exchange(held, ZyMouseButton::None), ZyMouseButton::Middle); }

        ZyMouseButton held = ZyMouseButton::None;
        int releases = 0;
    };
    constexpr std::array buttons{ZyMouseButton::Left, ZyMouseButton::Middle, ZyMouseButton::Right};
    TestDesktop ui;
    Pressed& control = ui.Show<Pressed>();
    std::mt19937 random;
    std::set<ZyMouseButton> down;
    for (int step = 0; step < 2000; ++step)
    {
        if (const auto choice = random() % 4; choice == buttons.size())
            ui.MoveOnScreen(control.ToScreen({static_cast<int>(random() % 50), 5}));
        else if (down.erase(buttons[choice]) > 0)
            ui.Release(buttons[choice]);
        else
        {
            down.insert(buttons[choice]);
            ui.Press(buttons[choice]);
        }
        if (down.empty())
        {
            EXPECT_EQ(control.held, ZyMouseButton::None);
            EXPECT_FALSE(ZyWindowSystem::Get().IsMouseHeld());
        }
    }
    EXPECT_GT(control.releases, 200);
}

GUI_TEST(Routing, PressWithoutReleaseEndsAsLostCapture)
{
    for (const std::string_view way : {"hide", "disable", "dialog", "close", "remove"})
    {
        TestDesktop ui;
        Recorder& control = ui.Show<Recorder>();
        ui.Move(control);
        ui.Press();
        control.Take();
        ZyWindow dialog("dialog", ZyWindow::Kind::Dialog);
        std::unique_ptr<ZyControl> removed;
        if (way == "hide")
            control.Show(false);
        else if (way == "disable")
            control.Enable(false);
        else if (way == "dialog")
            dialog.ShowModeless(&control);
        else if (way == "close")
            ui.window.Close();
        else
            removed = ui.window.RemoveChild(control);
        ui.Settle();
        EXPECT_FALSE(ZyWindowSystem::Get().IsMouseHeld()) << way << ": another program may get the release.";
        ui.Release();
        EXPECT_EQ(control.Take(), removed ? "lost leave " : "lost ") << way;
        EXPECT_FALSE(control.IsPressed()) << way;
    }
}

GUI_TEST(Routing, APressEndsWithItsWindow)
{
    TestDesktop ui;
    auto other = std::make_unique<ZyWindow>("other");
    other->SetSavesState(false);
    other->ShowModeless(nullptr);
    ui.Move(*other);
    ui.Press();
    EXPECT_TRUE(ZyWindowSystem::Get().IsMouseHeld());
    other.reset();
    ui.Settle();
    EXPECT_FALSE(ZyWindowSystem::Get().IsMouseHeld());
}

GUI_TEST(Routing, APressOfTheWindowItselfOutlastsAClickInIt)
{
    TestDesktop ui;
    const Recorder& control = ui.window.AddChild<Recorder>();
    ui.Open();
    ui.Move(ui.window, {ui.window.GetSize().x - 2, 2});
    ui.Press(ZyMouseButton::Middle);
    ui.Click(control);
    ui.MoveOnScreen({-10, -10});
    EXPECT_TRUE(ZyWindowSystem::Get().IsMouseHeld());
    ui.Release(ZyMouseButton::Middle);
    EXPECT_FALSE(ZyWindowSystem::Get().IsMouseHeld());
}

GUI_TEST(Routing, APressHasOneOwnerWhichAlwaysGetsItsEnd)
{
    const ZyNativeEvent focusLost{ZyNativeEvent::Type::Focus}, moveWithoutButton{ZyNativeEvent::Type::MouseMove};
    const struct
    {
        const char* what;
        std::function<void(const TestDesktop& ui, ZyWindow& window)> happens;
        const char* heard;
    } cases[] = {
        {"another program takes the focus", [&](const TestDesktop&, ZyWindow& window) { window.OfferEvent(focusLost); },
         "drag 5,5 release 5,5 "},
        {"a window closes, which blocks clicks for a moment",
         [](const TestDesktop&, ZyWindow&) { ZyWindowSystem::Get().GuardClicks(); }, "drag 5,5 release 5,5 "},
        {"the mouse is switched off",
         [](const TestDesktop&, ZyWindow&) { ZyWindowSystem::Get().SetInputEnabled(false, true); }, "lost "},
        {"somebody else got the release",
         [&](const TestDesktop&, ZyWindow& window) { window.OfferEvent(moveWithoutButton); }, "lost "},
    };
    for (const auto& [what, happens, heard] : cases)
    {
        TestDesktop ui;
        ZyWindow other("other");
        other.SetSavesState(false);
        other.SetPosition({1200, 800});
        other.SetCentersOnScreen(false);
        Recorder& elsewhere = other.AddChild<Recorder>();
        other.SetOverlayControl(&elsewhere);
        other.ShowModeless(nullptr);
        Recorder& control = ui.Show<Recorder>();
        ui.Move(control, {3, 4});
        ui.Press();
        control.Take();
        happens(ui, ui.window);
        ui.Move(control, {5, 5});
        ui.Release();
        EXPECT_EQ(control.Take(), heard) << what;
        ZyWindowSystem::Get().SetInputEnabled(true, true);
        elsewhere.Take();
        ui.Click(elsewhere, {1, 1});
        EXPECT_EQ(elsewhere.Take(), "press 1,1 release 1,1 ") << what;
    }
}

GUI_TEST(Routing, AReleaseThatFailsLetsGoOfTheMouse)
{
    struct Broken final : ZyControl
    {
        bool OnRelease(const ZyMouseEvent&) override { throw ZyException("broken release"); }
    };
    TestDesktop ui;
    Broken& control = ui.Show<Broken>();
    control.SetMinimalClientSize({60, 40});
    ui.window.MeasureAgain();
    const ExpectedError thrown("broken release");
    ui.Click(control);
    EXPECT_FALSE(control.HasCapture());
}

GUI_TEST(Routing, FloatingControlIsPressedWhereItLiesOnTop)
{
    TestDesktop ui;
    Recorder& below = ui.Show<Recorder>();
    Recorder& above = ui.window.AddChild<Recorder>();
    above.SetFloating(true);
    above.SetPosition(below.GetWindowPosition());
    above.SetSize({20, 20});
    const auto findPressed = [&] {
        below.Take();
        above.Take();
        ui.Click(below, {5, 5});
        return std::string(below.Take().empty() ? "" : "below") + (above.Take().empty() ? "" : "above");
    };
    EXPECT_EQ(findPressed(), "above");
    above.SetReceivesMouse(false);
    EXPECT_EQ(findPressed(), "below");
    above.SetReceivesMouse(true);
    ui.window.AddChild(ui.window.RemoveChild(below)); // Now it is the later one.
    ui.window.SetOverlayControl(&below);
    ui.window.Relayout();
    EXPECT_EQ(findPressed(), "below");
}

GUI_TEST(Routing, ControlsHearOfTheirWindowAndItsStyle)
{
    struct RoomyStyle final : ZyStyle
    {
        ZySize Scale(ZySize size) const override { return size + size; }
    };
    TestDesktop ui;
    auto panel = std::make_unique<ZyControl>();
    Recorder& inner = panel->AddChild<Recorder>();
    EXPECT_EQ(inner.Take(), "");
    ui.window.AddChild(std::move(panel));
    ui.Open();
    EXPECT_EQ(inner.Take(), "style join ");

    const int width = inner.GetMinimalSize().x;
    ZyWindowSystem::Get().SetDefaultStyle(std::make_unique<RoomyStyle>());
    EXPECT_EQ(inner.Take(), "style ");
    EXPECT_GE(inner.GetMinimalSize().x, width + 60);
    ZyWindowSystem::Get().SetDefaultStyle(nullptr);
}

GUI_TEST(Routing, FailuresOfInputAreReported)
{
    struct Broken final : ZyControl
    {
        bool OnKeyDown(const ZyKeyEvent&) override { throw ZyException("broken key"); }
    };
    TestDesktop ui;
    Broken& control = ui.Show<Broken>();
    control.SetSize({10, 10});
    control.SetFocus();
    const ExpectedError thrown("broken key"), unshown("nobody shows it");
    ui.Key('A');
    control.ShowError("nobody shows it");
}

GUI_TEST(Routing, InputThatIsSwitchedOffReachesNoControl)
{
    TestWindow test;
    test.screen.Move(*test.a);
    test.screen.Press();
    ZyWindowSystem::Get().SetInputEnabled(false, true);
    test.screen.Release();
    EXPECT_FALSE(test.a->IsPressed() || test.a->HasCapture());
    test.Take();
    test.screen.Click(*test.b);
    test.screen.Type("x");
    EXPECT_EQ(test.Take(), "a:'x' ");

    ZyWindowSystem::Get().SetInputEnabled(true, false);
    test.screen.Click(*test.b);
    test.screen.Type("x");
    EXPECT_EQ(test.Take(), "b:enter b:focus b:click ");
    ZyWindowSystem::Get().SetInputEnabled(true, true);
}

GUI_TEST(Routing, ForwardedEventsKeepTheirPlaceOnTheScreen)
{
    TestWindow test;
    test.window.MoveToFitScreen({300, 200});
    ZyWindow popup("popup", ZyWindow::Kind::Popup);
    popup.SetPosition({350, 400});
    for (const auto type : {ZySystemEvent::ButtonDown, ZySystemEvent::ButtonUp})
        popup.ForwardEvent(test.window, {type, test.GetCentre(*test.b) - popup.GetPosition(), 0, ZyMouseButton::Left});
    EXPECT_TRUE(test.Take().ends_with("b:click "));
}

GUI_TEST(Routing, ShortcutsCanBeCancelledAndDisconnected)
{
    TestWindow test;
    ZyOnKeyboardShortcut shortcuts;
    for (Probe* probe : {test.a, test.b})
        shortcuts.Connect({'S'}, *probe, [probe] { probe->Write("S"); });
    shortcuts.Post({{}, {'S'}});
    shortcuts.CancelPosted();
    shortcuts.Post({{}, {'S'}});
    shortcuts.Disconnect(*test.a);
    EXPECT_EQ(test.Take(), "b:S ");
}
