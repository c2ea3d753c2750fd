#pragma once

#include "core/text/ZyString.h"

#include <unordered_map>

/// The letter without its diacritics; every other character stays as it is.
char16_t ZyGetBaseLetter(char16_t character) noexcept;

/// The order of all names (of files, attributes, encodings, list entries): the case of ASCII letters and diacritics do
/// not count, so "Été" and "ete" are equal. The capitals of other alphabets differ from their small letters.
std::weak_ordering ZyCompareNames(std::u16string_view a, std::u16string_view b) noexcept;

/// Like ZyCompareNames, but capitals differ from small letters. At most that many characters count.
std::weak_ordering ZyCompareIgnoringAccents(std::u16string_view a, std::u16string_view b,
                                            std::size_t count = ZyString::toEnd) noexcept;

/// Equal names have equal hashes.
std::size_t ZyHashName(std::u16string_view name) noexcept;

inline bool ZyAreNamesEqual(std::u16string_view a, std::u16string_view b) noexcept { return ZyCompareNames(a, b) == 0; }

/// For std::map, std::ranges::sort and the like.
struct ZyNameLess
{
    using is_transparent = void;
    bool operator()(std::u16string_view a, std::u16string_view b) const noexcept { return ZyCompareNames(a, b) < 0; }
};

struct ZyNameEqual
{
    using is_transparent = void;
    bool operator()(std::u16string_view a, std::u16string_view b) const noexcept { return ZyAreNamesEqual(a, b); }
};

struct ZyNameHash
{
    using is_transparent = void;
    std::size_t operator()(std::u16string_view name) const { return ZyHashName(name); } ///< As in std::hash<ZyString>.
};

template <typename Value>
using ZyNameMap = std::unordered_map<ZyString, Value, ZyNameHash, ZyNameEqual>;
