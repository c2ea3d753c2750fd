#pragma once

#include "gui/edits/ZyEditText.h"

#include <vector>

class ZyFont;

/// The lines in which an edit shows its text; there is always one at least. The line feed or blank at which a line
/// ends belongs to no line.
class ZyEditLines
{
public:
    ZyEditLines() = default;
    static ZyEditLines Single(const ZyString& text);
    static ZyEditLines AtLineFeeds(const ZyString& text, const ZyFont& font);
    /// Also behind the last word that fits, or inside a word that is too wide for any line.
    static ZyEditLines Wrapped(const ZyString& text, const ZyFont& font, int width);

    int GetCount() const { return static_cast<int>(m_lines.size()); }
    ZyTextRange operator[](int line) const { return m_lines[static_cast<std::size_t>(line)]; }
    /// Where one line ends and the next begins, the first of both.
    int FindLine(int position) const;
    int GetWidest() const { return m_widest; } ///< In pixels; only of lines that end at line feeds.

private:
    explicit ZyEditLines(std::vector<ZyTextRange> lines, int widest = 0) : m_lines(std::move(lines)), m_widest(widest)
    {}

    std::vector<ZyTextRange> m_lines{ZyTextRange{}};
    int m_widest = 0;
};
