#pragma once

#include "gui/base/windows/ZyWindow.h"
#include "platform/ZyClock.h"
#include "support/MemoryDesktop.h"

#include <cctype>
#include <deque>
#include <exception>
#include <utility>

using namespace std::chrono_literals;

/// A user at a desktop in memory, whose clock stands still, and a window for the controls under test. For GUI_TEST.
///
/// Points are in the coordinates of the control that they come with; without one its centre is meant. Each action
/// returns when what it posted has run.
class TestDesktop : public MemoryDesktop
{
public:
    using Script = std::function<void(ZyWindow& dialog)>;

    TestDesktop()
    {
        window.SetSavesState(false);
        desktop->SetShowHandler([this] { ZyGuiThread::Post([this] { AnswerModalWindow(); }); });
        LetClickGuardPass(); // Another test may have closed a window just now.
    }

    ~TestDesktop()
    {
        EXPECT_TRUE(m_scripts.empty()) << "A modal window that the test waited for never came.";
        desktop->SetShowHandler({});
        Settle();
    }

    /// Makes a control that fills the window, and opens it.
    template <typename T, typename... Arguments>
    T& Show(Arguments&&... arguments)
    {
        T& control = window.AddChild<T>(std::forward<Arguments>(arguments)...);
        window.SetOverlayControl(&control);
        Open();
        return control;
    }

    /// Opens the window with what the test has put into it.
    void Open()
    {
        window.MeasureAgain();
        window.ShowModeless(nullptr);
        Settle();
    }

    /// Runs what was posted, and what that posts.
    static void Settle() { ZyGuiThread::ProcessPendingMessages(); }
    /// Lets time pass at once; timers are called in order.
    void Advance(std::chrono::milliseconds time) const { m_clock.Advance(time); }
    /// Calls this again and again, each time when all has run that was posted, also in open dialogs and menus.
    void WhenIdle(std::function<void()> act) const { m_clock.WhenIdle(std::move(act)); }

    /// The script acts in the next window that waits in ShowModal, and must close it. Call it before what opens that.
    void WhenModal(Script script) { m_scripts.push_back(std::move(script)); }

    // The mouse.

    static ZyPoint GetCentre(const ZyControl& control)
    {
        return {control.GetCurrentSize().x / 2, control.GetCurrentSize().y / 2};
    }

    void Move(const ZyControl& control) const { Move(control, GetCentre(control)); }
    void Move(const ZyControl& control, ZyPoint point) const { MoveOnScreen(control.ToScreen(point)); }
    void MoveOnScreen(ZyPoint point) const
    {
        desktop->MoveMouse(point.x, point.y);
        Settle();
    }

    void Press(ZyMouseButton button = ZyMouseButton::Left, bool isDoubleClick = false) const
    {
        LetClickGuardPass();
        desktop->PressButton(static_cast<std::uint8_t>(button), isDoubleClick);
        Settle();
    }

    void Release(ZyMouseButton button = ZyMouseButton::Left) const
    {
        desktop->ReleaseButton(static_cast<std::uint8_t>(button));
        Settle();
    }

    using MemoryDesktop::Click;
    void Click(const ZyControl& control, ZyMouseButton button = ZyMouseButton::Left) const
    {
        Click(control, GetCentre(control), button);
    }
    void Click(const ZyControl& control, ZyPoint point, ZyMouseButton button = ZyMouseButton::Left) const
    {
        Move(control, point);
        Press(button);
        Release(button);
    }

    void DoubleClick(const ZyControl& control) const { DoubleClick(control, GetCentre(control)); }
    void DoubleClick(const ZyControl& control, ZyPoint point, ZyMouseButton button = ZyMouseButton::Left) const
    {
        Click(control, point, button);
        Press(button, true);
        Release(button);
    }

    /// Both points count from where the control is at the start.
    void Drag(const ZyControl& control, ZyPoint from, ZyPoint to, ZyMouseButton button = ZyMouseButton::Left) const
    {
        const ZyPoint end = control.ToScreen(to);
        Move(control, from);
        Press(button);
        MoveOnScreen(end);
        Release(button);
    }

    void Wheel(const ZyControl& control, int notches) const { Wheel(control, GetCentre(control), notches); }
    void Wheel(const ZyControl& control, ZyPoint point, int notches) const
    {
        Move(control, point);
        LetClickGuardPass();
        desktop->TurnWheel(notches * ZyWheelEvent::notch);
        Settle();
    }

    // The keyboard.

    /// Holds ZySystemEvent::Shift, Control and Alt for all that follows; 0 lets go.
    void Hold(int modifiers)
    {
        m_modifiers = static_cast<std::uint8_t>(modifiers);
        desktop->HoldModifiers(m_modifiers);
    }

    /// Presses and releases a key, which may type a character. True when it was wanted.
    bool Key(std::uint32_t key, int modifiers = 0, char32_t character = 0) const
    {
        if (std::exchange(m_heldKey, key) == key)
            desktop->ReleaseKey(key); // It has opened the dialog that it is to answer.
        desktop->HoldModifiers(static_cast<std::uint8_t>(m_modifiers | modifiers));
        const bool isWanted = desktop->PressKey(key, character);
        desktop->ReleaseKey(key);
        m_heldKey = 0;
        desktop->HoldModifiers(m_modifiers);
        Settle();
        return isWanted;
    }

    /// Letters, digits and spaces come with their keys.
    void Type(const ZyString& text) const
    {
        const std::u16string_view units(text);
        for (std::size_t index = 0; index < units.size(); ++index)
        {
            char32_t character = units[index];
            if (const bool isPair = (character & 0xFC00) == 0xD800 && index + 1 < units.size(); isPair)
                character = 0x10000 + ((character & 0x3FF) << 10) + (units[++index] & 0x3FFu);
            const int ascii = character < 128 ? static_cast<int>(character) : 0;
            const int key = std::isalnum(ascii) || ascii == ' ' ? std::toupper(ascii) : 0;
            Key(static_cast<std::uint32_t>(key), 0, character);
        }
    }

    /// The click that closes a window blocks the next one for a moment.
    void LetClickGuardPass() const
    {
        while (ZyWindowSystem::Get().AreClicksGuarded())
            Advance(10ms);
    }

private:
    void AnswerModalWindow()
    {
        const ZyWeakPointer dialog(ZyWindowSystem::GetActiveWindow());
        if (m_scripts.empty() || !dialog || !dialog->IsModal() || std::ranges::count(m_answered, dialog.Get()) > 0)
            return;
        const Script script = std::move(m_scripts.front());
        m_scripts.pop_front();
        m_answered.push_back(dialog.Get());
        try
        {
            script(*dialog);
        }
        catch (const std::exception& failure)
        {
            ADD_FAILURE() << failure.what();
        }
        m_answered.pop_back();
        Settle();
        if (!dialog || !dialog->IsOpen())
            return;
        ADD_FAILURE() << "The script left the window \"" << dialog->GetName().ToUTF8() << "\" open.";
        dialog->Close();
    }

    ZyStoppedClock m_clock;
    std::deque<Script> m_scripts;
    std::vector<const ZyWindow*> m_answered; ///< Those whose scripts are running.
    std::uint8_t m_modifiers = 0;
    mutable std::uint32_t m_heldKey = 0;

public:
    ZyWindow window{"test"};
};
