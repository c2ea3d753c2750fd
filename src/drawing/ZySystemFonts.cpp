/*
 * Lists the installed fonts through fontconfig and finds a face by name and style. The list is
 * built on first use, sorted by file and shared; Find searches it and returns a reference into it.
 * FindSubstitute bypasses the list and lets fontconfig choose the nearest match from a freshly
 * loaded configuration. Both ways turn a pattern into a descriptor through Describe, so names and
 * styles follow the same rules. Rescan replaces the shared list, after which references from Find
 * are no longer valid.
 */
#include "drawing/ZySystemFonts.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyTranslate.h"
#include "core/threads/ZyLazy.h"

#include <algorithm>
#include <fontconfig/fontconfig.h>
#include <iterator>
#include <memory>
#include <vector>

namespace
{
// Makes a fontconfig release function the deleter's type, so the pointers below carry no extra
// data. A unique_ptr doesn't call it for null.
template <auto release>
struct Releaser
{
    void operator()(auto* object) const { release(object); }
};
using Config = std::unique_ptr<FcConfig, Releaser<FcConfigDestroy>>;
using Pattern = std::unique_ptr<FcPattern, Releaser<FcPatternDestroy>>;
using Properties = std::unique_ptr<FcObjectSet, Releaser<FcObjectSetDestroy>>;
using FontSet = std::unique_ptr<FcFontSet, Releaser<FcFontSetDestroy>>;

// The text belongs to the pattern and lasts no longer than that. A missing property or an index
// past the last value gives "", which ends the loop in GetEnglishText.
const char* GetText(FcPattern* font, const char* property, int index = 0)
{
    FcChar8* text = nullptr;
    return FcPatternGetString(font, property, index, &text) == FcResultMatch ? reinterpret_cast<const char*>(text) : "";
}

// A missing number counts as 0, which is neither bold nor slanted.
int GetNumber(FcPattern* font, const char* property)
{
    int number = 0;
    FcPatternGetInteger(font, property, 0, &number);
    return number;
}

/// Names come in several languages; faces go by the English one, or the first.
const char* GetEnglishText(FcPattern* font, const char* property, const char* languageProperty)
{
    // Names and languages are parallel lists: with the languages "ja" and "en", the name at index
    // 1 is taken.
    for (int i = 0; *GetText(font, languageProperty, i); ++i)
        if (std::string_view(GetText(font, languageProperty, i)) == "en")
            return GetText(font, property, i);
    return GetText(font, property);
}

ZyFontDescriptor Describe(FcPattern* font)
{
    ZyFontDescriptor descriptor;
    descriptor.file = GetText(font, FC_FILE);
    descriptor.faceIndex = GetNumber(font, FC_INDEX);
    // Heavier faces are no bold variants: they go by names of their own.
    descriptor.isBold = GetNumber(font, FC_WEIGHT) == FC_WEIGHT_BOLD;
    // Oblique faces lie above roman as well and count as italic.
    descriptor.isItalic = GetNumber(font, FC_SLANT) > FC_SLANT_ROMAN;
    descriptor.SetFaceName(GetEnglishText(font, FC_FAMILY, FC_FAMILYLANG),
                           GetEnglishText(font, FC_STYLE, FC_STYLELANG));
    return descriptor;
}

/// A configuration of our own: the host may use fontconfig too.
Config LoadConfig() { return Config(FcInitLoadConfigAndFonts()); }

/// Fonts with a variable weight are listed once for each of their styles, and once as a whole: without that.
Pattern MakePattern()
{
    Pattern pattern(FcPatternCreate());
    FcPatternAddBool(pattern.get(), FC_VARIABLE, false);
    return pattern;
}

std::vector<ZyFontDescriptor> ListFonts()
{
    const Config config = LoadConfig();
    const Pattern all = MakePattern();
    // The listed fonts hold only the properties named here, so whatever Describe reads must be
    // among them. The null ends the argument list.
    const Properties properties(FcObjectSetBuild(FC_FILE, FC_INDEX, FC_FAMILY, FC_FAMILYLANG, FC_STYLE, FC_STYLELANG,
                                                 FC_WEIGHT, FC_SLANT, nullptr));
    const FontSet found(FcFontList(config.get(), all.get(), properties.get()));
    std::vector<ZyFontDescriptor> fonts;
    if (found)
        std::transform(found->fonts, found->fonts + found->nfont, std::back_inserter(fonts), Describe);
    // Files come in any order; the choice among equal faces should not.
    std::ranges::sort(fonts, {}, &ZyFontDescriptor::file);
    return fonts;
}

/// One version of a font writes "Extra Bold", the next "ExtraBold".
ZyString RemoveBlanks(ZyString name)
{
    name.ReplaceCharacter(u' ', u"");
    return name;
}

ZyLazy<std::vector<ZyFontDescriptor>> sharedFonts;

std::vector<ZyFontDescriptor>& GetFonts() { return sharedFonts.Get(ListFonts); }
} // namespace

void ZyFontDescriptor::SetFaceName(const ZyString& family, const ZyString& style)
{
    faceName = family;
    // These styles add nothing to the name, as weight and slant have flags of their own. "Sans" in
    // "Regular" stays "Sans", while "Condensed" makes it "Sans Condensed".
    constexpr std::u16string_view plainStyles[] = {u"", u"regular", u"book", u"roman", u"italic", u"oblique", u"bold"};
    if (std::ranges::none_of(plainStyles, [&](auto plainStyle) { return ZyAreNamesEqual(style, plainStyle); }))
        faceName += " " + style;
}

// Returns the first face with exactly the wanted styles. Failing that, isAnyStyle accepts the one
// with the fewest styles, to which ZyFont can add what is missing.
const ZyFontDescriptor& ZySystemFonts::Find(const ZyString& faceName, bool isBold, bool isItalic, bool isAnyStyle)
{
    const ZyFontDescriptor* plainest = nullptr;
    const ZyString wanted = RemoveBlanks(faceName);
    const auto countStyles = [](const ZyFontDescriptor& font) { return font.isBold + font.isItalic; };
    for (const ZyFontDescriptor& font : GetFonts())
    {
        if (!ZyAreNamesEqual(RemoveBlanks(font.faceName), wanted))
            continue;
        if (font.isBold == isBold && font.isItalic == isItalic)
            return font;
        // Bold and italic count one each, so a regular face (0) displaces an italic one (1). Among
        // equals the first in file order stays.
        if (!plainest || countStyles(font) < countStyles(*plainest))
            plainest = &font;
    }
    if (plainest && isAnyStyle)
        return *plainest;
    // A face remembered here means that the name exists and only the style is lacking, which picks
    // the message.
    throw ZyException(ZyFormat(ZyTranslate(plainest ? "Font {0} was not found in the system with correct styles."
                                                    : "Font {0} was not found in the system."),
                               faceName));
}

// Returns a copy, since the match doesn't come from the shared list. Its name may differ from the
// one asked for.
ZyFontDescriptor ZySystemFonts::FindSubstitute(const ZyString& faceName, bool isBold, bool isItalic)
{
    const Config config = LoadConfig();
    const Pattern wanted = MakePattern();
    FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(faceName.ToUTF8().c_str()));
    FcPatternAddInteger(wanted.get(), FC_WEIGHT, isBold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
    FcPatternAddInteger(wanted.get(), FC_SLANT, isItalic ? FC_SLANT_ITALIC : FC_SLANT_ROMAN);
    FcPatternAddBool(wanted.get(), FC_SCALABLE, true);
    // FcFontMatch expects both substitutions beforehand: first the configuration's rules, then
    // defaults for what is still unset.
    FcConfigSubstitute(config.get(), wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());

    FcResult result = FcResultNoMatch;
    const Pattern match(FcFontMatch(config.get(), wanted.get(), &result));
    // A match without a file couldn't be opened, so it counts as none.
    if (!match || !*GetText(match.get(), FC_FILE))
        throw ZyException(ZyFormat(ZyTranslate("Font {0} was not found in the system."), faceName));
    return Describe(match.get());
}

// Assigns to the shared vector itself, so later searches see the new list.
void ZySystemFonts::Rescan() { GetFonts() = ListFonts(); }
