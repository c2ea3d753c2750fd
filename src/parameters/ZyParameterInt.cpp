#include "parameters/ZyParameterInt.h"

#include "core/text/ZyFormatter.h"
#include "core/text/ZyTypedNumber.h"
#include "io/ZyXMLItem.h"

#include <cmath>

ZyParameterInt::ZyParameterInt(ZyParameterInfo info, int minimum, int maximum, int defaultValue)
    : ZyParameter(std::move(info), minimum, maximum, defaultValue, Values::Whole)
{}

ZyString ZyParameterInt::FormatValue(double value) const
{
    if (GetInfo().text.format)
        return GetInfo().text.format(value);
    const auto integer = static_cast<std::int64_t>(value);
    return GetInfo().format.IsEmpty() ? ZyString::FromInteger(integer) : ZyFormat(GetInfo().format, integer);
}

std::optional<double> ZyParameterInt::ParseValue(const ZyString& text) const
{
    if (GetInfo().text.parse)
        return GetInfo().text.parse(text);
    const auto number = ZyParseFormatted(text, GetInfo().format);
    return number ? std::optional(std::trunc(*number)) : std::nullopt;
}

void ZyParameterInt::Load(const ZyXMLItem& item, const ZyString& key)
{
    const ZyString* const text = item.FindAttribute(key);
    SetValue(text ? static_cast<double>(text->ParseInteger()) : GetDefault());
}
