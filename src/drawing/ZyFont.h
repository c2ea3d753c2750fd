#pragma once

#include "drawing/ZyAlphaMask.h"
#include "drawing/ZySystemFonts.h"
#include "drawing/ZyTextFit.h"

#include <memory>
#include <unordered_map>

struct FT_FaceRec_;

/// One character of a font in its size.
struct ZyGlyph
{
    ZyPoint advance;  ///< How far the pen moves.
    ZyPoint position; ///< From the pen on the baseline to the mask's top left corner.
    ZyAlphaMask mask; ///< Empty where there is nothing to see.

    /// What the mask covers when the pen is there.
    ZyRect GetArea(ZyPoint pen) const
    {
        return ZyRect::FromSize(pen.x + position.x, pen.y + position.y, mask.GetWidth(), mask.GetHeight());
    }
};

/// A typeface in one size. Each character is rendered once, on first use, and kept.
///
/// Load it, then set its size. Belongs to the GUI thread.
class ZyFont
{
public:
    ZyFont() = default;
    ZyFont(ZyFont&&) = default;
    ZyFont& operator=(ZyFont&&) = default;

    /// Finds the face with ZySystemFonts::Find; a style that it lacks is synthesized.
    void LoadSystemFont(const ZyString& faceName, bool isBold, bool isItalic, bool isAnyStyle);
    void LoadFromFile(const ZyFontDescriptor& descriptor);
    /// The data must outlive the font or its next load.
    void LoadFromMemory(std::span<const std::byte> data);
    void Unload();

    /// Widens the letters to make them bold and slants them to make them italic, unless the face or an earlier call
    /// did.
    void SetSynthesizedStyle(bool isBold, bool isItalic);

    /// In pixels; a width of 0 follows the height. Throws when the font can't take the size, and keeps the old one.
    void SetSize(double height, double width = 0);

    const ZyString& GetFaceName() const { return m_descriptor.faceName; }
    bool IsBold() const { return m_descriptor.isBold || m_isWidened; }
    bool IsItalic() const { return m_descriptor.isItalic || m_isSlanted; }

    int GetAscent() const { return m_ascent; }
    int GetDescent() const { return m_descent; }
    int GetLineHeight() const { return m_lineHeight; }
    int GetSpaceBetweenChars() const { return m_spaceBetweenChars; }
    void SetSpaceBetweenChars(int pixels);
    /// No other font has this number, and it changes with whatever changes the measures: for those who keep a layout.
    std::uint64_t GetVersion() const { return m_version; }

    /// Characters beyond U+FFFF are two UTF-16 units, of which the second is empty. The glyph lives until the font is
    /// loaded, sized or styled again. Letters can have any size: those that would fill the memory have no mask.
    const ZyGlyph& FindGlyph(char16_t character) const;
    /// How far a character moves the pen, the space between characters included.
    int GetAdvance(char16_t character) const { return m_spaceBetweenChars + FindGlyph(character).advance.x; }

    /// The advances of all characters, control characters included.
    int MeasureText(std::u16string_view text) const;
    /// What fits into a width, up to the first line feed.
    ZyTextFit FitLine(std::u16string_view text, int width) const;
    /// The same, but the line takes the line feed, and where the rest has no room it ends behind the last blank.
    ZyTextFit FitLineAtWords(std::u16string_view text, int width) const;
    /// The text if all of it fits into a width. Otherwise its beginning and its end, in about equal parts, around "…":
    /// "Vocal double left" and "Vocal double right" begin alike. Without the end there is only more of the beginning.
    ZyString Shorten(const ZyString& text, int width, bool keepsEnd = true) const;

private:
    void ForgetGlyphs();
    void SetFace(std::shared_ptr<FT_FaceRec_> face, ZyFontDescriptor descriptor);
    ZyGlyph RenderGlyph(char16_t character) const;
    ZyTextFit FitLine(std::u16string_view text, int width, bool atWords) const;

    std::shared_ptr<FT_FaceRec_> m_face;
    ZyFontDescriptor m_descriptor;
    bool m_isWidened = false;
    bool m_isSlanted = false;
    int m_ascent = 0;
    int m_descent = 0;
    int m_lineHeight = 0;
    int m_spaceBetweenChars = 0;
    std::uint64_t m_version = 0;
    static constexpr std::size_t mostBytes = 1 << 24; ///< Of masks. Ten thousand letters of 24 pixels take as much.
    mutable std::size_t m_room = mostBytes;
    mutable std::unordered_map<char16_t, ZyGlyph> m_glyphs;
};
