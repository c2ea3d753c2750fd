#pragma once

#include "gui/base/ZySystemEvent.h"
#include "platform/ZyKey.h"

// What a control is told of the mouse and the keyboard. Points are in the control's own coordinates.

struct ZyInputEvent
{
    std::uint8_t modifiers = 0; ///< The keys and buttons that are held after the event: ZySystemEvent::Modifier bits.

    bool HasShift() const { return (modifiers & ZySystemEvent::Shift) != 0; }
    bool HasControl() const { return (modifiers & ZySystemEvent::Control) != 0; }
    bool HasAlt() const { return (modifiers & ZySystemEvent::Alt) != 0; }
    bool IsHeld(ZyMouseButton button) const { return (modifiers & static_cast<std::uint8_t>(button)) != 0; }
};

struct ZyMouseEvent : ZyInputEvent
{
    ZyPoint position{0, 0};
    ZyMouseButton button = ZyMouseButton::None; ///< The one that is pressed, dragged with or released.

    bool IsLeft() const { return button == ZyMouseButton::Left; }
    bool IsMiddle() const { return button == ZyMouseButton::Middle; }
    bool IsRight() const { return button == ZyMouseButton::Right; }
};

struct ZyWheelEvent : ZyInputEvent
{
    static constexpr int notch = 120;

    ZyPoint position{0, 0};
    int delta = 0; ///< Positive away from the user.

    /// The notches that the wheel turned; less than one counts as one.
    int GetSteps() const { return delta / notch != 0 ? delta / notch : (delta > 0) - (delta < 0); }
};

struct ZyKeyEvent : ZyInputEvent
{
    std::uint32_t key = 0; ///< A ZyKey.
};

struct ZyCharacterEvent : ZyInputEvent
{
    char32_t character = 0;
};
