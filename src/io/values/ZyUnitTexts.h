#pragma once

#include "core/text/ZyValueTexts.h"

#include <optional>

// How quantities are shown, beyond core/ZyValueTexts.h, and how typed texts are read. Each reader takes every text that
// its quantity is shown as, and a bare number in the unit that the text has ("-6" is -6 dB). Nothing comes from a text
// that says neither.

ZyString FormatFrequency(double hertz);        ///< "440 Hz", "12.3 kHz"
ZyString FormatLogFrequency(double logarithm); ///< 2 is "100 Hz".
ZyString FormatLevel(double amplitude);        ///< 1 is "0.00 dB", 0 is "silence".
ZyString FormatPan(double position);           ///< -0.5 is "50% left", 0 is "center".
ZyString FormatDegrees(double turn);           ///< 0.25 is "90° (25.0%)".
ZyString FormatMIDINote(double number);        ///< 60 is "C5".
ZyString FormatTimeSpan(std::int64_t seconds); ///< "1 days, 2 hours", "3 hours, 4 min" or "5 min, 6 sec"

std::optional<double> ParseNumber(const ZyString& text); ///< Reads up to the first other character.
std::optional<double> ParseFrequency(const ZyString& text);
std::optional<double> ParseLogFrequency(const ZyString& text);
std::optional<double> ParseLevel(const ZyString& text);
std::optional<double> ParsePan(const ZyString& text);
std::optional<double> ParseDegrees(const ZyString& text);
std::optional<double> ParseMIDINote(const ZyString& text);
std::optional<double> ParseTime(const ZyString& text);
std::optional<double> ParsePercent(const ZyString& text);
std::optional<double> ParseShape(const ZyString& text);
