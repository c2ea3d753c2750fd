#pragma once

#include "platform/ZyClock.h"
#include "platform/ZyDesktop.h"
#include "platform/ZyEventSource.h"
#include "platform/ZyHeldKeys.h"
#include "platform/ZyTimer.h"
#include "platform/linux/ZyXcbClipboard.h"
#include "platform/linux/ZyXcbCursors.h"
#include "platform/linux/ZyXcbDropTarget.h"
#include "platform/linux/ZyXcbKeyboard.h"

class ZyXcbWindow;

/// The user's desktop over a connection of our own: hands the display's events to the windows that they are for.
class ZyXcbDesktop final : public ZyDesktop
{
public:
    ZyXcbDesktop();
    ~ZyXcbDesktop() override;

    std::unique_ptr<ZyNativeWindow> CreateWindow(const ZyNativeWindow::Options& options,
                                                 ZyNativeWindowHandler& handler) override;
    ZyNativeRect GetWorkArea(int x, int y) const override;
    ZyNativeRect GetPrimaryWorkArea() const override;
    bool IsLost() const override { return xcb_connection_has_error(m_connection) != 0; }
    ZyNativeEvent GetMouse() const override;
    void SetMousePosition(int x, int y) override;
    bool HoldMouse() override;
    std::vector<std::pair<int, int>> TakeSkippedMoves() override { return std::exchange(m_skippedMoves, {}); }
    std::optional<std::string> ReadClipboard(const std::string& format) override;
    void WriteClipboard(const std::string& format, std::string data) override;

    // For the windows.
    ZyXcbConnection& GetConnection() { return m_connection; }
    ZyXcbCursors& GetCursors() { return m_cursors; }
    ZyXcbDropTarget& GetDropTarget() { return m_dropTarget; }
    xcb_gcontext_t GetGraphicsContext() const { return m_graphicsContext; }
    /// When the user last pressed something: what takes the keyboard or the mouse must say so.
    xcb_timestamp_t GetTime() const { return m_time; }
    /// As if the user had pressed something right now: for what has got the keyboard by itself.
    xcb_timestamp_t RenewTime() { return m_time = m_clipboard.GetTime(); }
    /// Whether the user has just pressed or let go anything. Else the keyboard may only have followed the mouse.
    bool HasFreshInput() const { return ZyClock::Now() < m_lastInput + std::chrono::milliseconds(200); }
    bool HasWindowManager();
    void Add(ZyXcbWindow& window);
    void Remove(ZyXcbWindow& window);
    /// Null for one that isn't ours.
    ZyXcbWindow* Find(xcb_window_t window) const;
    /// The innermost one.
    xcb_window_t FindWindowAtMouse() const;
    /// The popup that was added last has the keyboard, and the mouse beside all popups.
    void AddPopup(ZyXcbWindow& popup);
    /// Forgets a window that is no longer seen as a holder of mouse and keyboard.
    void Release(ZyXcbWindow& window);
    void Capture(ZyXcbWindow* window);
    /// Takes the mouse from the window that has captured it, and tells it so.
    void EndCapture();
    bool IsCapturing(const ZyXcbWindow& window) const { return m_capture == &window; }

private:
    struct Press
    {
        std::uintptr_t window = 0;
        std::uint8_t button = 0;
        xcb_timestamp_t time = 0;
        int x = 0, y = 0;
        std::vector<std::uintptr_t> openedSince;
    };

    bool HandleNextEvent();
    void Dispatch(const xcb_generic_event_t& event);
    void SkipToNewestMove(ZyXcbEvent& event);
    void HandleLostDisplay();
    void NoteInput(xcb_timestamp_t time);
    void HandleButton(const xcb_button_press_event_t& event, bool isPress);
    void HandleMove(const xcb_motion_notify_event_t& event);
    template <typename MouseEvent>
    void NotePlace(const MouseEvent& event);
    void HandleLeave(const xcb_leave_notify_event_t& event);
    void LeaveIfGone();
    void HandleKey(const xcb_key_press_event_t& event, bool isPress);
    void HandleKeyStates(const xcb_keymap_notify_event_t& event);
    void HandleFocus(const xcb_generic_event_t& event, bool isGained);
    void HandleExpose(const xcb_expose_event_t& event);
    void HandleMessage(const xcb_client_message_event_t& message);
    void HandleChange(const xcb_generic_event_t& event);
    void HandleStructureEvent(const xcb_generic_event_t& event, xcb_window_t changed);
    bool TellOfFiles(xcb_window_t window, int x, int y, std::vector<std::string> files);

    ZyXcbWindow* FindMouseTarget(xcb_window_t below) const;
    /// The same button again soon, at the same place.
    bool IsSecondHalf(const Press& press) const;
    void UpdateGrabs();
    bool TellsMouseMoves() const;
    std::vector<ZyNativeRect> GetScreens() const;

    ZyXcbConnection m_connection;
    ZyXcbKeyboard m_keyboard;
    ZyXcbCursors m_cursors;
    ZyXcbClipboard m_clipboard;
    ZyXcbDropTarget m_dropTarget;
    xcb_gcontext_t m_graphicsContext;
    std::map<xcb_window_t, ZyXcbWindow*> m_windows;
    std::vector<ZyXcbWindow*> m_popups; ///< The visible ones, the newest last.
    ZyXcbWindow* m_capture = nullptr;
    xcb_window_t m_hovered = XCB_NONE;
    std::vector<std::pair<int, int>> m_skippedMoves;
    Press m_lastPress;
    ZyHeldKeys m_heldKeys;        ///< By their codes.
    bool m_isKeyReturned = false; ///< Another program had taken the keyboard for a moment.
    xcb_timestamp_t m_time = XCB_CURRENT_TIME;
    ZyClock::Time m_lastInput;
    ZyTimer m_grabAgain;
    ZyTimer m_awaitReturn; ///< While another program has taken the mouse from the window below it.
    std::optional<ZyEventSource> m_source;
};
