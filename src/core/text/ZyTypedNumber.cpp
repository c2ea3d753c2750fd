/*
 * Reads numbers that people type, with a sign, a point or comma and perhaps a unit. Both entry
 * points trim the text, let TakeNumber take the number off the front and treat what is left,
 * without its blanks, as the unit. ZyParseQuantity looks that unit up in a list of sizes, while
 * ZyParseFormatted compares it with the text behind the pattern's placeholder and converts between
 * prefixes. Digits left behind the number make either refuse the text, unless they belong to the
 * very unit that the pattern shows.
 */
#include "core/text/ZyTypedNumber.h"

#include "core/text/ZyCharacters.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyPatternPiece.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace
{
/// Texts from documents and web pages bring blanks that keep a number and its unit on one line.
bool IsBlank(char16_t character) { return ZyIsBlank(character) || character == u'\u00A0' || character == u'\u202F'; }

std::u16string_view Trim(std::u16string_view text)
{
    while (!text.empty() && IsBlank(text.front()))
        text.remove_prefix(1);
    while (!text.empty() && IsBlank(text.back()))
        text.remove_suffix(1);
    return text;
}

std::u16string RemoveBlanks(std::u16string_view text)
{
    std::u16string rest(text);
    std::erase_if(rest, IsBlank);
    return rest;
}

/// Takes a number off the front. Blanks may stand behind its sign, where they fill it up to a width.
std::optional<long double> TakeNumber(std::u16string_view& text, std::chars_format format = std::chars_format::general)
{
    const bool isNegative = text.starts_with(u'-') || text.starts_with(u'−');
    if (isNegative || text.starts_with(u'+'))
        text = Trim(text.substr(1));
    std::string digits;
    // Copies one `char` for each character, so that the end found in the copy also holds for the
    // text. Letters may be copied that are no part of the number: "2dB" gives "2d", of which
    // from_chars reads "2", and "dB" stays.
    for (const char16_t character : text.substr(0, text.find_first_not_of(u"0123456789abcdefABCDEF.,-+")))
        digits += character == u',' ? '.' : static_cast<char>(character);
    long double number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number, format);
    // The sign is already taken, but from_chars would accept another minus, as in "--5". The limit
    // keeps the result within the range of a double, to which ZyParseQuantity converts it.
    if (digits.starts_with('-') || error != std::errc() || number > std::numeric_limits<double>::max())
        return std::nullopt;
    text.remove_prefix(static_cast<std::size_t>(end - digits.data()));
    return isNegative ? -number : number;
}

/// Else it is more of a number, as in "1/2" or "12'500".
bool CanBeUnit(std::u16string_view text) { return std::ranges::none_of(text, ZyIsDigit); }

/// As "secs" begins with "s", and "dB/oct" with "dB".
bool BeginsWithUnit(std::u16string_view typed, std::u16string_view unit)
{
    return ZyAreNamesEqual(typed.substr(0, unit.size()), unit);
}

/// A pattern's placeholder, and what stands around it.
struct Frame
{
    explicit Frame(std::u16string_view pattern)
    {
        // Only the first placeholder counts. Later ones are dropped, but the literals around them
        // still go behind.
        while (const auto piece = ZyTakePatternPiece(pattern))
        {
            if (!piece->placeholder)
                (placeholder ? behind : before) += piece->literal;
            else if (!placeholder)
                placeholder = piece->placeholder;
        }
    }

    std::u16string before, behind;
    std::optional<ZyPlaceholder> placeholder;
};

/// What a typed unit counts in the one that is shown: 1, unless it is the same with another prefix.
long double CompareUnits(std::u16string_view typed, std::u16string_view shown)
{
    constexpr std::pair<std::u16string_view, long double> prefixes[]{{u"M", 1e6L}, {u"k", 1e3L},  {u"K", 1e3L},
                                                                     {u"", 1},     {u"m", 1e-3L}, {u"µ", 1e-6L}};
    // For "s" typed and "ms" shown, the pair of no prefix and "m" leaves "s" on both sides and
    // gives 1 / 1e-3 = 1000. A shown unit that is nothing but a prefix, such as "m", is never
    // emptied by it, so "km" against "m" gives 1000.
    for (const auto& [shownPrefix, shownSize] : prefixes)
        for (const auto& [typedPrefix, typedSize] : prefixes)
        {
            if (!shown.starts_with(shownPrefix) || !typed.starts_with(typedPrefix))
                continue;
            const std::u16string_view unit = shown.substr(shownPrefix.size()), rest = typed.substr(typedPrefix.size());
            // Only the large prefixes can stand alone. A lone "m" is not taken for a thousandth.
            const bool isAbbreviated = rest.empty() && typedSize > 1; // "1.5k"
            if (!unit.empty() && (isAbbreviated || BeginsWithUnit(rest, unit)))
                return typedSize / shownSize;
        }
    return 1;
}
} // namespace

std::optional<double> ZyParseQuantity(const ZyString& text, std::initializer_list<ZyUnit> units)
{
    std::u16string_view rest = Trim(text);
    const std::optional<long double> number = TakeNumber(rest);
    const std::u16string name = RemoveBlanks(rest);
    if (!number || !CanBeUnit(name))
        return std::nullopt;
    const auto getLikeness = [&name](const ZyUnit& unit) {
        return BeginsWithUnit(name, unit.name) ? unit.name.size() : 0;
    };
    // The longest matching name wins, so "5 ms" takes "ms" even if "m" is listed before it. If
    // none matches, all are 0 and max_element returns the first, which is the default unit. The
    // list must not be empty, as the result is dereferenced unchecked.
    const double quantity = static_cast<double>(*number) * std::ranges::max_element(units, {}, getLikeness)->size;
    // The number fits a double, but its product with the size may not.
    return std::isfinite(quantity) ? std::optional(quantity) : std::nullopt;
}

std::optional<long double> ZyParseFormatted(const ZyString& text, const ZyString& pattern)
{
    const Frame frame(pattern);
    const std::u16string_view before = Trim(frame.before);
    std::u16string_view rest = Trim(text);
    if (ZyAreNamesEqual(rest.substr(0, before.size()), before))
        rest = Trim(rest.substr(before.size()));
    // from_chars reads hexadecimal digits without "0x", so such a prefix has to be part of the
    // pattern's text, which is removed above.
    const bool isHexadecimal = frame.placeholder && frame.placeholder->isHexadecimal;
    const auto number = TakeNumber(rest, isHexadecimal ? std::chars_format::hex : std::chars_format::general);
    const std::u16string unit = RemoveBlanks(rest), shownUnit = RemoveBlanks(frame.behind);
    // The shown unit itself passes before CanBeUnit is asked, so it may contain digits. The number
    // is returned unscaled and keeps its full precision.
    if (!number || unit.empty() || ZyAreNamesEqual(unit, shownUnit))
        return number;
    const long double quantity = *number * CompareUnits(unit, shownUnit);
    return CanBeUnit(unit) && std::isfinite(static_cast<double>(quantity)) ? std::optional(quantity) : std::nullopt;
}
