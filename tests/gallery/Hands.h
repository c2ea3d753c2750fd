#pragma once

#include "gui/base/ZyInputEvents.h"

#include <memory>
#include <string>

/// A user's hands, on a desktop of their own. Points are on the screen. For the test's thread; no action waits for what
/// it causes.
class Hands
{
public:
    /// On a display with a window manager, through the display's own input.
    static std::unique_ptr<Hands> CreateReal();
    static std::unique_ptr<Hands> CreateInMemory();

    virtual ~Hands() = default;

    virtual void Move(ZyPoint point) = 0;
    virtual void Press(ZyMouseButton button = ZyMouseButton::Left) = 0;
    virtual void Release(ZyMouseButton button = ZyMouseButton::Left) = 0;
    virtual void DoubleClick() = 0;
    virtual void TurnWheel(int notches) = 0; ///< Positive away from the user.

    /// A letter, a digit, or "Tab", "space", "Return", "Escape", "BackSpace", "Delete", "Left", "Right", "Up", "Down",
    /// "Home", "End", "Prior", "Next", "F1", "period" or "minus"; with any of "ctrl+", "shift+" and "alt+" before it.
    virtual void PressKey(const std::string& name) = 0;
    virtual void ReleaseKey(const std::string& name) = 0;
    /// Holds "ctrl", "shift" or "alt" for the mouse, or lets go of it.
    virtual void Hold(const std::string& modifier, bool isHeld) = 0;
    virtual void Key(const std::string& name);

    /// Until the desktop has placed a window that has just opened.
    virtual void LetWindowSettle() {}
};
