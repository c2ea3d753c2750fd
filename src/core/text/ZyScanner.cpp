/*
 * Walks a pattern and a text side by side in the constructor, one pattern piece at a time, and
 * either stores a capture or steps over a literal. Captures are filed under their placeholders'
 * numbers, so the reads, which share the cursor m_next, follow those numbers and not the order in
 * the text. Reads consume captures, and a failed integer read can lower m_count, which is why the
 * count is final only after the last read.
 */
#include "core/text/ZyScanner.h"

#include "core/text/ZyCharacters.h"
#include "core/text/ZyPatternPiece.h"

#include <algorithm>

namespace
{
void SkipBlanks(std::u16string_view& text)
{
    text.remove_prefix(static_cast<std::size_t>(std::ranges::find_if_not(text, ZyIsBlank) - text.begin()));
}

/// A capture runs up to the character that follows its placeholder in the pattern, or to the next blank.
std::u16string_view TakeCapture(std::u16string_view& text, std::u16string_view pattern)
{
    // If that character doesn't occur, the capture takes all the rest. With "{0}:{1}" and "12:34",
    // the first capture stops at ":" and is "12"; the last has no pattern behind it and ends at a
    // blank or the end.
    const auto end = pattern.empty() || ZyIsBlank(pattern.front()) ? std::ranges::find_if(text, ZyIsBlank)
                                                                   : std::ranges::find(text, pattern.front());
    const auto capture = text.substr(0, static_cast<std::size_t>(end - text.begin()));
    text.remove_prefix(capture.size());
    return capture;
}

/// Any run of blanks matches any other.
bool TakeLiteral(std::u16string_view& text, char16_t literal, std::u16string_view& pattern)
{
    if (!ZyIsBlank(literal))
    {
        if (text.front() != literal)
            return false;
        text.remove_prefix(1);
        return true;
    }
    if (!ZyIsBlank(text.front()))
        return false;
    SkipBlanks(text);
    SkipBlanks(pattern);
    return true;
}
} // namespace

ZyScanner::ZyScanner(const ZyString& pattern, const ZyString& text)
{
    std::u16string_view patternRest = pattern;
    std::u16string_view textRest = text;
    // TakeLiteral looks at the front of the text unchecked, so it relies on this condition.
    // Placeholders still left when the text runs out capture nothing.
    while (!textRest.empty())
    {
        const auto piece = ZyTakePatternPiece(patternRest);
        if (!piece)
            return;
        if (piece->placeholder)
            Store(*piece->placeholder, TakeCapture(textRest, patternRest));
        else if (!TakeLiteral(textRest, piece->literal, patternRest))
            return;
    }
}

void ZyScanner::Store(const ZyPlaceholder& placeholder, std::u16string_view text)
{
    const auto index = static_cast<std::size_t>(placeholder.index);
    if (index < m_captures.size())
        m_captures[index] = {text, placeholder.isHexadecimal};
    m_count = std::min(m_count + 1, m_captures.size());
}

ZyScanner& ZyScanner::ReadDouble(double& value)
{
    if (m_next < m_count)
        value = m_captures[m_next++].text.ToDouble();
    return *this;
}

std::optional<std::int64_t> ZyScanner::TakeInteger(bool needsDigits)
{
    if (m_next == m_count)
        return std::nullopt;
    std::size_t length = 0;
    const Capture& capture = m_captures[m_next];
    const auto value = capture.text.ParseInteger(capture.isHexadecimal ? 16 : 10, &length);
    // Lowering the count to the cursor makes all later reads find nothing, while this one still
    // hands back 0.
    if (needsDigits && length == 0)
        m_count = m_next;
    else
        ++m_next;
    return value;
}
