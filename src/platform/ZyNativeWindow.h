#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <string>
#include <vector>

/// Pixels on the screen or in a window. Unlike the rectangles of other rooms it has a size and no last pixel.
struct ZyNativeRect
{
    int x = 0, y = 0;
    int width = 0, height = 0;

    friend bool operator==(const ZyNativeRect&, const ZyNativeRect&) = default;
};

/// What the user or the system did to a window.
struct ZyNativeEvent
{
    enum class Type
    {
        MouseMove,
        ButtonDown,
        ButtonUp,
        Wheel,
        MouseLeave,  ///< The mouse left the window, and no button holds it.
        CaptureLost, ///< Somebody else took the mouse.
        KeyDown,     ///< Comes again and again while a key is held.
        KeyUp,
        Character,  ///< Comes behind the KeyDown that typed it. Some keys type several.
        Focus,      ///< isGained says which way.
        Expose,     ///< A part of the window must be presented again.
        Bounds,     ///< Somebody moved or resized the window.
        Close,      ///< The user asks the window to close.
        Lost,       ///< The display has ended, and the window with it.
        Hide,       ///< Nobody sees the window any longer: it, or the host's, is minimized or on another workspace.
        HideByHost, ///< The host has hidden or destroyed the window that this one lies in, as some close an editor.
        Show,       ///< It can be seen again.
        DragFiles,  ///< Files are held over the window, or about to be dropped. True when this place takes them.
        DropFiles,
        HostMissing, ///< The desktop doesn't know the host's window that this one should lie in. It may still come.
    };

    enum Modifier : std::uint8_t
    {
        LeftButton = 1,
        MiddleButton = 2,
        RightButton = 4,
        AnyButton = 7,
        Control = 16,
        Alt = 32,
        Shift = 64,
    };

    Type type;
    int x = 0, y = 0;           ///< The mouse in the window.
    std::uint8_t modifiers = 0; ///< What is held after the event; adds up Modifier bits.
    std::uint8_t button = 0;    ///< The one Modifier bit that changed.
    bool isDoubleClick = false; ///< The second press of the same button soon after the first, at the same place.
    int wheel = 0;              ///< 120 for each notch, positive away from the user.
    std::uint32_t key = 0;      ///< See ZyKey.h.
    char32_t character = 0;
    bool isGained = false;
    bool isForHost = false;           ///< Of a lost Focus: the user works in the host now, beside the window.
    bool isRepeat = false;            ///< Of a key that is held, or what it types.
    bool dropsDeadKey = false;        ///< Of a key behind a dead one that makes no character with it.
    ZyNativeRect rect{};              ///< For Expose, in the window; for Bounds, on the screen.
    std::vector<std::string> files{}; ///< Paths as the system's own bytes.
};

/// Who owns a native window handles its events. True says that the event was wanted; a key that wasn't goes on to the
/// host. The handler may destroy the window.
class ZyNativeWindowHandler
{
public:
    virtual bool HandleNativeEvent(const ZyNativeEvent& event) = 0;

protected:
    ~ZyNativeWindowHandler() = default;
};

/// A picture for the mouse pointer: 32-bit pixels, blue first, in rows without gaps.
struct ZyNativeCursorImage
{
    const void* pixels = nullptr;
    int width = 0, height = 0;
    int hotSpotX = 0, hotSpotY = 0;
    std::uint8_t alphaThreshold = 128; ///< Pixels below it are transparent, the others opaque.
};

/// The pointers that every desktop has.
enum class ZyNativeCursor
{
    Arrow,
    Wait,
    Cross,
    Text,
    Link,
    No,
    Move,
    ResizeAll,
    ResizeVertical,
    ResizeHorizontal,
};

/// A window of the desktop, without any border of the system's: its owner paints all of it. Made by ZyDesktop.
///
/// Belongs to the GUI thread.
class ZyNativeWindow
{
public:
    enum class Kind
    {
        Application, ///< With a place in the task bar.
        Dialog,      ///< Above its owner.
        Popup,       ///< A menu: above all, takes mouse and keyboard, also outside its bounds, and never the focus.
        Embedded,    ///< Inside a window of the host, whose size it follows while it is alone there.
    };

    struct Options
    {
        Kind kind = Kind::Application;
        ZyNativeRect bounds{};           ///< On the screen, or in the host's window.
        std::uintptr_t hostWindow = 0;   ///< For Embedded.
        ZyNativeWindow* owner = nullptr; ///< Must outlive the window.
        std::string title{};             ///< UTF-8.
    };

    struct SizeLimits
    {
        int minimalWidth = 1, minimalHeight = 1;
        int maximalWidth = std::numeric_limits<int>::max(), maximalHeight = maximalWidth;

        friend bool operator==(const SizeLimits&, const SizeLimits&) = default;
    };

    ZyNativeWindow() = default;
    ZyNativeWindow(const ZyNativeWindow&) = delete;
    ZyNativeWindow& operator=(const ZyNativeWindow&) = delete;
    virtual ~ZyNativeWindow() = default;

    virtual void Show() = 0;
    virtual void Hide() = 0;
    virtual bool IsVisible() const = 0;
    /// Brings the window to the front and gives it the keyboard. Nobody holds the mouse any longer.
    virtual void Activate() = 0;
    virtual void Minimize() = 0;
    virtual bool IsMinimized() const = 0;
    virtual void SetTitle(const std::string& utf8) = 0;
    virtual void SetBounds(const ZyNativeRect& bounds) = 0;
    /// The desktop makes the window neither smaller nor larger. Nor does an embedded one get smaller when it follows
    /// its host's window.
    virtual void SetSizeLimits(const SizeLimits& limits) = 0;
    /// On the screen, also for an embedded window.
    virtual ZyNativeRect GetBounds() const = 0;

    /// Shows a part of a picture that has the window's size: 32-bit pixels, blue first, the rows without gaps. The
    /// pixels are read before the call returns.
    virtual void Present(const void* pixels, int width, int height, const ZyNativeRect& part) = 0;

    /// Every mouse event comes here until it is off, even from outside the window.
    virtual void CaptureMouse(bool isOn) = 0;
    virtual void SetCursor(ZyNativeCursor cursor) = 0;
    virtual void SetCursor(const ZyNativeCursorImage& image) = 0;
    virtual void HideCursor() = 0;
    /// The visible part of the window: a byte for each pixel, in rows, 0 for outside. An empty shape is all of it.
    virtual void SetShape(const std::vector<std::uint8_t>& shape) = 0;
    /// From now on files can be dropped on the window, which tells of them. Other programs see no place for them
    /// before.
    virtual void AcceptFiles() = 0;
    enum class Keys
    {
        None,
        Some, ///< Somebody works with the mouse, and presses a key now and then.
        Most, ///< Somebody works by keyboard.
        All,  ///< Somebody types.
    };
    /// For an embedded window: takes the keyboard, or gives it back to whom it was taken from. The host gets what
    /// nobody wants here. One that can't hear such keys keeps the keyboard until most are needed.
    virtual void HoldKeyboard(Keys keys) = 0;

    virtual std::uintptr_t GetHandle() const = 0;
};
