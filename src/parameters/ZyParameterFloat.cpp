#include "parameters/ZyParameterFloat.h"

#include "core/text/ZyFormatter.h"
#include "core/text/ZyTypedNumber.h"

#include <cmath>

ZyParameterFloat::ZyParameterFloat(ZyParameterInfo info, const ZyFloatRange& range)
    : ZyParameter(std::move(info), range.minimum, range.maximum, range.defaultValue,
                  range.isWhole ? Values::Whole : Values::Any),
      m_scale(range.scale)
{}

double ZyParameterFloat::ToPosition(double value) const
{
    const double part = ZyParameter::ToPosition(value);
    switch (m_scale)
    {
    case ZyParameterScale::Square:
        return std::sqrt(part);
    case ZyParameterScale::FourthPower:
        return std::sqrt(std::sqrt(part));
    default:
        return part;
    }
}

double ZyParameterFloat::ToValue(double position) const
{
    const double square = position * position;
    switch (m_scale)
    {
    case ZyParameterScale::Square:
        return ZyParameter::ToValue(square);
    case ZyParameterScale::FourthPower:
        return ZyParameter::ToValue(square * square);
    default:
        return ZyParameter::ToValue(position);
    }
}

ZyString ZyParameterFloat::FormatValue(double value) const
{
    const ZyParameterInfo& info = GetInfo();
    if (info.text.format)
        return info.text.format(value);
    return info.format.IsEmpty() ? ZyString::FromDouble(value, 6) : ZyFormat(info.format, value);
}

std::optional<double> ZyParameterFloat::ParseValue(const ZyString& text) const
{
    if (GetInfo().text.parse)
        return GetInfo().text.parse(text);
    return ZyParseFormatted(text, GetInfo().format);
}
