#pragma once

#include "core/text/ZyCharacters.h"

#include <cstddef>
#include <cstdint>

/// Control characters but the tab neither show nor take room.
constexpr bool ZyIsHidden(char16_t character) { return character < u' ' && character != u'\t'; }

/// How much of a text has room in a line.
struct ZyTextFit
{
    std::size_t count = 0;  ///< Characters that the line takes from the text.
    std::size_t shown = 0;  ///< The same without the blank or line feed that ended the line.
    int width = 0;          ///< Of what is shown.
    int blankCount = 0;     ///< Blanks and tabs in it, which a justified line widens.
    bool isWrapped = false; ///< The line ended because the rest had no room.

    friend bool operator==(const ZyTextFit&, const ZyTextFit&) = default;
};

/// Finds the end of a line of anything that has a character and a width at each index. At words, the line takes the
/// line feed that ends it, and what has no room goes on behind the last blank; else the line ends just there.
template <typename GetCharacter, typename GetWidth>
ZyTextFit ZyFitLine(std::size_t length, int room, bool atWords, GetCharacter getCharacter, GetWidth getWidth)
{
    ZyTextFit line, atBlank;
    for (; line.count < length; line.shown = ++line.count)
    {
        const char16_t character = getCharacter(line.count);
        if (atWords && ZyIsBlank(character))
        {
            atBlank = line;
            ++atBlank.count;
        }
        if (character == u'\n')
            return atWords ? atBlank : line;
        const int width = getWidth(line.count);
        if (line.width + width > room)
        {
            if (atBlank.count > 0)
                line = atBlank;
            line.isWrapped = true;
            break;
        }
        line.width += width;
        line.blankCount += ZyIsBlank(character) && !ZyIsHidden(character);
    }
    return line;
}

/// Where a line begins in its room, and how a justified one is widened to fill it.
class ZyLineSpread
{
public:
    /// Of the placement only ZyTextCenter, ZyTextRight and ZyTextJustify count.
    ZyLineSpread(const ZyTextFit& line, int room, std::uint8_t placement);

    int GetIndent() const { return m_indent; }
    /// What goes behind each character.
    int GetGap() const { return m_gap; }
    /// What a blank is widened by, for all that show, in their order.
    int TakeBlank();

private:
    int m_indent = 0, m_gap = 0;
    int m_rest = 0, m_blankCount = 0; ///< What the gaps leave, for the blanks to come.
};
