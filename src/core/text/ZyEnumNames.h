#pragma once

#include "core/text/ZyCharacters.h"
#include "core/text/ZyString.h"

/// The names of an enumeration's values, in the order of the values. Files and settings store the names.
///
/// They match with ZyCompareNames. A table stands right below its enumeration.
class ZyEnumNames
{
public:
    /// For the names of plain numbers. They are separated by "|" and must outlive the table.
    constexpr explicit ZyEnumNames(std::u16string_view names) : m_names(names) {}

    /// For an enumeration's names, up to that of its last value. It doesn't compile where a value has no name.
    template <auto last>
    static consteval ZyEnumNames UpTo(std::u16string_view names)
    {
        constexpr int count = static_cast<int>(last) + 1;
        const ZyEnumNames table(names);
        if (table.GetCount() != count || IsEnumerator<static_cast<decltype(last)>(count)>())
            throw "Each value of the enumeration needs a name, also those behind the one given here.";
        return table;
    }

    constexpr int GetCount() const
    {
        int count = 1;
        for (const char16_t character : m_names)
            count += character == u'|' ? 1 : 0;
        return count;
    }
    /// Empty for a number that is no value.
    ZyString GetName(int value) const;
    std::optional<int> Find(std::u16string_view name) const;

    template <typename Enum>
    ZyString GetName(Enum value) const
    {
        return GetName(static_cast<int>(value));
    }
    /// An unknown name gives the first value.
    template <typename Enum>
    Enum Parse(std::u16string_view name) const
    {
        return static_cast<Enum>(Find(name).value_or(0));
    }

private:
    /// Compilers write other values as a number behind the type in brackets.
    template <auto value>
    static consteval bool IsEnumerator()
    {
        constexpr std::string_view function = __PRETTY_FUNCTION__;
        return !ZyIsDigit(static_cast<char16_t>(function[function.rfind(')') + 1]));
    }

    std::u16string_view m_names;
};
