#include "core/text/ZyValueTexts.h"

#include "core/text/ZyFormatter.h"

#include <algorithm>
#include <cmath>

namespace
{
double RoundHalfUp(double value) { return std::floor(value + 0.5); }
} // namespace

ZyString FormatTime(double seconds)
{
    const double size = std::abs(seconds);
    if (size < 1e-50)
        return "0 ms";
    if (size >= 0.01)
        return ZyString::FromDouble(RoundHalfUp(seconds * 1000), 0) + " ms";
    return ZyString::FromDouble(seconds * 1000, size < 0.0001 ? 3 : size < 0.001 ? 2 : 1) + " ms";
}

ZyString FormatPercent(double share) { return ZyFormat(std::abs(share) < 0.01 ? "{0.2}%" : "{0.1}%", share * 100); }

ZyString FormatShape(double position)
{
    const auto& names = zySignalGeneratorShapeNames;
    const double limited = std::clamp(position, 0.0, 15.0);
    const int shape = std::min(static_cast<int>(limited), 14);
    const int percent = static_cast<int>(RoundHalfUp((limited - shape) * 100));
    if (percent == 0 || percent == 100)
        return names.GetName(shape + (percent == 100));
    return ZyFormat("{0}% {1}, {2}% {3}", 100 - percent, names.GetName(shape), percent, names.GetName(shape + 1));
}
