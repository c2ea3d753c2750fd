#pragma once

#include "platform/ZyClock.h"
#include "platform/ZyHostLook.h"
#include "platform/ZyNativeWindow.h"
#include "platform/ZyTimer.h"
#include "platform/linux/ZyXcbDesktop.h"
#include "platform/linux/ZyXcbPicture.h"

class ZyXcbWindow final : public ZyNativeWindow
{
public:
    ZyXcbWindow(ZyXcbDesktop& desktop, const Options& options, ZyNativeWindowHandler& handler);
    ~ZyXcbWindow() override;

    void Show() override;
    void Hide() override;
    bool IsVisible() const override { return m_isVisible; }
    void Activate() override;
    void Minimize() override;
    bool IsMinimized() const override;
    void SetTitle(const std::string& utf8) override;
    void SetBounds(const ZyNativeRect& bounds) override;
    void SetSizeLimits(const SizeLimits& limits) override;
    ZyNativeRect GetBounds() const override;
    void Present(const void* pixels, int width, int height, const ZyNativeRect& part) override;
    void CaptureMouse(bool isOn) override;
    void SetCursor(ZyNativeCursor cursor) override;
    void SetCursor(const ZyNativeCursorImage& image) override;
    void HideCursor() override;
    void SetShape(const std::vector<std::uint8_t>& shape) override;
    void AcceptFiles() override;
    void HoldKeyboard(Keys keys) override;
    std::uintptr_t GetHandle() const override { return m_window; }

    Kind GetKind() const { return m_options.kind; }
    /// Tells the owner, who may then destroy this window.
    bool Tell(const ZyNativeEvent& event) { return m_handler.HandleNativeEvent(event); }
    bool Tell(ZyNativeEvent::Type type) { return Tell(ZyNativeEvent{type}); }

    /// What happened to this window itself, or to one that it lies in.
    void HandleStructureEvent(const xcb_generic_event_t& event, xcb_window_t changed);
    void HandleFocusChange(const xcb_focus_in_event_t& event, bool isGained);
    /// An event has shown where the window is. Some desktops move it without a word.
    void HandlePlace(int x, int y);
    /// The window that the desktop knows, the host's for an editor and its menus, has the focus or holds who has it.
    bool HasHostFocus() const;
    /// Only the keys of a drag come here.
    bool LeavesKeyboardToHost() const;
    /// The host works with keys that the editor doesn't want.
    void PassKeyToHost(const xcb_key_press_event_t& event) const;

private:
    using Size = ZyHostLook::Size;

    bool Create();
    void AwaitHostWindow();
    void DescribeToWindowManager();
    void WriteSizeHints();
    void Map();
    void ShowCursor(xcb_cursor_t cursor);
    xcb_window_t FindTopLevel() const;
    std::vector<xcb_window_t> FindAncestors(xcb_window_t window) const;
    void AnnounceToFiles();
    void WatchAncestors();
    ZyXcbPointer<xcb_get_window_attributes_reply_t> GetAttributes(xcb_window_t window) const;
    std::uint8_t GetMapState(xcb_window_t window) const;
    bool IsHiddenByHost() const;
    void HandleViewableChange();
    void HandleBoundsChange();
    void TakeBounds(const ZyNativeRect& bounds, const ZyNativeRect& onScreen);
    Size GetHostSize() const;
    bool IsAloneInHost() const;
    bool IsMousePressed() const;
    void FollowSettledHostSize();
    void FollowHostSize();
    void TakeKeyboardFromHost();
    void TakeFocus(bool isOn);
    xcb_window_t GetFocus() const;
    void SetFocus(xcb_window_t window, xcb_timestamp_t time) const;

    ZyXcbDesktop& m_desktop;
    ZyXcbConnection& m_connection;
    ZyNativeWindowHandler& m_handler;
    Options m_options;
    xcb_window_t m_window;
    ZyNativeRect m_bounds; ///< On the screen, or in the host's window.
    SizeLimits m_limits;
    ZyHostLook m_hostLook;
    ZyClock::Time m_seen;         ///< At first.
    ZyClock::Time m_followed;     ///< When the host's window last gave this one its size.
    bool m_wasPressed = false;    ///< The mouse, at that moment.
    bool m_isHostDragged = false; ///< The user has changed the size of the host's window, and no answer has.
    ZyTimer m_awaitHostSize{[this] { FollowSettledHostSize(); }};
    ZyXcbPicture m_picture;
    bool m_isVisible = false;
    bool m_wasSeen = false; ///< Since it is visible. Until then a window manager may still hide and show it.
    ZyNativeEvent::Type m_sight = ZyNativeEvent::Type::Show; ///< What it was told last of whether it can be seen.
    bool m_acceptsFiles = false;

    ZyTimer m_createAgain; ///< The host may not have told the display about its own window yet.
    int m_failedAttempts = 0;
    std::vector<xcb_window_t> m_ancestors;
    xcb_cursor_t m_cursor = XCB_NONE;

    Keys m_wantedKeys = Keys::None;
    xcb_window_t m_previousFocus = XCB_NONE; ///< Who gets the keyboard back, while this window has it.
    bool m_holdsKeyboard = false;
    std::chrono::steady_clock::time_point m_heldSince;
    bool m_isKeyboardRetaken = false;
    ZyTimer m_awaitHostFocus{[this] { TakeKeyboardFromHost(); }};
    std::chrono::steady_clock::time_point m_activated;
};
