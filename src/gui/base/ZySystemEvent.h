#pragma once

#include "core/ZyVector2D.h"
#include "platform/ZyNativeWindow.h"

#include <cstdint>

enum class ZyMouseButton : std::uint8_t
{
    None = 0,
    Left = ZyNativeEvent::LeftButton,
    Middle = ZyNativeEvent::MiddleButton,
    Right = ZyNativeEvent::RightButton,
};

/// What happened in a window, on its way to the control that it concerns. That one is told of it by a function for
/// each kind, with the records of ZyInputEvents.h.
struct ZySystemEvent
{
    enum Type
    {
        ButtonDown,
        ButtonUp,
        DoubleClick,
        MouseMove,
        Wheel,
        MouseEnter,
        MouseLeave,
        KeyDown,
        KeyUp,
        Character,
        FocusGained, ///< The control has the keyboard focus of its window.
        FocusLost,
        WindowFocus, ///< The window got or lost the user's attention.
        Collapse,
        Hidden,
    };

    using Modifier = ZyNativeEvent::Modifier;
    using enum ZyNativeEvent::Modifier;

    Type type;
    ZyPoint position{0, 0};                     ///< The mouse in the window's coordinates.
    std::uint8_t modifiers = 0;                 ///< Adds up Modifier bits.
    ZyMouseButton button = ZyMouseButton::None; ///< The one that was pressed or released.
    std::uint32_t key = 0;                      ///< A ZyKey, or the typed Unicode character.
    int wheel = 0;                              ///< 120 for each notch, positive away from the user.
    bool gained = false;                        ///< For WindowFocus.

    bool IsMouseEvent() const { return type <= MouseLeave; }
    bool IsKeyboardEvent() const { return type >= KeyDown && type <= Character; }
    bool IsButtonDown() const { return type == ButtonDown; }
    bool IsButtonUp() const { return type == ButtonUp; }
    bool IsDoubleClick() const { return type == DoubleClick; }
    bool IsLeft() const { return button == ZyMouseButton::Left; }
    bool Has(Modifier modifier) const { return (modifiers & modifier) != 0; }
    bool IsHeld(ZyMouseButton held) const { return (modifiers & static_cast<std::uint8_t>(held)) != 0; }
};
