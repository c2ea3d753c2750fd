// A user who does anything at all, on a desktop in memory: first to a page of the gallery, then to one whose handlers
// delete, hide and close whatever they find.

#include "gallery/Pages.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/edits/ZyEdit.h"
#include "platform/ZyErrorReport.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyKey.h"
#include "platform/ZyMemoryDesktop.h"
#include "platform/ZyNestedLoop.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <iostream>
#include <random>
#include <span>
#include <utility>

namespace
{
/// The others lead to presets, files or the network, where a random click could do real harm.
constexpr std::array harmlessPages{"Windows", "RichText", "Graphs",  "Buttons", "Displays", "Scrolling",
                                   "Lists",   "Menus",    "Example", "Layouts", "Form",     "Types",
                                   "Icons",   "States",   "Edits",   "Values",  "Messages"};

// Act picks an entry by the remainder of a byte, so a change of the length or order alters what a
// stored input does.
constexpr auto keys = std::to_array<std::uint32_t>(
    {ZyKeyTab, ZyKeyEnter, ZyKeyEscape, ZyKeySpace, ZyKeyLeft, ZyKeyRight, ZyKeyUp, ZyKeyDown, ZyKeyHome, ZyKeyEnd,
     ZyKeyPageUp, ZyKeyPageDown, ZyKeyF1, ZyKeyBackspace, ZyKeyDelete, 'A', 'S', 'C', 'V'});

/// Carries out one action. Three bytes say which, and where.
void Act(ZyMemoryDesktop& desktop, ZyWindow& window, std::span<const std::uint8_t, 3> bytes)
{
    using Type = ZyNativeEvent::Type;
    // Gives 1, 2 or 4, the same three buttons that Run releases at the end.
    const std::uint8_t button = static_cast<std::uint8_t>(1 << bytes[1] % 3);
    const std::uint32_t key = keys[bytes[1] % keys.size()];
    const auto tell = [&window](ZyNativeEvent event) { window.OfferEvent(event); };
    // Pressing, releasing and moving the mouse have three of the sixteen values each, which makes
    // them the most frequent actions.
    switch (bytes[0] % 16)
    {
    case 0:
    case 1:
    case 2:
        return desktop.PressButton(button, bytes[2] % 8 == 0);
    case 3:
    case 4:
    case 5:
        return desktop.ReleaseButton(button);
    case 6:
        return desktop.TurnWheel((bytes[1] - 128) * 8);
    case 7:
        return desktop.HoldModifiers(bytes[1] & 0x70);
    case 8:
        // The highest byte values type a character that needs two units in UTF-16, which single
        // bytes cannot express.
        desktop.PressKey(key, bytes[2] < 240 ? char32_t{bytes[2]} : U'😀');
        return;
    case 9:
        desktop.ReleaseKey(key);
        return;
    case 10:
        return tell({.type = std::array{Type::CaptureLost, Type::MouseLeave, Type::Hide, Type::Show}[bytes[1] % 4]});
    case 11:
        return window.SetRect(ZyRect::FromSize(bytes[1], bytes[2], 4 * bytes[1], 3 * bytes[2]));
    case 12:
        // The second name is not valid UTF-8, which a file name on Linux may well be.
        return tell({.type = Type::DropFiles, .x = 4 * bytes[1], .y = 2 * bytes[2], .files = {"/tmp/a.wav", "\xFF"}});
    default:
        // Most of it should hit the window that is in front.
        const auto& windows = desktop.GetWindows();
        const ZyNativeRect front = windows.empty() ? ZyNativeRect{} : windows.back()->GetBounds();
        // The bytes reach a little beyond each edge: for a width of 800 they run from -26 to 823,
        // so the borders and the space just outside are hit too.
        return desktop.MoveMouse(front.x + (bytes[1] - 8) * front.width / 240,
                                 front.y + (bytes[2] - 8) * front.height / 240);
    }
}

/// Calls a function for everything that it hears of, and then goes on with itself, as controls do.
class Trigger final : public ZyControl
{
public:
    explicit Trigger(std::function<void(ZyControl&)> function) : m_function(std::move(function))
    {
        SetMinimalClientSize({20, 20});
        SetCollapsable(true);
        SetAcceptsFiles(true);
        OnClick.Connect(*this, [this] { Hear(); });
        StartTimer(std::chrono::milliseconds(20));
    }

private:
    // The answer alternates between false and true, so events are sometimes passed on and
    // sometimes kept. The members are used after the call although the function may have removed
    // this very control, so a control has to outlive its running handler.
    bool Hear()
    {
        m_function(*this);
        Invalidate();
        return ++m_calls % 2 == 0;
    }

    bool OnPress(const ZyMouseEvent&) override { return Hear(); }
    bool OnDoublePress(const ZyMouseEvent&) override { return Hear(); }
    bool OnDrag(const ZyMouseEvent&) override { return Hear(); }
    bool OnRelease(const ZyMouseEvent&) override { return Hear(); }
    bool OnMouseMove(const ZyMouseEvent&) override { return Hear(); }
    bool OnWheel(const ZyWheelEvent&) override { return Hear(); }
    bool OnKeyDown(const ZyKeyEvent&) override { return Hear(); }
    bool OnCharacter(const ZyCharacterEvent&) override { return Hear(); }
    bool OnDropFiles(const std::vector<ZyString>&) override { return Hear(); }
    // The call comes first because && stops at a false left side. The event is heard, and the
    // answer is still false, which lets it go on its way.
    bool PreviewEvent(ZyControl*, ZySystemEvent&) override { return Hear() && false; }
    bool OnWindowEvent(ZySystemEvent&) override { return Hear() && false; }
    void OnCaptureLost() override { Hear(); }
    void OnMouseEnter() override { Hear(); }
    void OnMouseLeave() override { Hear(); }
    void OnFocusGained() override { Hear(); }
    void OnFocusLost() override { Hear(); }
    void OnLeaveWindow() override { Hear(); }
    void OnStyleChanged() override { Hear(); }
    void OnHidden() override { Hear(); }
    void OnTimer() override { Hear(); }
    void OnCollapse() override { Hear(); }
    void OnJoinWindow() override
    {
        // This has to come before Hear, which may take the trigger out of its window again and
        // leave GetWindow with nothing to return.
        GetWindow()->AddListener(*this);
        Hear();
    }

    std::function<void(ZyControl&)> m_function;
    int m_calls = 0;
};

/// The gallery's window, which is made anew when it has gone.
class Session
{
public:
    Session(const char* page, std::mt19937* sabotage) : m_page(page), m_random(sabotage) {}

    ZyWindow& GetWindow()
    {
        // The window may have been closed by an action or destroyed by Harm, so callers ask for it
        // before each action and do not keep the reference.
        if (!m_window || !m_window->IsOpen())
            Open();
        return *m_window;
    }

    void End()
    {
        // The generator goes first: destroying the window runs handlers, and Sabotage would
        // otherwise harm a window that is just being taken apart.
        m_random = nullptr;
        m_window.reset();
    }

private:
    void Open()
    {
        // Sabotage stays off while the page is filled and shown, since handlers already run then
        // and could destroy the half-built window. The local pointer still serves the choices made
        // here.
        std::mt19937* const random = std::exchange(m_random, nullptr);
        m_window = std::make_unique<ZyWindow>("Gallery");
        m_window->SetSize({800, 450});
        m_window->SetCaption("Gallery");
        GetGalleryPage(m_page).fill(*m_window, [this](const ZyString&) { Sabotage(nullptr); });
        // The list is complete before the first trigger is added, so triggers get no triggers here
        // and the growing child lists do not disturb the loop. It covers all windows, hence the
        // check for this one. About one control in three is chosen.
        if (random)
            for (ZyControl* control : CollectControls())
                if (control->GetWindow() == m_window.get() && (*random)() % 3 == 0)
                    AddTrigger(*control);
        m_window->ShowModeless(nullptr);
        // Painting takes most of the time, and a window that its host has hidden does none.
        if (random && (*random)() % 4 != 0)
            m_window->OfferEvent({.type = ZyNativeEvent::Type::Hide});
        m_random = random;
    }

    void AddTrigger(ZyControl& parent)
    {
        auto trigger = std::make_unique<Trigger>([this](ZyControl& caller) { Sabotage(&caller); });
        // Taken before the pointer is moved away. Joining the window already calls the trigger's
        // function, which may remove it or its parent, so afterwards both are looked up anew and
        // the parent parameter is not touched.
        const ZyWeakPointer added(trigger.get());
        parent.AddChild(std::move(trigger));
        if (added && added->GetParent())
            added->GetParent()->SetOverlayControl(added.Get());
    }

    static std::vector<ZyControl*> CollectControls()
    {
        std::vector<ZyControl*> all(ZyWindowSystem::GetWindows().begin(), ZyWindowSystem::GetWindows().end());
        // The vector grows while it is walked, which visits the children of children as well. An
        // index survives the reallocations that would invalidate iterators.
        for (std::size_t index = 0; index < all.size(); ++index)
            for (const auto& child : all[index]->GetChildren())
                all.push_back(child.get());
        return all;
    }

    /// Mostly the caller or one of its ancestors: they are the ones in use.
    ZyControl* PickVictim(ZyControl* caller) const
    {
        const std::vector<ZyControl*> all = CollectControls();
        // Without a caller, or once in three times, any control of any window may be hit.
        // Otherwise the walk starts at the caller and climbs on with a chance of one in three per
        // step.
        if (!caller || Roll(3) == 0)
            return all.empty() ? nullptr : all[Roll(all.size())];
        while (caller->GetParent() && Roll(3) == 0)
            caller = caller->GetParent();
        return caller;
    }

    void Sabotage(ZyControl* caller)
    {
        // The null check has to come first, because Roll uses the generator. One call in eight
        // does harm.
        if (!m_random || Roll(8) != 0)
            return;
        if (ZyControl* victim = PickVictim(caller))
            Harm(*victim);
    }

    void Harm(ZyControl& victim)
    {
        // The values 11 to 13 have no case of their own, so removing the victim from its parent is
        // three times as likely as any other harm. Each branch ends with its act, since the victim
        // may be gone afterwards.
        switch (Roll(14))
        {
        case 0:
            // Destroys the window while its own handlers may still be running further up the
            // stack.
            return m_window.reset();
        case 1:
            return victim.GetWindow() ? victim.GetWindow()->Close() : void();
        case 2:
            if (!OwnsItsParts(victim))
                victim.DeleteChildren(Roll(2));
            return;
        case 3:
            return victim.IsWindow() ? void() : victim.Show(!victim.IsVisible());
        case 4:
            return victim.Enable(!victim.IsEnabled());
        case 5:
            return victim.SetCollapsed(!victim.IsCollapsed());
        case 6:
            return victim.SetFocus();
        case 7:
            return victim.Relayout();
        case 8:
            return AddTrigger(victim);
        case 9:
            return victim.GetWindow() && Roll(4) == 0 ? victim.GetWindow()->SetStyle(nullptr) : void();
        case 10:
            return ShowMessage(victim);
        default:
            if (victim.GetParent() && !OwnsItsParts(*victim.GetParent()))
                victim.GetParent()->RemoveChild(victim);
        }
    }

    /// Nobody may take the scroll bars out of an edit.
    static bool OwnsItsParts(const ZyControl& control) { return dynamic_cast<const ZyEdit*>(&control) != nullptr; }

    /// Goes by itself, after what waits has run in its loop.
    static void ShowMessage(ZyControl& owner)
    {
        ZyWindow message("Message", ZyWindow::Kind::Dialog);
        // Has to be posted before ShowModal, which does not return until the dialog is closed. The
        // pointer is weak because other harm may close the dialog first, and it is then gone from
        // the stack when this runs.
        ZyGuiThread::Post([shown = ZyWeakPointer(&message)] {
            if (shown)
                shown->Close();
        });
        message.ShowModal(&owner);
    }

    std::size_t Roll(std::size_t sides) const { return (*m_random)() % sides; }

    const char* m_page;
    std::mt19937* m_random; ///< Null while the handlers behave.
    std::unique_ptr<ZyWindow> m_window;
};

ZyMemoryDesktop& GetDesktop()
{
    ZyWindowSystem& system = ZyWindowSystem::Get();
    // The desktop is made once and serves all later inputs, so Run has to put back what it leaves
    // pressed. The cast relies on nobody else setting a desktop of another kind.
    if (!system.HasDesktop())
        system.SetDesktop(std::make_unique<ZyMemoryDesktop>());
    return static_cast<ZyMemoryDesktop&>(system.GetDesktop());
}

/// Windows without an owner are left, and what their callers go on to do.
void Leave(Session& session, ZyNestedLoop& visit)
{
    session.End();
    const auto& windows = ZyWindowSystem::GetWindows();
    // Closes one window for each call and then returns to the loop, so that nested loops can
    // unwind and handlers can finish. The visit ends only when no window is open, and calling End
    // on the session repeatedly does no harm.
    if (const auto open = std::ranges::find_if(windows, &ZyWindow::IsOpen); open != windows.end())
        (*open)->Close();
    else
        visit.End(0);
}

void Run(const char* page, std::span<const std::uint8_t> actions, std::mt19937* sabotage)
{
    ZyGuiThread::Call([&] {
        ZyMemoryDesktop& desktop = GetDesktop();
        Session session(page, sabotage);
        ZyNestedLoop visit;
        // Time stands still except where Advance moves it, so timers fire at the same points
        // whenever an input is repeated.
        const ZyStoppedClock clock;
        // Dialogs run in the loops inside an action, and the next ones come there.
        clock.WhenIdle([&, isActing = false]() mutable {
            // The turns alternate between an action and 15 milliseconds of time. The flag changes
            // before anything else because an action may open a dialog, whose loop calls this
            // function again before the action has returned.
            isActing = !isActing;
            if (!isActing)
                return clock.Advance(std::chrono::milliseconds(15));
            if (actions.size() < 3)
                return Leave(session, visit);
            const auto action = actions.first<3>();
            // The action is taken off the list before it is carried out; otherwise a nested loop
            // would carry out the same one again and again.
            actions = actions.subspan(3);
            Act(desktop, session.GetWindow(), action);
        });
        visit.Run();
        // The function refers to local variables, so it is taken away before they go.
        clock.WhenIdle({});
        // The desktop outlives this run, and a key or button still held would change the meaning
        // of the next one.
        desktop.HoldModifiers(0);
        for (const std::uint8_t button : {1, 2, 4})
            desktop.ReleaseButton(button);
    });
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    // Errors that the program would only report end it here, so that the fuzzer keeps the input.
    ZySetErrorSink([](const char* report) {
        std::cerr << report << '\n';
        std::abort();
    });
    constexpr std::size_t mostActions = 300, sabotagedActions = 150;
    // All chance comes from the input, so the same bytes choose the same page and the same harm
    // each time.
    std::seed_seq seed(data, data + size);
    std::mt19937 random(seed);
    // At most 900 bytes count, three for each action. Without a generator the handlers behave.
    Run(harmlessPages[random() % harmlessPages.size()], {data, std::min(size, 3 * mostActions)}, nullptr);

    std::vector<std::uint8_t> actions(3 * sabotagedActions);
    // The actions are all drawn before the second run starts, because the harm in it draws from
    // the same generator.
    std::ranges::generate(actions, [&] { return static_cast<std::uint8_t>(random()); });
    Run("Windows", actions, &random);
    return 0;
}
