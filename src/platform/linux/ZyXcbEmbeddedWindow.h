#pragma once

#include "platform/ZyHostKeyboard.h"
#include "platform/ZyHostLook.h"
#include "platform/ZyTimer.h"
#include "platform/linux/ZyXcbWindow.h"

/// An editor in a window of the host, which may come later than the editor. It follows that one's size, and shares the
/// keyboard with the host.
class ZyXcbEmbeddedWindow final : public ZyXcbWindow
{
public:
    ZyXcbEmbeddedWindow(ZyXcbDesktop& desktop, const Options& options, ZyNativeWindowHandler& handler);
    ~ZyXcbEmbeddedWindow() override;

    void Activate() override;
    void Minimize() override {} ///< Only the host can.
    bool IsMinimized() const override { return false; }
    void SetBounds(const ZyNativeRect& bounds) override;
    ZyNativeRect GetBounds() const override;
    void HoldKeyboard(Keys keys) override;

    void HandleStructureEvent(const xcb_generic_event_t& event, xcb_window_t changed) override;
    void HandleFocusChange(bool isGained) override;
    void HandlePlace(int, int) override {} ///< Its place in the host's window counts.
    xcb_window_t FindTopLevel() const override;
    bool LeavesKeyboardToHost() const override { return m_keyboard.LeavesKeys(); }
    void PassKeyToHost(const xcb_key_press_event_t& event) const override;

private:
    using Size = ZyHostLook::Size;

    bool Embed();
    void AwaitHostWindow();
    void Map() override;
    void WatchAncestors();
    void AnnounceToFiles() override;
    void HandleSight() override;
    bool IsHiddenByHost() const override;
    Size GetHostSize() const;
    bool IsAloneInHost() const;
    bool IsMouseHeld() const;
    bool IsMouseBeside() const;
    void FollowSettledHostSize();
    void FollowHostSize();
    void ShowAgain();
    void SelectKeys() const;
    xcb_window_t FindUserTimeWindow() const;
    bool IsHostDeaf() const;
    void HandleHostInput(xcb_window_t noted);
    ZyHostKeyboard::Owner GetKeyboardOwner() const;
    bool ShareKeyboard();
    void TellOfFocus(bool isGained);
    void MoveKeyboard(ZyHostKeyboard::Step step);
    void MoveFocus(xcb_window_t window) const;

    const xcb_window_t m_host;
    std::vector<xcb_window_t> m_ancestors;               ///< The host's window, and those around it.
    ZyTimer m_embedAgain{[this] { AwaitHostWindow(); }}; ///< The host may not have told the display of it yet.
    int m_failedAttempts = 0;

    std::optional<Size> m_requestedSize; ///< To fit the host's window, until the display tells what became of it.
    ZyHostLook m_hostLook;
    ZyClock::Time m_followed;     ///< When the host's window last gave this one its size.
    bool m_wasPressed = false;    ///< The mouse, at that moment.
    bool m_isHostDragged = false; ///< The user has changed the size of the host's window, and no answer has.
    ZyTimer m_awaitHostSize{[this] { FollowSettledHostSize(); }};
    ZyTimer m_awaitCompositor{[this] { ShowAgain(); }};
    std::chrono::milliseconds m_compositorTime{}; ///< Granted so far.

    ZyHostKeyboard m_keyboard;
    xcb_window_t m_previousFocus = XCB_NONE; ///< Who gets the keyboard back, while this window has it.
};
