/*
 * Opens typefaces through FreeType and turns characters into measured glyphs with alpha masks. The
 * loaders open a face first and hand it to SetFace, which resets the font, so a size has to be set
 * after each load. Measuring and fitting go through GetAdvance to FindGlyph, which renders a
 * character on first use and caches it. Changes of face, style, size or spacing go through
 * ForgetGlyphs, which empties that cache and draws a new version number.
 */
#include "drawing/ZyFont.h"

#include "core/files/ZyInvalidFile.h"
#include "core/threads/ZyLazy.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <ft2build.h>
#include FT_FREETYPE_H

namespace
{
constexpr double maxSize = 1000;

std::shared_ptr<FT_LibraryRec_> StartFreeType()
{
    FT_Library created = nullptr;
    if (FT_Init_FreeType(&created) != 0)
        throw ZyException(ZyTranslate("Could not initialize FreeType."));
    return {created, FT_Done_FreeType};
}

/// One for the whole module; each face keeps it alive.
ZyLazy<std::shared_ptr<FT_LibraryRec_>> sharedFreeType;

/// Opens a face with open(library, &face), which returns FreeType's error.
template <typename Open>
std::shared_ptr<FT_FaceRec_> OpenFace(Open open)
{
    const auto library = sharedFreeType.Get(StartFreeType);
    FT_Face face = nullptr;
    if (const FT_Error error = open(library.get(), &face))
        throw ZyInvalidFile(error == FT_Err_Unknown_File_Format ? "Unknown font file format."
                                                                : "Invalid font file format.");
    // The deleter's copy of the library keeps FreeType running until the face is closed;
    // FT_Done_FreeType would otherwise free the face first.
    return {face, [library](FT_Face opened) { FT_Done_Face(opened); }};
}

/// Glyphs that are neither grey nor black and white have no mask.
ZyAlphaMask CopyCoverage(const FT_Bitmap& bitmap)
{
    const bool isGray = bitmap.pixel_mode == FT_PIXEL_MODE_GRAY;
    if (!bitmap.buffer || (!isGray && bitmap.pixel_mode != FT_PIXEL_MODE_MONO))
        return {};

    ZyAlphaMask mask(ZySize{static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows)});
    for (int y = 0; y < mask.GetHeight(); ++y)
    {
        // The pitch is the step in bytes to the next row and may include padding. Black and white
        // rows hold eight pixels a byte, the leftmost in the highest bit: pixel 10 is bit 0x20 of
        // byte 1.
        const std::uint8_t* source = bitmap.buffer + static_cast<std::ptrdiff_t>(y) * bitmap.pitch;
        if (isGray)
            std::copy_n(source, mask.GetWidth(), mask.GetRow(y));
        else
            for (int x = 0; x < mask.GetWidth(); ++x)
                mask.GetRow(y)[x] = source[x / 8] & (0x80 >> x % 8) ? 255 : 0;
    }
    mask.BuildRuns();
    return mask;
}
} // namespace

void ZyFont::LoadSystemFont(const ZyString& faceName, bool isBold, bool isItalic, bool isAnyStyle)
{
    LoadFromFile(ZySystemFonts::Find(faceName, isBold, isItalic, isAnyStyle));
    // Comes after loading, which resets the synthesized styles.
    SetSynthesizedStyle(isBold, isItalic);
}

void ZyFont::LoadFromFile(const ZyFontDescriptor& descriptor)
{
    SetFace(OpenFace([&](FT_Library library, FT_Face* face) {
                return FT_New_Face(library, descriptor.file.c_str(), descriptor.faceIndex, face);
            }),
            descriptor);
}

void ZyFont::LoadFromMemory(std::span<const std::byte> data)
{
    SetFace(OpenFace([&](FT_Library library, FT_Face* face) {
                return FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(data.data()), FT_Long(data.size()),
                                          0, face);
            }),
            {});
}

// Takes a face that is already open, so a file that fails to open leaves the font as it was. Only
// the spacing survives the reset.
void ZyFont::SetFace(std::shared_ptr<FT_FaceRec_> face, ZyFontDescriptor descriptor)
{
    const int spaceBetweenChars = m_spaceBetweenChars;
    *this = ZyFont();
    m_spaceBetweenChars = spaceBetweenChars;
    m_descriptor = std::move(descriptor);
    m_descriptor.SetFaceName(face->family_name, face->style_name);
    // FreeType doesn't know it of a style that a variable font has.
    m_descriptor.isBold |= static_cast<bool>(face->style_flags & FT_STYLE_FLAG_BOLD);
    m_descriptor.isItalic |= static_cast<bool>(face->style_flags & FT_STYLE_FLAG_ITALIC);
    m_face = std::move(face);
    ForgetGlyphs();
}

void ZyFont::ForgetGlyphs()
{
    // One counter for all fonts, so that no two draw the same number.
    static std::atomic<std::uint64_t> lastVersion;
    m_version = ++lastVersion;
    m_glyphs.clear();
    m_room = mostBytes;
}

void ZyFont::SetSpaceBetweenChars(int pixels)
{
    m_spaceBetweenChars = pixels;
    // Cached glyphs don't contain the spacing, but those who keep a layout must see a new version.
    ForgetGlyphs();
}

void ZyFont::Unload()
{
    ForgetGlyphs();
    m_face.reset();
}

void ZyFont::SetSynthesizedStyle(bool isBold, bool isItalic)
{
    ForgetGlyphs();
    m_isWidened |= isBold && !m_descriptor.isBold;
    m_isSlanted |= isItalic && !m_descriptor.isItalic;
    if (!m_face)
        return;
    // In 16.16 fixed point 0x14000 is 1.25 and 0x4000 is 0.25. With both styles, a point 8 right
    // of the origin and 20 above it moves to 8 * 1.25 + 20 * 0.25 = 15.
    FT_Matrix matrix{m_isWidened ? 0x14000 : 0x10000, m_isSlanted ? 0x4000 : 0, 0, 0x10000};
    FT_Set_Transform(m_face.get(), &matrix, nullptr);
}

// A negative height or width asks for whole pixels: -12.7 becomes 12 pixels, while 12.7 becomes
// 812 sixty-fourths of a pixel.
void ZyFont::SetSize(double height, double width)
{
    ForgetGlyphs();
    const bool isWhole = height < 0 || width < 0;
    const auto toFixed = [=](double pixels) {
        return FT_F26Dot6(std::abs(isWhole ? std::trunc(pixels) : pixels) * 64);
    };
    // NaN fails these comparisons too, so toFixed only converts numbers within the limit.
    const bool isSane = std::abs(height) <= maxSize && std::abs(width) <= maxSize;
    if (!m_face || !isSane || FT_Set_Char_Size(m_face.get(), toFixed(width), toFixed(height), 0, 0) != 0 ||
        m_face->size->metrics.height <= 0)
        throw ZyException(ZyTranslate("Unable to accept required font size."));

    const FT_Size_Metrics& metrics = m_face->size->metrics;
    m_ascent = static_cast<int>(metrics.ascender / 64);
    m_descent = static_cast<int>(-metrics.descender / 64);
    // An ascent of 15 and a descent of 4 make a height of 18 grow to 19, so that lines don't
    // overlap.
    m_lineHeight = std::max(static_cast<int>(metrics.height / 64), m_ascent + m_descent);
}

const ZyGlyph& ZyFont::FindGlyph(char16_t character) const
{
    const auto found = m_glyphs.find(character);
    // References into an unordered_map survive later insertions, so callers may hold several
    // glyphs at once. Failures are cached as empty glyphs.
    return found != m_glyphs.end() ? found->second : m_glyphs.emplace(character, RenderGlyph(character)).first->second;
}

ZyGlyph ZyFont::RenderGlyph(char16_t character) const
{
    if (character == '\t')
        return RenderGlyph(' ');
    if (!m_face || ZyIsSecondHalf(character) || FT_Load_Char(m_face.get(), character, FT_LOAD_FORCE_AUTOHINT) != 0)
        return {};
    const FT_GlyphSlot slot = m_face->glyph;
    ZyGlyph glyph{{static_cast<int>(slot->advance.x / 64), static_cast<int>(slot->advance.y / 64)}, {}, {}};
    const auto getPixels = [](FT_Pos length) { return static_cast<std::size_t>(std::max(length, FT_Pos{0}) / 64); };
    // Judged by the outline's size before rendering, so that a letter too large for the room costs
    // no bitmap. It still returns its advance.
    if (getPixels(slot->metrics.width) * getPixels(slot->metrics.height) > m_room ||
        FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL) != 0)
        return glyph;
    if (ZyAlphaMask mask = CopyCoverage(slot->bitmap); mask.GetByteCount() <= m_room)
    {
        m_room -= mask.GetByteCount();
        // FreeType counts bitmap_top upwards from the baseline, while y grows downwards here.
        glyph.position = {slot->bitmap_left, -slot->bitmap_top};
        glyph.mask = std::move(mask);
    }
    return glyph;
}

int ZyFont::MeasureText(std::u16string_view text) const
{
    int width = 0;
    for (const char16_t character : text)
        width += GetAdvance(character);
    return width;
}

// Hidden characters take no width here, whereas MeasureText counts their advances.
ZyTextFit ZyFont::FitLine(std::u16string_view text, int width, bool atWords) const
{
    return ZyFitLine(
        text.size(), width, atWords, [&](std::size_t index) { return text[index]; },
        [&](std::size_t index) { return ZyIsHidden(text[index]) ? 0 : GetAdvance(text[index]); });
}

ZyTextFit ZyFont::FitLine(std::u16string_view text, int width) const { return FitLine(text, width, false); }

ZyTextFit ZyFont::FitLineAtWords(std::u16string_view text, int width) const { return FitLine(text, width, true); }

ZyString ZyFont::Shorten(const ZyString& text, int width, bool keepsEnd) const
{
    const std::u16string_view characters = text, ellipsis = u"…";
    if (FitLine(characters, width).count == characters.size())
        return text;
    const int room = width - MeasureText(ellipsis);
    std::size_t split = characters.size();
    // Walks back until the end would exceed half the room, or to a control character. With a room
    // of 90 and advances of 8 it stops at 48 > 45 and keeps five characters, 40 wide; the start
    // then gets 50.
    for (int taken = 0; keepsEnd && split > 0 && characters[split - 1] >= u' '; --split)
        if ((taken += GetAdvance(characters[split - 1])) > room / 2)
            break;
    // A split within a UTF-16 pair moves behind it, so that the end doesn't begin with half a
    // character.
    split += ZyIsInsideCharacter(characters, split) ? 1 : 0;
    const std::u16string_view end = characters.substr(split);
    std::u16string_view start = characters.substr(0, FitLine(characters, room - MeasureText(end)).count);
    while (start.ends_with(u' '))
        start.remove_suffix(1);
    return ZyString(start) + ellipsis + end;
}
