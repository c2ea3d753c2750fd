#include "parameters/ZyParameterEnum.h"

#include "core/ZyRandom.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <cmath>

ZyParameterEnum::ZyParameterEnum(ZyParameterInfo info, ZyStringList items, int defaultItem)
    : ZyParameter(std::move(info), 0, static_cast<double>(items.size()) - 1, defaultItem, Values::Whole),
      m_items(std::move(items))
{}

double ZyParameterEnum::ToValue(double position) const
{
    return std::min(std::floor(position * static_cast<double>(m_items.size())), GetMaximum());
}

ZyString ZyParameterEnum::FormatValue(double value) const
{
    return GetInfo().text.format ? GetInfo().text.format(value) : m_items[static_cast<std::size_t>(value)];
}

std::optional<double> ZyParameterEnum::ParseValue(const ZyString& text) const
{
    if (GetInfo().text.parse)
        return GetInfo().text.parse(text);
    return ZyFindName(m_items, text);
}

void ZyParameterEnum::Store(ZyXMLItem& item, const ZyString& key) const
{
    item.SetAttribute(key + "Enum", m_items[static_cast<std::size_t>(GetItem())]);
}

void ZyParameterEnum::Load(const ZyXMLItem& item, const ZyString& key)
{
    if (const ZyString* const name = item.FindAttribute(key + "Enum"))
        SetValue(ZyFindName(m_items, *name).value_or(static_cast<int>(GetDefault())));
    else if (const ZyString* const number = item.FindAttribute(key))
        SetValue(static_cast<double>(number->ParseInteger()));
    else
        SetValue(GetDefault());
}

void ZyParameterEnum::Randomize(double amount)
{
    if (amount >= 1)
        return ZyParameter::Randomize(amount);
    const double reach = static_cast<double>(m_items.size()) * amount;
    SetValue(GetValue() + (ZyRandomSeed::DrawShare() * 2 - 1) * reach);
}
