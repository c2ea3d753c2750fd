#include "core/ZyException.h"
#include "gui/base/ZyControlInvalidator.h"
#include "platform/ZyKey.h"
#include "platform/ZyNestedLoop.h"
#include "platform/ZyTimer.h"
#include "support/ErrorReports.h"
#include "support/Snapshot.h"

#include "TestWindow.h"

#include <stdexcept>
#include <thread>

GUI_TEST(Window, ClickCountsOnlyWhereItBegan)
{
    TestWindow test;
    test.screen.Click(test.GetCentre(*test.a));
    EXPECT_EQ(test.Take(), "a:enter a:click ");

    const ZyPoint inB = test.GetCentre(*test.b);
    test.screen.desktop->PressButton(ZyNativeEvent::LeftButton);
    test.screen.desktop->MoveMouse(inB.x, inB.y);
    test.screen.desktop->ReleaseButton(ZyNativeEvent::LeftButton);
    test.screen.desktop->MoveMouse(inB.x + 1, inB.y);
    EXPECT_EQ(test.Take(), "a:leave b:enter ");
}

GUI_TEST(Window, DisabledControlHearsNothing)
{
    TestWindow test;
    test.a->Enable(false);
    test.screen.Click(test.GetCentre(*test.a));
    EXPECT_EQ(test.Take().find("a:click"), std::string::npos);
    test.a->Enable(true);
    test.a->GetParent()->EnableChildren(false);
    EXPECT_FALSE(test.a->IsEnabled());
    test.a->SetIndependent(true);
    EXPECT_TRUE(test.a->IsEnabled());
    test.a->GetParent()->Enable(false);
    EXPECT_FALSE(test.a->IsEnabled());
}

GUI_TEST(Window, TabWalksAndKeysReachTheFocus)
{
    TestWindow test;
    EXPECT_TRUE(test.a->IsFocusControl());
    EXPECT_TRUE(test.screen.desktop->PressKey(ZyKeyTab));
    EXPECT_TRUE(test.screen.desktop->PressKey('Z', U'ž'));
    test.screen.desktop->PressKey(ZyKeyTab);
    EXPECT_EQ(test.Take(), "b:focus b:'ž' a:focus ");
    test.a->Show(false);
    EXPECT_TRUE(test.b->IsFocusControl());
    test.b->GetParent()->RemoveChild(*test.b);
    EXPECT_EQ(test.window.GetFocusControl(), nullptr);
}

GUI_TEST(Window, TheFocusIsMarkedWhileTheUserWorksWithTheKeys)
{
    TestWindow test;
    ZyControl& unseen = *test.a->GetParent();
    unseen.SetControlType(ZyControlType::Empty);
    unseen.SetTabStop(true);
    test.b->SetFocusedByClick(false);
    EXPECT_TRUE(test.a->GetDrawState().isFocused);
    const Snapshot marked(test.window);
    test.screen.Click(test.GetCentre(*test.a));
    EXPECT_FALSE(test.a->GetDrawState().isFocused);
    EXPECT_FALSE(Snapshot(test.window) == marked);
    test.screen.desktop->PressKey(ZyKeySpace); // The host plays.
    EXPECT_FALSE(test.a->GetDrawState().isFocused);
    test.screen.Click(test.GetCentre(*test.b));
    EXPECT_TRUE(test.a->IsFocusControl());
    for (const Probe* next : {test.b, test.a})
    {
        test.screen.desktop->PressKey(ZyKeyTab);
        EXPECT_TRUE(next->GetDrawState().isFocused) << "not the panel, on which nothing would show";
    }
}

GUI_TEST(Window, ShortcutsAreFoundFromTheFocusUpwards)
{
    TestWindow test;
    std::string calls;
    const auto connect = [&](ZyControl& control, const ZyKeyboardShortcut& shortcut, char name) {
        control.OnKeyboardShortcut.Connect(shortcut, test.window, [&calls, name] { calls += name; });
    };
    connect(test.window, {'S', ZySystemEvent::Control}, 'w');
    connect(*test.a, {'S', ZySystemEvent::Control}, 'a');
    connect(*test.a, {'S', ZySystemEvent::Control, true}, 'p');
    connect(test.window, {'P', 0, false, true}, 'v');
    test.a->SetFocus();
    const auto press = [&](std::uint32_t key, std::uint8_t modifiers) {
        test.screen.desktop->HoldModifiers(modifiers);
        const bool isWanted = test.screen.desktop->PressKey(key);
        EXPECT_EQ(test.screen.desktop->ReleaseKey(key), isWanted);
        RunPosted();
        return std::exchange(calls, {});
    };
    EXPECT_EQ(press('S', ZySystemEvent::Control), "ap");
    EXPECT_EQ(press('S', ZySystemEvent::Control | ZySystemEvent::Shift), "p");
    EXPECT_EQ(press('P', 0), "v");
    EXPECT_EQ(press('X', 0), "");
    test.b->SetFocus();
    EXPECT_EQ(press('S', ZySystemEvent::Control), "w");
}

GUI_TEST(Window, DialogBlocksItsOwnerAndReturnsItsAnswer)
{
    TestWindow test;
    ZyWindow dialog("dialog");
    dialog.SetSavesState(false);
    std::optional<ZyModalValue> answer;
    ZyGuiThread::Post([&] {
        test.screen.Click(test.GetCentre(*test.a));
        EXPECT_EQ(test.screen.desktop->GetActiveWindow(), dialog.GetNativeWindow());
        dialog.Close(ZyModalValue{7});
        dialog.Close(ZyModalValue{8});
        EXPECT_EQ(answer, std::nullopt);
    });
    answer = dialog.ShowModal(test.a);
    EXPECT_EQ(answer, ZyModalValue{7});
    EXPECT_EQ(test.Take().find("click"), std::string::npos);

    // The click that closed the dialog doesn't reach what lay below it.
    test.screen.Click(test.GetCentre(*test.a));
    EXPECT_EQ(test.Take().find("click"), std::string::npos);
    test.screen.Advance(100ms);
    test.screen.Click(test.GetCentre(*test.a));
    EXPECT_NE(test.Take().find("click"), std::string::npos);
}

GUI_TEST(Window, ClosesWhateverIsThrownMeanwhile)
{
    const FailOnErrorReports reports;
    const ExpectedError error("The notes can't be saved.");
    TestDesktop ui;
    ZyWindow notes("notes");
    notes.OnClose.Connect(notes, [] { throw ZyException("The notes can't be saved."); });
    auto dialog = std::make_unique<ZyWindow>("dialog", ZyWindow::Kind::Dialog);
    ui.WhenModal([&](ZyWindow&) {
        notes.ShowBeside(*dialog);
        dialog->OfferEvent({.type = ZyNativeEvent::Type::Close});
    });
    dialog->ShowModal(nullptr);
    EXPECT_FALSE(dialog->IsOnScreen());
    dialog->ShowModeless(nullptr);
    notes.ShowBeside(*dialog);
    dialog.reset();
    EXPECT_FALSE(notes.IsOpen());
}

GUI_TEST(Window, DialogMayShowTheWindowAgainFromWhichItWasOpened)
{
    TestWindow test;
    ZyWindow dialog("dialog");
    dialog.SetSavesState(false);
    dialog.ShowModeless(test.a);
    test.window.ShowModeless(&dialog);
    EXPECT_EQ(test.window.GetOwner(), nullptr);
    EXPECT_TRUE(dialog.IsOpen());
}

namespace
{
/// Writes down when it hears of a release, and when its window loses the keyboard.
struct Releases final : ZyControl
{
    Releases() { SetSize({20, 20}); }
    bool OnKeyUp(const ZyKeyEvent&) override
    {
        log += "key ";
        return true;
    }
    bool OnWindowEvent(ZySystemEvent& event) override
    {
        log += event.type == ZySystemEvent::WindowFocus && !event.gained ? "window " : "";
        return false;
    }
    std::string log;
};
} // namespace

// awesome and dwm give a window the keyboard because the mouse is there.
GUI_TEST(Window, BlockedWindowOnlyLetsGoOfKeys)
{
    using Type = ZyNativeEvent::Type;
    TestWindow test;
    auto& focused = test.a->AddChild<Releases>();
    focused.SetFocus();
    ZyWindow dialog("dialog");
    dialog.SetSavesState(false);
    dialog.ShowModeless(test.a);
    focused.log.clear();
    test.window.OfferEvent({.type = Type::KeyUp, .key = 'X'});
    EXPECT_EQ(focused.log, "key ");
    test.b->SetFocus();
    test.Take();
    EXPECT_FALSE(test.window.OfferEvent({.type = Type::KeyDown, .key = ZyKeyTab}));
    EXPECT_FALSE(test.window.OfferEvent({.type = Type::Character, .character = 'x'}));
    EXPECT_EQ(test.Take(), "");
}

// Else xfwm4 would first give it to a window of its own choice.
GUI_TEST(Window, OwnerGetsTheKeyboardBeforeItsDialogGoes)
{
    TestWindow test;
    ZyWindow dialog("dialog");
    dialog.SetSavesState(false);
    auto& focused = dialog.AddChild<Releases>();
    dialog.ShowModeless(test.a);
    focused.SetFocus();
    dialog.Close();
    EXPECT_EQ(focused.log, "window ");
    EXPECT_EQ(test.screen.desktop->GetActiveWindow(), test.window.GetNativeWindow());
}

GUI_TEST(Window, OwnerGetsTheKeyboardFromADialogThatClosesBeforeTheDesktopShowsIt)
{
    TestWindow test;
    ZyWindow dialog("dialog"), progress("progress");
    dialog.SetSavesState(false);
    progress.SetSavesState(false);
    test.screen.desktop->SetBusy(true);
    dialog.ShowModeless(test.a);
    ZyGuiThread::Post([&] {
        test.screen.desktop->SetBusy(false);
        progress.Close();
    });
    progress.ShowModal(&dialog);
    EXPECT_EQ(test.screen.desktop->GetActiveWindow(), dialog.GetNativeWindow());
}

GUI_TEST(Window, OwnerGetsTheKeyboardFromADialogThatClosesWithItsOwn)
{
    TestWindow test;
    ZyWindow dialog("dialog"), message("message");
    dialog.SetSavesState(false);
    message.SetSavesState(false);
    dialog.ShowModeless(test.a);
    message.ShowModeless(&dialog);
    dialog.Close();
    EXPECT_EQ(test.screen.desktop->GetActiveWindow(), test.window.GetNativeWindow());
}

GUI_TEST(Window, DialogOpensAgainWhileItsOwnerGetsTheKeyboard)
{
    struct Opener final : ZyControl
    {
        bool OnWindowEvent(ZySystemEvent& event) override
        {
            if (event.type == ZySystemEvent::WindowFocus && event.gained)
                dialog.ShowModeless(this);
            return false;
        }
        ZyWindow dialog{"dialog"};
    };
    TestWindow test;
    auto& opener = test.a->AddChild<Opener>();
    opener.SetSize({20, 20});
    opener.SetFocus();
    opener.dialog.SetSavesState(false);
    opener.dialog.ShowModeless(&opener);
    opener.dialog.Close();
    EXPECT_TRUE(opener.dialog.IsOpen() && opener.dialog.IsOnScreen());
}

GUI_TEST(Window, ClickThatEndsAMenuIsHeardBeforeTheCallReturns)
{
    struct Item final : ZyControl
    {
        bool OnRelease(const ZyMouseEvent&) override
        {
            GetWindow()->Close(ZyModalValue::Ok);
            return true;
        }
    };
    TestWindow test;
    bool isHeard = false;
    ZyWindow menu("menu", ZyWindow::Kind::Popup);
    Item& item = menu.AddChild<Item>();
    item.SetSize({50, 50});
    item.OnClick.Connect(test.window, [&] { isHeard = true; });
    ZyGuiThread::Post([&] { test.screen.Click(menu.GetPosition() + item.GetWindowPosition() + ZyPoint{25, 25}); });
    EXPECT_EQ(menu.ShowModal(&test.window), ZyModalValue::Ok);
    EXPECT_TRUE(isHeard);
}

GUI_TEST(Window, MenuGoesOnBesideItsSubmenu)
{
    TestWindow test;
    std::string log;
    ZyWindow menu("menu", ZyWindow::Kind::Popup), submenu("submenu", ZyWindow::Kind::Popup);
    Probe *item = nullptr, *inner = nullptr;
    for (const auto& [window, probe, x] : {std::tuple{&menu, &item, 300}, {&submenu, &inner, 400}})
    {
        *probe = &window->AddChild<Probe>(window->GetName(), log);
        (*probe)->SetSize({50, 50});
        window->SetPosition({x, 300});
    }
    menu.ShowModeless(&test.window);
    submenu.ShowBeside(menu);
    menu.Activate();
    test.screen.desktop->PressKey('K', 'k');
    test.screen.Click(test.GetCentre(*test.a));
    EXPECT_FALSE(menu.IsOpen() || submenu.IsOpen());
    EXPECT_EQ(std::exchange(log, {}), "menu:focus submenu:focus menu:'k' ");

    menu.ShowModeless(&test.window);
    submenu.ShowBeside(menu);
    test.screen.LetClickGuardPass();
    for (const Probe* probe : {item, inner})
        test.screen.Click(probe->GetWindow()->GetPosition() + probe->GetWindowPosition() + ZyPoint{25, 25});
    RunPosted();
    EXPECT_EQ(log, "menu:enter menu:leave submenu:enter menu:click submenu:click ");
    EXPECT_EQ(test.Take(), "");
}

namespace
{
/// A menu with its submenu, both open.
struct OpenMenus : TestDesktop
{
    OpenMenus()
    {
        Open();
        menu.ShowModeless(&window);
        submenu.ShowBeside(menu);
    }

    ZyWindow menu{"menu", ZyWindow::Kind::Popup}, submenu{"submenu", ZyWindow::Kind::Popup};
};
} // namespace

GUI_TEST(Window, MenusMakeWayForADialogThatOneOfThemOpens)
{
    OpenMenus ui;
    ZyWindow &menu = ui.menu, &submenu = ui.submenu;
    ZyWindow dialog("dialog", ZyWindow::Kind::Dialog);
    dialog.SetSavesState(false);
    for (ZyWindow* opener : {&menu, &submenu})
    {
        dialog.ShowModeless(opener);
        EXPECT_FALSE(menu.IsOnScreen() || submenu.IsOnScreen());
        ui.window.OfferEvent({.type = ZyNativeEvent::Type::Hide});
        EXPECT_TRUE(dialog.IsOpen()) << "It waits while the host is minimized.";
        ui.Key(ZyKeyEscape);
        EXPECT_FALSE(dialog.IsOpen());
        EXPECT_TRUE(menu.IsOnScreen() && submenu.IsOnScreen());
    }

    dialog.ShowModeless(&submenu);
    dialog.OfferEvent({.type = ZyNativeEvent::Type::Focus, .isGained = false});
    dialog.OfferEvent({.type = ZyNativeEvent::Type::Close});
    EXPECT_FALSE(menu.IsOpen() || submenu.IsOpen()) << "The user has turned to another program.";
}

GUI_TEST(Window, APressInAMenuEndsWhenThatMakesWay)
{
    OpenMenus ui;
    ui.Move(ui.menu);
    ui.Press();
    ZyWindow help("help", ZyWindow::Kind::Dialog);
    help.SetSavesState(false);
    help.ShowModeless(&ui.menu);
    ui.Release();
    EXPECT_FALSE(ZyWindowSystem::Get().IsMouseHeld()) << "The host would wait for the end of a gesture.";
}

GUI_TEST(Window, MenusWaitForTheLastOfTheirDialogs)
{
    OpenMenus ui;
    ZyWindow &menu = ui.menu, &submenu = ui.submenu;
    ZyWindow help("help", ZyWindow::Kind::Dialog);
    help.SetSavesState(false);
    help.ShowModeless(&menu);
    {
        ZyWindow message("message", ZyWindow::Kind::Dialog);
        message.SetSavesState(false);
        message.ShowModeless(&submenu);
        message.Close();
        EXPECT_FALSE(menu.IsOnScreen() || submenu.IsOnScreen());
        EXPECT_EQ(ui.desktop->GetActiveWindow(), help.GetNativeWindow());
        help.Close();
        EXPECT_TRUE(menu.IsOnScreen() && submenu.IsOnScreen());
        message.ShowModeless(&submenu);
    }
    EXPECT_FALSE(menu.IsOpen() || submenu.IsOpen()) << "Deleted, it gives nothing back.";
}

GUI_TEST(Window, OwnerAnsweredBelowItsDialogKeepsItsAnswer)
{
    MemoryDesktop screen;
    ZyWindow outer("outer", ZyWindow::Kind::Dialog), inner("inner", ZyWindow::Kind::Dialog);
    std::string closed;
    for (ZyWindow* window : {&outer, &inner})
    {
        window->SetSavesState(false);
        window->OnClose.Connect(*window, [&closed, window] { closed += window->GetName().ToUTF8() + " "; });
    }
    std::optional<ZyModalValue> innerAnswer;
    ZyGuiThread::Post([&] {
        ZyGuiThread::Post([&] {
            EXPECT_EQ(outer.ShowModal(nullptr), ZyModalValue::Cancel);
            outer.Close(ZyModalValue{7});
            EXPECT_FALSE(inner.IsOnScreen());
        });
        innerAnswer = inner.ShowModal(&outer);
    });
    EXPECT_EQ(outer.ShowModal(nullptr), ZyModalValue{7});
    EXPECT_EQ(innerAnswer, ZyModalValue::Cancel);
    EXPECT_EQ(closed, "inner outer ");
}

GUI_TEST(Window, DesktopClosesAnyWindowButBelowADialog)
{
    MemoryDesktop screen;
    ZyWindow window("window"), dialog("dialog", ZyWindow::Kind::Dialog), menu("menu", ZyWindow::Kind::Popup);
    window.SetSavesState(false);
    window.SetConfirmsClose(true);
    dialog.SetSavesState(false);
    const auto close = [&] { window.OfferEvent({.type = ZyNativeEvent::Type::Close}); };
    window.ShowModeless(nullptr);
    dialog.ShowModeless(&window);
    close();
    EXPECT_TRUE(window.IsOpen() && dialog.IsOpen());
    window.OfferEvent({.type = ZyNativeEvent::Type::Lost});
    EXPECT_FALSE(window.IsOpen() || dialog.IsOpen());

    window.ShowModeless(nullptr);
    menu.ShowModeless(&window);
    close();
    EXPECT_FALSE(window.IsOpen());
    ZyGuiThread::Post(close);
    EXPECT_EQ(window.ShowModal(nullptr), ZyModalValue::None);
}

GUI_TEST(Window, OutOfSightItKeepsItsDialogsUntilItsHostHidesIt)
{
    TestDesktop ui;
    ui.Open();
    ZyWindow dialog("dialog", ZyWindow::Kind::Dialog), inner("inner", ZyWindow::Kind::Dialog);
    ZyWindow menu("menu", ZyWindow::Kind::Popup);
    dialog.ShowModeless(&ui.window);
    inner.ShowModeless(&dialog);
    menu.ShowModeless(&inner);
    for (ZyWindow* const window : {&ui.window, &dialog, &inner})
        window->OfferEvent({.type = ZyNativeEvent::Type::Hide});
    EXPECT_TRUE(dialog.IsOpen() && inner.IsOpen());
    EXPECT_FALSE(menu.IsOpen()); // It lies above everything, on every workspace.
    ui.window.OfferEvent({.type = ZyNativeEvent::Type::HideByHost});
    EXPECT_FALSE(dialog.IsOpen() || inner.IsOpen());
}

GUI_TEST(Window, RefusedWindowFailsBeforeAnythingWaits)
{
    struct Refusal final : ZyDesktop
    {
        std::unique_ptr<ZyNativeWindow> CreateWindow(const ZyNativeWindow::Options&, ZyNativeWindowHandler&) override
        {
            throw std::runtime_error("refused");
        }
        ZyNativeRect GetWorkArea(int, int) const override { return {0, 0, 800, 600}; }
        ZyNativeRect GetPrimaryWorkArea() const override { return GetWorkArea(0, 0); }
        ZyNativeEvent GetMouse() const override { return {.type = ZyNativeEvent::Type::MouseMove}; }
        void SetMousePosition(int, int) override {}
        std::optional<std::string> ReadClipboard(const std::string&) override { return std::nullopt; }
        void WriteClipboard(const std::string&, std::string) override {}
    };
    ZyWindowSystem::Get().SetDesktop(std::make_unique<Refusal>());
    ZyWindow window("window");
    window.SetSavesState(false);
    EXPECT_THROW(window.ShowModal(nullptr), ZyException);
    EXPECT_FALSE(window.IsOpen());
    MemoryDesktop screen;
    window.ShowModeless(nullptr);
    EXPECT_TRUE(window.IsOnScreen());
}

GUI_TEST(Window, EveryClickTakesTheKeyboardFromTheHostButOpeningDoesNot)
{
    using Keys = ZyNativeWindow::Keys;
    TestWindow test(1);
    auto& native = static_cast<ZyMemoryDesktop::Window&>(*test.window.GetNativeWindow());
    EXPECT_TRUE(test.a->IsFocusControl());
    EXPECT_EQ(native.GetHeldKeys(), Keys::None);
    test.screen.Click(test.GetCentre(*test.b));
    EXPECT_EQ(native.GetHeldKeys(), Keys::Some);
    for (const auto& [isStop, isFocused] : {std::pair(true, true), {false, true}, {true, false}})
    {
        test.b->SetTabStop(isStop);
        test.b->SetFocusedByClick(isFocused);
        native.HoldKeyboard(Keys::None); // As hosts and window managers do.
        test.screen.Click(test.GetCentre(*test.b));
        EXPECT_EQ(native.GetHeldKeys(), Keys::Some) << isStop << isFocused;
    }
}

namespace
{
struct TextField final : ZyControl
{
    TextField() { SetSize({20, 20}); }
    bool IsTypedIn() const override { return true; }
};

/// Does something for a click, but has no use for the keyboard.
struct Switch final : ZyControl
{
    Switch()
    {
        SetSize({20, 20});
        SetTabStop(false);
    }
    bool OnPress(const ZyMouseEvent&) override { return true; }
};
} // namespace

GUI_TEST(Window, NeedsTheWholeKeyboardForTypingAndForWorkingByKeys)
{
    using Keys = ZyNativeWindow::Keys;
    TestWindow test(1);
    auto& native = static_cast<ZyMemoryDesktop::Window&>(*test.window.GetNativeWindow());
    test.screen.Click(test.GetCentre(*test.a));
    test.window.OfferEvent({.type = ZyNativeEvent::Type::KeyDown, .key = ZyKeyTab});
    EXPECT_TRUE(test.b->IsFocusControl());
    EXPECT_EQ(native.GetHeldKeys(), Keys::Most);
    test.screen.Click(test.GetCentre(*test.b));
    EXPECT_EQ(native.GetHeldKeys(), Keys::Some);
    auto& field = test.a->AddChild<TextField>();
    field.SetFocus();
    EXPECT_EQ(native.GetHeldKeys(), Keys::All);
    test.b->SetTabStop(false);
    test.screen.Click(test.GetCentre(*test.b));
    EXPECT_TRUE(field.IsFocusControl());
    EXPECT_EQ(native.GetHeldKeys(), Keys::Some);
}

GUI_TEST(Window, EscapeEnterAndAClickBesideTheFieldEndTypingWhereNoKeyClosesIt)
{
    TestWindow test(1);
    test.window.SetClosesOnEscape(false);
    test.window.OfferEvent({.type = ZyNativeEvent::Type::Focus, .isGained = true});
    auto& native = static_cast<ZyMemoryDesktop::Window&>(*test.window.GetNativeWindow());
    const auto isKeptFromHost = [&](std::uint32_t key) {
        return test.window.OfferEvent({.type = ZyNativeEvent::Type::KeyDown, .key = key});
    };
    auto& field = test.a->AddChild<TextField>();
    for (const std::uint32_t key : {ZyKeyEscape, ZyKeyEnter})
    {
        field.SetFocus();
        EXPECT_TRUE(isKeptFromHost(key));
        EXPECT_FALSE(field.HasFocus());
        test.window.OfferEvent({.type = ZyNativeEvent::Type::KeyUp, .key = 'S'}); // The last letter is let go late.
        EXPECT_EQ(native.GetHeldKeys(), ZyNativeWindow::Keys::All) << "The host would hear the rest of the key.";
        test.window.OfferEvent({.type = ZyNativeEvent::Type::KeyUp, .key = key});
        EXPECT_EQ(native.GetHeldKeys(), ZyNativeWindow::Keys::Some);
        EXPECT_FALSE(isKeptFromHost(ZyKeySpace));
        EXPECT_FALSE(isKeptFromHost(key)) << "once";
        EXPECT_TRUE(isKeptFromHost(ZyKeyTab));
        EXPECT_TRUE(test.b->HasFocus()) << "the next one behind the field";
    }
    test.b->SetTabStop(false);
    const ZyControl &inField = field.AddChild<Switch>(), &beside = test.b->AddChild<Switch>();
    test.window.Relayout();
    field.SetFocus();
    test.screen.Click(test.GetCentre(inField));
    EXPECT_TRUE(field.HasFocus());
    EXPECT_EQ(native.GetHeldKeys(), ZyNativeWindow::Keys::All);
    for (const ZyPoint place : {test.GetCentre(*test.b), test.GetCentre(beside)})
    {
        field.SetFocus();
        test.screen.Click(place);
        EXPECT_FALSE(field.HasFocus());
        EXPECT_EQ(native.GetHeldKeys(), ZyNativeWindow::Keys::Some);
    }
}

GUI_TEST(Window, AHeldKeyActsOnceButMovesAndTypesAgainAndAgain)
{
    struct KeyCounter final : ZyControl
    {
        explicit KeyCounter(bool takesText) : isText(takesText) { SetSize({20, 20}); }
        bool IsTypedIn() const override { return isText; }
        bool OnKeyDown(const ZyKeyEvent&) override { return ++count > 0; }
        bool OnCharacter(const ZyCharacterEvent&) override { return ++count > 0; }
        bool isText;
        int count = 0;
    };
    TestWindow test;
    auto &button = test.a->AddChild<KeyCounter>(false), &text = test.a->AddChild<KeyCounter>(true);
    const auto hold = [&](std::uint32_t key, char32_t character = 0) {
        for (int repeat = 0; repeat < 3; ++repeat)
            EXPECT_TRUE(test.screen.desktop->PressKey(key, character));
    };
    const struct
    {
        std::uint32_t key;
        char32_t character;
        int onButton, inText;
    } cases[]{{ZyKeyEnter, 0, 1, 3},     {ZyKeyEscape, 0, 1, 3}, {ZyKeySpace, U' ', 2, 6}, {ZyKeyDown, 0, 3, 3},
              {ZyKeyBackspace, 0, 3, 3}, {ZyKeyPageUp, 0, 3, 3}, {'A', U'a', 6, 6}};
    for (const auto& [key, character, onButton, inText] : cases)
    {
        SCOPED_TRACE(key);
        button.SetFocus();
        button.count = text.count = 0;
        hold(key, character);
        EXPECT_EQ(button.count, onButton);
        text.SetFocus();
        hold(key, character);
        EXPECT_EQ(text.count, onButton == inText ? inText : 0) << "It went down elsewhere.";
        test.screen.desktop->ReleaseKey(key);
        text.count = 0;
        hold(key, character);
        EXPECT_EQ(text.count, inText);
        test.screen.desktop->ReleaseKey(key);
    }
}

GUI_TEST(Window, AKeyBehindADeadOneOnlyTakesThatBackWhileSomebodyTypes)
{
    TestWindow test(1);
    test.window.SetClosesOnEscape(false);
    auto& field = test.a->AddChild<TextField>();
    field.SetFocus();
    const auto press = [&](bool dropsDeadKey) {
        return test.window.OfferEvent(
            {.type = ZyNativeEvent::Type::KeyDown, .key = ZyKeyEscape, .dropsDeadKey = dropsDeadKey});
    };
    EXPECT_TRUE(press(true));
    EXPECT_TRUE(field.HasFocus());
    EXPECT_TRUE(press(false));
    EXPECT_FALSE(field.HasFocus());
    EXPECT_FALSE(press(true)) << "The host would miss it.";
}

GUI_TEST(Window, EscapeGivesTheHostItsKeysBackFromWhoWorksWithThem)
{
    TestWindow test(1);
    test.window.SetClosesOnEscape(false);
    test.window.OfferEvent({.type = ZyNativeEvent::Type::Focus, .isGained = true});
    test.window.OfferEvent({.type = ZyNativeEvent::Type::KeyDown, .key = ZyKeyTab});
    EXPECT_FALSE(test.window.OfferEvent({.type = ZyNativeEvent::Type::KeyDown, .key = ZyKeyEscape}));
    test.window.OfferEvent({.type = ZyNativeEvent::Type::KeyUp, .key = ZyKeyEscape});
    const auto& native = static_cast<const ZyMemoryDesktop::Window&>(*test.window.GetNativeWindow());
    EXPECT_EQ(native.GetHeldKeys(), ZyNativeWindow::Keys::Some);
    EXPECT_TRUE(test.b->HasFocus());
}

// It may hand on its keys, or the display gives them to the editor because the mouse is there.
GUI_TEST(Window, EscapeTakesNoKeyboardFromAHostThatHasIt)
{
    TestWindow test(1);
    test.window.SetClosesOnEscape(false);
    for (const auto type : {ZyNativeEvent::Type::KeyDown, ZyNativeEvent::Type::KeyUp})
        EXPECT_FALSE(test.window.OfferEvent({.type = type, .key = ZyKeyEscape}));
    const auto& native = static_cast<const ZyMemoryDesktop::Window&>(*test.window.GetNativeWindow());
    EXPECT_EQ(native.GetHeldKeys(), ZyNativeWindow::Keys::None);
}

GUI_TEST(Window, TypingEndsWhenTheUserTurnsToTheHostButNotToAnotherProgram)
{
    TestWindow test(1);
    auto& field = test.a->AddChild<TextField>();
    field.SetFocus();
    test.window.OfferEvent({.type = ZyNativeEvent::Type::Focus});
    EXPECT_TRUE(field.HasFocus());
    test.window.OfferEvent({.type = ZyNativeEvent::Type::Focus, .isForHost = true});
    EXPECT_FALSE(field.HasFocus());
}

GUI_TEST(Window, NobodyGoesOnTypingInAnEditorThatTheHostHasClosed)
{
    TestWindow test(1);
    auto& field = test.a->AddChild<TextField>();
    for (const bool isOnlyHidden : {true, false})
    {
        SCOPED_TRACE(isOnlyHidden);
        field.SetFocus();
        if (isOnlyHidden)
            test.window.OfferEvent({.type = ZyNativeEvent::Type::HideByHost});
        else
        {
            test.window.Close();
            test.window.ShowEmbedded(1);
        }
        EXPECT_FALSE(field.HasFocus());
        const auto& native = static_cast<const ZyMemoryDesktop::Window&>(*test.window.GetNativeWindow());
        EXPECT_EQ(native.GetHeldKeys(), ZyNativeWindow::Keys::None);
    }
}

GUI_TEST(Window, MarksNoControlWhileTheUserWorksInTheHost)
{
    TestWindow test(1);
    test.screen.Click(test.GetCentre(*test.a));
    test.window.OfferEvent({.type = ZyNativeEvent::Type::KeyDown, .key = ZyKeyTab});
    EXPECT_TRUE(test.b->IsFocusMarked());
    test.window.OfferEvent({.type = ZyNativeEvent::Type::Focus, .isGained = false});
    EXPECT_FALSE(test.b->IsFocusMarked());
}

GUI_TEST(Window, EscapeEndsAPressBeforeItClosesTheWindow)
{
    TestWindow test;
    test.screen.Move(*test.a);
    test.screen.Press();
    test.screen.Key(ZyKeyEscape);
    test.screen.Release();
    EXPECT_EQ(test.Take().find("click"), std::string::npos);
    EXPECT_TRUE(test.window.IsOpen());

    test.window.SetClosesOnEscape(false);
    test.screen.Press();
    EXPECT_TRUE(test.screen.Key(ZyKeyEscape)) << "or a host would close the editor";
    test.screen.Release();
    EXPECT_FALSE(test.screen.Key(ZyKeyEscape));
    test.window.SetClosesOnEscape(true);
    test.screen.Key(ZyKeyEscape);
    EXPECT_FALSE(test.window.IsOpen());
}

GUI_TEST(Window, EscapeCancelsAndDestructionEndsTheCall)
{
    MemoryDesktop screen;
    auto window = std::make_unique<ZyWindow>("modal");
    window->SetSavesState(false);
    ZyGuiThread::Post([&] { screen.desktop->PressKey(ZyKeyEscape); });
    EXPECT_EQ(window->ShowModal(nullptr), ZyModalValue::Cancel);
    ZyGuiThread::Post([&] { window.reset(); });
    EXPECT_EQ(window->ShowModal(nullptr), ZyModalValue::None);
}

GUI_TEST(Window, OnlyWhatChangedIsPaintedAndPresented)
{
    TestWindow test;
    const int paintings = test.b->paintings;
    auto* native = static_cast<ZyMemoryDesktop::Window*>(test.window.GetNativeWindow());
    const std::size_t presented = native->GetPresentedPixelCount();
    test.a->Invalidate();
    test.a->Invalidate();
    RunPosted();
    EXPECT_EQ(test.b->paintings, paintings);
    const ZySize size = test.a->GetSize();
    EXPECT_EQ(native->GetPresentedPixelCount() - presented, static_cast<std::size_t>(size.x * size.y));
}

GUI_TEST(Window, OtherThreadsHaveAControlRedrawn)
{
    TestWindow test;
    ZyControlInvalidator invalidator(*test.a);
    const int paintings = test.a->paintings;
    std::thread([&] {
        for (int count = 0; count < 1000; ++count)
            invalidator.InvalidateAll();
    }).join();
    test.screen.Advance(120ms);
    EXPECT_EQ(test.a->paintings, paintings + 1);
}

GUI_TEST(Window, ActiveWindowIsTheOneThatBlocksTheOthers)
{
    TestWindow test;
    EXPECT_EQ(ZyWindowSystem::GetActiveWindow(), &test.window);
    ZyWindow menu("menu", ZyWindow::Kind::Popup);
    menu.ShowModeless(test.a);
    EXPECT_EQ(ZyWindowSystem::GetActiveWindow(), &menu);
    menu.Close();
    EXPECT_EQ(ZyWindowSystem::GetActiveWindow(), &test.window);
    test.window.Close();
    EXPECT_EQ(ZyWindowSystem::GetActiveWindow(), nullptr);
}

GUI_TEST(Window, GlobalCursorShowsWithoutAMoveOfTheMouse)
{
    TestWindow test;
    const auto& native = static_cast<ZyMemoryDesktop::Window&>(*test.window.GetNativeWindow());
    ZyWindowSystem::Get().SetGlobalCursor(ZyStdCursor::Wait);
    EXPECT_EQ(native.GetCursor(), ZyNativeCursor::Wait);
    ZyWindowSystem::Get().SetGlobalCursor(std::nullopt);
    EXPECT_EQ(native.GetCursor(), ZyNativeCursor::Arrow);
}

GUI_TEST(Window, FixedWindowKeepsItsSize)
{
    TestWindow test;
    const ZySize size = test.window.GetSize();
    test.window.SetResizable(false);
    test.screen.Drag(test.window, size - ZySize{1, 1}, size + ZySize{50, 50});
    test.window.Maximize();
    EXPECT_EQ(test.window.GetSize(), size);
    test.window.SetResizable(true);
    test.screen.Drag(test.window, size - ZySize{1, 1}, size + ZySize{50, 50});
    EXPECT_EQ(test.window.GetSize(), (size + ZySize{50, 50}));
}

GUI_TEST(Window, MovedClockCallsTimersAtTheirMoments)
{
    const ZyStoppedClock clock;
    const ZyClock::Time start = ZyClock::Now();
    std::string calls;
    const auto write = [&](const char* name) { calls += name + std::to_string((ZyClock::Now() - start) / 1ms) + " "; };
    ZyTimer quick([&] { write("quick"); }), slow([&] { write("slow"); });
    quick.Start(40s);
    slow.Start(100s);
    clock.Advance(119'999ms);
    EXPECT_EQ(std::exchange(calls, {}), "quick40000 quick80000 slow100000 ");
    clock.Advance(1ms);
    EXPECT_EQ(calls, "quick120000 ");
}

GUI_TEST(Window, StoppedClockLetsATestActWhereAnyLoopWouldWait)
{
    const ZyStoppedClock clock;
    ZyNestedLoop outer, inner;
    std::string order;
    clock.WhenIdle([&] {
        order += "idle ";
        if (order != "idle ")
            return inner.End(0);
        ZyGuiThread::Post([&] {
            order += "task ";
            inner.Run();
            outer.End(0);
        });
    });
    outer.Run();
    EXPECT_EQ(order, "idle task idle ");
}
