#pragma once

#include "core/text/ZyString.h"

#include <initializer_list>
#include <optional>

// Numbers as people type them: with one point or one comma, and with or without a unit. What follows a known unit
// doesn't count, and neither does an unknown one: "2 secs" is 2 s, "50 percent" is 50. Nothing comes from a text with
// more digits behind it. Files keep their numbers in another form, for ZyString::ToDouble.

struct ZyUnit
{
    std::u16string_view name; ///< Without blanks, which don't count.
    double size;              ///< What a 1 in this unit counts.
};

/// Reads a number in one of the units. Without a unit it counts in the first one.
std::optional<double> ZyParseQuantity(const ZyString& text, std::initializer_list<ZyUnit> units);

/// Reads a number that is shown by a pattern of ZyFormatter. What stands around the placeholder need not be typed, and
/// a unit may be typed with another prefix: "0.5 kHz" is 500 for "{0} Hz", and "2 s" is 2000 for "{0} ms". Holds every
/// 64-bit integer.
std::optional<long double> ZyParseFormatted(const ZyString& text, const ZyString& pattern);
