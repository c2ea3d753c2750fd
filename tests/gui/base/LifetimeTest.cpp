// Controls and windows that vanish while something still happens to them. The address sanitizer reads along.

#include "core/ZyException.h"
#include "io/ZyXMLItem.h"

#include "TestWindow.h"

namespace
{

/// Calls a function with each event that it hears of.
struct Row final : ZyControl
{
    explicit Row(std::function<void(ZySystemEvent::Type)> function) : hear(std::move(function)) { SetSize({50, 50}); }
    void OnMouseEnter() override { hear(ZySystemEvent::MouseEnter); }
    void OnMouseLeave() override { hear(ZySystemEvent::MouseLeave); }
    void OnFocusGained() override { hear(ZySystemEvent::FocusGained); }
    void OnFocusLost() override { hear(ZySystemEvent::FocusLost); }
    void OnHidden() override { hear(ZySystemEvent::Hidden); }
    const std::function<void(ZySystemEvent::Type)> hear;
};

/// Shows when it really dies.
struct Mortal : ZyControl
{
    const std::shared_ptr<int> life = std::make_shared<int>();
};
} // namespace

GUI_TEST(Lifetime, HandlersMayDestroyTheWindow)
{
    TestDesktop screen;
    for (const char* way : {"Escape", "Close", "click", "shortcut"})
    {
        screen.LetClickGuardPass();
        ZyEventTarget killer;
        auto window = std::make_unique<ZyWindow>("victim");
        window->SetSavesState(false);
        window->SetMinimalClientSize({100, 100});
        ZyControl& control = window->AddChild<ZyControl>();
        control.SetSize({50, 50});
        window->ShowModeless(nullptr);
        const ZyPoint centre = window->GetPosition() + control.GetWindowPosition() + ZyPoint{25, 25};
        const auto destroy = [&] { window.reset(); };
        window->OnClose.Connect(killer, destroy);
        control.OnClick.Connect(killer, destroy);
        control.OnKeyboardShortcut.Connect({'Q'}, killer, destroy);

        const std::string_view name = way;
        if (name == "click")
            screen.Click(centre);
        else if (name == "Close")
            window->OfferEvent({.type = ZyNativeEvent::Type::Close});
        else
            screen.desktop->PressKey(name == "Escape" ? std::uint32_t{ZyKeyEscape} : 'Q');
        RunPosted();
        EXPECT_EQ(window, nullptr) << way;
    }
}

GUI_TEST(Lifetime, ControlMayDestroyItsWindowWhileItIsPressed)
{
    struct Trap final : ZyControl
    {
        explicit Trap(std::unique_ptr<ZyWindow>& owner) : window(owner) { SetSize({50, 50}); }
        bool OnPress(const ZyMouseEvent&) override
        {
            window.reset();
            return false;
        }
        std::unique_ptr<ZyWindow>& window;
    };
    TestDesktop screen;
    auto window = std::make_unique<ZyWindow>("victim", ZyWindow::Kind::Popup);
    window->AddChild<Trap>(window);
    window->ShowModeless(nullptr);
    screen.LetClickGuardPass();
    screen.Click(window->GetPosition() + window->GetChildren().front()->GetWindowPosition() + ZyPoint{9, 9});
    EXPECT_EQ(window, nullptr);
}

GUI_TEST(Lifetime, ControlsMayDestroyEachOther)
{
    using Type = ZySystemEvent::Type;
    for (const Type type : {Type::MouseEnter, Type::MouseLeave, Type::FocusGained, Type::FocusLost, Type::Hidden})
        for (const std::size_t victim : {0, 1, 2})
        {
            TestDesktop screen;
            ZyWindow window("rows", ZyWindow::Kind::Popup);
            ZyControl& list = window.AddChild<ZyControl>();
            list.SetSize({150, 50});
            bool isOver = false;
            const std::function<void(Type)> destroy = [&](Type heard) {
                if (heard == type && !std::exchange(isOver, true))
                    victim == 2 ? window.RemoveChild(list) : list.RemoveChild(*list.GetChildren()[victim]);
            };
            for (const int x : {0, 50, 100})
                list.AddChild<Row>(x == 0 ? destroy : [](Type) {}).SetPosition({x, 0});
            window.ShowModeless(nullptr);
            screen.LetClickGuardPass();
            for (const int x : {0, 50, 100, 0})
                screen.Click(window.GetPosition() + ZyPoint{x + 25, 25});
            if (!isOver)
                list.GetChildren().front()->Show(false);
            EXPECT_TRUE(isOver) << type;
        }
}

GUI_TEST(Lifetime, WindowMayEndWhileItOpensOrCloses)
{
    using Type = ZySystemEvent::Type;
    for (const Type type : {Type::FocusGained, Type::Hidden})
        for (const bool isDestroyed : {false, true})
        {
            TestDesktop screen;
            auto window = std::make_unique<ZyWindow>("victim", ZyWindow::Kind::Popup);
            window->AddChild<Row>([&](Type heard) {
                if (heard == type)
                    isDestroyed ? window.reset() : window->Close(ZyModalValue{7});
            });
            ZyGuiThread::Post([&] {
                if (window)
                    window->Close(ZyModalValue{7});
            });
            EXPECT_EQ(window->ShowModal(nullptr), ZyModalValue{isDestroyed && type != Type::Hidden ? 0 : 7}) << type;
            EXPECT_EQ(window == nullptr, isDestroyed);
            RunPosted();
        }
}

GUI_TEST(Lifetime, ControlMovesToAnotherWindow)
{
    TestWindow test;
    const ZyPoint inA = test.GetCentre(*test.a);
    test.screen.desktop->MoveMouse(inA.x, inA.y);
    test.screen.desktop->PressButton(ZyNativeEvent::LeftButton);
    test.a->Invalidate();
    std::unique_ptr<ZyControl> moved = test.a->GetParent()->RemoveChild(*test.a);
    test.screen.desktop->ReleaseButton(ZyNativeEvent::LeftButton);
    test.Take();

    ZyWindow other("other");
    other.SetSavesState(false);
    other.AddLayout<ZyLayoutClient>(ZyAxis::Y).AddControl(other.AddChild(std::move(moved)));
    other.ShowModeless(nullptr);
    RunPosted();
    test.a->paintings = 0;
    test.a->Invalidate();
    const ZyPoint there = other.GetPosition() + test.a->GetWindowPosition() + ZyPoint{20, 20};
    test.screen.Click(there);
    EXPECT_EQ(test.Take(), "a:focus a:enter a:click ");
    EXPECT_GT(test.a->paintings, 0);
}

GUI_TEST(Lifetime, ControlMovesToTheWindowThatItHasOpened)
{
    for (const bool isDeeper : {false, true})
    {
        TestWindow test;
        ZyWindow detached("detached"), inner("inner");
        detached.SetSavesState(false);
        inner.SetSavesState(false);
        detached.ShowModeless(test.a);
        inner.ShowModeless(&detached);
        (isDeeper ? inner : detached).AddChild(test.a->GetParent()->RemoveChild(*test.a));
        auto other = std::make_unique<Mortal>();
        const std::weak_ptr<int> life = other->life;
        const ZyControlHold hold(*test.a); // As in its handlers.
        other.reset();
        EXPECT_TRUE(life.expired());
    }
}

GUI_TEST(Lifetime, TimersEndWithTheirControl)
{
    struct Suicide final : ZyControl
    {
        explicit Suicide(int& count) : calls(count) {}
        void OnTimer() override
        {
            ++calls;
            GetParent()->RemoveChild(*this);
        }
        int& calls;
    };
    TestDesktop screen;
    ZyControl parent;
    int calls = 0;
    for (int count = 0; count < 3; ++count)
        parent.AddChild<Suicide>(calls).StartTimer(2ms);
    parent.GetChildren().front()->StopTimer();
    parent.GetChildren().back()->StartTimer(0ms);
    screen.Advance(20ms);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(parent.GetChildren().size(), 2u);
}

GUI_TEST(Lifetime, TheWheelLetsGoOfAControlThatLeavesTheWindow)
{
    struct Turned final : ZyControl
    {
        bool OnWheel(const ZyWheelEvent&) override { return ++turns > 0; }
        int turns = 0;
    };
    TestDesktop ui;
    auto& control = ui.window.AddChild<Turned>();
    control.SetSize({50, 50});
    ui.Open();
    ui.Wheel(control, 1);
    const auto kept = ui.window.RemoveChild(control);
    ui.desktop->TurnWheel(ZyWheelEvent::notch);
    EXPECT_EQ(control.turns, 1);
}

GUI_TEST(Lifetime, PartnersFollowEachOtherUntilOneIsGone)
{
    ZyControl value;
    auto label = std::make_unique<ZyControl>();
    value.SetPartner(label.get());
    value.Show(false);
    value.Enable(false);
    EXPECT_FALSE(label->IsVisible());
    EXPECT_FALSE(label->IsEnabled());
    label.reset();
    value.Show(true);
    {
        ZyControl other;
        other.SetPartner(&value);
    }
    ZyControl third;
    third.SetPartner(&value);
    third.Enable(false);
    third.Enable(true);
    EXPECT_TRUE(value.IsEnabled());
}

GUI_TEST(Lifetime, VanishingControlsHearOfIt)
{
    struct Listener final : ZyControl
    {
        explicit Listener(int& count) : heard(count) { SetSize({5, 5}); }
        void OnHidden() override { ++heard; }
        int& heard;
    };
    TestWindow test;
    int heard = 0;
    ZyControl& outer = test.a->AddChild<Listener>(heard);
    ZyControl& inner = outer.AddChild<Listener>(heard);
    inner.Show(false);
    EXPECT_EQ(std::exchange(heard, 0), 1);
    outer.Show(false);
    EXPECT_EQ(std::exchange(heard, 0), 1);
    outer.Show(true);
    inner.Show(true);
    outer.SetSize({0, 5});
    outer.Show(false);
    EXPECT_EQ(std::exchange(heard, 0), 0);
    outer.Show(true);
    outer.SetSize({5, 5});
    test.window.Close();
    EXPECT_EQ(heard, 2);
}

GUI_TEST(Lifetime, LongWorkKeepsTheEditorThatStartedIt)
{
    TestDesktop screen;
    auto editor = std::make_unique<ZyWindow>("editor", ZyWindow::Kind::Embedded);
    editor->SetSavesState(false);
    editor->ShowEmbedded(1);
    const std::weak_ptr<int> life = editor->AddChild<Mortal>().life;
    {
        ZyWindow progress("progress", ZyWindow::Kind::Dialog);
        progress.SetSavesState(false);
        progress.ShowModeless(editor.get());
        ZyGuiThread::Post([&] { // The host closes the editor for good.
            editor->Close();
            editor.reset();
        });
        for (int step = 0; step < 3; ++step)
        {
            EXPECT_TRUE(progress.ProcessPendingMessages());
            EXPECT_FALSE(life.expired());
            EXPECT_FALSE(progress.IsOpen());
        }
    }
    RunPosted();
    EXPECT_TRUE(life.expired());
}

GUI_TEST(Lifetime, ControlMayRemoveItselfWhenItCollapses)
{
    struct Fold final : Mortal
    {
        void OnCollapse() override { GetParent()->RemoveChild(*this); }
    };
    TestDesktop ui;
    Fold& fold = ui.Show<Fold>();
    const std::weak_ptr<int> life = fold.life;
    fold.SetCollapsed(true);
    EXPECT_TRUE(ui.window.GetChildren().empty());
    EXPECT_FALSE(life.expired());
    ui.Settle();
    EXPECT_TRUE(life.expired());
}

GUI_TEST(Lifetime, WindowMayBeDeletedWhileItAsksBeforeClosing)
{
    TestDesktop ui;
    auto window = std::make_unique<ZyWindow>("victim");
    window->SetConfirmsClose(true);
    window->ShowModeless(nullptr);
    const std::weak_ptr<int> life = window->AddChild<Mortal>().life;
    auto& confirmClose = ZyWindowSystem::Get().GetServices().confirmClose;
    confirmClose = [&](ZyWindow&) {
        window.reset();
        ui.Settle();
        EXPECT_TRUE(ui.desktop->GetWindows().empty());
        EXPECT_FALSE(life.expired());
        return true;
    };
    window->CloseIfAllowed();
    confirmClose = {};
    ui.Settle();
    EXPECT_TRUE(life.expired());
}

GUI_TEST(Lifetime, HandlerOutlivesTheDialogInWhichItsControlIsDeleted)
{
    TestDesktop ui;
    ZyControl& panel = ui.Show<ZyControl>();
    Mortal& button = panel.AddChild<Mortal>();
    const std::weak_ptr<int> life = button.life, siblingsLife = panel.AddChild<Mortal>().life;
    const ZyWeakPointer pointer(&button);
    int calls = 0;
    button.OnNotify.Connect(button, [&] {
        ++calls;
        ZyWindow dialog("dialog", ZyWindow::Kind::Dialog);
        EXPECT_EQ(dialog.ShowModal(nullptr), ZyModalValue::Yes);
        ui.Settle();
        EXPECT_FALSE(life.expired());
        EXPECT_EQ(button.GetWindow(), nullptr);
    });
    ui.WhenModal([&](ZyWindow& dialog) {
        button.PostNotify();
        panel.DeleteChildren();
        EXPECT_FALSE(pointer);
        EXPECT_TRUE(siblingsLife.expired());
        dialog.Close(ZyModalValue::Yes);
    });
    button.PostNotify();
    ui.Settle();
    EXPECT_TRUE(life.expired());
    EXPECT_EQ(calls, 1);
}

GUI_TEST(Lifetime, OwnerMayDeleteControlsWhileTheirStateIsLoaded)
{
    struct Stored final : ZyControl
    {
        using ZyControl::ZyControl;
        void LoadState(const ZyXMLItem&) override { hear(); }
        bool StoreState(ZyXMLItem&) const override { return true; }
        std::function<void()> hear = [] {};
    };
    TestDesktop ui;
    ZyControl& panel = ui.Show<ZyControl>();
    panel.AddChild<Stored>("first").hear = [&panel] {
        panel.DeleteChildren();
        panel.AddChild<ZyControl>("new");
    };
    panel.AddChild<Stored>("second").hear = [] { ADD_FAILURE() << "It is gone."; };
    ZyXMLItem state("state");
    panel.StoreState(state);
    panel.LoadState(state);
    EXPECT_EQ(panel.GetChildren().size(), 1u);
}

GUI_TEST(Lifetime, FailedConstructorEndsItsControlOnce)
{
    struct Failure final : Mortal
    {
        explicit Failure(std::weak_ptr<int>& seen)
        {
            seen = life;
            throw ZyException("failed");
        }
    };
    ZyControl parent;
    std::weak_ptr<int> life;
    EXPECT_THROW(parent.AddChild<Failure>(life), ZyException);
    EXPECT_TRUE(life.expired());
    EXPECT_TRUE(parent.GetChildren().empty());
}
