#pragma once

#include "core/ZyRect.h"
#include "core/text/ZyString.h"
#include "drawing/ZyTextFit.h"

#include <vector>

class ZyFont;

/// A line of text and where it goes.
struct ZyTextLine
{
    std::size_t start = 0;  ///< The first character.
    std::size_t length = 0; ///< Characters to draw; the blank or line feed that ends the line is not among them.
    ZyPoint position;       ///< The top left corner.
    ZyLineSpread spread;
};

/// Breaks a text into lines that fit into a rectangle, and places them.
///
/// Lines break at blanks and line feeds; a word that is wider than the rectangle breaks anywhere. Nothing is cut off:
/// there may be more lines than the rectangle has room for.
class ZyTextLayouter
{
public:
    /// The placement adds up ZyTextPlacement bits.
    ZyTextLayouter(const ZyFont& font, const ZyRect& rect, const ZyString& text, std::uint8_t placement);

    const std::vector<ZyTextLine>& GetLines() const { return m_lines; }
    /// Of all lines together.
    int GetHeight() const { return m_height; }
    /// Of the widest line.
    int GetWidth() const { return m_width; }

    /// The size of a text that breaks only at its line feeds.
    static ZySize MeasureText(const ZyFont& font, const ZyString& text);
    /// Of the widest word; with ZyTextSingleLine, of that line.
    static int ComputeMinimalWidth(const ZyFont& font, const ZyString& text, std::uint8_t placement);
    /// The narrowest width, from the minimal one to that of the unwrapped text, at which it is no higher than that.
    static int ComputeFittedWidth(const ZyFont& font, const ZyString& text, int height, std::uint8_t placement);

private:
    std::vector<ZyTextLine> m_lines;
    int m_height = 0;
    int m_width = 0;
};
