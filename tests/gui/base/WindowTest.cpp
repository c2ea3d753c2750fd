#include "gui/base/ZyWindow.h"

#include "gui/base/ZyControlInvalidator.h"
#include "gui/base/ZyLayoutClient.h"
#include "platform/ZyKey.h"
#include "platform/ZyTimer.h"
#include "support/MemoryDesktop.h"

#include <thread>

using namespace std::chrono_literals;

namespace
{
/// Writes down what it hears of.
struct Probe final : ZyControl
{
    explicit Probe(ZyString name, std::string& heard) : ZyControl(std::move(name)), log(heard)
    {
        SetControlType(ZyControlType::Button);
        SetHoverFeedback(true);
        const auto note = [this](const char* what) { return [this, what](const ZyOnClickParams&) { Write(what); }; };
        OnClick.Connect(*this, note("click"));
        OnRightClick.Connect(*this, note("right"));
        OnDoubleClick.Connect(*this, note("double"));
    }

    void Write(const std::string& what) { log += GetName().ToUTF8() + ":" + what + " "; }

    bool OnEvent(ZySystemEvent& event) override
    {
        switch (event.type)
        {
        case ZySystemEvent::MouseEnter:
            Write("enter");
            break;
        case ZySystemEvent::MouseLeave:
            Write("leave");
            break;
        case ZySystemEvent::FocusGained:
            Write("focus");
            break;
        case ZySystemEvent::Character:
            Write("'" + ZyString(static_cast<char16_t>(event.key)).ToUTF8() + "'");
            return true;
        default:
            break;
        }
        return ZyControl::OnEvent(event);
    }

    void Paint(ZyDrawer&) override { ++paintings; }
    ZyVector2DT<bool> GetAdaptSize() const override { return {true, true}; }

    std::string& log;
    int paintings = 0;
};

/// A window of 200 by 100 at the screen's corner with two probes side by side, a and b. It may lie in a host's window.
struct TestWindow
{
    explicit TestWindow(std::uintptr_t host = 0)
        : window("test", host != 0 ? ZyWindow::Kind::Embedded : ZyWindow::Kind::Application)
    {
        // Another test may have closed a window just now.
        while (ZyWindowSystem::Get().AreClicksGuarded())
            std::this_thread::sleep_for(1ms);
        window.SetSavesState(false);
        window.SetPosition({0, 0});
        ZyControl& panel = window.AddChild<ZyControl>();
        panel.SetControlType(ZyControlType::Panel);
        panel.SetTabStop(false);
        window.AddLayout<ZyLayoutClient>(ZyAxis::Y).AddControl(panel);
        auto& row = panel.AddLayout<ZyLayoutClient>(ZyAxis::X);
        for (Probe** probe : {&a, &b})
        {
            *probe = &panel.AddChild<Probe>(probe == &a ? "a" : "b", log);
            (*probe)->SetMinimalClientSize({80, 60});
            row.AddControl(**probe);
        }
        if (host != 0)
            window.ShowEmbedded(host);
        else
            window.ShowModeless(nullptr);
        RunPosted();
        log.clear();
    }

    ZyPoint GetCentre(const ZyControl& control) const
    {
        return window.GetPosition() + control.GetWindowPosition() +
               ZyPoint{control.GetSize().x / 2, control.GetSize().y / 2};
    }

    std::string Take()
    {
        RunPosted();
        return std::exchange(log, {});
    }

    MemoryDesktop screen;
    std::string log;
    ZyWindow window;
    Probe* a = nullptr;
    Probe* b = nullptr;
};
} // namespace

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

GUI_TEST(Window, ShortcutsAreFoundFromTheFocusUpwards)
{
    TestWindow test;
    std::string calls;
    const auto connect = [&](ZyControl& control, const ZyKeyboardShortcut& shortcut, char name) {
        control.OnKeyboardShortcut.Connect(shortcut, test.window,
                                           [&calls, name](const ZyOnKeyboardShortcutParams&) { calls += name; });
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
    int answer = -1;
    ZyGuiThread::Post([&] {
        test.screen.Click(test.GetCentre(*test.a));
        EXPECT_EQ(test.screen.desktop->GetActiveWindow(), dialog.GetNativeWindow());
        dialog.Close(7);
        dialog.Close(8);
        EXPECT_EQ(answer, -1);
    });
    answer = dialog.ShowModal(test.a);
    EXPECT_EQ(answer, 7);
    EXPECT_EQ(test.Take().find("click"), std::string::npos);

    // The click that closed the dialog doesn't reach what lay below it.
    test.screen.Click(test.GetCentre(*test.a));
    EXPECT_EQ(test.Take().find("click"), std::string::npos);
    std::this_thread::sleep_for(110ms);
    test.screen.Click(test.GetCentre(*test.a));
    EXPECT_NE(test.Take().find("click"), std::string::npos);
}

GUI_TEST(Window, EveryClickIntoATextTakesTheKeyboardFromTheHost)
{
    TestWindow test(1);
    test.b->SetWantsText(true);
    auto& native = static_cast<ZyMemoryDesktop::Window&>(*test.window.GetNativeWindow());
    test.screen.Click(test.GetCentre(*test.b));
    EXPECT_TRUE(native.HoldsKeyboard());
    native.HoldKeyboard(false); // As hosts do.
    test.screen.Click(test.GetCentre(*test.b));
    EXPECT_TRUE(native.HoldsKeyboard());
    test.screen.Click(test.GetCentre(*test.a));
    EXPECT_FALSE(native.HoldsKeyboard());
}

GUI_TEST(Window, EscapeCancelsAndDestructionEndsTheCall)
{
    MemoryDesktop screen;
    auto window = std::make_unique<ZyWindow>("modal");
    window->SetSavesState(false);
    ZyGuiThread::Post([&] { screen.desktop->PressKey(ZyKeyEscape); });
    EXPECT_EQ(window->ShowModal(nullptr), ZyWindow::cancelled);
    ZyGuiThread::Post([&] { window.reset(); });
    EXPECT_EQ(window->ShowModal(nullptr), 0);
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
    ZyNestedLoop loop;
    ZyTimer timer([&] { loop.End(1); });
    timer.Start(120ms);
    loop.Run();
    EXPECT_EQ(test.a->paintings, paintings + 1);
}

GUI_TEST(Window, BordersResizeWithinLimits)
{
    TestWindow test;
    const ZySize size = test.window.GetSize();
    EXPECT_EQ(test.window.HitTestBorder({3, size.y / 2}), ZyWindow::LeftEdge);
    EXPECT_EQ(test.window.HitTestBorder({2, 2}), ZyWindow::LeftEdge | ZyWindow::TopEdge);
    EXPECT_EQ(test.window.HitTestBorder({size.x / 2, size.y / 2}), 0);

    const ZyRect before = ZyRect::FromSize(test.window.GetPosition().x, 0, size.x, size.y);
    const ZyPoint grip{test.window.GetPosition().x + size.x - 2, test.window.GetPosition().y + size.y / 2};
    test.screen.desktop->MoveMouse(grip.x, grip.y);
    test.screen.desktop->PressButton(ZyNativeEvent::LeftButton);
    test.screen.desktop->MoveMouse(grip.x + 52, grip.y);
    test.screen.desktop->ReleaseButton(ZyNativeEvent::LeftButton);
    EXPECT_EQ(test.window.GetSize().x, before.GetWidth() + 50);
    EXPECT_FALSE(test.window.IsDragging());
}
