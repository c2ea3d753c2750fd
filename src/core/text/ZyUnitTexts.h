#pragma once

#include "core/text/ZyEnumNames.h"

#include <optional>

inline constexpr ZyEnumNames zyNoteNames(u"C|C#|D|D#|E|F|F#|G|G#|A|A#|B");
inline constexpr ZyEnumNames zySignalGeneratorShapeNames(
    u"Exponencial|Triangle|Sine power 8|Sine power 4|Sine square|Sine|Harmonics|More harmonics|Disharmonics|"
    u"Sine square root|Sine 4-root|Rectangle|Saw|Full saw|Noise|Mess");

// How quantities are shown, and how typed texts are read. Each reader takes every text that its quantity is shown as,
// and a number without a unit, or with one that isn't known, in the unit that the text has ("-6" is -6 dB).

ZyString ZyFormatFrequency(double hertz); ///< "440 Hz", "12.3 kHz"
/// For values so close that they would read the same.
ZyString ZyFormatFrequencyFinely(double hertz, int moreDecimals);
ZyString ZyFormatLogFrequency(double logarithm); ///< 2 is "100 Hz".
ZyString ZyFormatLevel(double amplitude);        ///< 1 is "0.00 dB", 0 is "silence".
ZyString ZyFormatPan(double position);           ///< -0.5 is "50% left", 0 is "center".
ZyString ZyFormatDegrees(double turn);           ///< 0.25 is "90° (25.0%)".
ZyString ZyFormatMIDINote(double number);        ///< 60 is "C5"; ZyGetNoteName calls its frequency "C4".
ZyString ZyFormatTimeSpan(std::int64_t seconds); ///< "1 days, 2 hours", "3 hours, 4 min" or "5 min, 6 sec"
/// A time in seconds as milliseconds; short ones get decimals: "13 ms", "0.50 ms".
ZyString ZyFormatTime(double seconds);
/// A share as a percentage: 0.5 is "50.0%"; below one percent there are two decimals.
ZyString ZyFormatPercent(double share);
ZyString ZyFormatPercentFinely(double share, int moreDecimals);
/// A position between the shapes of the signal generator: "Sine", or "75% Sine, 25% Harmonics".
ZyString ZyFormatShape(double position);

std::optional<double> ZyParseNumber(const ZyString& text);
std::optional<double> ZyParseFrequency(const ZyString& text);
std::optional<double> ZyParseLogFrequency(const ZyString& text);
std::optional<double> ZyParseLevel(const ZyString& text);
std::optional<double> ZyParsePan(const ZyString& text);
std::optional<double> ZyParseDegrees(const ZyString& text);
std::optional<double> ZyParseMIDINote(const ZyString& text);
std::optional<double> ZyParseTime(const ZyString& text);
std::optional<double> ZyParsePercent(const ZyString& text);
std::optional<double> ZyParseShape(const ZyString& text);
