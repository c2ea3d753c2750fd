#include "parameters/ZyParameterBool.h"

#include "core/text/ZyNameComparison.h"

ZyParameterBool::ZyParameterBool(ZyParameterInfo info, bool defaultValue)
    : ZyParameter(std::move(info), 0, 1, defaultValue, Values::Whole)
{}

double ZyParameterBool::ParseValue(const ZyString& text) const
{
    return AreNamesEqual(text, u"On") || text.ToDouble() >= 0.5;
}
