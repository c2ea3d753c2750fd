#pragma once

#include "core/ZyColor.h"
#include "core/ZyRect.h"
#include "core/text/ZyString.h"
#include "drawing/ZyImageSource.h"

#include <memory>

class ZyDrawer;

/// A document of rich text: paragraphs in several fonts and colours, pictures, lines and tables. See docs/markup.md.
///
/// Fill it once, then measure and draw it at will: it is laid out again only when the size or the style has changed.
/// Fonts, colours and icons come from the style. The font that the operations take is that of text outside of font
/// tags; there, Own means Normal.
///
/// Any thread may fill it; only the GUI thread measures and draws.
class ZySTML
{
public:
    /// The paragraphs of a single-line document don't wrap, unless their tags say so.
    explicit ZySTML(bool isSingleLine = false);
    ZySTML(ZySTML&&) noexcept;
    ZySTML& operator=(ZySTML&&) noexcept;
    ~ZySTML();
    /// Doesn't throw, for captions: half of one serves better than a window that doesn't open.
    static ZySTML CreateAsFarAsPossible(const ZyString& markup, bool isSingleLine = false);

    /// Appends what the markup describes. Throws where it can't be made out; what came before that place stays.
    void SetText(const ZyString& markup);
    /// What <img number=...> shows.
    void SetImage(std::uint32_t number, ZyImageSource image);

    /// Whether its height depends on its width.
    bool CanWrap() const;
    /// The widest part that can't be broken, and the height with one line for each paragraph.
    ZySize ComputeLeastSize(const ZyDrawStyle& style, ZyStdFont font = ZyStdFont::Own) const;
    /// What it uses of a width, and the height that it needs there.
    ZySize Measure(const ZyDrawStyle& style, int width, ZyStdFont font = ZyStdFont::Own) const;
    /// The narrowest width at which it is no higher than that.
    int ComputeMinimalWidth(const ZyDrawStyle& style, int height, ZyStdFont font = ZyStdFont::Own) const;

    /// Does not clip. Without a colour, or with one that has no alpha, plain text has the style's text colour.
    void Draw(ZyDrawer& drawer, const ZyRect& rect, ZyStdFont font = ZyStdFont::Own, ZyColor color = {},
              bool isInverted = false) const;

    /// Turns the tags of help texts into HTML, and leaves all others as they are.
    static ZyString ConvertToHTML(ZyString markup);

private:
    struct Insides;
    std::unique_ptr<Insides> m_insides;
};
