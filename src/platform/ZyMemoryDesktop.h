#pragma once

#include "platform/ZyDesktop.h"
#include "platform/ZyHeldKeys.h"

#include <functional>
#include <map>

/// A desktop without a display: a screen of 1920 by 1080, windows whose pixels can be read, and a mouse and keyboard
/// that the program moves itself. For tests, and for pictures of windows that nobody sees.
class ZyMemoryDesktop final : public ZyDesktop
{
public:
    class Window;

    std::unique_ptr<ZyNativeWindow> CreateWindow(const ZyNativeWindow::Options& options,
                                                 ZyNativeWindowHandler& handler) override;
    ZyNativeRect GetWorkArea(int x, int y) const override;
    ZyNativeRect GetPrimaryWorkArea() const override;
    ZyNativeEvent GetMouse() const override;
    void SetMousePosition(int x, int y) override;
    bool HoldMouse() override { return !m_isMouseAbsolute; }
    std::optional<std::string> ReadClipboard(const std::string& format) override;
    void WriteClipboard(const std::string& format, std::string data) override;

    /// A further screen beside the first.
    void AddScreen(const ZyNativeRect& screen) { m_screens.push_back(screen); }
    /// All visible windows, the frontmost last.
    const std::vector<Window*>& GetWindows() const { return m_windows; }
    Window* GetActiveWindow() const { return m_active; }
    /// The function is called whenever a window appears.
    void SetShowHandler(std::function<void()> handler) { m_showHandler = std::move(handler); }
    /// While it is busy, no window is painted that opens, and none gets the keyboard.
    void SetBusy(bool isBusy) { m_isBusy = isBusy; }
    /// As in a virtual machine.
    void SetMouseAbsolute(bool isAbsolute) { m_isMouseAbsolute = isAbsolute; }

    /// Moves the mouse on the screen, and tells the windows as a desktop would.
    void MoveMouse(int x, int y);
    void PressButton(std::uint8_t button, bool isDoubleClick = false);
    void ReleaseButton(std::uint8_t button);
    void TurnWheel(int delta);
    void HoldModifiers(std::uint8_t modifiers) { m_modifiers = modifiers; }
    /// The active window gets the key, with its character where it types one. True when it was wanted.
    bool PressKey(std::uint32_t key, char32_t character = 0);
    bool ReleaseKey(std::uint32_t key); ///< True when the press was wanted.

private:
    Window* FindWindow(int x, int y) const;
    Window* GetMouseTarget() const;
    Window* GetKeyTarget() const;
    void LeaveIfGone();
    bool IsMenuOpen() const;
    ZyNativeEvent MakeEvent(ZyNativeEvent::Type type, const Window& window) const;
    void Activate(Window* window);

    std::vector<ZyNativeRect> m_screens{{0, 0, 1920, 1080}};
    std::vector<Window*> m_windows;
    std::function<void()> m_showHandler;
    Window* m_active = nullptr;
    Window* m_capture = nullptr;
    Window* m_hovered = nullptr;
    std::map<std::string, std::string> m_clipboard;
    ZyHeldKeys m_heldKeys;
    int m_x = 0, m_y = 0;
    std::uint8_t m_buttons = 0, m_modifiers = 0;
    bool m_isBusy = false, m_isMouseAbsolute = false;
};

class ZyMemoryDesktop::Window final : public ZyNativeWindow
{
public:
    Window(ZyMemoryDesktop& desktop, const Options& options, ZyNativeWindowHandler& handler);
    ~Window() override;

    void Show() override;
    void Hide() override;
    bool IsVisible() const override { return m_isVisible; }
    void Activate() override;
    void Minimize() override { m_isMinimized = true; }
    bool IsMinimized() const override { return m_isMinimized; }
    void SetTitle(const std::string& utf8) override { m_title = utf8; }
    void SetBounds(const ZyNativeRect& bounds) override;
    void SetSizeLimits(const SizeLimits& limits) override { m_limits = limits; }
    ZyNativeRect GetBounds() const override { return m_bounds; }
    void Present(const void* pixels, int width, int height, const ZyNativeRect& part) override;
    void CaptureMouse(bool isOn) override;
    void SetCursor(ZyNativeCursor cursor) override
    {
        m_cursor = cursor;
        m_hidesCursor = false;
    }
    void SetCursor(const ZyNativeCursorImage&) override { m_hidesCursor = false; }
    void HideCursor() override { m_hidesCursor = true; }
    void SetShape(const std::vector<std::uint8_t>&) override {}
    void AcceptFiles() override { m_acceptsFiles = true; }
    void HoldKeyboard(Keys keys) override { m_heldKeys = keys; }
    std::uintptr_t GetHandle() const override { return reinterpret_cast<std::uintptr_t>(this); }

    const std::string& GetTitle() const { return m_title; }
    ZyNativeCursor GetCursor() const { return m_cursor; }
    bool HidesCursor() const { return m_hidesCursor; }
    Keys GetHeldKeys() const { return m_heldKeys; }
    bool AcceptsFiles() const { return m_acceptsFiles; }
    Kind GetKind() const { return m_kind; }
    const SizeLimits& GetSizeLimits() const { return m_limits; }
    /// What was presented last, in rows without gaps.
    const std::vector<std::uint32_t>& GetPixels() const { return m_pixels; }
    std::size_t GetPresentedPixelCount() const { return m_presentedPixels; }

private:
    friend ZyMemoryDesktop;

    ZyMemoryDesktop& m_desktop;
    ZyNativeWindowHandler& m_handler;
    Kind m_kind;
    ZyNativeRect m_bounds;
    SizeLimits m_limits;
    std::string m_title;
    std::vector<std::uint32_t> m_pixels;
    std::size_t m_presentedPixels = 0;
    ZyNativeCursor m_cursor = ZyNativeCursor::Arrow;
    bool m_isVisible = false, m_isMinimized = false, m_hidesCursor = false;
    bool m_acceptsFiles = false;
    Keys m_heldKeys = Keys::None;
};
