#include "plugin/ZyHostKey.h"

#include "platform/ZyKey.h"

#include <array>
#include <cstddef>
#include <string_view>

namespace
{
/// 0 for keys that editors don't get from hosts.
std::uint32_t TranslateCode(int code)
{
    static constexpr std::array<std::uint8_t, 24> keys{0,           ZyKeyBackspace, ZyKeyTab,
                                                       0,           ZyKeyEnter,     0,
                                                       ZyKeyEscape, ZyKeySpace,     ZyKeyPageDown,
                                                       ZyKeyEnd,    ZyKeyHome,      ZyKeyLeft,
                                                       ZyKeyUp,     ZyKeyRight,     ZyKeyDown,
                                                       ZyKeyPageUp, ZyKeyPageDown,  0,
                                                       42,          ZyKeyEnter,     0,
                                                       ZyKeyInsert, ZyKeyDelete,    47};
    return code >= 0 && static_cast<std::size_t>(code) < keys.size() ? keys[static_cast<std::size_t>(code)] : 0;
}

/// Hosts report the key's plain character.
char32_t ApplyShift(char32_t character)
{
    constexpr std::u32string_view shiftedDigits = U")!@#$%^&*(";
    if (character >= U'a' && character <= U'z')
        return character - U'a' + U'A';
    if (character >= U'0' && character <= U'9')
        return shiftedDigits[character - U'0'];
    return character;
}

/// 0 for characters that are no letters or digits: they are typed, but press no key.
std::uint32_t GetKeyOf(char32_t character)
{
    if (character >= U'a' && character <= U'z')
        return character - U'a' + U'A';
    const bool isKey = (character >= U'A' && character <= U'Z') || (character >= U'0' && character <= U'9');
    return isKey ? character : 0;
}
} // namespace

std::vector<ZyNativeEvent> ZyTranslateHostKey(const ZyHostKey& key, const ZyNativeEvent& mouse)
{
    using Type = ZyNativeEvent::Type;
    std::vector<ZyNativeEvent> events;
    const auto add = [&](Type type) -> ZyNativeEvent& {
        return events.emplace_back(
            ZyNativeEvent{.type = type, .x = mouse.x, .y = mouse.y, .modifiers = mouse.modifiers});
    };

    std::uint32_t code = key.character == 0 ? TranslateCode(key.code) : 0;
    char32_t character = code == ZyKeySpace ? U' ' : key.character;
    if (mouse.modifiers & ZyNativeEvent::Shift)
        character = ApplyShift(character);
    if (character != 0)
    {
        code = GetKeyOf(character);
        if (key.isDown)
            add(Type::Character).character = character;
    }
    if (code != 0)
        add(key.isDown ? Type::KeyDown : Type::KeyUp).key = code;
    return events;
}

std::uint32_t ZyIdentifyHostKey(const ZyHostKey& key)
{
    if (key.character == 0)
        return ~static_cast<std::uint32_t>(key.code); // No character is that large.
    const std::uint32_t letterOrDigit = GetKeyOf(key.character);
    return letterOrDigit != 0 ? letterOrDigit : key.character;
}
