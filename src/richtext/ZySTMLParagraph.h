#pragma once

#include "core/text/ZyString.h"
#include "drawing/ZyTextFit.h"
#include "richtext/ZySTMLObject.h"

#include <vector>

/// How a piece of text looks. Font and colour are the document's where no tag gives them.
struct ZySTMLTextStyle
{
    ZyStdFont font = ZyStdFont::Own;
    std::optional<ZyStdColor> color;
    std::uint8_t alpha = 255;
    bool isInverse = false;
};

/// Pieces of text in several styles and objects between them, broken into lines.
///
/// Lines break at blanks and line feeds; a word that is wider than the line breaks anywhere.
class ZySTMLParagraph final : public ZySTMLItem
{
public:
    enum class Alignment
    {
        Left = 0,
        Center = ZyTextCenter,
        Right = ZyTextRight,
        Justify = ZyTextJustify
    };

    ZySTMLParagraph(Alignment alignment, bool isSingleLine, const ZySTMLTextStyle& style);
    void LoadAttributes(const ZyXMLItem& tag);
    void SetStyle(const ZySTMLTextStyle& style); ///< Of what is added from now on.
    void AddText(ZyString text);                 ///< Blanks at the start of the paragraph are left out.
    void AddObject(std::unique_ptr<ZySTMLObject> object);

    ZySize Measure(int width) const override;
    bool StartsNewLine() const override { return !m_isSingleLine; }
    void Draw(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const override;

protected:
    ZySize ComputeLeastSize(const ZySTMLContext& context) override;
    int ComputeLayoutSize(ZySize room) override;

private:
    /// A text in one style, or one object.
    struct Piece
    {
        ZySTMLTextStyle style;
        ZyString text = {};
        std::unique_ptr<ZySTMLObject> object = {};
        int height = 0, ascent = 0;

        bool IsEmpty() const { return text.IsEmpty() && !object; }
    };
    /// A character or an object.
    struct Element
    {
        const Piece* piece;
        int width;
        char16_t character;

        bool IsBlank() const { return ZyIsBlank(character); }
        bool IsHidden() const { return ZyIsHidden(character); }
    };
    struct Line
    {
        std::size_t start = 0;
        ZyTextFit fit;
        int height = 0, ascent = 0;
    };
    class Pen;

    Piece& GetEmptyPiece();
    void AddElements(Piece& piece, const ZySTMLContext& context);
    int GetWidestWord() const;
    Line BreakLine(std::size_t start, int width) const;
    template <typename Take>
    ZySize BreakLines(int width, Take take) const;
    void DrawLine(Pen& pen, const Line& line, const ZyRect& rect) const;

    std::vector<Piece> m_pieces; ///< Never empty.
    ZySTMLBackground m_background;
    Alignment m_alignment;
    bool m_isSingleLine;

    std::vector<Element> m_elements;
    int m_emptyHeight = 0;
    std::vector<Line> m_lines; ///< As it was laid out.
};
