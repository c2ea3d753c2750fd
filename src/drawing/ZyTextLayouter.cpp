/*
 * Breaks a text into lines, each starting where the last one's count ended, and places them once
 * their number gives the height. The static measuring functions build on this: MeasureText lays
 * the text out without a limit, and ComputeFittedWidth repeats the layout to search for a width.
 * The result is a list of positioned lines to draw.
 */
#include "drawing/ZyTextLayouter.h"

#include "drawing/ZyDrawerToZyBitmap.h"
#include "drawing/ZyFont.h"

#include <algorithm>

namespace
{
// Far enough below the largest int that a width up to this can take one more character without
// overflow.
constexpr int unlimited = 1 << 30;

int GetTop(const ZyRect& rect, int height, std::uint8_t placement)
{
    // Text higher than the rectangle starts at its top and runs over the bottom.
    const int spare = std::max(rect.GetHeight() - height, 0);
    if (placement & ZyTextMiddle)
        return rect.y1 + spare / 2;
    return placement & ZyTextBottom ? rect.y1 + spare : rect.y1;
}
} // namespace

ZyTextLayouter::ZyTextLayouter(const ZyFont& font, const ZyRect& rect, const ZyString& text, std::uint8_t placement)
{
    const std::u16string_view characters = text;
    const bool isSingleLine = placement & ZyTextSingleLine;
    for (std::size_t start = 0; start < characters.size();)
    {
        const ZyTextFit fit = font.FitLineAtWords(characters.substr(start), isSingleLine ? unlimited : rect.GetWidth());
        // Without progress `start` would stay put and the loop never end.
        if (fit.count == 0)
            break;
        const ZyLineSpread spread(fit, rect.GetWidth(), placement);
        m_lines.push_back({start, fit.shown, {rect.x1 + spread.GetIndent(), 0}, spread});
        m_width = std::max(m_width, fit.width);
        start += fit.count;
        if (isSingleLine)
            break;
    }

    m_height = static_cast<int>(m_lines.size()) * font.GetLineHeight();
    int top = GetTop(rect, m_height, placement);
    for (ZyTextLine& line : m_lines)
    {
        line.position.y = top;
        top += font.GetLineHeight();
    }
}

ZySize ZyTextLayouter::MeasureText(const ZyFont& font, const ZyString& text)
{
    const ZyTextLayouter layouter(font, ZyRect::FromSize(0, 0, unlimited, unlimited), text, 0);
    return {layouter.GetWidth(), layouter.GetHeight()};
}

int ZyTextLayouter::ComputeMinimalWidth(const ZyFont& font, const ZyString& text, std::uint8_t placement)
{
    if (placement & ZyTextSingleLine)
        return font.FitLine(text, unlimited).width;
    int widest = 0, word = 0;
    for (const char16_t character : text)
    {
        word = ZyIsBlank(character) ? 0 : word + font.GetAdvance(character);
        widest = std::max(widest, word);
    }
    return widest;
}

int ZyTextLayouter::ComputeFittedWidth(const ZyFont& font, const ZyString& text, int height, std::uint8_t placement)
{
    int narrow = ComputeMinimalWidth(font, text, placement);
    if (placement & ZyTextSingleLine)
        return narrow;
    int wide = MeasureText(font, text).x;
    while (wide - narrow > 1)
    {
        const int middle = narrow + (wide - narrow) / 2;
        const ZyTextLayouter lines(font, ZyRect::FromSize(0, 0, middle, 1), text, 0);
        // Too high means too narrow. Otherwise the widest line, not `middle`, becomes the bound:
        // if 120 fits with lines up to 97 wide, the search goes on below 97.
        if (lines.GetHeight() > height)
            narrow = middle;
        else
            wide = lines.GetWidth();
    }
    return wide;
}
