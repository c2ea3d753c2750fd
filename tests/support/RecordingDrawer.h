/*
 * Lets a test check drawing by what was asked for, not by pixels. The style hands out fonts and
 * pictures of its own with simple sizes, and the drawer appends each letter, text and picture to a
 * list in the order of the calls. Both must work on the same style object, because a letter is
 * recognised by the address of its mask in the style's fonts. Of the recorded calls only BitBlt
 * also paints.
 */
#pragma once

#include "core/text/ZyString.h"
#include "drawing/ZyBitmap.h"
#include "drawing/ZyDrawer.h"
#include "drawing/ZyFont.h"

#include <array>
#include <map>

/// A style that is easy to count in: in the normal font every character is 7 pixels wide and 15 high, icons are 16 by
/// 16 and the other pictures 32 by 32. All metrics are 4, but the largest icon's width.
class CountingStyle final : public ZyDrawStyle
{
public:
    CountingStyle()
    {
        constexpr std::array<double, 8> heights{12, 12, 12, 10, 14, 16, 20, 24};
        for (std::size_t i = 0; i < fonts.size(); ++i)
        {
            fonts[i].LoadSystemFont("DejaVu Sans Mono", false, false, false);
            fonts[i].SetSize(heights[i]);
        }
    }

    const ZyBitmap& GetStdIcon(ZyStdIcon which) const override
    {
        // Made at the first request and the same object afterwards. A map doesn't move its
        // entries, so references and recorded addresses stay valid while further icons are added.
        return icons.try_emplace(which, ZySize{16, 16}).first->second;
    }
    const ZyBitmap& GetStdBitmap(ZyStdBitmap) const override { return m_picture; }
    const ZyFont& GetStdFont(ZyStdFont font) const override
    {
        // Own is replaced before it serves as an index, so ownFont must name one of the eight
        // fonts itself.
        return fonts[static_cast<std::size_t>(font == ZyStdFont::Own ? ownFont : font)];
    }
    ZyColor GetStdColor(ZyStdColor color) const override
    {
        constexpr std::array<std::uint32_t, 8> colors{0xF0F0F0, 0xC0C0C0, 0x40A0E0, 0xFFFFFF,
                                                      0x101010, 0xFF0000, 0x00FF00, 0x0000FF};
        return ZyColor::FromRGB(colors[static_cast<std::size_t>(color)]);
    }
    int GetMetric(ZyStyleMetric metric) const override { return metric == ZyStyleMetric::MaxStdIconSizeX ? 16 : 4; }
    std::uint8_t GetStateAlpha() const override { return stateAlpha; }
    std::uint8_t GetTextShadowAlpha() const override { return 0; }
    int ScaleX(int length) const override { return length * scale; }
    int ScaleY(int length) const override { return length * scale; }

    std::array<ZyFont, 8> fonts;
    mutable std::map<ZyStdIcon, ZyBitmap> icons;
    ZyStdFont ownFont = ZyStdFont::Normal;
    std::uint8_t stateAlpha = 255;
    int scale = 1;

private:
    // One picture stands for every standard bitmap, so a recorded address doesn't tell which of
    // them was asked for.
    ZyBitmap m_picture{ZySize{32, 32}};
};

/// Writes down the letters, texts and pictures that it draws.
class RecordingDrawer final : public ZyDrawer
{
public:
    RecordingDrawer(ZyBitmap& bitmap, CountingStyle& style) : ZyDrawer(bitmap, style), m_style(style) {}

    struct Letter
    {
        char character;
        ZyPoint pen; ///< On the baseline.
        ZyStdFont font;
        ZyColor color;
    };
    struct Text
    {
        ZyString text;
        ZyRect rect;
        ZyColor color;
        ZyRect clip;
        std::uint8_t placement;
    };
    struct Image
    {
        // Not owned: compare the address with that of the style's picture, while that still lives.
        const ZyBitmap* bitmap;
        ZyRect rect;
        int opacity;
    };

    void AlphaMask(const ZyRect& rect, const ZyAlphaMask& mask, ZyPoint, ZyColor color, ZyColorOp) override
    {
        // Tries the 95 printable ASCII characters in each of the eight fonts until a glyph owns
        // this very mask; other masks are left out. The pen is the mask's corner less the glyph's
        // offset: a corner at 12, 20 and an offset of 2, -9 give 10, 29. Text in the style's own
        // font is recorded under the font that ownFont names.
        for (std::size_t font = 0; font < m_style.fonts.size(); ++font)
            for (char character = ' '; character <= '~'; ++character)
                if (const ZyGlyph& glyph = m_style.fonts[font].FindGlyph(static_cast<char16_t>(character));
                    &glyph.mask == &mask)
                    return letters.push_back(
                        {character, ZyPoint{rect.x1, rect.y1} - glyph.position, static_cast<ZyStdFont>(font), color});
    }
    void AlignedTextOut(const ZyFont&, const ZyRect& rect, const ZyString& text, std::uint8_t placement, ZyColor color,
                        ZyColorOp) override
    {
        // The clip is taken as it is at this call. The base class is not called, so this adds no
        // letters.
        texts.push_back({text, rect, color, GetClipRect(), placement});
    }
    void BitBlt(const ZyRect& rect, const ZyBitmap& bitmap, ZyPoint from, std::uint8_t opacity, ZyColorOp op) override
    {
        images.push_back({&bitmap, rect, opacity});
        ZyDrawer::BitBlt(rect, bitmap, from, opacity, op);
    }
    void StretchBlt(const ZyRect& rect, const ZyBitmap& bitmap, const ZyRect&, std::uint8_t opacity, ZyColorOp) override
    {
        images.push_back({&bitmap, rect, opacity});
    }

    std::vector<Letter> letters;
    std::vector<Text> texts;
    std::vector<Image> images;

private:
    const CountingStyle& m_style;
};
