#pragma once

#include "platform/ZyTimer.h"
#include "platform/linux/ZyXcbWindow.h"

/// A window of the desktop. The window manager places an application's and its dialogs, and menus place themselves.
class ZyXcbTopLevelWindow final : public ZyXcbWindow
{
public:
    /// Throws std::runtime_error when the display refuses it.
    ZyXcbTopLevelWindow(ZyXcbDesktop& desktop, const Options& options, ZyNativeWindowHandler& handler);

    void Hide() override;
    void Activate() override;
    void Minimize() override;
    bool IsMinimized() const override;
    void SetSizeLimits(const SizeLimits& limits) override;
    void HoldKeyboard(Keys) override {} ///< The desktop sees to that.

    void HandleStructureEvent(const xcb_generic_event_t& event, xcb_window_t changed) override;
    void HandleFocusChange(bool isGained) override;
    void HandlePlace(int x, int y) override;
    xcb_window_t FindTopLevel() const override;

private:
    bool IsPopup() const { return GetKind() == Kind::Popup; }
    void DescribeToWindowManager();
    void WriteSizeHints();
    void Map() override;
    void HandleSight() override;
    void RequestMissingFocus();
    bool HasOwnersFocus() const; ///< One of the windows has it that this one blocks.
    void ReopenIfBehind(xcb_window_t other);

    bool m_needsFocus = false; ///< Once it is seen.
    bool m_wasFocused = false;
    bool m_isWish = false; ///< The user's: on sway, the keyboard also goes to a window that the mouse only passes.
    bool m_hasAskedAgain = false; ///< For the keyboard.
    ZyTimer m_awaitFocus{[this] { RequestMissingFocus(); }};
};
