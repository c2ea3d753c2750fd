#pragma once

#include "core/text/ZyString.h"

/// A time in seconds as milliseconds; short ones get decimals: "13 ms", "0.50 ms".
ZyString FormatTime(double seconds);
/// A share as a percentage: 0.5 is "50.0%"; below one percent there are two decimals.
ZyString FormatPercent(double share);
/// A position between the 16 shapes of the signal generator: "Sine", or "75% Sine, 25% Harmonics".
ZyString FormatShape(double position);
