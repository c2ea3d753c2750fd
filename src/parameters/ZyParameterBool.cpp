#include "parameters/ZyParameterBool.h"

#include "core/ZyRandom.h"
#include "core/text/ZyNameComparison.h"
#include "io/ZyXMLItem.h"

ZyParameterBool::ZyParameterBool(ZyParameterInfo info, bool defaultValue)
    : ZyParameter(std::move(info), 0, 1, defaultValue, Values::Whole)
{}

double ZyParameterBool::ParseValue(const ZyString& text) const
{
    return AreNamesEqual(text, u"On") || text.ToDouble() >= 0.5;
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
