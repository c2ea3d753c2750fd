#include "drawing/ZyTextLayouter.h"

#include "drawing/ZyDrawer.h"
#include "drawing/ZyFont.h"

#include <algorithm>

namespace
{
/// Leaves room above: with letters set very close, the width of a line can be negative.
constexpr int unlimited = 1 << 30;

bool IsBlank(char16_t character) { return character == ' ' || character == '\t'; }

struct MeasuredLine
{
    ZyTextLine line;
    std::size_t consumed = 0; ///< Characters that the line takes from the text.
    bool isWrapped = false;   ///< It ended because the next word had no room.
};

MeasuredLine MeasureLine(const ZyFont& font, const ZyString& text, std::size_t start, int maxWidth)
{
    MeasuredLine whole;
    whole.line.start = start;
    MeasuredLine untilBreak = whole;
    ZyTextLine& line = whole.line;
    for (; start + line.length < text.GetLength(); ++line.length)
    {
        const char16_t character = text[start + line.length];
        if (character <= ' ')
        {
            untilBreak = {line, line.length + 1, false};
            if (character == '\n')
                return untilBreak;
            if (!IsBlank(character))
                continue;
            ++line.blankCount;
        }
        const int advance = font.GetAdvance(character);
        if (advance > maxWidth - line.width)
        {
            whole.isWrapped = untilBreak.isWrapped = true;
            if (untilBreak.consumed > 0)
                return untilBreak;
            break;
        }
        line.width += advance;
    }
    whole.consumed = line.length;
    return whole;
}

void PlaceAcross(MeasuredLine& measured, const ZyRect& rect, std::uint8_t placement)
{
    ZyTextLine& line = measured.line;
    const int spare = rect.GetWidth() - line.width;
    line.position.x = rect.x1;
    switch (placement & ZyTextJustify)
    {
    case ZyTextCenter:
        line.position.x += (spare + 1) >> 1;
        break;
    case ZyTextRight:
        line.position.x += spare;
        break;
    case ZyTextJustify:
        if (!measured.isWrapped)
            break;
        const int gaps = int(measured.consumed) - 1;
        line.extraSpace = gaps > 0 ? spare / gaps : 0;
        line.blankSpace = spare - gaps * line.extraSpace;
        break;
    }
}

int GetTop(const ZyRect& rect, int height, std::uint8_t placement)
{
    const int spare = std::max(rect.GetHeight() - height, 0);
    if (placement & ZyTextMiddle)
        return rect.y1 + spare / 2;
    return placement & ZyTextBottom ? rect.y1 + spare : rect.y1;
}
} // namespace

ZyTextLayouter::ZyTextLayouter(const ZyFont& font, const ZyRect& rect, const ZyString& text, std::uint8_t placement)
{
    const bool isSingleLine = placement & ZyTextSingleLine;
    for (std::size_t start = 0; start < text.GetLength();)
    {
        MeasuredLine measured = MeasureLine(font, text, start, isSingleLine ? unlimited : rect.GetWidth());
        if (measured.consumed == 0)
            break;
        start += measured.consumed;
        PlaceAcross(measured, rect, placement);
        m_width = std::max(m_width, measured.line.width);
        m_lines.push_back(measured.line);
        if (isSingleLine)
            break;
    }

    m_height = int(m_lines.size()) * font.GetLineHeight();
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
        word = character <= ' ' ? 0 : word + font.GetAdvance(character);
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
        if (lines.GetHeight() > height)
            narrow = middle;
        else
            wide = lines.GetWidth();
    }
    return wide;
}
