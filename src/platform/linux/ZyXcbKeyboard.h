#pragma once

#include "platform/linux/ZyXcbConnection.h"

#include <string>

struct xkb_compose_state;
struct xkb_context;
struct xkb_keymap;
struct xkb_state;

/// Tells which key a press means and what it writes, in the user's layout. Without a usable keyboard that is nothing.
class ZyXcbKeyboard
{
public:
    explicit ZyXcbKeyboard(ZyXcbConnection& connection);
    ~ZyXcbKeyboard();
    ZyXcbKeyboard(const ZyXcbKeyboard&) = delete;
    ZyXcbKeyboard& operator=(const ZyXcbKeyboard&) = delete;

    /// See ZyKey.h. The same physical key gives the same code with and without Shift, and in layouts without Latin
    /// letters that of the user's Latin one.
    std::uint32_t GetKey(const xcb_key_press_event_t& event);

    /// Call it once for each press: a dead key waits for the one that completes its character.
    std::u32string TakeCharacters(const xcb_key_press_event_t& event);
    bool IsComposing() const; ///< Such a key waits.
    void ForgetDeadKey();     ///< The user turns to another place.

    /// Takes over a changed layout. False for events that tell of nothing like that.
    bool HandleLayoutChange(const xcb_generic_event_t& event);

private:
    void LoadLayout();
    void TakeOverModifiers(const xcb_key_press_event_t& event);

    ZyXcbConnection& m_connection;
    std::uint8_t m_eventCode = 0;
    xkb_context* m_context;
    xkb_keymap* m_keymap = nullptr;
    xkb_state* m_state = nullptr;
    xkb_compose_state* m_compose = nullptr;
};
