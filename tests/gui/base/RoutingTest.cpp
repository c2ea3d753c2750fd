// The way of mouse and keys to the controls of a window.

#include "platform/ZyKey.h"

#include "TestWindow.h"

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
    panel.OnClick.Connect(test.window, [&](const ZyOnClickParams&) { test.log += "panel "; });
    panel.SetTabStop(true);
    test.a->Enable(false);
    test.screen.Click(test.GetCentre(*test.a));
    EXPECT_TRUE(panel.IsFocusControl());
    test.a->Enable(true);
    test.a->SetReceivesMouse(false);
    test.screen.Click(test.GetCentre(*test.a));
    EXPECT_EQ(test.Take().find("a:click"), std::string::npos);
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

    // Also for a key that the window took, but not for one that the focused control wanted.
    const auto ignore = [](const ZyOnKeyboardShortcutParams&) {};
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
    EXPECT_FALSE(window.OfferEvent(drop));
    target.SetAcceptsFiles(true);
    EXPECT_TRUE(window.OfferEvent(drop));
    EXPECT_EQ(target.files, std::vector<ZyString>{"/a b.wav"});
}

GUI_TEST(Routing, NamesLeadFromTheWindowDown)
{
    ZyControl main("main");
    EXPECT_EQ(main.AddChild<ZyControl>("panel").AddChild<ZyControl>("knob").GetQualifiedName(56), "main_panel_knob");
    EXPECT_EQ(main.GetChildren().front()->GetQualifiedName(3), "mai_pan");
}
