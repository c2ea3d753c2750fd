#include "parameters/ZyParameterBool.h"

#include "core/ZyRandom.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyUnitTexts.h"
#include "io/ZyXMLItem.h"

ZyParameterBool::ZyParameterBool(ZyParameterInfo info, bool defaultValue)
    : ZyParameter(std::move(info), 0, 1, defaultValue, Values::Whole)
{}

std::optional<double> ZyParameterBool::ParseValue(const ZyString& text) const
{
    for (const double value : {0, 1})
        if (ZyAreNamesEqual(text, FormatValue(value)))
            return value;
    const std::optional<double> number = ZyParseNumber(text);
    return number ? std::optional(*number >= 0.5) : std::nullopt;
}

void ZyParameterBool::Load(const ZyXMLItem& item, const ZyString& key)
{
    SetValue(item.GetAttributeBool(key, GetDefault() != 0));
}

void ZyParameterBool::Randomize(double amount)
{
    if (!GetInfo().belongsToEffect)
        ZyParameter::Randomize(amount);
    else if (amount >= 0.5)
        SetValue(ZyRandomSeed::Draw() & 1);
}
