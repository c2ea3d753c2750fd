#pragma once

#include "core/text/ZyString.h"

/// The nearest note of a frequency in Hz: 440 is "A4", where ZyFormatMIDINote says "A5". Empty where there is none.
ZyString ZyGetNoteName(double frequency);

/// The same with the distance from it: "A4 (+7 cents)".
ZyString ZyFormatNoteName(double frequency);
