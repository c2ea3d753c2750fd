#include "core/text/ZyNameComparison.h"

#include "core/text/ZyCharacters.h"

#include <algorithm>

namespace
{
struct BaseLetter
{
    char16_t character;
    char16_t base;
};

constexpr BaseLetter baseLetters[] = {
#include "ZyBaseLetters.inc"
};

char16_t Fold(char16_t character) { return ZyToLower(ZyGetBaseLetter(character)); }

template <char16_t (*simplify)(char16_t)>
std::weak_ordering Compare(std::u16string_view a, std::u16string_view b)
{
    const auto compare = [](char16_t x, char16_t y) -> std::weak_ordering { return simplify(x) <=> simplify(y); };
    return std::lexicographical_compare_three_way(a.begin(), a.end(), b.begin(), b.end(), compare);
}
} // namespace

char16_t ZyGetBaseLetter(char16_t character) noexcept
{
    if (character < baseLetters[0].character)
        return character;
    const auto entry = std::ranges::lower_bound(baseLetters, character, {}, &BaseLetter::character);
    return entry != std::end(baseLetters) && entry->character == character ? entry->base : character;
}

std::weak_ordering ZyCompareNames(std::u16string_view a, std::u16string_view b) noexcept { return Compare<Fold>(a, b); }

std::weak_ordering ZyCompareIgnoringAccents(std::u16string_view a, std::u16string_view b, std::size_t count) noexcept
{
    return Compare<ZyGetBaseLetter>(a.substr(0, count), b.substr(0, count));
}

std::size_t ZyHashName(std::u16string_view name) noexcept
{
    std::uint64_t hash = 0xCBF29CE484222325; // FNV-1a over whole characters
    for (const char16_t character : name)
        hash = (hash ^ Fold(character)) * 0x100000001B3;
    return hash ^ hash >> 32;
}
