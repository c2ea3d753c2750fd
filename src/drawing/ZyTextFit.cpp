/*
 * Turns the room that a fitted line leaves into an indent or, when justified, into widening.
 */
#include "drawing/ZyTextFit.h"

#include "drawing/ZyDrawerToZyBitmap.h"

ZyLineSpread::ZyLineSpread(const ZyTextFit& line, int room, std::uint8_t placement)
{
    const int spare = room - line.width, gapCount = static_cast<int>(line.count) - 1;
    switch (placement & ZyTextJustify)
    {
    case ZyTextCenter:
        m_indent = (spare + 1) >> 1;
        break;
    case ZyTextRight:
        m_indent = spare;
        break;
    case ZyTextJustify:
        if (!line.isWrapped || gapCount < 1 || spare < 1)
            break;
        m_gap = spare / gapCount;
        m_rest = spare % gapCount;
        m_blankCount = line.blankCount;
        break;
    }
}

int ZyLineSpread::TakeBlank()
{
    // Dividing by the blanks still to come loses nothing: a rest of 5 over 3 blanks goes out as 1,
    // 2, 2.
    const int share = m_blankCount > 0 ? m_rest / m_blankCount-- : 0;
    m_rest -= share;
    return share;
}
