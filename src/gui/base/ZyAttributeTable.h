#pragma once

#include "core/text/ZyEnumNames.h"

#include <array>
#include <bit>
#include <concepts>
#include <limits>

/// The attributes that an element of a description may have.
///
/// Each kind of element derives its table from this, with one member for each attribute and no others. The control
/// finds its attributes by them, and the loader of descriptions refuses all others, and what they cannot hold.
struct ZyAttributeTable
{
    enum class Kind
    {
        Text,
        Integer,
        Number,
        Choice,
        Color,
        Vector
    };

    struct Attribute
    {
        const char* name;
        Kind kind;
        std::int64_t least = 0, most = 0; ///< Of an integer.
        const ZyEnumNames* choices = nullptr;

        operator ZyString() const { return name; }
    };

    static constexpr Attribute Text(const char* name) { return {name, Kind::Text}; }
    static constexpr Attribute Integer(const char* name, std::int64_t least = std::numeric_limits<int>::min(),
                                       std::int64_t most = std::numeric_limits<int>::max())
    {
        return {name, Kind::Integer, least, most};
    }
    static constexpr Attribute Flag(const char* name) { return Integer(name, 0, 1); }
    static constexpr Attribute Length(const char* name) { return Integer(name, 0, longest); }
    static constexpr Attribute Offset(const char* name) { return Integer(name, -longest, longest); }
    static constexpr Attribute Number(const char* name) { return {name, Kind::Number}; }
    static constexpr Attribute Choice(const char* name, const ZyEnumNames& choices)
    {
        return {name, Kind::Choice, 0, 0, &choices};
    }
    static constexpr Attribute Color(const char* name) { return {name, Kind::Color}; }
    static constexpr Attribute Vector(const char* name) { return {name, Kind::Vector}; }

private:
    static constexpr int longest = 10'000;
};

template <std::derived_from<ZyAttributeTable> Table>
auto ZyGetAttributes(const Table& table)
{
    using Attribute = ZyAttributeTable::Attribute;
    return std::bit_cast<std::array<Attribute, sizeof(Table) / sizeof(Attribute)>>(table);
}
