#pragma once

#include "gui/base/ZyInputEvents.h"

#include <memory>
#include <string>

/// A user's hands, on a desktop of their own. Points are on the screen. For the test's thread. Each action
/// returns when the program has heard of it, so that the next one can't overtake it, however busy the machine is.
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
    /// Never so slowly that a button repeats.
    virtual void Click(ZyMouseButton button = ZyMouseButton::Left) = 0;
    virtual void DoubleClick() = 0;
    virtual void TurnWheel(int notches) = 0; ///< Positive away from the user.

    /// A letter, a digit, or "Tab", "space", "Return", "Escape", "BackSpace", "Delete", "Left", "Right", "Up", "Down",
    /// "Home", "End", "Prior", "Next", "F1", "period" or "minus"; with any of "ctrl+", "shift+" and "alt+" before it.
    virtual void PressKey(const std::string& name) = 0;
    virtual void ReleaseKey(const std::string& name) = 0;
    /// Holds "ctrl", "shift" or "alt" for the mouse, or lets go of it.
    virtual void Hold(const std::string& modifier, bool isHeld) = 0;
    virtual void Key(const std::string& name);

    /// Until the program and its desktop have done what they have asked of each other, such as placing a window.
    virtual void Settle() = 0;
};
