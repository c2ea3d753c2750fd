/*
 * Converts between UTF-8 and UTF-16, writes and reads numbers, and searches, cuts and splits text.
 * All of it works on the UTF-16 units in m_text: `char` text comes in through Decode and leaves
 * through ToUTF8. Replacing and splitting have one loop each, ReplaceAll and Split, which are
 * handed Find or FindNoCase to decide whether case counts. Append, Insert, RemoveRange and the
 * trims change the text in place and return it, so that calls can be chained, whereas Mid, the
 * case conversions and the splits leave it as it is.
 */
#include "core/text/ZyString.h"

#include "core/text/ZyCharacters.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace
{
constexpr char32_t replacement = 0xFFFD;

/// Takes one character off the front; a broken sequence gives U+FFFD for each of its longest valid beginnings.
char32_t TakeCharacter(std::string_view& utf8)
{
    const auto byte = [&](std::size_t index) { return static_cast<unsigned char>(utf8[index]); };
    const unsigned first = byte(0);
    // The first byte tells the length. 0 marks what can begin no character: 0x80 to 0xBF are
    // continuation bytes, 0xC0 and 0xC1 could only begin overlong forms, and from 0xF5 on the
    // value would lie above U+10FFFF.
    const std::size_t length = first < 0x80   ? 1
                               : first < 0xC2 ? 0
                               : first < 0xE0 ? 2
                               : first < 0xF0 ? 3
                               : first < 0xF5 ? 4
                                              : 0;
    if (length < 2)
    {
        utf8.remove_prefix(1);
        return length ? first : replacement;
    }
    // The second byte's range keeps out overlong forms, surrogates and what lies above U+10FFFF.
    const unsigned low = first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80;
    const unsigned high = first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;
    // Keeps the value bits of the first byte: the mask is 0x1F for two bytes, 0x0F for three and
    // 0x07 for four.
    char32_t character = first & (0x7Fu >> length);
    std::size_t taken = 1;
    for (; taken < length && taken < utf8.size(); ++taken)
    {
        const unsigned next = byte(taken);
        if (next < (taken == 1 ? low : 0x80) || next > (taken == 1 ? high : 0xBF))
            break;
        character = character << 6 | (next & 0x3F);
    }
    // The byte that broke the sequence is not taken, so the next call reads it as a beginning: E2
    // 82 41 gives U+FFFD and then "A".
    utf8.remove_prefix(taken);
    return taken == length ? character : replacement;
}

void AppendCharacter(std::u16string& text, char32_t character)
{
    if (character < 0x10000)
    {
        text += static_cast<char16_t>(character);
        return;
    }
    // 0xD7C0 is 0xD800 less 0x10000 >> 10, which saves subtracting 0x10000 first. U+1F600 gives
    // 0xD7C0 + 0x7D = 0xD83D and 0xDC00 + 0x200 = 0xDE00.
    text += static_cast<char16_t>(0xD7C0 + (character >> 10));
    text += static_cast<char16_t>(0xDC00 + (character & 0x3FF));
}

std::u16string Decode(std::string_view utf8)
{
    const auto isASCII = [](char byte) { return static_cast<signed char>(byte) >= 0; };
    const auto rest = std::ranges::find_if_not(utf8, isASCII);
    std::u16string text(utf8.begin(), rest);
    utf8.remove_prefix(text.size());
    // This is enough for any input, since no sequence gives more units than it has bytes: four
    // bytes become two units, and a broken sequence becomes one.
    text.reserve(text.size() + utf8.size());
    while (!utf8.empty())
        AppendCharacter(text, TakeCharacter(utf8));
    return text;
}

// Writes the first byte with the length mark and the highest bits, then six bits for each further
// byte. U+20AC gives 0xE0 | 0x2, 0x80 | 0x02 and 0x80 | 0x2C, which is E2 82 AC.
void AppendUTF8(std::string& utf8, char32_t character)
{
    const auto append = [&](char32_t byte) { utf8 += static_cast<char>(byte); };
    if (character < 0x80)
        return append(character);
    if (character < 0x800)
        append(0xC0 | character >> 6);
    else
    {
        if (character < 0x10000)
            append(0xE0 | character >> 12);
        else
        {
            append(0xF0 | character >> 18);
            append(0x80 | (character >> 12 & 0x3F));
        }
        append(0x80 | (character >> 6 & 0x3F));
    }
    append(0x80 | (character & 0x3F));
}

// Builds the number backwards and reverses it at the end, so fill and sign are appended behind the
// digits. The width leaves out the sign: -5 with width 3 and fill "0" goes through "5", "500" and
// "500-" to "-005". The loop tests at its end so that 0 gets its one digit.
std::u16string FormatInteger(std::uint64_t magnitude, bool isNegative, int radix, int width, char16_t fill)
{
    constexpr std::u16string_view digits = u"0123456789ABCDEF";
    std::u16string text;
    do
        text += digits[magnitude % static_cast<unsigned>(radix)];
    while (magnitude /= static_cast<unsigned>(radix));
    text.append(static_cast<std::size_t>(std::max(width - static_cast<int>(text.size()), 0)), fill);
    if (isNegative)
        text += u'-';
    std::ranges::reverse(text);
    return text;
}

/// Returns the radix for what is no digit of it.
int GetDigit(char16_t character, int radix)
{
    // Setting the bit 0x20 makes "A" to "F" lower case, so one range check serves both. The limit
    // below turns "F" in radix 10 from 15 into 10, and "9" in radix 8 into 8.
    const int letter = (character | 0x20) - u'a';
    const int digit = ZyIsDigit(character) ? character - u'0' : letter >= 0 && letter < 6 ? letter + 10 : radix;
    return std::min(digit, radix);
}

/// What from_chars can read of a number: the text without blanks and a plus sign in front, as far as it is ASCII.
std::string GetNumberText(std::u16string_view text)
{
    text.remove_prefix(std::min(text.find_first_not_of(u" \t\n\v\f\r"), text.size()));
    // from_chars takes a minus but no plus. "+-5" keeps its plus and is refused, as it would
    // otherwise read as -5.
    if (text.starts_with(u'+') && !text.starts_with(u"+-"))
        text.remove_prefix(1);
    // Wider characters must not be narrowed to `char`, where some would turn into digits: U+0131
    // would become 0x31, which is "1".
    const auto end = std::ranges::find_if(text, [](char16_t character) { return character >= 0x80; });
    return {text.begin(), end};
}
} // namespace

ZyString::ZyString(const char* utf8) : ZyString(std::string_view(utf8 ? utf8 : "")) {}

ZyString::ZyString(std::string_view utf8) : m_text(Decode(utf8)) {}

ZyString::ZyString(char32_t character) { AppendCharacter(m_text, character); }

ZyString ZyString::FromInteger(std::int64_t value, int radix, int width, char16_t fill)
{
    // Negating the unsigned value also works for the smallest integer, whose magnitude of 2^63
    // fits no std::int64_t.
    const auto bits = static_cast<std::uint64_t>(value);
    return FormatInteger(value < 0 ? 0 - bits : bits, value < 0, radix, width, fill);
}

ZyString ZyString::FromUnsigned(std::uint64_t value, int radix, int width, char16_t fill)
{
    return FormatInteger(value, false, radix, width, fill);
}

ZyString ZyString::FromDouble(double value, int decimals)
{
    std::array<char, 512> text; // The largest double has 309 digits before the point.
    // 0.5 with 2 decimals is "0.50", but with 10 it is "0.5". The general form may also switch to
    // an exponent. Negative decimals count as 0.
    const auto format = decimals < 10 ? std::chars_format::fixed : std::chars_format::general;
    const auto end = std::to_chars(text.begin(), text.end(), value, format, std::clamp(decimals, 0, 99)).ptr;
    return std::string_view(text.begin(), end);
}

// Neither blanks nor a plus sign are skipped. Values beyond 64 bits wrap around, as the sum is
// unsigned, and 16 hexadecimal digits "F" read as -1.
std::int64_t ZyString::ParseInteger(int radix, std::size_t* length) const
{
    const bool isNegative = m_text.starts_with(u'-');
    std::size_t index = isNegative ? 1 : 0;
    std::uint64_t value = 0;
    for (int digit; index < m_text.size() && (digit = GetDigit(m_text[index], radix)) < radix; ++index)
        value = value * static_cast<unsigned>(radix) + static_cast<unsigned>(digit);
    if (length)
        *length = index;
    return static_cast<std::int64_t>(isNegative ? 0 - value : value);
}

double ZyString::ToDouble() const
{
    const std::string text = GetNumberText(m_text);
    double value = 0;
    // Where no number is found, from_chars leaves the value at its initial 0, which is returned
    // here.
    if (std::from_chars(text.data(), text.data() + text.size(), value).ec != std::errc::result_out_of_range)
        return std::isfinite(value) ? value : 0; // The words "inf" and "nan" are no numbers.

    // The wider type tells what is too large from what is too small.
    long double wide = 0;
    std::from_chars(text.data(), text.data() + text.size(), wide);
    return static_cast<double>(wide);
}

std::string ZyString::ToUTF8() const
{
    std::string utf8;
    utf8.reserve(m_text.size());
    for (std::size_t index = 0; index < m_text.size(); ++index)
    {
        const char16_t unit = m_text[index];
        // A pair is joined and its second half skipped by the increment: D83D DE00 gives 0x10000 +
        // (0x3D << 10) + 0x200 = U+1F600. A half that comes to the other branch has no partner.
        if (ZyIsInsideCharacter(m_text, index + 1))
            AppendUTF8(utf8, 0x10000 + ((unit - 0xD800u) << 10) + (m_text[++index] - 0xDC00u));
        else
            AppendUTF8(utf8, ZyIsFirstHalf(unit) || ZyIsSecondHalf(unit) ? replacement : unit);
    }
    return utf8;
}

ZyString& ZyString::Append(std::u16string_view text)
{
    m_text += text;
    return *this;
}

ZyString& ZyString::Insert(std::size_t position, std::u16string_view text)
{
    // std::u16string throws for a position behind its end, hence the limit here and in
    // RemoveRange.
    m_text.insert(std::min(position, m_text.size()), text);
    return *this;
}

ZyString& ZyString::RemoveRange(std::size_t start, std::size_t count)
{
    m_text.erase(std::min(start, m_text.size()), count);
    return *this;
}

ZyString& ZyString::Trim()
{
    // The end goes first, so that TrimLeft has less to move to the front.
    while (!m_text.empty() && ZyIsBlank(m_text.back()))
        m_text.pop_back();
    return TrimLeft();
}

ZyString& ZyString::TrimLeft()
{
    m_text.erase(m_text.begin(), std::ranges::find_if_not(m_text, ZyIsBlank));
    return *this;
}

std::size_t ZyString::ReplaceCharacter(char16_t character, std::u16string_view replacement)
{
    // The parameter hides the constant of the same name, so U+FFFD plays no part here.
    return ReplaceAll({&character, 1}, replacement, &ZyString::Find);
}

std::size_t ZyString::Replace(std::u16string_view text, std::u16string_view replacement)
{
    return ReplaceAll(text, replacement, &ZyString::FindNoCase);
}

std::size_t ZyString::ReplaceAll(std::u16string_view text, std::u16string_view replacement, Finder find)
{
    std::size_t count = 0;
    std::size_t start = 0;
    ZyString result;
    // The finder must not report an empty match, or the start would never move on. FindNoCase
    // refuses the empty text, and ReplaceCharacter passes one unit. Since m_text stays unchanged
    // until the end, both arguments may point into it.
    while (const auto position = (this->*find)(text, start))
    {
        result.Append(std::u16string_view(m_text).substr(start, *position - start)).Append(replacement);
        start = *position + text.size();
        ++count;
    }
    if (count > 0)
        *this = std::move(result.Append(std::u16string_view(m_text).substr(start)));
    return count;
}

ZyString ZyString::Mid(std::size_t start, std::size_t count) const
{
    // The check is needed because substr throws for a start behind the end. A count that is too
    // large just ends with the text.
    return start < m_text.size() ? ZyString(std::u16string_view(m_text).substr(start, count)) : ZyString();
}

std::optional<std::size_t> ZyString::Find(std::u16string_view text, std::size_t start) const
{
    const auto position = m_text.find(text, start);
    return position == toEnd ? std::nullopt : std::optional(position);
}

std::optional<std::size_t> ZyString::FindLast(char16_t character, std::size_t start) const
{
    // The search runs backwards, so the start is the last position at which a match may begin.
    const auto position = m_text.rfind(character, start);
    return position == toEnd ? std::nullopt : std::optional(position);
}

std::optional<std::size_t> ZyString::FindNoCase(std::u16string_view text, std::size_t start) const
{
    if (text.empty() || start >= m_text.size())
        return std::nullopt;
    const auto rest = std::u16string_view(m_text).substr(start);
    const auto found = std::ranges::search(rest, text, {}, ZyToLower, ZyToLower);
    // An empty range can only mean "not found", as the empty text was turned away above. The match
    // is counted from the rest, so the start is added back.
    return found.empty() ? std::nullopt : std::optional<std::size_t>(start + (found.begin() - rest.begin()));
}

ZyString ZyString::ToUpper() const
{
    ZyString text = *this;
    std::ranges::transform(text.m_text, text.m_text.begin(), ZyToUpper);
    return text;
}

ZyString ZyString::ToLower() const
{
    ZyString text = *this;
    std::ranges::transform(text.m_text, text.m_text.begin(), ZyToLower);
    return text;
}

std::vector<ZyString> ZyString::SplitByChar(char16_t separator) const
{
    // Only separators at the front are skipped: ",,a,,b," gives "a", "" and "b". A text of nothing
    // but separators gives no fields.
    const std::size_t start = std::min(m_text.find_first_not_of(separator), m_text.size());
    return Split({&separator, 1}, start, &ZyString::Find);
}

std::vector<ZyString> ZyString::SplitByString(std::u16string_view separator) const
{
    // Starts at 0, so a separator at the front gives an empty first field here.
    return Split(separator, 0, &ZyString::FindNoCase);
}

std::vector<ZyString> ZyString::Split(std::u16string_view separator, std::size_t start, Finder find) const
{
    std::vector<ZyString> fields;
    while (start < m_text.size())
    {
        const std::size_t end = (this->*find)(separator, start).value_or(m_text.size());
        fields.push_back(Mid(start, end - start));
        // This may go past the end when the last field had no separator behind it; the loop
        // condition allows for that.
        start = end + separator.size();
    }
    return fields;
}

ZyString ZyString::JoinWithDash(const ZyString& a, const ZyString& b)
{
    return a + (a.IsEmpty() || b.IsEmpty() ? u"" : u" - ") + b;
}

ZyString operator+(const ZyString& a, const ZyString& b)
{
    std::u16string text;
    text.reserve(a.GetLength() + b.GetLength());
    text.append(a).append(b);
    return text;
}

// Reuses the buffer of the temporary, so a chain of additions needn't copy the whole text at each
// step. Without the move the result would be a copy, since += returns an lvalue.
ZyString operator+(ZyString&& a, const ZyString& b) { return std::move(a += b); }
