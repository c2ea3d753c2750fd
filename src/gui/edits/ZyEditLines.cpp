#include "gui/edits/ZyEditLines.h"

#include "drawing/ZyFont.h"

#include <algorithm>

ZyEditLines ZyEditLines::Single(const ZyString& text) { return ZyEditLines({{0, static_cast<int>(text.GetLength())}}); }

ZyEditLines ZyEditLines::AtLineFeeds(const ZyString& text, const ZyFont& font)
{
    std::vector<ZyTextRange> lines;
    int widest = 0;
    for (std::size_t start = 0; start <= text.GetLength();)
    {
        const std::size_t end = text.Find(u"\n", start).value_or(text.GetLength());
        lines.push_back({static_cast<int>(start), static_cast<int>(end)});
        widest = std::max(widest, font.MeasureText(lines.back().Of(text)));
        start = end + 1;
    }
    return ZyEditLines(std::move(lines), widest);
}

ZyEditLines ZyEditLines::Wrapped(const ZyString& text, const ZyFont& font, int width)
{
    const std::u16string_view all = text;
    const auto length = static_cast<int>(all.size());
    std::vector<ZyTextRange> lines;
    for (int start = 0; start < length;)
    {
        // The last column is the caret's.
        const auto fitting = font.FitLineAtWords(all.substr(static_cast<std::size_t>(start)), width - 1).count;
        const int next =
            std::max(ZySnapToCharacter(text, start + static_cast<int>(fitting)), ZySkipCharacter(text, start));
        const char16_t last = all[static_cast<std::size_t>(next - 1)];
        const bool endsAtSeparator = last == u'\n' || (last <= u' ' && next < length);
        lines.push_back({start, endsAtSeparator ? next - 1 : next});
        start = next;
    }
    if (all.empty() || all.back() == u'\n')
        lines.push_back({length, length});
    return ZyEditLines(std::move(lines));
}

int ZyEditLines::FindLine(int position) const
{
    const auto found = std::ranges::lower_bound(m_lines, position, {}, &ZyTextRange::end);
    return std::min(static_cast<int>(found - m_lines.begin()), GetCount() - 1);
}
