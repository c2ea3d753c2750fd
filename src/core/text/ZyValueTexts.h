#pragma once

#include "core/text/ZyEnumNames.h"

inline constexpr ZyEnumNames zyNoteNames(u"C|C#|D|D#|E|F|F#|G|G#|A|A#|B");
inline constexpr ZyEnumNames zySignalGeneratorShapeNames(
    u"Exponencial|Triangle|Sine power 8|Sine power 4|Sine square|Sine|Harmonics|More harmonics|Disharmonics|"
    u"Sine square root|Sine 4-root|Rectangle|Saw|Full saw|Noise|Mess");

/// A time in seconds as milliseconds; short ones get decimals: "13 ms", "0.50 ms".
ZyString FormatTime(double seconds);
/// A share as a percentage: 0.5 is "50.0%"; below one percent there are two decimals.
ZyString FormatPercent(double share);
/// A position between the 16 shapes of the signal generator: "Sine", or "75% Sine, 25% Harmonics".
ZyString FormatShape(double position);
