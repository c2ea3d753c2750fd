#include "io/values/ZyValueList.h"

#include <algorithm>

ZyValueList::ZyValueList(ZyValueRef<int> variable, ZyStringList items)
    : m_items(std::move(items)), m_variable(std::move(variable))
{
    const int index = m_variable.Get(); // Only once: another thread may be changing it.
    m_default = Limit(index);
    if (m_default != index)
        SetDefault();
}

bool ZyValueList::SetText(const ZyString& text)
{
    std::optional<int> index = FindItem(text);
    if (!index)
        index = FindItem(ZyString(text).Trim());
    return index && SetIndex(*index);
}

bool ZyValueList::Step(int steps)
{
    const int count = GetItemCount();
    return SetIndex(GetIndex() + std::clamp(steps, -count, count));
}

int ZyValueList::Limit(int index) const { return std::max(0, std::min(index, GetItemCount() - 1)); }

int ZyValueList::ToIndex(double position) const
{
    const int last = std::max(0, GetItemCount() - 1);
    return static_cast<int>(std::max(0.0, std::min(position, 1.0)) * last + 0.5);
}

ZyString ZyValueList::GetTextOf(int index) const
{
    return m_items.empty() ? ZyString() : m_items[static_cast<std::size_t>(index)];
}
