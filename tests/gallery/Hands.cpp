/*
 * Plays a user's mouse and keyboard input to the program in one of two ways behind the same
 * interface. One runs xdotool on a virtual display with a window manager, the other posts calls to
 * a memory desktop on the GUI thread. In both, input is followed by Settle, which repeats its
 * waiting for several rounds because one reaction may cause another. On the real display a round
 * asks the window manager first and the program second, since a press reaches them in that order.
 * Key names are passed to xdotool as they are, but the memory desktop needs them parsed into a key
 * code, a character and modifiers.
 */
#include "gallery/Hands.h"

#include "gui/base/windows/ZyWindowSystem.h"
#include "platform/ZyEventSource.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyMemoryDesktop.h"
#include "platform/linux/ZyXcbConnection.h"
#include "support/VirtualDisplay.h"

#include <gtest/gtest.h>

#include <cctype>
#include <latch>

namespace
{
/// A click may close a dialog, which moves the focus, which the program hears of: each step takes one round.
constexpr int settlingRounds = 3;
constexpr std::chrono::seconds patience{30};

/// Until the program has handled all that the display has sent it so far, and what it posted meanwhile.
void WaitForProgram()
{
    // The source's callback may run again before it is removed. The latch must not be counted
    // below zero, so the callback counts it down only while it is still closed.
    std::latch isIdle(1);
    std::optional<ZyEventSource> behindDisplay;
    ZyGuiThread::Call([&] {
        ZyWindowSystem::Get().GetDesktop().GetMouse(); // The answer comes behind all events.
        // The loop asks a source only while the older ones have nothing.
        behindDisplay.emplace(-1, [&isIdle] {
            if (!isIdle.try_wait())
                isIdle.count_down();
            return false;
        });
    });
    isIdle.wait();
    // The callback refers to the latch on this stack, so the source has to be gone before the
    // function returns. It is removed on the thread that created it.
    ZyGuiThread::Call([&] { behindDisplay.reset(); });
}

/// A window that is never shown. The window manager moves it when it has handled all that came before.
class WindowManagerProbe
{
public:
    WindowManagerProbe()
    {
        const std::uint32_t events = XCB_EVENT_MASK_STRUCTURE_NOTIFY;
        xcb_create_window(m_connection, 0, m_window, m_connection.GetRoot(), 0, 0, 1, 1, 0,
                          XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, XCB_CW_EVENT_MASK, &events);
    }

    void WaitForAnswer()
    {
        // The position alternates between 1 and 0, starting from the 0 that the window was created
        // with. Each request is thus a real move; X sends no ConfigureNotify for a request that
        // changes nothing.
        m_x = 1 - m_x;
        xcb_configure_window(m_connection, m_window, XCB_CONFIG_WINDOW_X, &m_x);
        const auto isMove = [](const xcb_generic_event_t& event) {
            return event.response_type == XCB_CONFIGURE_NOTIFY;
        };
        if (!m_connection.WaitForEvent(isMove, std::chrono::steady_clock::now() + patience))
            throw std::runtime_error("The window manager does not answer.");
    }

private:
    ZyXcbConnection m_connection;
    // Initialised after m_connection, which the id is generated from, so the order of these
    // members matters.
    xcb_window_t m_window = xcb_generate_id(m_connection);
    std::uint32_t m_x = 0;
};

/// The window manager sees each press first, and holds the mouse back until then, but not the keys.
class RealHands final : public Hands
{
public:
    // The members are built before this body runs, so the probe has its window before the window
    // manager starts.
    RealHands() { m_display.StartWindowManager(); }

    void Move(ZyPoint point) override { Do("mousemove " + std::to_string(point.x) + " " + std::to_string(point.y)); }
    void Press(ZyMouseButton button) override { Do("mousedown " + GetNumber(button)); }
    void Release(ZyMouseButton button) override { Do("mouseup " + GetNumber(button)); }
    void Click(ZyMouseButton button) override { Click(GetNumber(button)); }
    // Both clicks are in one command. Two calls of Click would settle in between and could come
    // too far apart to count as a double click.
    void DoubleClick() override { Do("click --repeat 2 --delay 10 1"); }
    void TurnWheel(int notches) override
    {
        // X reports the wheel as buttons: 4 is one notch away from the user, 5 one notch towards
        // them. TurnWheel(-2) clicks button 5 twice.
        for (int notch = 0; notch < std::abs(notches); ++notch)
            Click(notches > 0 ? "4" : "5");
    }
    void PressKey(const std::string& name) override { Do("keydown " + name); }
    void ReleaseKey(const std::string& name) override { Do("keyup " + name); }
    void Hold(const std::string& modifier, bool isHeld) override { isHeld ? PressKey(modifier) : ReleaseKey(modifier); }
    /// In one go, so that the key doesn't repeat on a busy machine.
    void Key(const std::string& name) override { Do("key " + name); }

    void Settle() override
    {
        for (int round = 0; round < settlingRounds; ++round)
        {
            m_probe.WaitForAnswer();
            WaitForProgram();
        }
    }

private:
    // Press and release share one command, so no settling comes between them and the button isn't
    // held long enough to repeat.
    void Click(const std::string& number) { Do("mousedown " + number + " mouseup " + number); }
    void Do(const std::string& what)
    {
        // A fatal assertion only returns from this function: Settle is skipped, but the calling
        // test goes on.
        ASSERT_EQ(std::system(("xdotool " + what).c_str()), 0);
        Settle();
    }
    static std::string GetNumber(ZyMouseButton button)
    {
        return button == ZyMouseButton::Left ? "1" : button == ZyMouseButton::Middle ? "2" : "3";
    }

    // Declared before the probe, so that it is built first and outlives the probe's connection.
    VirtualDisplay m_display;
    WindowManagerProbe m_probe;
};

// A key name as the memory desktop takes it. A zero key or character means there is none: "Tab"
// has only a key, "period" only a character, "space" both.
struct Stroke
{
    std::uint32_t key = 0;
    char32_t character = 0;
    std::uint8_t modifiers = 0;
};

// Looks for the words anywhere in the name, so it serves both "ctrl+shift+a" and the bare "shift"
// that Hold gets. A name without them gives 0.
std::uint8_t FindModifiers(const std::string& name)
{
    const auto find = [&name](const char* word, int bit) { return name.find(word) != std::string::npos ? bit : 0; };
    return static_cast<std::uint8_t>(find("ctrl", ZyNativeEvent::Control) | find("shift", ZyNativeEvent::Shift) |
                                     find("alt", ZyNativeEvent::Alt));
}

Stroke ParseStroke(const std::string& name)
{
    static const std::map<std::string, Stroke> named{
        {"Tab", {ZyKeyTab}},       {"space", {ZyKeySpace, U' '}},   {"Return", {ZyKeyEnter}}, {"Escape", {ZyKeyEscape}},
        {"Delete", {ZyKeyDelete}}, {"BackSpace", {ZyKeyBackspace}}, {"Left", {ZyKeyLeft}},    {"Right", {ZyKeyRight}},
        {"Up", {ZyKeyUp}},         {"Down", {ZyKeyDown}},           {"Home", {ZyKeyHome}},    {"End", {ZyKeyEnd}},
        {"Prior", {ZyKeyPageUp}},  {"Next", {ZyKeyPageDown}},       {"F1", {ZyKeyF1}},        {"period", {0, U'.'}},
        {"minus", {0, U'-'}}};
    // Without a plus, rfind gives npos, and adding 1 wraps it to 0, which keeps the whole name.
    const std::string key = name.substr(name.rfind('+') + 1);
    const std::uint8_t modifiers = FindModifiers(name);
    const auto upper = static_cast<char32_t>(std::toupper(key.at(0)));
    // The key code of a letter is its capital, whatever is typed. "a" gives key 'A' and character
    // 'a', "shift+a" gives 'A' for both. Only Shift alone makes a capital.
    const char32_t typed = modifiers == ZyNativeEvent::Shift ? upper : static_cast<char32_t>(key[0]);
    // A longer name that isn't in the table throws std::out_of_range, as does an empty one at
    // key.at(0) above.
    Stroke stroke = key.size() == 1 ? Stroke{upper, typed} : named.at(key);
    stroke.modifiers = modifiers;
    // With Ctrl held, "ctrl+a" is a key without text.
    if ((modifiers & ZyNativeEvent::Control) != 0)
        stroke.character = 0;
    return stroke;
}

class HandsInMemory final : public Hands
{
public:
    HandsInMemory()
    {
        ZyGuiThread::Call([this] {
            auto desktop = std::make_unique<ZyMemoryDesktop>();
            // The window system takes ownership, so only a plain pointer is kept for the actions.
            m_desktop = desktop.get();
            ZyWindowSystem::Get().SetDesktop(std::move(desktop));
        });
    }

    void Move(ZyPoint point) override
    {
        Do([=](ZyMemoryDesktop& desktop) { desktop.MoveMouse(point.x, point.y); });
    }
    void Press(ZyMouseButton button) override
    {
        Do([=](ZyMemoryDesktop& desktop) { desktop.PressButton(static_cast<std::uint8_t>(button)); });
    }
    void Release(ZyMouseButton button) override
    {
        Do([=](ZyMemoryDesktop& desktop) { desktop.ReleaseButton(static_cast<std::uint8_t>(button)); });
    }
    void Click(ZyMouseButton button) override
    {
        // Both are queued from within one call, so the release is already waiting when the press
        // is handled, even if the press opens a modal window.
        ZyGuiThread::Call([this, number = static_cast<std::uint8_t>(button)] {
            ZyGuiThread::Post([number, desktop = m_desktop] { desktop->PressButton(number); });
            ZyGuiThread::Post([number, desktop = m_desktop] { desktop->ReleaseButton(number); });
        });
        Settle();
    }
    void DoubleClick() override
    {
        Click(ZyMouseButton::Left);
        Do([](ZyMemoryDesktop& desktop) { desktop.PressButton(ZyNativeEvent::LeftButton, true); });
        Release(ZyMouseButton::Left);
    }
    void TurnWheel(int notches) override
    {
        for (int notch = 0; notch < std::abs(notches); ++notch)
            Do([=](ZyMemoryDesktop& desktop) { desktop.TurnWheel(notches > 0 ? 120 : -120); });
    }
    void PressKey(const std::string& name) override
    {
        const Stroke stroke = ParseStroke(name);
        // Modifiers of the name are added to those from Hold: with "ctrl" held, "shift+Tab" is
        // pressed with both.
        SetModifiers(m_held | stroke.modifiers);
        Do([=](ZyMemoryDesktop& desktop) { desktop.PressKey(stroke.key, stroke.character); });
    }
    void ReleaseKey(const std::string& name) override
    {
        Do([key = ParseStroke(name).key](ZyMemoryDesktop& desktop) { desktop.ReleaseKey(key); });
        // Goes back to what Hold set, not to none, so a key typed in between doesn't end the
        // holding.
        SetModifiers(m_held);
    }
    void Hold(const std::string& modifier, bool isHeld) override
    {
        m_held = isHeld ? m_held | FindModifiers(modifier) : m_held & ~FindModifiers(modifier);
        SetModifiers(m_held);
    }

    void Settle() override
    {
        for (int round = 0; round < settlingRounds; ++round)
            ZyGuiThread::Call([] {});
    }

private:
    void SetModifiers(int modifiers)
    {
        Do([=](ZyMemoryDesktop& desktop) { desktop.HoldModifiers(static_cast<std::uint8_t>(modifiers)); });
    }

    /// Posted, not called: an action that opens a modal window returns only when that is closed.
    void Do(const std::function<void(ZyMemoryDesktop&)>& action)
    {
        ZyGuiThread::Post([action, desktop = m_desktop] { action(*desktop); });
        Settle();
    }

    ZyMemoryDesktop* m_desktop = nullptr;
    // Only what Hold has set; the modifiers of a key name are never stored here.
    int m_held = 0;
};
} // namespace

std::unique_ptr<Hands> Hands::CreateReal()
{
    ZyGuiThread::Join(); // An earlier test of this process may have left its desktop in memory.
    return std::make_unique<RealHands>();
}

std::unique_ptr<Hands> Hands::CreateInMemory() { return std::make_unique<HandsInMemory>(); }

// Two separate actions, each with its own settling. RealHands overrides this, because there a key
// held that long could repeat.
void Hands::Key(const std::string& name)
{
    PressKey(name);
    ReleaseKey(name);
}
