#include "core/text/ZyEnumNames.h"

#include "core/text/ZyNameComparison.h"

#include <algorithm>

namespace
{
std::u16string_view TakeName(std::u16string_view& names)
{
    const auto name = names.substr(0, names.find(u'|'));
    names.remove_prefix(std::min(name.size() + 1, names.size()));
    return name;
}
} // namespace

ZyString ZyEnumNames::GetName(int value) const
{
    if (value < 0)
        return {};
    std::u16string_view names = m_names;
    while (value-- > 0)
        TakeName(names);
    return TakeName(names);
}

std::optional<int> ZyEnumNames::Find(std::u16string_view name) const
{
    std::u16string_view names = m_names;
    for (int value = 0; !names.empty(); ++value)
        if (ZyAreNamesEqual(TakeName(names), name))
            return value;
    return std::nullopt;
}
