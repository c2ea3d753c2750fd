#pragma once

#include "core/ZyVector2D.h"

#include <cstdint>

/// What happened in a window, on its way to the control that it concerns. That one is told of it by a function for
/// each kind, with the records of ZyInputEvents.h.
struct ZySystemEvent
{
    enum Type
    {
        LeftDown,
        RightDown,
        MiddleDown,
        LeftUp,
        RightUp,
        MiddleUp,
        LeftDouble,
        RightDouble,
        MiddleDouble,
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
    ZyPoint position{0, 0};     ///< The mouse in the window's coordinates.
    std::uint8_t modifiers = 0; ///< Adds up Modifier bits.
    std::uint32_t key = 0;      ///< A ZyKey, or the typed Unicode character.
    int wheel = 0;              ///< 120 for each notch, positive away from the user.
    bool gained = false;        ///< For WindowFocus.

    bool IsMouseEvent() const { return type <= MouseLeave; }
    bool IsKeyboardEvent() const { return type >= KeyDown && type <= Character; }
    bool IsButtonDown() const { return type <= MiddleDown; }
    bool IsButtonUp() const { return type >= LeftUp && type <= MiddleUp; }
    bool IsDoubleClick() const { return type >= LeftDouble && type <= MiddleDouble; }
    bool Has(Modifier modifier) const { return (modifiers & modifier) != 0; }
};
