#include "core/text/ZyUnitTexts.h"

#include "core/text/ZyFormatter.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyTranslate.h"
#include "core/text/ZyTypedNumber.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr double nothing = 1e-50;

double RoundHalfUp(double value) { return std::floor(value + 0.5); }

ZyString FormatFixed(double number, int decimals, const char* unit)
{
    return ZyFormat(ZyFormat("{{0;.{0}}}", decimals), number) + unit;
}

ZyString TakeUpTo(std::u16string_view end, const ZyString& text)
{
    return text.Mid(0, text.Find(end).value_or(ZyString::toEnd));
}
} // namespace

ZyString ZyFormatFrequency(double hertz) { return ZyFormatFrequencyFinely(hertz, 0); }

ZyString ZyFormatFrequencyFinely(double hertz, int moreDecimals)
{
    const double size = std::abs(hertz);
    if (size >= 10'000)
        return FormatFixed(hertz * 0.001, 1 + moreDecimals, " kHz");
    const int decimals = size >= 100 || size < 0.00001 ? 0 : size < 1 ? 4 : size < 10 ? 2 : 1;
    return FormatFixed(decimals + moreDecimals == 0 ? RoundHalfUp(hertz) : hertz, decimals + moreDecimals, " Hz");
}

ZyString ZyFormatLogFrequency(double logarithm) { return ZyFormatFrequency(std::pow(10, logarithm)); }

ZyString ZyFormatLevel(double amplitude)
{
    const double size = std::abs(amplitude);
    if (size < nothing)
        return "silence";
    const double decibels = 20 * std::log10(size);
    return ZyFormat(std::abs(decibels) < 10 ? "{0;.2} dB" : "{0;.1} dB", decibels);
}

ZyString ZyFormatPan(double position)
{
    // Steps, and the values of VST 2, come in single precision: twenty steps of 1 % are a little less than 20 %.
    constexpr double lost = 1e-5;
    if (std::abs(position) < lost)
        return "center";
    const double percent = std::floor((std::abs(position) + lost) * 100);
    return ZyFormat(position < 0 ? "{0;.0}% left" : "{0;.0}% right", percent);
}

ZyString ZyFormatDegrees(double turn)
{
    return std::abs(turn) < nothing ? "0° (0%)" : ZyFormat("{0;.0}° ({1.1}%)", RoundHalfUp(turn * 360), turn * 100);
}

ZyString ZyFormatMIDINote(double number)
{
    const int note = static_cast<int>(number);
    return ZyFormat("{0}{1}", zyNoteNames.GetName(note % 12), note / 12);
}

ZyString ZyFormatTimeSpan(std::int64_t seconds)
{
    const std::int64_t minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
    if (days > 0)
        return ZyFormat(ZyTranslate("{0} days, {1} hours"), days, hours % 24);
    if (hours > 0)
        return ZyFormat(ZyTranslate("{0} hours, {1} min"), hours, minutes % 60);
    return ZyFormat(ZyTranslate("{0} min, {1} sec"), minutes, seconds % 60);
}

ZyString ZyFormatTime(double seconds)
{
    const double size = std::abs(seconds);
    if (size < nothing)
        return "0 ms";
    if (size >= 0.01)
        return ZyString::FromDouble(RoundHalfUp(seconds * 1000), 0) + " ms";
    return ZyString::FromDouble(seconds * 1000, size < 0.0001 ? 3 : size < 0.001 ? 2 : 1) + " ms";
}

ZyString ZyFormatPercent(double share) { return ZyFormatPercentFinely(share, 0); }

ZyString ZyFormatPercentFinely(double share, int moreDecimals)
{
    return FormatFixed(share * 100, (std::abs(share) < 0.01 ? 2 : 1) + moreDecimals, "%");
}

ZyString ZyFormatShape(double position)
{
    const auto& names = zySignalGeneratorShapeNames;
    const int last = names.GetCount() - 1;
    const double limited = std::clamp<double>(position, 0, last);
    const int shape = std::min(static_cast<int>(limited), last - 1);
    const int percent = static_cast<int>(RoundHalfUp((limited - shape) * 100));
    if (percent == 0 || percent == 100)
        return names.GetName(shape + (percent == 100));
    return ZyFormat("{0}% {1}, {2}% {3}", 100 - percent, names.GetName(shape), percent, names.GetName(shape + 1));
}

std::optional<double> ZyParseNumber(const ZyString& text) { return ZyParseQuantity(text, {{u"", 1}}); }

std::optional<double> ZyParseFrequency(const ZyString& text)
{
    return ZyParseQuantity(text, {{u"Hz", 1}, {u"k", 1000}});
}

std::optional<double> ZyParseLogFrequency(const ZyString& text)
{
    const std::optional<double> hertz = ZyParseFrequency(text);
    return hertz && *hertz > 0 ? std::optional(std::log10(*hertz)) : std::nullopt;
}

std::optional<double> ZyParseLevel(const ZyString& text)
{
    if (ZyAreNamesEqual(text, u"silence"))
        return 0;
    const std::optional<double> decibels = ZyParseQuantity(text, {{u"dB", 1}});
    return decibels ? std::optional(std::pow(10, *decibels / 20)) : std::nullopt;
}

std::optional<double> ZyParsePan(const ZyString& text)
{
    if (ZyAreNamesEqual(text, u"center"))
        return 0;
    return ZyParseQuantity(text, {{u"%", 0.01}, {u"%l", -0.01}, {u"l", -0.01}}); // Others are right.
}

std::optional<double> ZyParseDegrees(const ZyString& text)
{
    return ZyParseQuantity(TakeUpTo(u"(", text), {{u"°", 1 / 360.0}, {u"%", 0.01}});
}

std::optional<double> ZyParseMIDINote(const ZyString& text)
{
    const std::size_t digits = std::u16string_view(text).find_first_of(u"0123456789");
    const std::optional<int> note = zyNoteNames.Find(text.Mid(0, digits));
    const std::optional<double> octave = ZyParseNumber(text.Mid(digits));
    return note && octave ? std::optional(std::floor(*octave) * 12 + *note) : ZyParseNumber(text);
}

std::optional<double> ZyParseTime(const ZyString& text)
{
    return ZyParseQuantity(text, {{u"ms", 0.001}, {u"s", 1}, {u"µs", 1e-6}});
}

std::optional<double> ZyParsePercent(const ZyString& text) { return ZyParseQuantity(text, {{u"%", 0.01}}); }

std::optional<double> ZyParseShape(const ZyString& text)
{
    const ZyEnumNames& names = zySignalGeneratorShapeNames;
    if (const std::optional<int> shape = names.Find(text))
        return *shape;
    const std::optional<std::size_t> mark = text.Find(u"% ");
    if (!mark)
        return ZyParseNumber(text);
    // "75% Sine, 25% Harmonics"
    const std::optional<double> share = ZyParsePercent(text.Mid(0, *mark));
    const std::optional<int> shape = names.Find(TakeUpTo(u",", text.Mid(*mark + 2)));
    return share && shape ? std::optional(*shape + 1 - *share) : std::nullopt;
}
