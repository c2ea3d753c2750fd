#include "platform/linux/ZyXcbKeyboard.h"

#include "platform/ZyKey.h"

#include <algorithm>
#include <filesystem>
#include <initializer_list>
#include <utility>

// The header uses a keyword of C++ as a name.
#define explicit explicit_
#include <xcb/xkb.h>
#undef explicit
#include <xkbcommon/xkbcommon-compose.h>
#include <xkbcommon/xkbcommon-x11.h>

namespace
{
std::uint32_t GetKeyOfSymbol(xkb_keysym_t symbol)
{
    if (symbol >= XKB_KEY_a && symbol <= XKB_KEY_z)
        return symbol - XKB_KEY_a + 'A';
    if ((symbol >= XKB_KEY_A && symbol <= XKB_KEY_Z) || (symbol >= XKB_KEY_0 && symbol <= XKB_KEY_9))
        return symbol;
    if (symbol >= XKB_KEY_KP_0 && symbol <= XKB_KEY_KP_9)
        return symbol - XKB_KEY_KP_0 + ZyKeyNumpad0;
    if (symbol >= XKB_KEY_F1 && symbol <= XKB_KEY_F24)
        return symbol - XKB_KEY_F1 + ZyKeyF1;

    static constexpr std::pair<xkb_keysym_t, std::uint32_t> others[]{
        {XKB_KEY_BackSpace, ZyKeyBackspace},
        {XKB_KEY_Tab, ZyKeyTab},
        {XKB_KEY_ISO_Left_Tab, ZyKeyTab},
        {XKB_KEY_Return, ZyKeyEnter},
        {XKB_KEY_KP_Enter, ZyKeyEnter},
        {XKB_KEY_Shift_L, ZyKeyShift},
        {XKB_KEY_Shift_R, ZyKeyShift},
        {XKB_KEY_Control_L, ZyKeyControl},
        {XKB_KEY_Control_R, ZyKeyControl},
        {XKB_KEY_Alt_L, ZyKeyAlt},
        {XKB_KEY_Alt_R, ZyKeyAlt},
        {XKB_KEY_Escape, ZyKeyEscape},
        {XKB_KEY_space, ZyKeySpace},
        {XKB_KEY_Page_Up, ZyKeyPageUp},
        {XKB_KEY_KP_Page_Up, ZyKeyPageUp},
        {XKB_KEY_Page_Down, ZyKeyPageDown},
        {XKB_KEY_KP_Page_Down, ZyKeyPageDown},
        {XKB_KEY_End, ZyKeyEnd},
        {XKB_KEY_KP_End, ZyKeyEnd},
        {XKB_KEY_Home, ZyKeyHome},
        {XKB_KEY_KP_Home, ZyKeyHome},
        {XKB_KEY_Left, ZyKeyLeft},
        {XKB_KEY_KP_Left, ZyKeyLeft},
        {XKB_KEY_Up, ZyKeyUp},
        {XKB_KEY_KP_Up, ZyKeyUp},
        {XKB_KEY_Right, ZyKeyRight},
        {XKB_KEY_KP_Right, ZyKeyRight},
        {XKB_KEY_Down, ZyKeyDown},
        {XKB_KEY_KP_Down, ZyKeyDown},
        {XKB_KEY_Insert, ZyKeyInsert},
        {XKB_KEY_KP_Insert, ZyKeyInsert},
        {XKB_KEY_Delete, ZyKeyDelete},
        {XKB_KEY_KP_Delete, ZyKeyDelete},
        {XKB_KEY_Menu, ZyKeyMenu},
        {XKB_KEY_KP_Multiply, ZyKeyMultiply},
        {XKB_KEY_KP_Add, ZyKeyAdd},
        {XKB_KEY_KP_Subtract, ZyKeySubtract},
        {XKB_KEY_KP_Decimal, ZyKeyDecimal},
        {XKB_KEY_KP_Divide, ZyKeyDivide},
        {XKB_KEY_semicolon, ZyKeySemicolon},
        {XKB_KEY_equal, ZyKeyEqual},
        {XKB_KEY_plus, ZyKeyEqual},
        {XKB_KEY_comma, ZyKeyComma},
        {XKB_KEY_minus, ZyKeyMinus},
        {XKB_KEY_period, ZyKeyPeriod},
        {XKB_KEY_slash, ZyKeySlash},
        {XKB_KEY_grave, ZyKeyBackquote},
        {XKB_KEY_bracketleft, ZyKeyLeftBracket},
        {XKB_KEY_backslash, ZyKeyBackslash},
        {XKB_KEY_bracketright, ZyKeyRightBracket},
        {XKB_KEY_apostrophe, ZyKeyQuote},
    };
    const auto* found = std::ranges::find(others, symbol, [](const auto& entry) { return entry.first; });
    return found != std::end(others) ? found->second : 0;
}

/// The process's locale belongs to the host, so the user's wish is read where it comes from.
const char* GetUserLocale()
{
    for (const char* name : {"LC_ALL", "LC_CTYPE", "LANG"})
        if (const char* value = std::getenv(name); value && *value)
            return value;
    return "C";
}

/// What dead keys and Compose write. Many locales have no table of their own, and the American one has all accents.
xkb_compose_table* LoadComposeTable(xkb_context* context)
{
    for (const char* locale : {GetUserLocale(), "en_US.UTF-8"})
        if (auto* table = xkb_compose_table_new_from_locale(context, locale, XKB_COMPOSE_COMPILE_NO_FLAGS))
            return table;
    return nullptr;
}

/// Mostly one character. Some have no code of their own, such as Cyrillic ones with accents; Arabic has keys for two;
/// and users may have any text written.
std::u32string GetComposed(xkb_compose_state* compose)
{
    std::string utf8(static_cast<std::size_t>(xkb_compose_state_get_utf8(compose, nullptr, 0)), '\0');
    xkb_compose_state_get_utf8(compose, utf8.data(), utf8.size() + 1);
    return std::filesystem::path(utf8).u32string(); // Converts it in every locale.
}
} // namespace

ZyXcbKeyboard::ZyXcbKeyboard(ZyXcbConnection& connection)
    : m_connection(connection), m_context(xkb_context_new(XKB_CONTEXT_NO_FLAGS))
{
    if (!m_context ||
        !xkb_x11_setup_xkb_extension(connection, XKB_X11_MIN_MAJOR_XKB_VERSION, XKB_X11_MIN_MINOR_XKB_VERSION,
                                     XKB_X11_SETUP_XKB_EXTENSION_NO_FLAGS, nullptr, nullptr, &m_eventCode, nullptr))
        return;

    // A held key shall repeat its presses without releases between them.
    constexpr std::uint32_t repeats = XCB_XKB_PER_CLIENT_FLAG_DETECTABLE_AUTO_REPEAT;
    const auto request = xcb_xkb_per_client_flags(connection, XCB_XKB_ID_USE_CORE_KBD, repeats, repeats, 0, 0, 0);
    const ZyXcbPointer<xcb_xkb_per_client_flags_reply_t> awaited(
        xcb_xkb_per_client_flags_reply(connection, request, nullptr));

    constexpr std::uint16_t changes = XCB_XKB_EVENT_TYPE_NEW_KEYBOARD_NOTIFY | XCB_XKB_EVENT_TYPE_MAP_NOTIFY;
    constexpr std::uint16_t mapParts = XCB_XKB_MAP_PART_KEY_TYPES | XCB_XKB_MAP_PART_KEY_SYMS |
                                       XCB_XKB_MAP_PART_MODIFIER_MAP | XCB_XKB_MAP_PART_VIRTUAL_MODS;
    xcb_xkb_select_events(connection, XCB_XKB_ID_USE_CORE_KBD, changes, 0, changes, mapParts, mapParts, nullptr);

    if (auto* table = LoadComposeTable(m_context))
    {
        m_compose = xkb_compose_state_new(table, XKB_COMPOSE_STATE_NO_FLAGS);
        xkb_compose_table_unref(table);
    }
    LoadLayout();
}

ZyXcbKeyboard::~ZyXcbKeyboard()
{
    xkb_compose_state_unref(m_compose);
    xkb_state_unref(m_state);
    xkb_keymap_unref(m_keymap);
    xkb_context_unref(m_context);
}

void ZyXcbKeyboard::LoadLayout()
{
    const auto device = xkb_x11_get_core_keyboard_device_id(m_connection);
    auto* keymap = xkb_x11_keymap_new_from_device(m_context, m_connection, device, XKB_KEYMAP_COMPILE_NO_FLAGS);
    if (!keymap)
        return;
    xkb_state_unref(m_state);
    xkb_keymap_unref(m_keymap);
    m_keymap = keymap;
    m_state = xkb_state_new(keymap);
}

bool ZyXcbKeyboard::HandleLayoutChange(const xcb_generic_event_t& event)
{
    if (m_eventCode == 0 || ZyGetEventType(event) != m_eventCode)
        return false;
    LoadLayout();
    return true;
}

// Events that other programs send don't change the keyboard's own state, so each event brings the modifiers along.
void ZyXcbKeyboard::TakeOverModifiers(const xcb_key_press_event_t& event)
{
    const std::uint32_t layout = (event.state >> 13) & 3;
    xkb_state_update_mask(m_state, event.state & 0xFF, 0, 0, 0, 0, layout);
}

std::uint32_t ZyXcbKeyboard::GetKey(const xcb_key_press_event_t& event)
{
    if (!m_state)
        return 0;
    TakeOverModifiers(event);
    const xkb_keysym_t typed = xkb_state_key_get_one_sym(m_state, event.detail);
    if (typed >= XKB_KEY_KP_Space && typed <= XKB_KEY_KP_9) // Num Lock decides what these are.
        return GetKeyOfSymbol(typed);

    const auto layoutCount = xkb_keymap_num_layouts_for_key(m_keymap, event.detail);
    const auto current = xkb_state_key_get_layout(m_state, event.detail);
    for (xkb_layout_index_t i = 0; i < layoutCount; ++i)
        for (xkb_level_index_t level = 0; level < 2; ++level)
        {
            const xkb_keysym_t* symbols = nullptr;
            const auto layout = (current + i) % layoutCount;
            if (xkb_keymap_key_get_syms_by_level(m_keymap, event.detail, layout, level, &symbols) == 1)
                if (const auto key = GetKeyOfSymbol(*symbols))
                    return key;
        }
    return 0;
}

std::u32string ZyXcbKeyboard::TakeCharacters(const xcb_key_press_event_t& event)
{
    if (!m_state)
        return {};
    TakeOverModifiers(event);
    std::u32string characters(1, xkb_state_key_get_utf32(m_state, event.detail));
    if (m_compose)
    {
        xkb_compose_state_feed(m_compose, xkb_state_key_get_one_sym(m_state, event.detail));
        const auto status = xkb_compose_state_get_status(m_compose);
        if (status == XKB_COMPOSE_COMPOSED)
            characters = GetComposed(m_compose);
        else if (status != XKB_COMPOSE_NOTHING)
            characters.clear();
        if (status == XKB_COMPOSE_COMPOSED || status == XKB_COMPOSE_CANCELLED)
            xkb_compose_state_reset(m_compose);
    }
    if (event.state & (XCB_MOD_MASK_CONTROL | XCB_MOD_MASK_1)) // A command.
        return {};
    std::erase_if(characters, [](char32_t character) { return character < 32 || character == 127; });
    return characters;
}

bool ZyXcbKeyboard::IsComposing() const
{
    return m_compose && xkb_compose_state_get_status(m_compose) == XKB_COMPOSE_COMPOSING;
}

void ZyXcbKeyboard::ForgetDeadKey()
{
    if (m_compose)
        xkb_compose_state_reset(m_compose);
}
