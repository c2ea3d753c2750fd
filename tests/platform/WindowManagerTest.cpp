#include "RealDesktop.h"

#include <gmock/gmock.h>

using Type = ZyNativeEvent::Type;
using Kind = ZyNativeWindow::Kind;

namespace
{

/// Windows as users have them, with a window manager and its panel.
class WindowManager : public Desktop
{
protected:
    WindowManager()
    {
        m_display.StartWindowManager();
        EXPECT_TRUE(Becomes([&] { return !other.GetNumbers(other.root, "_NET_WORKAREA").empty(); }));
    }

    /// What is asked of the window manager.
    void WatchRequests()
    {
        const std::uint32_t events = XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY;
        xcb_change_window_attributes(other.connection, other.root, XCB_CW_EVENT_MASK, &events);
        other.Synchronize();
    }

    OtherProgram other;
};

TEST_F(WindowManager, ADialogBelongsToTheHostsWindowAndHasItsIconButNoFrame)
{
    Recorder editor, dialog;
    const auto host = other.CreateWindow(other.root, 50, 50);
    const auto inner = other.CreateWindow(host, 10, 20);
    const std::uint32_t icon[]{1, 1, 0xFF102030};
    xcb_change_property(other.connection, XCB_PROP_MODE_REPLACE, host, other.GetAtom("_NET_WM_ICON"), XCB_ATOM_CARDINAL,
                        32, 3, icon);
    other.Synchronize();
    auto& owner = Open(editor, {.kind = Kind::Embedded, .bounds = {0, 0, 100, 100}, .hostWindow = inner});
    auto& window = Open(dialog, {.kind = Kind::Dialog, .bounds = {200, 150, 120, 80}, .owner = &owner});
    EXPECT_TRUE(Becomes([&] { return dialog.Count(Type::Focus) == 1; }));
    const auto handle = static_cast<xcb_window_t>(window.GetHandle());
    EXPECT_THAT(other.GetNumbers(handle, "WM_TRANSIENT_FOR"), testing::ElementsAre(host));
    EXPECT_THAT(other.GetNumbers(handle, "_NET_WM_ICON"), testing::ElementsAreArray(icon));
    Run([&] { EXPECT_EQ(window.GetBounds(), (ZyNativeRect{200, 150, 120, 80})); });

    Input("mousemove 200 150 click 1 mousemove 319 229 click 1");
    EXPECT_TRUE(Becomes([&] { return dialog.Count(Type::ButtonUp) == 2; }));
    EXPECT_EQ(dialog.GetLast().x, 119);

    Input("key alt+F4");
    EXPECT_TRUE(Becomes([&] { return dialog.Count(Type::Close) == 1; }));
}

// A tiling desktop would put it beside the editor that it blocks.
TEST_F(WindowManager, WhatBelongsToAnotherWindowIsNoMainWindow)
{
    Recorder main, settings;
    auto& owner = Open(main, {.bounds = {100, 100, 80, 60}});
    auto& window = Open(settings, {.bounds = {100, 100, 80, 60}, .owner = &owner});
    const auto getType = [&](const ZyNativeWindow& shown) {
        return other.GetNumbers(static_cast<xcb_window_t>(shown.GetHandle()), "_NET_WM_WINDOW_TYPE");
    };
    EXPECT_THAT(getType(owner), testing::ElementsAre(other.GetAtom("_NET_WM_WINDOW_TYPE_NORMAL")));
    EXPECT_THAT(getType(window), testing::ElementsAre(other.GetAtom("_NET_WM_WINDOW_TYPE_DIALOG")));
}

// i3 gives it that size and no other.
TEST_F(WindowManager, AWindowTellsItsSizeBeforeItOpens)
{
    Recorder recorder;
    Run([&] {
        recorder.window = m_desktop->CreateWindow({.bounds = {0, 0, 80, 60}}, recorder);
        recorder.window->SetBounds({120, 90, 300, 200});
        recorder.window->Show();
    });
    EXPECT_TRUE(Becomes([&] { // The server serves one program after the other.
        const auto hints = other.GetNumbers(static_cast<xcb_window_t>(recorder.window->GetHandle()), "WM_NORMAL_HINTS");
        return hints.size() > 4 && hints[3] == 300 && hints[4] == 200;
    }));
}

TEST_F(WindowManager, AWindowThatCannotBeResizedSaysSo)
{
    Recorder recorder;
    auto& window = Open(recorder, {.bounds = {100, 100, 80, 60}});
    const auto getLimits = [&] {
        const auto hints = other.GetNumbers(static_cast<xcb_window_t>(window.GetHandle()), "WM_NORMAL_HINTS");
        return std::vector(hints.begin() + 5, hints.begin() + 9);
    };
    Run([&] { window.SetSizeLimits({80, 60, 80, 60}); });
    EXPECT_TRUE(Becomes([&] { return getLimits() == std::vector<std::uint32_t>{80, 60, 80, 60}; }));
    // The program itself may still change its mind.
    Run([&] {
        window.SetSizeLimits({90, 70, 90, 70});
        window.SetBounds({100, 100, 90, 70});
    });
    EXPECT_TRUE(Becomes([&] { return window.GetBounds() == ZyNativeRect{100, 100, 90, 70}; }));
}

TEST_F(WindowManager, AWindowFollowsTheMouseWithoutJumping)
{
    Recorder recorder;
    recorder.answer = [&recorder](const ZyNativeEvent& event) {
        const auto bounds = recorder.window->GetBounds();
        if (event.type == Type::MouseMove && event.modifiers == ZyNativeEvent::LeftButton)
            recorder.window->SetBounds({bounds.x + event.x - 10, bounds.y + event.y - 10, bounds.width, bounds.height});
    };
    Open(recorder, {.bounds = {100, 100, 80, 60}});
    Input("mousemove 110 110 mousedown 1");
    for (int x = 0; x <= 200; x += 5)
        Input("mousemove " + std::to_string(110 + x) + " " + std::to_string(110 + x / 2));
    Input("mouseup 1");
    EXPECT_TRUE(Becomes([&] { return recorder.window->GetBounds() == ZyNativeRect{300, 200, 80, 60}; }));
}

TEST_F(WindowManager, MinimizesAndBringsBack)
{
    Recorder recorder;
    auto& window = Open(recorder, {.bounds = {100, 100, 80, 60}});
    Run([&] { window.Minimize(); });
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Hide) == 1 && window.IsMinimized(); }));
    Run([&] { window.Activate(); });
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Show) == 1 && !window.IsMinimized(); }));
    Run([&] { window.Hide(); });
    Run([&] { window.Show(); });
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Expose) >= 2; }));
}

TEST_F(WindowManager, ActivatingBringsADialogAboveOtherWindows)
{
    Recorder lower, upper;
    auto& dialog = Open(lower, {.kind = Kind::Dialog, .bounds = {100, 100, 80, 60}});
    Open(upper, {.bounds = {100, 100, 80, 60}});
    Run([&] { dialog.Activate(); });
    EXPECT_TRUE(Becomes([&] { return lower.Count(Type::Focus) == 3; })); // Gained, lost and gained.
    Input("mousemove 110 110 click 1");
    EXPECT_TRUE(Becomes([&] { return lower.Count(Type::ButtonUp) == 1; }));
}

// Asked all the same, i3 would end the full screen of the editor.
TEST_F(WindowManager, IsNotAskedForTheKeyboardThatANewWindowHasAlready)
{
    WatchRequests();
    Recorder recorder;
    const auto open = [&] {
        recorder.window = m_desktop->CreateWindow({.kind = Kind::Dialog, .bounds = {100, 100, 80, 60}}, recorder);
        recorder.window->Show();
        recorder.window->Activate();
    };
    Run(open);
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Focus) == 1 && recorder.Count(Type::Expose) > 0; }));
    EXPECT_EQ(other.WaitFor(XCB_CLIENT_MESSAGE, 200ms), nullptr);
    Run([&] { recorder.window->Activate(); });
    const auto request = other.WaitFor<xcb_client_message_event_t>(XCB_CLIENT_MESSAGE);
    ASSERT_NE(request, nullptr);
    EXPECT_EQ(request->type, other.GetAtom("_NET_ACTIVE_WINDOW"));

    recorder.answer = [&](const ZyNativeEvent& event) { // The user turns to another program at once.
        if (event.type == Type::Focus && event.isGained)
            xcb_set_input_focus(other.connection, XCB_INPUT_FOCUS_PARENT, other.root, XCB_CURRENT_TIME);
        other.Synchronize();
    };
    recorder.Clear();
    Run(open);
    EXPECT_TRUE(Becomes([&] { return recorder.Count(Type::Focus) == 2; }));
    EXPECT_EQ(other.WaitFor(XCB_CLIENT_MESSAGE, 200ms), nullptr);
}

/// Only hears what it is asked for.
class DeafWindowManager : public Desktop
{
protected:
    DeafWindowManager()
    {
        const auto check = manager.GetAtom("_NET_SUPPORTING_WM_CHECK");
        xcb_change_property(manager.connection, XCB_PROP_MODE_REPLACE, manager.root, check, XCB_ATOM_WINDOW, 32, 1,
                            &manager.root);
        const std::uint32_t events = XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY;
        xcb_change_window_attributes(manager.connection, manager.root, XCB_CW_EVENT_MASK, &events);
        manager.Synchronize();
    }

    OtherProgram manager;
};

// The display tells it of the change all the same, as the mouse is there.
TEST_F(DeafWindowManager, ANewWindowBelowTheMouseAsksForTheKeyboardWhileNobodyHasIt)
{
    Input("mousemove 110 110");

    Recorder recorder;
    recorder.answer = [&](const ZyNativeEvent& event) {
        if (event.type == Type::Expose)
            xcb_set_input_focus(manager.connection, XCB_INPUT_FOCUS_PARENT, manager.root, XCB_CURRENT_TIME);
        manager.Synchronize();
    };
    Run([&] {
        recorder.window = m_desktop->CreateWindow({.kind = Kind::Dialog, .bounds = {100, 100, 80, 60}}, recorder);
        recorder.window->Show();
        recorder.window->Activate();
    });
    const auto request = manager.WaitFor<xcb_client_message_event_t>(XCB_CLIENT_MESSAGE);
    ASSERT_NE(request, nullptr);
    EXPECT_EQ(request->type, manager.GetAtom("_NET_ACTIVE_WINDOW"));
}

// As Fluxbox does. The window hears nothing of that.
TEST_F(DeafWindowManager, AWindowAsksForTheKeyboardThoughItsFrameWasShownLater)
{
    Recorder recorder;
    const auto frame = manager.CreateWindow(manager.root, 100, 100);
    xcb_unmap_window(manager.connection, frame);
    Run([&] {
        recorder.window = m_desktop->CreateWindow({.kind = Kind::Dialog, .bounds = {0, 0, 80, 60}}, recorder);
        const auto window = static_cast<xcb_window_t>(recorder.window->GetHandle());
        xcb_reparent_window(manager.connection, window, frame, 0, 0);
        manager.Synchronize();
        recorder.window->Show();
    });
    ASSERT_NE(manager.WaitFor(XCB_REPARENT_NOTIFY), nullptr);
    std::this_thread::sleep_for(100ms); // Until the window has seen that it can't be seen yet.
    xcb_map_window(manager.connection, frame);
    manager.Synchronize();
    Run([&] { recorder.window->Activate(); });
    EXPECT_NE(manager.WaitFor(XCB_CLIENT_MESSAGE), nullptr);
}

// On sway, a click on the owner raises that, and a window that then asks for the keyboard is only marked.
TEST_F(DeafWindowManager, ADialogOpensAnewWhenAClickHasLeftItBehindItsOwner)
{
    Recorder main, dialog;
    auto& owner = Open(main, {.bounds = {100, 100, 80, 60}});
    auto& window = Open(dialog, {.kind = Kind::Dialog, .bounds = {120, 100, 80, 60}, .owner = &owner});
    main.answer = [&](const ZyNativeEvent& event) {
        if (event.type == Type::ButtonDown)
            window.Activate();
    };
    const auto focus = [&](const ZyNativeWindow& chosen) {
        xcb_set_input_focus(manager.connection, XCB_INPUT_FOCUS_PARENT, static_cast<xcb_window_t>(chosen.GetHandle()),
                            XCB_CURRENT_TIME);
        manager.Synchronize();
    };
    focus(window);
    ASSERT_TRUE(Becomes([&] { return dialog.Count(Type::Focus) == 1; }));
    focus(owner);

    Input("mousemove 110 110 click 1");
    EXPECT_EQ(manager.WaitFor(XCB_UNMAP_NOTIFY, 600ms), nullptr) << "It is in front: the answer may be late.";

    const std::uint32_t above = XCB_STACK_MODE_ABOVE;
    xcb_configure_window(manager.connection, static_cast<xcb_window_t>(owner.GetHandle()), XCB_CONFIG_WINDOW_STACK_MODE,
                         &above);
    Run([&] { window.Activate(); });
    EXPECT_EQ(manager.WaitFor(XCB_UNMAP_NOTIFY, 600ms), nullptr) << "The keyboard has only followed the mouse.";

    Input("click 1");
    EXPECT_NE(manager.WaitFor(XCB_UNMAP_NOTIFY), nullptr);
    EXPECT_NE(manager.WaitFor(XCB_MAP_NOTIFY), nullptr);
}

// When the user comes back from another program, GNOME gives the keyboard to the one that was used last.
TEST_F(WindowManager, AMessageThatOpensByItselfCountsAsUsedAfterItsOwner)
{
    Recorder dialog, message;
    const auto open = [&](Recorder& recorder, ZyNativeWindow* owner) {
        const auto window = static_cast<xcb_window_t>(
            Open(recorder, {.kind = Kind::Dialog, .bounds = {100, 100, 80, 60}, .owner = owner}).GetHandle());
        std::vector<std::uint32_t> time;
        EXPECT_TRUE(Becomes([&] { return !(time = other.GetNumbers(window, "_NET_WM_USER_TIME")).empty(); }));
        return time;
    };
    const auto first = open(dialog, nullptr);
    const auto second = open(message, dialog.window.get());
    EXPECT_GT(second, first);

    WatchRequests();
    Run([&] { dialog.window->Activate(); });
    const auto request = other.WaitFor<xcb_client_message_event_t>(XCB_CLIENT_MESSAGE);
    ASSERT_NE(request, nullptr);
    EXPECT_GE(request->data.data32[1], second.front()); // What is older is refused.
}

TEST_F(WindowManager, ADialogLeavesTheKeyboardToTheMessageThatOpensOverIt)
{
    Recorder dialog, message;
    const auto open = [this](Recorder& recorder, ZyNativeWindow* owner) {
        recorder.window =
            m_desktop->CreateWindow({.kind = Kind::Dialog, .bounds = {100, 100, 80, 60}, .owner = owner}, recorder);
        recorder.window->Show();
        recorder.window->Activate();
    };
    dialog.answer = [&, isFirst = true](const ZyNativeEvent& event) mutable {
        if (event.type == Type::Focus && std::exchange(isFirst, false))
            open(message, dialog.window.get());
    };
    Run([&] { open(dialog, nullptr); });
    EXPECT_TRUE(Becomes([&] { return message.Count(Type::Focus) > 0; }));
    std::this_thread::sleep_for(200ms);
    EXPECT_EQ(message.Count(Type::Focus), 1);
}

// GTK hosts do when they hear of the click into the editor below the dialog, and later than the window manager.
TEST_F(WindowManager, ADialogGetsTheKeyboardThoughItsHostHasTakenIt)
{
    Recorder main, dialog;
    auto& host = Open(main, {.bounds = {100, 100, 80, 60}});
    auto& window = Open(dialog, {.kind = Kind::Dialog, .bounds = {200, 150, 80, 60}, .owner = &host});
    EXPECT_TRUE(Becomes([&] { return dialog.Count(Type::Focus) == 1; }));
    xcb_set_input_focus(other.connection, XCB_INPUT_FOCUS_PARENT, static_cast<xcb_window_t>(host.GetHandle()),
                        XCB_CURRENT_TIME);
    other.Synchronize();
    Run([&] { window.Activate(); });
    EXPECT_TRUE(Becomes([&] { return dialog.Count(Type::Focus) == 3; })); // Gained, lost and gained.
}

TEST_F(WindowManager, ThePanelIsNoPlaceForWindows)
{
    Run([&] {
        const auto area = m_desktop->GetPrimaryWorkArea();
        EXPECT_EQ(area.width, 1024);
        EXPECT_LT(area.height, 768);
        EXPECT_GT(area.height, 600);
        EXPECT_EQ(m_desktop->GetWorkArea(5000, 300), area);
    });
}

} // namespace
