#include "parameters/ZyParameterText.h"

#include "core/ZyFormatter.h"

#include <cmath>

namespace
{
ZyString FormatPercent(double value) { return ZyFormat(std::abs(value) < 0.01 ? "{0.2}%" : "{0.1}%", value * 100); }

ZyString FormatMilliseconds(double seconds)
{
    const double size = std::abs(seconds);
    const int decimals = size < 1e-50 ? 0 : size < 0.0001 ? 3 : size < 0.001 ? 2 : size < 0.01 ? 1 : 0;
    const double milliseconds = seconds * 1000;
    return ZyString::FromDouble(decimals ? milliseconds : std::floor(milliseconds + 0.5), decimals) + " ms";
}
} // namespace

const ZyParameterText ZyParameterTextPercent{FormatPercent,
                                             [](const ZyString& text) { return text.ToDouble() * 0.01; }};
const ZyParameterText ZyParameterTextMilliseconds{FormatMilliseconds,
                                                  [](const ZyString& text) { return text.ToDouble() * 0.001; }};
