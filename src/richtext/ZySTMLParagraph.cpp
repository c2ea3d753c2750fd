/*
 * Collects styled text and inline objects, breaks them into lines and draws them. Adding content
 * fills m_pieces; ComputeLeastSize flattens these into m_elements, one for each character or
 * object, with sizes taken from the fonts. ComputeLayoutSize then breaks the elements into m_lines
 * for a given width, and Draw walks those lines. The steps need this order. Elements point into
 * m_pieces, so once content has been added, the least size must be computed again before
 * measuring, layout or drawing. Measure breaks lines in the same way, but keeps none of them.
 */
#include "richtext/ZySTMLParagraph.h"

#include "drawing/ZyFont.h"
#include "raster/ZyHsv.h"

namespace
{
constexpr char16_t objectCharacter = 0xFFFC;

const ZyFont& GetFont(const ZySTMLContext& context, const ZySTMLTextStyle& style)
{
    return context.style.GetStdFont(style.font == ZyStdFont::Own ? context.font : style.font);
}
} // namespace

/// Draws one element after the other, and asks the style only where a new piece begins.
class ZySTMLParagraph::Pen
{
public:
    Pen(const ZySTMLCanvas& canvas, bool isGroundInverted, bool isInverted) : m_canvas(canvas), m_isInverted(isInverted)
    {
        const ZyColor text = canvas.drawer.GetStdColor(ZyStdColor::Text);
        m_inverseGround = isGroundInverted ? text.Inverted() : text;
    }

    void Draw(const Element& element, const ZyRect& cell, int baseline)
    {
        const Piece& piece = *element.piece;
        if (piece.object)
            return piece.object->Draw(m_canvas, cell, m_isInverted);
        if (&piece != m_piece)
            Enter(piece);
        // The ground has to be filled before the glyph is blended over it. Blanks come through
        // here too, so the ground goes on between words.
        if (piece.style.isInverse)
            m_canvas.drawer.FillRectangle(cell, m_inverseGround, ZyColorOp::Alphablend);
        const ZyGlyph& glyph = m_font->FindGlyph(element.character);
        m_canvas.drawer.AlphaMask(glyph.GetArea({cell.x1, baseline}), glyph.mask, {0, 0}, m_color,
                                  ZyColorOp::Alphablend);
    }

private:
    void Enter(const Piece& piece)
    {
        const ZySTMLTextStyle& style = piece.style;
        m_piece = &piece;
        m_font = &GetFont(m_canvas, style);
        m_color = (style.color ? m_canvas.drawer.GetStdColor(*style.color) : m_canvas.color).Faded(style.alpha);
        // Two inversions cancel out: inverse text in an inverted paragraph keeps its colour, while
        // either one alone swaps the brightness.
        if (style.isInverse != m_isInverted)
            m_color = ZyInvertBrightness(m_color);
    }

    const ZySTMLCanvas& m_canvas;
    bool m_isInverted;
    ZyColor m_inverseGround;
    const Piece* m_piece = nullptr;
    const ZyFont* m_font = nullptr;
    ZyColor m_color;
};

ZySTMLParagraph::ZySTMLParagraph(Alignment alignment, bool isSingleLine, const ZySTMLTextStyle& style)
    : m_alignment(alignment), m_isSingleLine(isSingleLine)
{
    m_pieces.push_back({style});
}

void ZySTMLParagraph::LoadAttributes(const ZyXMLItem& tag)
{
    m_isSingleLine = ZySTMLReadNumber(tag, "singleline", m_isSingleLine) != 0;
    m_background.LoadFill(tag);
}

/// The last piece, or a new one in its style.
ZySTMLParagraph::Piece& ZySTMLParagraph::GetEmptyPiece()
{
    // A piece that is still empty is used again, so several style changes in a row leave one piece
    // and not one each. The returned reference holds only until m_pieces grows again.
    if (!m_pieces.back().IsEmpty())
        m_pieces.push_back({m_pieces.back().style});
    return m_pieces.back();
}

void ZySTMLParagraph::SetStyle(const ZySTMLTextStyle& style) { GetEmptyPiece().style = style; }

void ZySTMLParagraph::AddText(ZyString text)
{
    // The front piece is empty only as long as there is no content, because style changes reuse
    // it. Text of nothing but blanks trims to nothing, so the text after it is trimmed as well.
    if (m_pieces.front().IsEmpty())
        text.TrimLeft();
    m_pieces.back().text += text;
}

void ZySTMLParagraph::AddObject(std::unique_ptr<ZySTMLObject> object)
{
    GetEmptyPiece().object = std::move(object);
    // Opens a fresh piece behind the object, since AddText appends to the last piece without
    // asking whether that holds an object.
    GetEmptyPiece();
}

void ZySTMLParagraph::AddElements(Piece& piece, const ZySTMLContext& context)
{
    if (piece.object)
    {
        piece.object->Prepare(context);
        piece.height = piece.object->GetLeastSize().y;
        m_elements.push_back({&piece, piece.object->GetLeastSize().x, objectCharacter});
        return;
    }
    const ZyFont& font = GetFont(context, piece.style);
    piece.height = font.GetLineHeight();
    piece.ascent = font.GetAscent();
    for (const char16_t character : piece.text)
    {
        Element& element = m_elements.emplace_back(Element{&piece, 0, character});
        // Hidden characters stay in the list with width 0, so line breaking still sees them though
        // they take no room.
        element.width = element.IsHidden() ? 0 : font.GetAdvance(character);
    }
}

ZySize ZySTMLParagraph::ComputeLeastSize(const ZySTMLContext& context)
{
    // Without a font tag, an empty line is as high as the control's font, whichever font the text has.
    const auto getEmptyHeight = [&](const Piece& piece) {
        return context.style.GetStdFont(piece.style.font).GetLineHeight();
    };
    m_emptyHeight = getEmptyHeight(m_pieces.front());
    m_elements.clear();
    int height = 0;
    for (Piece& piece : m_pieces)
    {
        AddElements(piece, context);
        height = std::max({height, getEmptyHeight(piece), piece.text.IsEmpty() ? 0 : piece.height});
    }
    return {m_isSingleLine ? Measure(ZySTMLUnlimited).x : GetWidestWord(), height};
}

int ZySTMLParagraph::GetWidestWord() const
{
    int widest = 0, word = 0;
    for (const Element& element : m_elements)
    {
        // A blank ends the word. Widths of 5, 6, a blank and 7 make word 5, 11, 0 and 7, so the
        // widest is 11.
        word = element.IsBlank() ? 0 : ZySTMLBounded(word + element.width);
        widest = std::max(widest, word);
    }
    return widest;
}

ZySTMLParagraph::Line ZySTMLParagraph::BreakLine(std::size_t start, int width) const
{
    const std::span elements = std::span(m_elements).subspan(start);
    // The first element is placed however wide it is, lest it hide all that follows.
    const ZyTextFit fit = ZyFitLine(
        elements.size(), std::max(width, elements.front().width), true,
        [&](std::size_t index) { return elements[index].character; },
        [&](std::size_t index) { return elements[index].width; });
    // A letter without room counts for the height of the line that it cuts off.
    const bool isCut = fit.isWrapped && fit.count == fit.shown && !elements[fit.count].piece->object;
    Line line{start, fit};
    // If the line takes five elements and cuts off a letter, six elements decide its height.
    for (const Element& element : elements.first(fit.count + isCut))
    {
        line.height = std::max(line.height, element.piece->height);
        // The highest ascent sets one baseline for the whole line, so pieces in different fonts
        // stand on it together.
        line.ascent = std::max(line.ascent, element.piece->ascent);
    }
    return line;
}

/// Hands each line to take(line), and returns the size of them all.
template <typename Take>
ZySize ZySTMLParagraph::BreakLines(int width, Take take) const
{
    ZySize size{0, 0};
    // Only fit.count moves start on, so a line that took no element would repeat for ever.
    for (std::size_t start = 0; start < m_elements.size();)
    {
        Line line = BreakLine(start, m_isSingleLine ? ZySTMLUnlimited : width);
        size = {std::max(size.x, line.fit.width), ZySTMLBounded(size.y + line.height)};
        // A blank at the end of a single line takes room, but isn't drawn: that shows in inverse text.
        if (m_isSingleLine && line.fit.shown > 0 && m_elements[start + line.fit.shown - 1].IsBlank())
            --line.fit.shown;
        // A single line ends the loop at once: what it did not take, such as text behind a line
        // feed, is dropped.
        start = m_isSingleLine ? m_elements.size() : start + line.fit.count;
        take(line);
    }
    // Without elements there are no lines, and the paragraph gets the height of an empty one.
    return {size.x, size.y > 0 ? size.y : m_emptyHeight};
}

ZySize ZySTMLParagraph::Measure(int width) const
{
    return BreakLines(width, [](const Line&) {});
}

int ZySTMLParagraph::ComputeLayoutSize(ZySize room)
{
    // Layout can run again for another width, so the old lines have to go first.
    m_lines.clear();
    return BreakLines(room.x, [this](const Line& line) { m_lines.push_back(line); }).y;
}

void ZySTMLParagraph::Draw(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const
{
    // Accents and descenders may reach a little out of their line.
    const ZyRect visible = ZyShrink(canvas.drawer.GetClipRect(), -m_emptyHeight);
    if (rect.y2 < visible.y1)
        return;
    // The background is drawn while the pen's arguments are evaluated, and so lies below the text.
    // Its result tells whether the text is inverted, while the ground of inverse text goes by the
    // flag from outside.
    Pen pen(canvas, isInverted, m_background.Draw(canvas.drawer, rect, isInverted));
    int top = rect.y1;
    for (const Line& line : m_lines)
    {
        if (top > visible.y2)
            break;
        // Rectangles include their last row: a line at 10 with height 12 covers 10 to 21, and the
        // next begins at 22. Lines above the visible part are skipped, but still move top on.
        if (top + line.height > visible.y1)
            DrawLine(pen, line, {rect.x1, top, rect.x2, top + line.height - 1});
        top += line.height;
    }
}

void ZySTMLParagraph::DrawLine(Pen& pen, const Line& line, const ZyRect& rect) const
{
    // The cast relies on Alignment having the values of the ZyText constants.
    ZyLineSpread spread(line.fit, rect.GetWidth(), static_cast<std::uint8_t>(m_alignment));
    int left = rect.x1 + spread.GetIndent();
    for (const Element& element : std::span(m_elements).subspan(line.start, line.fit.shown))
    {
        if (element.IsHidden())
            continue;
        // What the spread gives to a blank becomes part of its cell, so an inverse ground covers
        // it. The gap added to left stays outside the cell.
        const int width = element.width + (element.IsBlank() ? spread.TakeBlank() : 0);
        pen.Draw(element, {left, rect.y1, left + width - 1, rect.y2}, rect.y1 + line.ascent);
        left += width + spread.GetGap();
    }
}
