#include "RealDesktop.h"
#include "platform/ZyKey.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>

#include <fstream>
#include <future>

using Type = ZyNativeEvent::Type;
using Kind = ZyNativeWindow::Kind;

namespace
{

TEST_F(Desktop, TellsOfClicksDoubleClicksWheelAndLeaving)
{
    Recorder recorder;
    Open(recorder, {.bounds = {100, 50, 200, 100}});
    const std::string click = " mousedown 1 mouseup 1"; // Without the pauses of xdotool's.
    Input("mousemove 110 60 keydown ctrl click 3 keyup ctrl" + click + click + click + " click 5 mousemove 500 500");
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::MouseLeave) > 0; }));

    std::vector<std::string> log;
    for (const auto& event : recorder.GetEvents())
        if (event.type == Type::ButtonDown || event.type == Type::ButtonUp)
            log.push_back((event.type == Type::ButtonUp ? "up "
                           : event.isDoubleClick        ? "double "
                                                        : "down ") +
                          std::to_string(event.button) + " " + std::to_string(event.modifiers));
    EXPECT_THAT(log, testing::ElementsAre("down 4 20", "up 4 16", "down 1 1", "up 1 0", "double 1 1", "up 1 0",
                                          "down 1 1", "up 1 0"));
    const auto press = recorder.Find(Type::ButtonDown);
    EXPECT_EQ(press->x, 10);
    EXPECT_EQ(press->y, 10);
    EXPECT_EQ(recorder.Find(Type::Wheel)->wheel, -120);
}

TEST_F(Desktop, ADoubleClickChoosesNothingInWhatItsFirstHalfOpens)
{
    Recorder editor, menu;
    Open(editor, {.bounds = {100, 100, 300, 300}});
    editor.answer = [&](const ZyNativeEvent& event) {
        if (event.type != Type::ButtonUp)
            return;
        menu.window = m_desktop->CreateWindow({.kind = Kind::Popup, .bounds = {120, 120, 50, 50}}, menu);
        menu.window->Show();
    };
    OtherProgram hand;
    xcb_button_press_event_t event{};
    // Sent, as it has a time of its own, however long the menu takes.
    const auto click = [&](const Recorder& target, int corner, int place, int button) {
        event.detail = static_cast<xcb_button_t>(button);
        event.event = static_cast<xcb_window_t>(target.window->GetHandle());
        event.root_x = event.root_y = static_cast<std::int16_t>(place);
        event.event_x = event.event_y = static_cast<std::int16_t>(place - corner);
        for (const int type : {XCB_BUTTON_PRESS, XCB_BUTTON_RELEASE})
        {
            event.response_type = static_cast<std::uint8_t>(type);
            xcb_send_event(hand.connection, 0, event.event, 0, reinterpret_cast<const char*>(&event));
        }
        hand.Synchronize();
    };
    const auto countPresses = [&](int button, int place, xcb_timestamp_t pause) {
        event.time += 1000;
        click(editor, 100, 121, 1);
        EXPECT_TRUE(Becomes([&] { return menu.Count(Type::Expose) > 0; }));
        event.time += pause;
        click(menu, 120, place, button);
        EXPECT_TRUE(Becomes([&] { return menu.Count(Type::ButtonUp) == 1; }));
        const long presses = menu.Count(Type::ButtonDown);
        menu.Clear();
        Run([&] { menu.window.reset(); });
        return presses;
    };
    EXPECT_EQ(countPresses(1, 121, 100), 0);
    EXPECT_EQ(countPresses(3, 121, 100), 1);
    EXPECT_EQ(countPresses(1, 130, 100), 1) << "The user has gone to an item.";
    EXPECT_EQ(countPresses(1, 121, 500), 1);
}

TEST_F(Desktop, ADoubleClickIsOneWhateverOpensElsewhere)
{
    Recorder list, other;
    Open(list, {.bounds = {100, 100, 100, 100}});
    list.answer = [&](const ZyNativeEvent& event) {
        if (event.type != Type::ButtonUp || other.window)
            return;
        other.window = m_desktop->CreateWindow({.kind = Kind::Dialog, .bounds = {300, 300, 50, 50}}, other);
        other.window->Show();
    };
    Input("mousemove 120 120 mousedown 1 mouseup 1 mousedown 1 mouseup 1");
    EXPECT_TRUE(
        Becomes([&] { return std::ranges::count(list.GetEvents(), true, &ZyNativeEvent::isDoubleClick) == 1; }));
}

TEST_F(Desktop, TellsOfKeysAndTheirCharacters)
{
    Recorder recorder;
    Open(recorder, {.kind = Kind::Dialog, .bounds = {0, 0, 200, 100}});
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::Focus) > 0; }));
    // F5 and the keypad's plus go by their codes: by their names xdotool may hold Alt with them.
    Input("key a shift+b 71 Left ctrl+c comma 86");
    ASSERT_EQ(std::system("setxkbmap fr"), 0);
    Input("key 11 keydown 108 key 26 keyup 108 key Escape"); // The keys of 2, AltGr and E.
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::KeyDown) > 0 && recorder.GetLast().key == ZyKeyEscape; }));

    std::u32string typed;
    std::vector<std::uint32_t> keys;
    for (const auto& event : recorder.GetEvents())
        if (event.type == Type::Character)
            typed += event.character;
        else if (event.type == Type::KeyDown && event.key != 0)
            keys.push_back(event.key);
    EXPECT_EQ(typed, U"aB,+é€");
    EXPECT_THAT(keys, testing::ElementsAre('A', ZyKeyShift, 'B', ZyKeyF1 + 4, ZyKeyLeft, ZyKeyControl, 'C', ZyKeyComma,
                                           ZyKeyAdd, '2', 'E', ZyKeyEscape));
}

TEST_F(Desktop, ShowsWhatIsPresented)
{
    Recorder recorder;
    auto& window = Open(recorder, {.bounds = {20, 30, 64, 32}});
    std::vector<std::uint32_t> pixels(64 * 32, 0xFF102030);
    OtherProgram observer;
    Run([&] {
        window.Present(pixels.data(), 64, 32, {0, 0, 64, 32});
        std::ranges::fill(pixels, 0xFF405060);
        window.Present(pixels.data(), 64, 32, {10, 10, 5, 1000});
    });
    Run([&] { m_desktop->GetMouse(); });
    EXPECT_EQ(observer.GetPixel(20 + 9, 30 + 10), 0x102030u);
    EXPECT_EQ(observer.GetPixel(20 + 10, 30 + 10), 0x405060u);
    EXPECT_EQ(observer.GetPixel(20 + 14, 30 + 31), 0x405060u);
    EXPECT_EQ(observer.GetPixel(20 + 15, 30 + 31), 0x102030u);
}

TEST_F(Desktop, AMenuHearsOfTheMouseEverywhereAndOfKeys)
{
    Recorder editor, menu, submenu;
    Open(editor, {.bounds = {100, 100, 300, 300}});
    auto& parent = Open(menu, {.kind = Kind::Popup, .bounds = {120, 120, 50, 50}});
    auto& child = Open(submenu, {.kind = Kind::Popup, .bounds = {170, 120, 50, 50}});
    editor.Clear();

    Input("mousemove 130 130 click 1 mousemove 300 300 click 1 mousemove 900 700 click 1 key Down");
    ASSERT_TRUE(Becomes([&] { return submenu.Count(Type::KeyUp) > 0; }));
    std::vector<std::pair<int, int>> presses;
    for (const auto& event : submenu.GetEvents())
        if (event.type == Type::ButtonDown)
            presses.emplace_back(event.x, event.y);
    EXPECT_THAT(presses, testing::ElementsAre(std::pair(130, 180), std::pair(730, 580)));
    ASSERT_GT(menu.Count(Type::ButtonDown), 0);
    EXPECT_EQ(menu.Find(Type::ButtonDown)->x, 10);
    EXPECT_EQ(editor.Count(Type::ButtonDown), 0);
    EXPECT_EQ(editor.Count(Type::Focus), 0);

    EXPECT_EQ(menu.Count(Type::KeyDown), 0);
    Run([&] { parent.Activate(); });
    Input("key Down");
    EXPECT_TRUE(Becomes([&] { return menu.Count(Type::KeyDown) > 0; }));

    Run([&] { child.Hide(); });
    menu.Clear();
    Input("click 1");
    EXPECT_TRUE(Becomes([&] { return menu.Count(Type::ButtonUp) > 0; }));
}

TEST_F(Desktop, AMenuHasTheMouseAsSoonAsItsHostLetsGo)
{
    OtherProgram host;
    const auto grab = xcb_grab_pointer(host.connection, 1, host.root, XCB_EVENT_MASK_BUTTON_PRESS, XCB_GRAB_MODE_ASYNC,
                                       XCB_GRAB_MODE_ASYNC, XCB_NONE, XCB_NONE, XCB_CURRENT_TIME);
    std::free(xcb_grab_pointer_reply(host.connection, grab, nullptr));
    Recorder menu;
    Open(menu, {.kind = Kind::Popup, .bounds = {120, 120, 50, 50}});
    Input("mousemove 500 500 click 1");
    EXPECT_EQ(menu.Count(Type::ButtonDown), 0);
    xcb_ungrab_pointer(host.connection, XCB_CURRENT_TIME);
    host.Synchronize();
    EXPECT_TRUE(Becomes([&] {
        Input("click 1");
        return menu.Count(Type::ButtonDown) > 0;
    }));
}

TEST_F(Desktop, ItsEndClosesTheWindows)
{
    Recorder recorder;
    Open(recorder, {.bounds = {100, 100, 50, 50}});
    m_display.End();
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Lost) == 1; }));
    Run([&] {
        EXPECT_THROW(m_desktop->CreateWindow({}, recorder), std::runtime_error);
        EXPECT_THROW(m_desktop->WriteClipboard(ZyDesktop::textFormat, "text"), std::runtime_error);
        EXPECT_EQ(m_desktop->ReadClipboard(ZyDesktop::textFormat), std::nullopt);
        EXPECT_THROW(ZyDesktop::Open(), std::runtime_error);
    });
}

TEST_F(Desktop, ACapturedMouseIsFollowedOutside)
{
    Recorder recorder;
    auto& window = Open(recorder, {.bounds = {100, 100, 50, 50}});
    Run([&] { window.CaptureMouse(true); });
    Input("mousemove 500 90");
    EXPECT_TRUE(Becomes([&] {
        const auto move = recorder.Find(Type::MouseMove);
        return move && move->x == 400 && move->y == -10;
    }));
    Run([&] { window.CaptureMouse(false); });
    recorder.Clear();
    Input("mousemove 600 90 mousemove 110 110");
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::MouseMove) > 0; }));
    EXPECT_EQ(recorder.Find(Type::MouseMove)->x, 10);
}

TEST_F(Desktop, AMouseThatMovesLosesNoMoveWhenItIsHeld)
{
    constexpr int moves = 500;
    Run([&] { m_desktop->SetMousePosition(100, 100); });
    std::atomic<bool> isMoving = true;
    std::jthread hand([&] {
        OtherProgram program;
        for (int move = 0; move < moves; ++move)
        {
            xcb_warp_pointer(program.connection, XCB_NONE, XCB_NONE, 0, 0, 0, 0, 0, 1);
            program.Synchronize();
        }
        isMoving = false;
    });
    while (isMoving)
        Run([&] { m_desktop->HoldMouse(); });
    Run([&] { EXPECT_EQ(m_desktop->GetMouse().y, 100 + moves); });
}

// On Wayland the frame around a window is moved without a word to it.
TEST_F(Desktop, AClickLandsWhereTheWindowIsSeen)
{
    OtherProgram manager;
    Recorder recorder;
    auto& window = Open(recorder, {.kind = Kind::Dialog, .bounds = {100, 100, 80, 60}});
    const auto frame = manager.CreateWindow(manager.root, 95, 80);
    xcb_reparent_window(manager.connection, static_cast<xcb_window_t>(window.GetHandle()), frame, 5, 20);
    const int position[]{300, 200};
    xcb_configure_window(manager.connection, frame, XCB_CONFIG_WINDOW_X | XCB_CONFIG_WINDOW_Y, position);
    manager.Synchronize();
    Input("mousemove 315 230 click 1");
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::ButtonUp) == 1; }));
    EXPECT_EQ(recorder.Find(Type::ButtonDown)->x, 10);
    EXPECT_EQ(recorder.Find(Type::ButtonDown)->y, 10);
    Run([&] { EXPECT_EQ(window.GetBounds(), (ZyNativeRect{305, 220, 80, 60})); });
}

TEST_F(Desktop, ADragThatEndsOutsideLeavesTheWindow)
{
    Recorder recorder;
    Open(recorder, {.bounds = {100, 100, 50, 50}});
    Input("mousemove 110 110 mousedown 1 mousemove 300 300");
    EXPECT_TRUE(Becomes([&] { return recorder.GetLast().x == 200; }));
    EXPECT_EQ(recorder.Count(Type::MouseLeave), 0);
    Input("mouseup 1");
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::MouseLeave) == 1; }));
}

TEST_F(Desktop, AWindowThatLetsGoOfTheMouseOutsideIsLeft)
{
    Recorder recorder;
    auto& window = Open(recorder, {.bounds = {100, 100, 50, 50}});
    Input("mousemove 110 110 mousedown 1");
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::ButtonDown) == 1; }));
    Run([&] { window.CaptureMouse(true); });
    Input("mousemove 300 300");
    ASSERT_TRUE(Becomes([&] { return recorder.GetLast().x == 200; }));
    Run([&] { window.CaptureMouse(false); });
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::MouseLeave) == 1; }));
    Input("mouseup 1");
}

TEST_F(Desktop, AHeldKeyRepeatsOnlyItsPresses)
{
    Recorder recorder;
    Open(recorder, {.kind = Kind::Dialog, .bounds = {0, 0, 200, 100}});
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::Focus) == 1; }));
    Input("keydown a");
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::KeyDown) > 2; }));
    Input("keyup a");
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::KeyUp) == 1; }));
    EXPECT_EQ(recorder.Count(Type::Character), recorder.Count(Type::KeyDown));
}

TEST_F(Desktop, AKeyThatWentDownElsewhereOnlyRepeats)
{
    Recorder first, second, third;
    const auto openAndWait = [this](Recorder& recorder) {
        Open(recorder, {.kind = Kind::Dialog, .bounds = {0, 0, 200, 100}});
        EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Focus) == 1; }));
    };
    openAndWait(first);
    Input("keydown Return");
    EXPECT_TRUE(Becomes([&] { return first.Count(Type::KeyDown) > 1; }));
    EXPECT_FALSE(first.Find(Type::KeyDown)->isRepeat);
    EXPECT_TRUE(first.GetLast().isRepeat);
    openAndWait(second);
    EXPECT_TRUE(Becomes([&] { return second.Count(Type::KeyDown) > 0; }));
    EXPECT_TRUE(second.Find(Type::KeyDown)->isRepeat);

    // Its release may go to no window of ours.
    ZyGuiThread::Call([&] {
        first.window.reset();
        second.window.reset();
    });
    Input("keyup Return");
    openAndWait(third);
    Input("key Return");
    EXPECT_TRUE(Becomes([&] { return third.Count(Type::KeyDown) > 0; }));
    EXPECT_FALSE(third.Find(Type::KeyDown)->isRepeat);
}

// As a daemon of shortcuts or a screen reader does: it has the key first, and the window gets the press after that.
TEST_F(Desktop, AKeyThatAnotherProgramListensToIsPressedAllTheSame)
{
    constexpr xcb_keycode_t escape = 9;
    Recorder recorder;
    OtherProgram listener;
    Open(recorder, {.kind = Kind::Dialog, .bounds = {0, 0, 200, 100}});
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::Focus) == 1; }));
    xcb_grab_key(listener.connection, 0, listener.root, XCB_MOD_MASK_ANY, escape, XCB_GRAB_MODE_ASYNC,
                 XCB_GRAB_MODE_SYNC);
    listener.Synchronize();
    Input("keydown Escape");
    EXPECT_TRUE(listener.WaitFor(XCB_KEY_PRESS));
    xcb_allow_events(listener.connection, XCB_ALLOW_REPLAY_KEYBOARD, XCB_CURRENT_TIME);
    listener.Synchronize();
    Input("keyup Escape");
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::KeyUp) == 1; }));
    EXPECT_FALSE(recorder.Find(Type::KeyDown)->isRepeat);
}

TEST_F(Desktop, ShortcutsAndDeadKeysWorkInEveryLayout)
{
    Recorder recorder;
    Open(recorder, {.kind = Kind::Dialog, .bounds = {0, 0, 200, 100}});
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::Focus) == 1; }));
    ASSERT_EQ(std::system("setxkbmap ru,us"), 0);
    Input("key 54 ctrl+54"); // The key that has C in the second layout.
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::KeyUp) == 3; }));
    EXPECT_EQ(recorder.Find(Type::KeyDown)->key, std::uint32_t{'C'});
    EXPECT_EQ(recorder.Find(Type::Character)->character, U'с');
    EXPECT_EQ(recorder.Count(Type::Character), 1);

    recorder.Clear();
    ASSERT_EQ(std::system("setxkbmap de"), 0);
    Input("key dead_acute e");
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::KeyUp) == 2; }));
    EXPECT_EQ(recorder.Count(Type::Character), 1);
    EXPECT_EQ(recorder.Find(Type::Character)->character, U'é');
}

TEST_F(Desktop, ADeadKeyWaitsForNoLetterBehindAClickOrAVisitElsewhere)
{
    Recorder recorder;
    auto& window = Open(recorder, {.kind = Kind::Dialog, .bounds = {0, 0, 200, 100}});
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::Focus) == 1; }));
    ASSERT_EQ(std::system("setxkbmap de"), 0);
    const std::string focus = " windowfocus ";
    const std::string visit = focus + std::to_string(OtherProgram().root) + focus + std::to_string(window.GetHandle());
    for (const std::string& turn : {std::string(" click 1"), visit})
    {
        SCOPED_TRACE(turn);
        recorder.Clear();
        Input("mousemove 50 50 key dead_acute" + turn + " key e");
        ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::KeyUp) == 2; }));
        ASSERT_EQ(recorder.Count(Type::Character), 1);
        EXPECT_EQ(recorder.Find(Type::Character)->character, U'e');
    }
}

// Such as Esperanto, or German without UTF-8.
TEST_F(Desktop, DeadKeysWorkWhereTheLocaleHasNoTableForThem)
{
    Run([&] {
        m_desktop.reset();
        setenv("LC_ALL", "eo", 1);
        m_desktop = ZyDesktop::Open();
        unsetenv("LC_ALL");
    });
    Recorder recorder;
    Open(recorder, {.kind = Kind::Dialog, .bounds = {0, 0, 200, 100}});
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::Focus) == 1; }));
    ASSERT_EQ(std::system("setxkbmap de"), 0);
    Input("key dead_acute a");
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::KeyUp) == 2; }));
    EXPECT_EQ(recorder.Count(Type::Character), 1);
    EXPECT_EQ(recorder.Find(Type::Character)->character, U'á');
}

TEST_F(Desktop, KeysWriteAllThatTheLayoutOrTheUserHasThemWrite)
{
    const TemporaryFolder folder;
    const auto own = folder.GetPath() / "compose";
    std::ofstream(own) << "include \"%L\"\n<dead_acute> <x>: \"to \U0001F600\"\n";
    Run([&] {
        m_desktop.reset();
        setenv("LC_ALL", "en_US.UTF-8", 1);
        setenv("XCOMPOSEFILE", own.c_str(), 1);
        m_desktop = ZyDesktop::Open();
        unsetenv("XCOMPOSEFILE");
        unsetenv("LC_ALL");
    });
    Recorder recorder;
    Open(recorder, {.kind = Kind::Dialog, .bounds = {0, 0, 200, 100}});
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::Focus) == 1; }));
    for (const auto& [layout, keys, characters, dropped] :
         {std::tuple("ara", "56", U"لا", 0), std::tuple("de", "dead_acute x", U"to 😀", 0),
          std::tuple("de", "dead_acute Shift_L BackSpace a", U"a", 1),
          std::tuple("de", "dead_acute q dead_acute ctrl+a", U"", 2)})
    {
        SCOPED_TRACE(keys);
        recorder.Clear();
        ASSERT_EQ(std::system(("setxkbmap " + std::string(layout)).c_str()), 0);
        Input("key " + std::string(keys) + " Left");
        ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::KeyUp) > 0 && recorder.GetLast().key == ZyKeyLeft; }));
        std::u32string typed;
        for (const auto& event : recorder.GetEvents())
            if (event.type == Type::Character)
                typed += event.character;
        EXPECT_EQ(typed, characters);
        EXPECT_EQ(std::ranges::count(recorder.GetEvents(), true, &ZyNativeEvent::dropsDeadKey), dropped);
    }
}

TEST_F(Desktop, AWindowIsWhereItsShapeIs)
{
    Recorder lower, upper;
    Open(lower, {.bounds = {0, 0, 100, 100}});
    auto& shaped = Open(upper, {.bounds = {0, 0, 20, 10}});
    std::vector<std::uint8_t> shape(20 * 10);
    std::fill(shape.begin(), shape.begin() + 20 * 4 + 10, 1);
    Run([&] { shaped.SetShape(shape); });
    Input("mousemove 9 4 click 1 mousemove 10 4 click 2");
    EXPECT_TRUE(Becomes([&] { return upper.Count(Type::ButtonUp) == 1 && lower.Count(Type::ButtonUp) == 1; }));
    EXPECT_EQ(upper.Find(Type::ButtonUp)->button, ZyNativeEvent::LeftButton);
}

TEST_F(Desktop, AHugePointerDoesNotCostTheDisplay)
{
    Recorder recorder;
    auto& window = Open(recorder, {.bounds = {0, 0, 100, 100}});
    const std::vector<std::uint32_t> pixels(2100 * 2100);
    Run([&] { window.SetCursor({pixels.data(), 2100, 2100}); });
    Input("mousemove 9 4 click 1");
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::ButtonUp) == 1; }));
}

TEST_F(Desktop, PlacesWindowsOnTheNearestScreen)
{
    ASSERT_EQ(std::system("xrandr --setmonitor left 400/100x768/200+0+0 screen"), 0);
    ASSERT_EQ(std::system("xrandr --setmonitor right 624/150x600/150+400+100 none"), 0);
    Run([&] {
        EXPECT_EQ(m_desktop->GetWorkArea(-50, 700), (ZyNativeRect{0, 0, 400, 768}));
        EXPECT_EQ(m_desktop->GetWorkArea(500, 20), (ZyNativeRect{400, 100, 624, 600}));
    });
}

TEST_F(Desktop, APanelTakesRoomOnlyFromItsOwnScreen)
{
    OtherProgram manager;
    const auto tell = [&](const char* property, const std::vector<std::uint32_t>& numbers) {
        xcb_change_property(manager.connection, XCB_PROP_MODE_REPLACE, manager.root, manager.GetAtom(property),
                            XCB_ATOM_CARDINAL, 32, static_cast<std::uint32_t>(numbers.size()), numbers.data());
        manager.Synchronize();
    };
    const auto expectAreas = [&](const ZyNativeRect& left, const ZyNativeRect& right) {
        Run([&] {
            EXPECT_EQ(m_desktop->GetWorkArea(100, 300), left);
            EXPECT_EQ(m_desktop->GetWorkArea(700, 300), right);
        });
    };
    tell("_NET_WORKAREA", {0, 0, 1024, 468}); // The only screen may have a thick one.
    expectAreas({0, 0, 1024, 468}, {0, 0, 1024, 468});
    tell("_NET_WORKAREA", {0, 0, 683, 482}); // KWin, after its scale was changed from 100 to 150 %.
    expectAreas({0, 0, 1024, 768}, {0, 0, 1024, 768});

    ASSERT_EQ(std::system("xrandr --setmonitor left 400/100x768/200+0+0 screen"), 0);
    ASSERT_EQ(std::system("xrandr --setmonitor right 624/150x600/150+400+168 none"), 0);
    tell("_NET_WORKAREA", {0, 198, 1024, 530}); // One at the top of the right screen, and one below both.
    expectAreas({0, 0, 400, 728}, {400, 198, 624, 530});
    tell("_NET_WORKAREA", {0, 0, 400, 768}); // Some see no use in a screen that has a panel at its inner edge.
    expectAreas({0, 0, 400, 768}, {400, 168, 624, 600});
    tell("_GTK_WORKAREAS_D0", {400, 168, 424, 600, 0, 20, 400, 748});
    expectAreas({0, 20, 400, 748}, {400, 168, 424, 600});
}

/// Old displays, and those on other computers, know less.
class PlainDisplay : public Desktop
{
protected:
    PlainDisplay() : Desktop({"-extension", "MIT-SHM", "-extension", "RANDR", "-extension", "RENDER"}) {}
};

TEST_F(PlainDisplay, ShowsLargePicturesToo)
{
    Recorder recorder;
    auto& window = Open(recorder, {.bounds = {0, 0, 1024, 768}});
    std::vector<std::uint32_t> pixels(1024 * 768);
    for (std::size_t i = 0; i < pixels.size(); ++i)
        pixels[i] = static_cast<std::uint32_t>(i);
    Run([&] {
        window.Present(pixels.data(), 1024, 768, {1, 0, 1023, 768});
        window.SetCursor({pixels.data(), 8, 8});
        EXPECT_EQ(m_desktop->GetPrimaryWorkArea(), (ZyNativeRect{0, 0, 1024, 768}));
    });
    OtherProgram observer;
    EXPECT_TRUE(Becomes([&] { return observer.GetPixel(1023, 767) == 1024 * 768 - 1u; }));
    EXPECT_EQ(observer.GetPixel(5, 500), 1024 * 500 + 5u);
}

TEST_F(PlainDisplay, HoldsNobodyUpWhileItIsBusy)
{
    Recorder recorder;
    auto& window = Open(recorder, {.bounds = {0, 0, 100, 60}});
    std::vector<std::uint32_t> pixels(100 * 60);
    Run([&] { window.Present(pixels.data(), 1, 1, {0, 0, 1, 1}); }); // The first one asks how it can be shown.
    m_display.Hold(true);
    auto painting = std::async(std::launch::async, [&] {
        Run([&] {
            for (std::uint32_t color = 1; color <= 100; ++color)
            {
                std::ranges::fill(pixels, color);
                window.Present(pixels.data(), 100, 60, {0, 0, 100, 60});
            }
        });
    });
    EXPECT_EQ(painting.wait_for(20s), std::future_status::ready);
    m_display.Hold(false);
    painting.wait();
    OtherProgram observer;
    EXPECT_TRUE(Becomes([&] { return observer.GetPixels(100, 60) == pixels; }));
}

TEST_F(PlainDisplay, ShowsAgainWhatWasCovered)
{
    Recorder recorder;
    auto& window = Open(recorder, {.bounds = {0, 0, 300, 200}});
    const std::vector<std::uint32_t> pixels(300 * 200, 0x102030);
    const auto show = [&](const ZyNativeRect& part) { window.Present(pixels.data(), 300, 200, part); };
    Run([&] {
        show({0, 0, 300, 200});
        recorder.answer = [&](const ZyNativeEvent& event) {
            if (event.type == Type::Expose)
                show(event.rect);
        };
    });
    OtherProgram other;
    const auto isShown = [&] { return other.GetPixels(300, 200) == pixels; };
    EXPECT_TRUE(Becomes(isShown));
    const auto cover = other.CreateWindow(other.root, 100, 50);
    const std::uint32_t red = 0xFF0000;
    xcb_change_window_attributes(other.connection, cover, XCB_CW_BACK_PIXEL, &red);
    xcb_clear_area(other.connection, 0, cover, 0, 0, 0, 0);
    EXPECT_FALSE(isShown());
    xcb_destroy_window(other.connection, cover);
    EXPECT_TRUE(Becomes(isShown));
}

TEST_F(PlainDisplay, ShowsAnEditorThatWasPaintedBeforeItsHostWindowCame)
{
    OtherProgram host;
    const auto late = xcb_generate_id(host.connection);
    const std::vector<std::uint32_t> pixels(80 * 70, 0x102030);
    Recorder recorder;
    const auto show = [&] { recorder.window->Present(pixels.data(), 80, 70, {0, 0, 80, 70}); };
    recorder.answer = [&](const ZyNativeEvent& event) {
        if (event.type == Type::Expose)
            show();
    };
    Run([&] {
        recorder.window =
            m_desktop->CreateWindow({.kind = Kind::Embedded, .bounds = {0, 0, 80, 70}, .hostWindow = late}, recorder);
        recorder.window->Show();
        show();
    });
    xcb_create_window(host.connection, XCB_COPY_FROM_PARENT, late, host.root, 0, 0, 80, 70, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0, nullptr);
    xcb_map_window(host.connection, late);
    host.Synchronize();
    EXPECT_TRUE(Becomes([&] { return host.GetPixels(80, 70) == pixels; }));
}

/// Bits of a pixel, and what the lowest 24 of them make of orange.
class OtherDepth : public Desktop, public testing::WithParamInterface<std::pair<int, std::uint32_t>>
{
protected:
    OtherDepth() : Desktop({"-screen", "0", "320x200x" + std::to_string(GetParam().first)}) {}
};

TEST_P(OtherDepth, ShowsTheSameColours)
{
    Recorder recorder;
    auto& window = Open(recorder, {.bounds = {0, 0, 64, 32}});
    std::vector<std::uint32_t> pixels(64 * 32);
    pixels[64 * 20 + 11] = 0xFFFF8000;
    Run([&] {
        window.Present(pixels.data(), 64, 32, {1, 0, 63, 32}); // Rows of an odd length are padded.
        m_desktop->GetMouse();
    });
    OtherProgram observer;
    EXPECT_EQ(observer.GetPixel(11, 20), GetParam().second);
    EXPECT_EQ(observer.GetPixel(12, 20), 0u);
}

INSTANTIATE_TEST_SUITE_P(Of, OtherDepth, testing::Values(std::pair(16, 0xFC00u), std::pair(30, 0xF80800u)));

} // namespace
