#pragma once

#include "core/text/ZyString.h"

/// The names of an enumeration's values, in the order of the values. Files and settings store the names.
///
/// They match with ZyCompareNames. A table stands right below its enumeration.
class ZyEnumNames
{
public:
    /// `names` are separated by "|" and must outlive the table.
    constexpr explicit ZyEnumNames(std::u16string_view names) : m_names(names) {}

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
    std::u16string_view m_names;
};
