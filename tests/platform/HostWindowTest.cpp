#include "RealDesktop.h"

#include "platform/ZyClock.h"

#include <gmock/gmock.h>

#include <xcb/damage.h>

using Type = ZyNativeEvent::Type;
using Kind = ZyNativeWindow::Kind;
using Keys = ZyNativeWindow::Keys;

namespace
{

/// Lasts as long as a test needs, however busy the machine is.
class Moment
{
public:
    Moment()
    {
        ZyGuiThread::Call([this] { m_clock.emplace(); });
    }
    ~Moment()
    {
        ZyGuiThread::Call([this] { m_clock.reset(); });
    }
    Moment(const Moment&) = delete;
    Moment& operator=(const Moment&) = delete;

private:
    std::optional<ZyStoppedClock> m_clock;
};

/// An editor inside a window of another program, which is the host.
class HostWindow : public Desktop
{
protected:
    HostWindow() : frame(host.CreateWindow(host.root, 100, 100, keys)), inner(host.CreateWindow(frame, 10, 20))
    {
        host.Synchronize();
    }

    ZyNativeWindow& OpenEditor()
    {
        return Open(recorder, {.kind = Kind::Embedded, .bounds = {0, 0, 100, 100}, .hostWindow = inner});
    }

    /// As those of GTK 3, which select no key events for their windows, and never hear what is sent to them.
    ZyNativeWindow& OpenEditorInDeafHost()
    {
        frame = host.CreateWindow(host.root, 100, 100);
        inner = host.CreateWindow(frame, 10, 20);
        host.Synchronize();
        ZyNativeWindow& editor = OpenEditor();
        GiveFocus(frame);
        return editor;
    }

    void GiveFocus(xcb_window_t window)
    {
        xcb_set_input_focus(host.connection, XCB_INPUT_FOCUS_PARENT, window, XCB_CURRENT_TIME);
        host.Synchronize();
    }

    /// In the host's window, which has the keyboard then.
    xcb_window_t AddTimeWindow(xcb_window_class_t kind, std::uint32_t events = 0)
    {
        const auto window = xcb_generate_id(host.connection);
        xcb_create_window(host.connection, 0, window, frame, -1, -1, 1, 1, 0, static_cast<std::uint16_t>(kind),
                          XCB_COPY_FROM_PARENT, XCB_CW_EVENT_MASK, &events);
        xcb_change_property(host.connection, XCB_PROP_MODE_REPLACE, frame, host.GetAtom("_NET_WM_USER_TIME_WINDOW"),
                            XCB_ATOM_WINDOW, 32, 1, &window);
        GiveFocus(frame);
        return window;
    }

    /// As a window manager does.
    void SetState(xcb_window_t window, std::uint32_t state)
    {
        const std::uint32_t values[]{state, XCB_NONE};
        const auto name = host.GetAtom("WM_STATE");
        xcb_change_property(host.connection, XCB_PROP_MODE_REPLACE, window, name, name, 32, 2, values);
    }

    void Resize(int width, int height)
    {
        const int size[]{width, height};
        xcb_configure_window(host.connection, inner, XCB_CONFIG_WINDOW_WIDTH | XCB_CONFIG_WINDOW_HEIGHT, size);
        host.Synchronize();
    }

    void LetEditorLook()
    {
        Run([this] {
            recorder.window->GetBounds(); // The answer comes behind all news of the host's window.
            ZyStoppedClock().Advance(200ms);
        });
    }

    /// In a moment, time passes only here.
    bool GetsSize(int width, int height)
    {
        return Becomes([&] {
            ZyStoppedClock().Advance(20ms);
            return recorder.window->GetBounds() == ZyNativeRect{110, 120, width, height};
        });
    }

    static constexpr std::uint32_t keys = XCB_EVENT_MASK_KEY_PRESS | XCB_EVENT_MASK_KEY_RELEASE;
    static constexpr int spaceBar = 65;
    static constexpr std::uint32_t withdrawn = 0, normal = 1, iconic = 3;
    OtherProgram host;
    xcb_window_t frame, inner;
    Recorder recorder;
};

TEST_F(HostWindow, IsWaitedForWhenTheHostHasNotMadeItYet)
{
    const auto late = xcb_generate_id(host.connection);
    Run([&] {
        recorder.window =
            m_desktop->CreateWindow({.kind = Kind::Embedded, .bounds = {5, 5, 50, 50}, .hostWindow = late}, recorder);
        recorder.window->AcceptFiles();
        recorder.window->Show();
    });
    xcb_create_window(host.connection, XCB_COPY_FROM_PARENT, late, host.root, 200, 200, 80, 70, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, 0, nullptr);
    xcb_map_window(host.connection, late);
    host.Synchronize();
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Expose) > 0; }));
    Run([&] { EXPECT_EQ(recorder.window->GetBounds(), (ZyNativeRect{205, 205, 50, 50})); });
    EXPECT_EQ(host.GetNumbers(static_cast<xcb_window_t>(recorder.window->GetHandle()), "XdndAware").size(), 1u);
}

// A host that is a program of Wayland gives the editor a number that means nothing to the display.
TEST_F(HostWindow, IsReportedWhenItDoesNotCome)
{
    Run([&] {
        const ZyStoppedClock clock;
        recorder.window = m_desktop->CreateWindow({.kind = Kind::Embedded, .hostWindow = 0x12345678}, recorder);
        recorder.window->Show();
        clock.Advance(9s); // A busy host has that long.
        EXPECT_EQ(recorder.Count(Type::HostMissing), 0);
        clock.Advance(1min);
    });
    EXPECT_EQ(recorder.Count(Type::HostMissing), 1);
}

TEST_F(HostWindow, MayHaveOtherColoursThanTheScreen)
{
    xcb_visualid_t visual = 0;
    for (auto depths = xcb_screen_allowed_depths_iterator(&host.GetScreen()); depths.rem; xcb_depth_next(&depths))
        if (depths.data->depth == 32)
            visual = xcb_depth_visuals(depths.data)->visual_id;
    ASSERT_NE(visual, 0u);
    const auto colours = xcb_generate_id(host.connection), transparent = xcb_generate_id(host.connection);
    xcb_create_colormap(host.connection, XCB_COLORMAP_ALLOC_NONE, colours, host.root, visual);
    const std::uint32_t values[]{0, colours};
    xcb_create_window(host.connection, 32, transparent, host.root, 0, 0, 80, 80, 0, XCB_WINDOW_CLASS_INPUT_OUTPUT,
                      visual, XCB_CW_BORDER_PIXEL | XCB_CW_COLORMAP, values);
    xcb_map_window(host.connection, transparent);
    host.Synchronize();
    inner = transparent;
    OpenEditor();
}

TEST_F(HostWindow, HidesAndDestroysTheEditorWithIt)
{
    auto& editor = OpenEditor();
    Run([&] { editor.CaptureMouse(true); });
    xcb_unmap_window(host.connection, frame);
    host.Synchronize();
    EXPECT_TRUE(
        Becomes([&] { return recorder.Count(Type::HideByHost) == 1 && recorder.Count(Type::CaptureLost) == 1; }));
    xcb_map_window(host.connection, frame);
    host.Synchronize();
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Show) == 1; }));

    xcb_destroy_window(host.connection, frame);
    host.Synchronize();
    const std::vector<std::uint32_t> pixels(100 * 100);
    Run([&] { editor.Present(pixels.data(), 100, 100, {0, 0, 100, 100}); });
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::HideByHost) == 2; }));
}

// As recorded from window managers. What hides the host's window without one of them is the host.
TEST_F(HostWindow, IsOnlyOutOfSightUntilTheHostWithdrawsIt)
{
    const auto setState = [&](std::uint32_t state) { SetState(inner, state); };
    const struct
    {
        const char* recorded;
        xcb_window_t hidden;
        std::uint32_t state;
    } cases[]{{"minimized by openbox, xfwm4 and KWin", inner, iconic},
              {"on another workspace", inner, normal},
              {"on another workspace of i3", frame, withdrawn}};
    setState(normal);
    OpenEditor();
    for (const auto& [recorded, hidden, state] : cases)
    {
        SCOPED_TRACE(recorded);
        recorder.Clear();
        setState(state);
        xcb_unmap_window(host.connection, hidden);
        host.Synchronize();
        EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Hide) == 1; }));
        setState(normal);
        xcb_map_window(host.connection, hidden);
        host.Synchronize();
        EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Show) == 1; }));
        EXPECT_EQ(recorder.Count(Type::HideByHost), 0);
    }
    recorder.Clear();
    xcb_unmap_window(host.connection, inner);
    host.Synchronize();
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Hide) == 1; }));
    setState(withdrawn);
    host.Synchronize();
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::HideByHost) == 1; }));
}

// As recorded from Qtractor: Qt hides what lies in a minimized window, and shows it again when that is back.
TEST_F(HostWindow, IsOnlyOutOfSightWhenTheHostHidesItWithItsMinimizedWindow)
{
    const auto managed = inner;
    inner = host.CreateWindow(managed, 0, 0);
    SetState(managed, normal);
    host.Synchronize();
    OpenEditor();
    xcb_unmap_window(host.connection, managed);
    SetState(managed, iconic);
    host.Synchronize();
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Hide) == 1; }));
    xcb_unmap_window(host.connection, inner);
    xcb_map_window(host.connection, managed);
    SetState(managed, normal);
    host.Synchronize();
    Run([] {});
    xcb_map_window(host.connection, inner);
    host.Synchronize();
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Show) == 1; }));
    EXPECT_EQ(recorder.Count(Type::HideByHost), 0);

    xcb_unmap_window(host.connection, inner);
    host.Synchronize();
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::HideByHost) == 1; }));
}

// As recorded from Qtractor on GNOME, which shows windows of other workspaces nowhere, but leaves them as they are.
TEST_F(HostWindow, IsOnlyOutOfSightWhenTheHostHidesItOnAnotherWorkspaceOfGnome)
{
    const auto managed = inner;
    inner = host.CreateWindow(managed, 0, 0);
    SetState(managed, normal);
    host.Synchronize();
    OpenEditor();
    SetState(managed, iconic);
    xcb_unmap_window(host.connection, inner);
    host.Synchronize();
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Hide) == 1; }));
    EXPECT_EQ(recorder.Count(Type::HideByHost), 0);
}

// xfwm4 does that with each press and each notch of the wheel.
TEST_F(HostWindow, HasTheMouseStillWhenAnotherProgramTakesItForAMoment)
{
    OpenEditor();
    const auto take = [&] {
        const auto request = xcb_grab_pointer(host.connection, 0, host.root, 0, XCB_GRAB_MODE_ASYNC,
                                              XCB_GRAB_MODE_ASYNC, XCB_NONE, XCB_NONE, XCB_CURRENT_TIME);
        std::free(xcb_grab_pointer_reply(host.connection, request, nullptr));
    };
    const auto giveBack = [&] {
        xcb_ungrab_pointer(host.connection, XCB_CURRENT_TIME);
        host.Synchronize();
    };
    Input("mousemove 120 130");
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::MouseMove) > 0; }));
    take();
    giveBack();
    Input("click 4");
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Wheel) == 1; }));
    EXPECT_EQ(recorder.Count(Type::MouseLeave), 0);

    take();
    Input("mousemove 500 500");
    giveBack();
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::MouseLeave) == 1; }));
}

TEST_F(HostWindow, GetsTheKeysThatNobodyWantsAndTheKeyboardAfterwards)
{
    auto& editor = OpenEditor();
    GiveFocus(frame);
    Run([&] { editor.HoldKeyboard(Keys::All); });
    EXPECT_EQ(host.GetFocus(), editor.GetHandle());

    Input("key a");
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::KeyUp) == 1; }));
    recorder.isWanted = false;
    Input("key space");
    const auto key = host.WaitFor<xcb_key_press_event_t>(XCB_KEY_PRESS);
    ASSERT_NE(key, nullptr);
    EXPECT_EQ(key->event, frame);
    EXPECT_EQ(key->detail, spaceBar); // The key before was wanted.

    Run([&] { editor.HoldKeyboard(Keys::None); });
    EXPECT_EQ(host.GetFocus(), frame);
}

// Some look only at the keys of windows that they know.
TEST_F(HostWindow, GetsTheKeysThatTheEditorHeardOnlyBecauseTheMouseWasThere)
{
    OpenEditor();
    recorder.isWanted = false;
    GiveFocus(frame);
    Input("mousemove 120 130 key space");
    const auto key = host.WaitFor<xcb_key_press_event_t>(XCB_KEY_PRESS);
    ASSERT_NE(key, nullptr);
    EXPECT_EQ(key->event, frame);
}

TEST_F(HostWindow, GetsTheKeyThatWasTypedJustBeforeTheKeyboardWasItsAgain)
{
    auto& editor = OpenEditor();
    GiveFocus(frame);
    Run([&] { editor.HoldKeyboard(Keys::All); });
    recorder.isWanted = false;
    Run([&] {
        Input("key space");
        editor.HoldKeyboard(Keys::None);
    });
    EXPECT_NE(host.WaitFor(XCB_KEY_PRESS), nullptr);
}

TEST_F(HostWindow, HearsOfAReleaseOnlyWhereItHeardOfThePress)
{
    auto& editor = OpenEditor();
    GiveFocus(frame);
    Run([&] { editor.HoldKeyboard(Keys::All); });
    const auto getReleased = [&] {
        const auto key = host.WaitFor<xcb_key_release_event_t>(XCB_KEY_RELEASE);
        return key ? key->detail : 0;
    };
    Input("keydown shift"); // It doesn't repeat.
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::KeyDown) == 1; }));
    recorder.isWanted = false; // By what has the keyboard then.
    Input("keyup shift key space");
    EXPECT_EQ(getReleased(), spaceBar);

    Run([&] { editor.HoldKeyboard(Keys::None); });
    Input("keydown space"); // A note of the host's, and the user goes on in a field.
    recorder.isWanted = true;
    recorder.Clear();
    Run([&] { editor.HoldKeyboard(Keys::All); });
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::KeyDown) > 0; })) << "It repeats.";
    Input("keyup space");
    EXPECT_EQ(getReleased(), spaceBar) << "The note would hang.";
}

// As recorded from Ardour on GNOME, which moves no keyboard within a window. GTK and Qt note the time of each input.
TEST_F(HostWindow, GetsTheKeyboardWithAClickOnItsOwnControls)
{
    const auto noted = AddTimeWindow(XCB_WINDOW_CLASS_INPUT_ONLY, keys);
    auto& editor = OpenEditor();
    Run([&] { editor.HoldKeyboard(Keys::All); });
    EXPECT_TRUE(Becomes([&] { return recorder.GetLast().isGained; }));
    const auto noteInput = [&](std::uint32_t time) {
        xcb_change_property(host.connection, XCB_PROP_MODE_REPLACE, noted, host.GetAtom("_NET_WM_USER_TIME"),
                            XCB_ATOM_CARDINAL, 32, 1, &time);
        host.Synchronize();
        Run([] {});
    };
    recorder.isWanted = false;
    Input("mousemove 105 105 key space");
    const auto key = host.WaitFor<xcb_key_press_event_t>(XCB_KEY_PRESS);
    ASSERT_NE(key, nullptr);
    noteInput(key->time);
    EXPECT_EQ(host.GetFocus(), editor.GetHandle());
    Input("click 1"); // Let go before the host has noted it.
    noteInput(key->time + 10'000);
    EXPECT_TRUE(Becomes([&] { return host.GetFocus() == frame; }));
    EXPECT_TRUE(Becomes([&] { return recorder.GetLast().isForHost; }));
}

// As recorded from Ardour on openbox, which gives the keyboard to the host with each click there.
TEST_F(HostWindow, TellsAClickOnItsOwnControlsFromALookAtAnotherProgram)
{
    const auto other = host.CreateWindow(host.root, 400, 0);
    auto& editor = OpenEditor();
    const auto type = [&] {
        recorder.Clear();
        Run([&] {
            editor.HoldKeyboard(Keys::All);
            ZyStoppedClock().Advance(1s);
        });
        EXPECT_TRUE(Becomes([&] { return host.GetFocus() == editor.GetHandle(); }));
    };
    const auto isLeft = [&] {
        return Becomes([&] { return recorder.Count(Type::Focus) > 0 && recorder.GetLast().isForHost; });
    };
    type();
    Input("mousemove 105 105");
    GiveFocus(frame);
    EXPECT_TRUE(isLeft());

    type();
    GiveFocus(other);
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Focus) > 0 && !recorder.GetLast().isGained; }));
    EXPECT_FALSE(recorder.GetLast().isForHost);
    GiveFocus(frame);
    EXPECT_TRUE(isLeft());
}

// KWin gives the keyboard to the host with the click, and as of a later time than that has.
TEST_F(HostWindow, LosesTheKeyboardThatItGotWithTheClickIntoTheEditor)
{
    auto& editor = OpenEditor();
    const auto other = host.CreateWindow(host.root, 400, 0);
    Input("mousemove 120 130 click 1 sleep 0.02");
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::ButtonUp) == 1; }));
    GiveFocus(other); // The user has turned to it.
    Run([&] { editor.HoldKeyboard(Keys::All); });
    EXPECT_EQ(host.GetFocus(), other);
    GiveFocus(frame);
    Run([&] { editor.HoldKeyboard(Keys::All); });
    EXPECT_EQ(host.GetFocus(), editor.GetHandle());
    Run([&] { editor.HoldKeyboard(Keys::None); });
    EXPECT_EQ(host.GetFocus(), frame);
}

// As on Wayland, where the desktop gives the keyboard to the host only after the click.
TEST_F(HostWindow, GetsTheKeyboardBackThoughAnotherProgramHadItBeforeTheClick)
{
    auto& editor = OpenEditor();
    const Moment moment;
    GiveFocus(host.CreateWindow(host.root, 400, 0));
    Run([&] { editor.HoldKeyboard(Keys::All); });
    GiveFocus(frame);
    EXPECT_TRUE(Becomes([&] { return host.GetFocus() == editor.GetHandle(); }));
    Run([&] { editor.HoldKeyboard(Keys::None); });
    EXPECT_EQ(host.GetFocus(), frame);
}

// That is when i3 and jwm give the keyboard to a dialog that opens.
TEST_F(HostWindow, LeavesTheKeyboardToAWindowManagerThatTakesItAsOfTheLastEventThatItHasSeen)
{
    auto& editor = OpenEditor();
    const std::uint32_t events = keys | XCB_EVENT_MASK_PROPERTY_CHANGE;
    xcb_change_window_attributes(host.connection, frame, XCB_CW_EVENT_MASK, &events);
    const Moment moment;
    GiveFocus(frame);
    Run([&] { editor.Activate(); });
    EXPECT_TRUE(Becomes([&] { return host.GetFocus() == editor.GetHandle(); }));
    xcb_timestamp_t seen = 1;
    while (const auto event = host.WaitFor<xcb_property_notify_event_t>(XCB_PROPERTY_NOTIFY, 0ms))
        seen = event->time;
    const auto dialog = host.CreateWindow(host.root, 400, 0);
    xcb_set_input_focus(host.connection, XCB_INPUT_FOCUS_PARENT, dialog, seen);
    EXPECT_EQ(host.GetFocus(), dialog);
}

TEST_F(HostWindow, GetsTheKeyboardBackFromTheSecondOfTwoEditors)
{
    auto& editor = OpenEditor();
    Recorder neighbour;
    auto& second = Open(neighbour, {.kind = Kind::Embedded, .bounds = {100, 0, 100, 100}, .hostWindow = inner});
    const Moment moment;
    GiveFocus(frame);
    Run([&] { editor.HoldKeyboard(Keys::All); });
    EXPECT_TRUE(Becomes([&] { return recorder.GetLast().isGained; }));
    Run([&] { second.HoldKeyboard(Keys::All); });
    EXPECT_TRUE(Becomes([&] { return !recorder.GetLast().isGained; }));
    EXPECT_EQ(host.GetFocus(), second.GetHandle());
    Run([&] { second.HoldKeyboard(Keys::None); });
    EXPECT_EQ(host.GetFocus(), frame);
}

TEST_F(HostWindow, IsFilledWhenItIsResizedDownToTheEditorsMinimum)
{
    auto& editor = OpenEditor();
    Run([&] { editor.SetSizeLimits({.minimalWidth = 90, .minimalHeight = 80}); });
    EXPECT_TRUE(GetsSize(100, 100));
    Resize(400, 320);
    EXPECT_TRUE(GetsSize(400, 320));
    Resize(50, 206);
    EXPECT_TRUE(GetsSize(90, 206));
}

// As the windows of Qt have, where the window manager wants to know when the user was active.
TEST_F(HostWindow, IsFilledThoughAHiddenWindowLiesInIt)
{
    const auto hidden = host.CreateWindow(inner, -1, -1);
    xcb_unmap_window(host.connection, hidden);
    OpenEditor();
    Resize(400, 320);
    EXPECT_TRUE(GetsSize(400, 320));
}

TEST_F(HostWindow, KeepsTheRoomForABarOfItsOwn)
{
    Resize(100, 130);
    OpenEditor();
    Resize(200, 230);
    EXPECT_TRUE(GetsSize(200, 200));
}

TEST_F(HostWindow, IsNotChasedWhenItAddsItsBarLater)
{
    OpenEditor();
    const Moment moment;
    Resize(160, 160);
    ASSERT_TRUE(GetsSize(160, 160));
    Resize(160, 200);
    ASSERT_TRUE(GetsSize(160, 200));
    Resize(160, 240);
    LetEditorLook();
    EXPECT_TRUE(GetsSize(160, 200));
}

// As recorded from Ardour with a VST 2 from a project: its window grew by its bar before the editor had its new size.
TEST_F(HostWindow, KeepsTheRoomForItsBarAlsoWhenTheEditorGetsItsSizeLate)
{
    Resize(200, 200);
    const std::uint32_t requests = XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT;
    xcb_change_window_attributes(host.connection, inner, XCB_CW_EVENT_MASK, &requests);
    host.Synchronize();
    const Moment moment;
    Run([&] {
        recorder.window = m_desktop->CreateWindow(
            {.kind = Kind::Embedded, .bounds = {0, 0, 100, 100}, .hostWindow = inner}, recorder);
        recorder.window->Show();
    });
    ASSERT_TRUE(host.WaitFor(XCB_MAP_REQUEST));
    xcb_map_window(host.connection, static_cast<xcb_window_t>(recorder.window->GetHandle()));
    const auto getWantedHeight = [&] {
        const auto request = host.WaitFor<xcb_configure_request_event_t>(XCB_CONFIGURE_REQUEST);
        return request ? request->height : 0;
    };
    EXPECT_EQ(getWantedHeight(), 200);
    Resize(200, 230);
    LetEditorLook();
    EXPECT_EQ(getWantedHeight(), 170);
}

// It looks as if the host had put a bar around the editor, which is to make room for that.
TEST_F(HostWindow, IsFilledWhenTheUserEnlargesItRightAfterItOpened)
{
    // Window managers also size a window by another button with Alt held.
    for (const std::string button : {"1", "3", ""})
    {
        SCOPED_TRACE(button.empty() ? "with the keyboard" : "with mouse button " + button);
        Run([&] { recorder.window.reset(); });
        Resize(200, 200);
        OpenEditor();
        ASSERT_TRUE(GetsSize(200, 200));
        recorder.Clear();
        if (!button.empty())
            Input("mousemove 500 500 mousedown " + button);
        Resize(200, 230);
        LetEditorLook();
        if (!button.empty())
            Input("mouseup " + button);
        EXPECT_TRUE(GetsSize(200, 230));
        EXPECT_TRUE(button.empty() || recorder.Count(Type::Bounds) == 1) << "and doesn't shrink before";
    }
}

// On a busy machine, the news of a size may also come after the editor has followed it.
TEST_F(HostWindow, IsFilledAlsoWhenItIsLookedAtBeforeItIsKnownWhatHasEnlargedIt)
{
    Resize(200, 200);
    OpenEditor();
    const Moment moment;
    ASSERT_TRUE(GetsSize(200, 200));
    Resize(200, 230);
    ASSERT_TRUE(GetsSize(200, 170)) << "It may be a bar of the host.";
    for (const int x : {11, 10})
    {
        xcb_configure_window(host.connection, inner, XCB_CONFIG_WINDOW_X, &x);
        host.Synchronize();
    }
    EXPECT_TRUE(GetsSize(200, 230));
}

// As recorded from GNOME: what it has missed stays black until the display tells it of that place again.
TEST_F(HostWindow, ShowsTheEditorAgainToACompositorThatWasLate)
{
    OpenEditor();
    const Moment moment;
    Resize(200, 150);
    ASSERT_TRUE(GetsSize(200, 150));

    const auto damage = xcb_generate_id(host.connection);
    std::free(
        xcb_damage_query_version_reply(host.connection, xcb_damage_query_version(host.connection, 1, 1), nullptr));
    xcb_damage_create(host.connection, damage, frame, XCB_DAMAGE_REPORT_LEVEL_BOUNDING_BOX);
    const std::uint8_t notify = xcb_get_extension_data(host.connection, &xcb_damage_id)->first_event;
    for (const auto late : {1s, 4s})
    {
        xcb_damage_subtract(host.connection, damage, XCB_NONE, XCB_NONE);
        while (host.WaitFor(notify, 0ms))
            ;
        Run([&] {
            ZyStoppedClock().Advance(late);
            recorder.window->GetBounds(); // The display has done all that came before.
        });
        const auto shown = host.WaitFor<xcb_damage_notify_event_t>(notify);
        ASSERT_NE(shown, nullptr);
        EXPECT_EQ(shown->area.width, 200);
        EXPECT_EQ(shown->area.height, 150);
    }
}

// While another program has the keyboard, and later than the user's last input.
TEST_F(HostWindow, PassesTheKeyboardOnWhenTheEditorIsActivated)
{
    auto& editor = OpenEditor();
    Input("mousemove 120 130 click 1 sleep 0.02");
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::ButtonUp) == 1; }));
    const Moment moment;
    GiveFocus(host.CreateWindow(host.root, 400, 0));
    Run([&] { editor.Activate(); });
    EXPECT_TRUE(Becomes([&] { return host.GetFocus() == editor.GetHandle(); }));
    Run([&] { editor.HoldKeyboard(Keys::None); });
    EXPECT_EQ(host.GetFocus(), frame);
}

// A window manager refuses what seems older than the last thing that it heard from the user.
TEST_F(HostWindow, IsActivatedWithTheTimeAtWhichTheUserClosedADialog)
{
    const auto manager = host.CreateWindow(host.root, 0, 0);
    const auto check = host.GetAtom("_NET_SUPPORTING_WM_CHECK");
    for (const auto window : {host.root, manager})
        xcb_change_property(host.connection, XCB_PROP_MODE_REPLACE, window, check, XCB_ATOM_WINDOW, 32, 1, &manager);
    const std::uint32_t messages = XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY;
    xcb_change_window_attributes(host.connection, host.root, XCB_CW_EVENT_MASK, &messages);
    host.Synchronize();

    auto& editor = OpenEditor();
    Recorder dialog;
    const auto window = static_cast<xcb_window_t>(Open(dialog, {.kind = Kind::Dialog, .owner = &editor}).GetHandle());
    host.SendMessage(window, window, "WM_PROTOCOLS", {host.GetAtom("WM_DELETE_WINDOW"), 12345});
    EXPECT_TRUE(Becomes([&] { return dialog.Count(Type::Close) == 1; }));
    Run([&] { editor.Activate(); });
    const auto wish = host.WaitFor<xcb_client_message_event_t>(XCB_CLIENT_MESSAGE);
    ASSERT_NE(wish, nullptr);
    EXPECT_EQ(wish->window, frame);
    EXPECT_EQ(wish->data.data32[1], 12345u);
}

// On Wayland no menu hears of a click into another program. The host only loses the keyboard.
TEST_F(HostWindow, TakesTheMenusAlongWhenTheUserTurnsToAnotherProgram)
{
    auto& editor = OpenEditor();
    GiveFocus(frame);
    Recorder menu, submenu;
    auto& parent = Open(menu, {.kind = Kind::Popup, .bounds = {120, 120, 50, 50}, .owner = &editor});
    Open(submenu, {.kind = Kind::Popup, .bounds = {170, 120, 50, 50}, .owner = &parent});
    GiveFocus(inner);
    GiveFocus(frame);
    Input("key Down");
    EXPECT_TRUE(Becomes([&] { return submenu.Count(Type::KeyUp) == 1; }));
    EXPECT_EQ(menu.Count(Type::Focus) + submenu.Count(Type::Focus), 0);
    GiveFocus(XCB_NONE);
    EXPECT_TRUE(Becomes([&] { return menu.Count(Type::Focus) == 1 && submenu.Count(Type::Focus) == 1; }));
    EXPECT_FALSE(menu.GetLast().isGained);
}

TEST_F(HostWindow, KeepsAMenuThatIsBackBeforeItsHelpHasLostTheKeyboard)
{
    auto& editor = OpenEditor();
    Recorder help, menu;
    const auto window = static_cast<xcb_window_t>(Open(help, {.kind = Kind::Dialog, .owner = &editor}).GetHandle());
    GiveFocus(window);
    EXPECT_TRUE(Becomes([&] { return help.GetLast().isGained; }));
    Open(menu, {.kind = Kind::Popup, .bounds = {120, 120, 50, 50}, .owner = &editor});
    GiveFocus(XCB_NONE);
    EXPECT_TRUE(Becomes([&] { return !help.GetLast().isGained; }));
    EXPECT_EQ(menu.Count(Type::Focus), 0);
}

TEST_F(HostWindow, KeepsTheKeyboardFromClicksWhereItHearsNoSentKeys)
{
    auto& editor = OpenEditorInDeafHost();
    Run([&] { editor.HoldKeyboard(Keys::Some); });
    EXPECT_EQ(host.GetFocus(), frame);
    Run([&] { editor.Activate(); }); // As when a dialog of it closes.
    std::this_thread::sleep_for(100ms);
    EXPECT_EQ(host.GetFocus(), frame);
    Run([&] { editor.CaptureMouse(true); });
    Input("key Escape"); // Takes a drag back.
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::KeyUp) == 1; }));
    Run([&] { editor.CaptureMouse(false); });
    Input("key space");
    Run([&] { editor.HoldKeyboard(Keys::All); });
    EXPECT_EQ(host.GetFocus(), editor.GetHandle());
    EXPECT_EQ(recorder.Count(Type::KeyDown), 1);
    Run([&] {
        editor.CaptureMouse(true); // A press comes before the focus that it moves.
        editor.HoldKeyboard(Keys::Some);
    });
    EXPECT_EQ(host.GetFocus(), frame);
    Input("key Escape");
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::KeyUp) == 2; }));
}

// As newer GTKs under KWin, which selects key events for each window that it manages. Qt also has a small window inside
// its own, but that doesn't tell which keys it hears.
TEST_F(HostWindow, HearsItsKeysWhileTheMouseIsOverTheEditor)
{
    const auto hearsKey = [&] {
        Input("key space");
        const auto key = host.WaitFor<xcb_key_press_event_t>(XCB_KEY_PRESS);
        return key && key->response_type == XCB_KEY_PRESS; // And not one that was sent.
    };
    Input("mousemove 120 130");
    AddTimeWindow(XCB_WINDOW_CLASS_INPUT_ONLY);
    auto& editor = OpenEditor();
    EXPECT_TRUE(hearsKey());
    Run([&] { editor.HoldKeyboard(Keys::Some); });
    EXPECT_TRUE(hearsKey());
    EXPECT_EQ(recorder.Count(Type::KeyDown), 0);
    Run([&] { editor.HoldKeyboard(Keys::All); });
    Input("key a");
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::KeyUp) == 1; }));
    Run([&] { editor.HoldKeyboard(Keys::Some); });
    EXPECT_TRUE(hearsKey());

    AddTimeWindow(XCB_WINDOW_CLASS_INPUT_OUTPUT);
    Run([&] { editor.HoldKeyboard(Keys::Some); });
    EXPECT_EQ(host.GetFocus(), editor.GetHandle());
}

// As Audacity 4, which is deaf to the space bar once the keyboard has gone straight from there into the editor.
TEST_F(HostWindow, SeesTheKeyboardPassThatAWindowInsideItHad)
{
    auto& editor = OpenEditor();
    GiveFocus(inner);
    const std::uint32_t events = keys | XCB_EVENT_MASK_FOCUS_CHANGE;
    xcb_change_window_attributes(host.connection, frame, XCB_CW_EVENT_MASK, &events);
    host.Synchronize();
    Run([&] { editor.HoldKeyboard(Keys::Some); });
    EXPECT_NE(host.WaitFor(XCB_FOCUS_IN), nullptr);
    EXPECT_EQ(host.GetFocus(), editor.GetHandle());
}

TEST_F(HostWindow, HearsItsKeysAgainAfterADialogThatWasOpenedWithTheKeys)
{
    auto& editor = OpenEditorInDeafHost();
    Run([&] { editor.HoldKeyboard(Keys::Most); });
    EXPECT_TRUE(Becomes([&] { return recorder.GetLast().isGained; }));
    GiveFocus(host.CreateWindow(host.root, 400, 0));
    EXPECT_TRUE(Becomes([&] { return !recorder.GetLast().isGained; }));
    recorder.Clear();
    Run([&] { editor.Activate(); });
    GiveFocus(frame);
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Focus) > 0; })) << "or a control would be marked";
    EXPECT_FALSE(recorder.GetLast().isGained);
    EXPECT_EQ(host.GetFocus(), frame);
}

TEST_F(HostWindow, HearsItsKeysAgainWhenItIsClickedWhileSomebodyTypes)
{
    auto& editor = OpenEditorInDeafHost();
    Run([&] {
        editor.HoldKeyboard(Keys::All);
        ZyStoppedClock().Advance(1s);
    });
    Input("mousemove 105 105");
    GiveFocus(frame);
    std::this_thread::sleep_for(100ms); // Nothing tells that the editor has left it the keyboard.
    EXPECT_EQ(host.GetFocus(), frame);
    Input("mousemove 120 130 key space");
    EXPECT_EQ(recorder.Count(Type::KeyDown), 0);
}

// Until then its border looks like the host's window, and that hears no keys.
TEST_F(HostWindow, MayMeetItsWindowManagerAfterTheEditor)
{
    const auto border = host.CreateWindow(host.root, 100, 100);
    xcb_reparent_window(host.connection, frame, border, 0, 0);
    host.Synchronize();
    auto& editor = OpenEditor();
    SetState(frame, normal);
    GiveFocus(frame);
    Run([&] { editor.HoldKeyboard(Keys::Some); });
    EXPECT_EQ(host.GetFocus(), editor.GetHandle());
}

TEST_F(HostWindow, GetsNoDeadKeys)
{
    ASSERT_EQ(std::system("setxkbmap de"), 0);
    auto& editor = OpenEditor();
    GiveFocus(frame);
    Run([&] { editor.HoldKeyboard(Keys::All); });
    recorder.isWanted = false;
    Input("key dead_acute e");
    const auto key = host.WaitFor<xcb_key_press_event_t>(XCB_KEY_PRESS);
    ASSERT_NE(key, nullptr);
    EXPECT_EQ(key->detail, 26); // E
}

TEST_F(HostWindow, LosesTheKeyboardThatItTakesBackAtOnceAndIsAskedWhenItInsists)
{
    auto& editor = OpenEditor();
    const Moment moment;
    GiveFocus(frame);
    Run([&] { editor.HoldKeyboard(Keys::All); });
    GiveFocus(frame);
    EXPECT_TRUE(Becomes([&] { return host.GetFocus() == editor.GetHandle(); }));
    GiveFocus(frame);
    const auto message = host.WaitFor<xcb_client_message_event_t>(XCB_CLIENT_MESSAGE);
    ASSERT_NE(message, nullptr);
    EXPECT_EQ(message->type, host.GetAtom("_XEMBED"));
    EXPECT_EQ(message->data.data32[1], 3u);

    // The user clicks once more.
    Run([&] { editor.HoldKeyboard(Keys::All); });
    EXPECT_EQ(host.GetFocus(), editor.GetHandle());
}

TEST_F(HostWindow, MayForwardKeysWithoutGettingThemBack)
{
    auto& editor = OpenEditor();
    recorder.isWanted = false;
    xcb_key_press_event_t key{};
    key.response_type = XCB_KEY_PRESS;
    key.event = static_cast<xcb_window_t>(editor.GetHandle());
    key.root = host.root;
    key.detail = 38;
    key.state = XCB_MOD_MASK_SHIFT;
    xcb_send_event(host.connection, 0, key.event, 0, reinterpret_cast<const char*>(&key));
    xcb_flush(host.connection);
    EXPECT_TRUE(Becomes([&] {
        const auto typed = recorder.Find(Type::Character);
        return typed && typed->character == U'A' && typed->modifiers == ZyNativeEvent::Shift;
    }));
    EXPECT_EQ(host.WaitFor(XCB_KEY_PRESS, 0ms), nullptr);
}

} // namespace
