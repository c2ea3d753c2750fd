#pragma once

#include "platform/ZyClock.h"
#include "platform/ZyNativeWindow.h"
#include "platform/linux/ZyXcbDesktop.h"
#include "platform/linux/ZyXcbPicture.h"

/// What both kinds of our windows have in common: those that the desktop knows, and an editor in a host's window. It
/// shows pictures, takes the mouse and files, and tells what happens to it.
class ZyXcbWindow : public ZyNativeWindow
{
public:
    ~ZyXcbWindow() override;

    void Show() override;
    void Hide() override;
    bool IsVisible() const override { return m_isVisible; }
    void Activate() override;
    void SetTitle(const std::string& utf8) override;
    void SetBounds(const ZyNativeRect& bounds) override;
    void SetSizeLimits(const SizeLimits& limits) override { m_limits = limits; }
    ZyNativeRect GetBounds() const override { return m_bounds; }
    void Present(const void* pixels, int width, int height, const ZyNativeRect& part) override;
    void CaptureMouse(bool isOn) override;
    void SetCursor(ZyNativeCursor cursor) override;
    void SetCursor(const ZyNativeCursorImage& image) override;
    void HideCursor() override;
    void SetShape(const std::vector<std::uint8_t>& shape) override;
    void AcceptFiles() override;
    std::uintptr_t GetHandle() const final { return m_window; }

    /// Where each window has the time of the user's last input.
    static constexpr const char* userTime = "_NET_WM_USER_TIME";

    Kind GetKind() const { return m_options.kind; }
    const ZyXcbWindow* GetOwner() const { return static_cast<const ZyXcbWindow*>(m_options.owner); }
    /// Tells the owner, who may then destroy this window.
    bool Tell(const ZyNativeEvent& event) { return m_handler.HandleNativeEvent(event); }
    bool Tell(ZyNativeEvent::Type type) { return Tell(ZyNativeEvent{type}); }

    /// What happened to any window that we watch.
    virtual void HandleStructureEvent(const xcb_generic_event_t& event, xcb_window_t changed);
    virtual void HandleFocusChange(bool isGained);
    /// An event has shown where the window is. On Wayland it is moved without a word.
    virtual void HandlePlace(int x, int y) = 0;
    /// The window that the window manager knows: the host's for an editor and its menus.
    virtual xcb_window_t FindTopLevel() const = 0;
    /// That one has the focus, or holds who has it: neither one of our dialogs nor another program.
    bool HasHostFocus() const { return IsInHost(GetFocus()); }
    /// Only the keys of a drag come here.
    virtual bool LeavesKeyboardToHost() const { return false; }
    /// The host works with keys that the editor doesn't want.
    virtual void PassKeyToHost(const xcb_key_press_event_t&) const {}

protected:
    ZyXcbWindow(ZyXcbDesktop& desktop, const Options& options, ZyNativeWindowHandler& handler);

    /// False when the display refuses.
    bool Create(xcb_window_t parent);
    virtual void Map();
    void Raise(xcb_window_t window) const;
    /// Outwards, without the screen's own one.
    std::vector<xcb_window_t> FindAncestors(xcb_window_t window) const;
    ZyXcbPointer<xcb_get_window_attributes_reply_t> GetAttributes(xcb_window_t window) const;
    std::uint8_t GetMapState(xcb_window_t window) const;
    xcb_window_t GetFocus() const;
    bool IsInHost(xcb_window_t window) const; ///< Or the host's window itself.
    /// Whether this window has the keyboard, or one that opened later: that may not have been seen yet.
    bool HasNewerFocus() const;
    void SetFocus(xcb_window_t window, xcb_timestamp_t time) const;
    /// i3 and jwm give the keyboard to a window as of the last event that they have seen. The display refuses that if
    /// the keyboard has moved since. This shows them the present time.
    void ShowTime() const;
    void RequestFocus() const; ///< Brings the window to the front, too.
    virtual void AnnounceToFiles();
    void HandleViewableChange();
    void TakeBounds(const ZyNativeRect& bounds, const ZyNativeRect& onScreen);

    ZyXcbDesktop& m_desktop;
    ZyXcbConnection& m_connection;
    Options m_options;
    const xcb_window_t m_window;
    ZyNativeRect m_bounds; ///< On the screen, or in the host's window.
    SizeLimits m_limits;
    std::optional<ZyClock::Time> m_seen; ///< At first since it is visible. A window manager may hide it before.
    ZyNativeEvent::Type m_sight = ZyNativeEvent::Type::Show; ///< What it was told last of whether it can be seen.
    bool m_acceptsFiles = false;

private:
    virtual void HandleSight() {} ///< It can be seen, maybe again.
    virtual bool IsHiddenByHost() const { return false; }
    void ShowCursor(xcb_cursor_t cursor);
    void HandleBoundsChange();

    ZyNativeWindowHandler& m_handler;
    ZyXcbPicture m_picture;
    xcb_cursor_t m_cursor = XCB_NONE;
    bool m_isVisible = false;
};
